import { AppConstants } from '../../core/constants/app-constants';
import { isBlank } from '../../core/helpers/blank';
import { parseJsonDeep } from '../../core/helpers/json';
import type { MessageTag, TagChoice, TagMeta, TagPatient } from './tag-records';

const { patientFacing, staffFacing, staffPatientFacing } = AppConstants.tagUserTypes;

export function tagsForAudience(tags: readonly MessageTag[], isPatient: boolean): MessageTag[] {
  const audiences: string[] = [staffPatientFacing, isPatient ? patientFacing : staffFacing];
  return tags.filter(({ userType }) =>
    isBlank(userType) ? !isPatient : audiences.includes(String(userType)),
  );
}

export function someTagHas(tags: readonly MessageTag[], flag: keyof TagMeta): boolean {
  return tags.some(({ meta }) => (parseJsonDeep<TagMeta>(meta) || {})[flag]);
}

/** The names of the chosen tags that are there already, each once. */
export function duplicateTagNames(
  chosen: readonly MessageTag[],
  present: readonly Pick<MessageTag, 'id'>[],
): string[] {
  const ids = new Set(present.map(({ id }) => Number(id)));
  return [...new Set(chosen.filter(({ id }) => ids.has(Number(id))).map(({ name }) => name))];
}

/** What the user has chosen in the tag modal so far. */
export interface TagDraft {
  tags: readonly MessageTag[];
  patient?: TagPatient;
  patientLabel: string;
  needsPatient: boolean;
  /** The patient of the room or the message, whom nobody can exchange. */
  isPatientPreset: boolean;
  isMultiAdmissionsEnabled: boolean;
}

/** The text that says what is still missing. */
export function missingChoice(draft: TagDraft): string | undefined {
  if (draft.tags.length === 0) return 'VALIDATION_MESSAGES.SELECT_ONE_OR_MORE_TAGS';
  if (!draft.needsPatient) return undefined;
  if (!draft.patient) return 'VALIDATION_MESSAGES.SEARCH_AND_SELECT_A_USER';
  const lacksAdmission = draft.isMultiAdmissionsEnabled && isBlank(draft.patient.admissionId);
  return lacksAdmission ? 'VALIDATION_MESSAGES.MANDATORY_ADMISSION' : undefined;
}

export function toTagChoice(draft: TagDraft): TagChoice {
  const { tags, isMultiAdmissionsEnabled } = draft;
  // A patient who was chosen for other tags is no longer in sight.
  const isMeant = draft.needsPatient || draft.isPatientPreset;
  const patient = isMeant ? draft.patient : undefined;
  return {
    selectedTags: tags.map((tag) => ({ ...tag, metaData: tag.metaData ?? tag.meta })),
    selectedUser: {
      id: patient?.userId ?? AppConstants.configFalse,
      displayName: patient?.displayname ?? '',
      admissionId: (isMultiAdmissionsEnabled && patient?.admissionId) || '',
      formattedDisplayname: patient ? draft.patientLabel : '',
    },
    patientDetails: patient ?? {},
  };
}
