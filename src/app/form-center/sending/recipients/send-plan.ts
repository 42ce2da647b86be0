/*
 * Turns the chosen recipient ids into the steps to pass before a form leaves and into the request
 * that sends it. Both rest on the same test: an id with the tag prefix stands for a group, so one
 * such id already counts as several recipients. The steps depend on the facing, the staff fill and
 * the SFTP setting, while the payload keeps people and groups in separate fields. Nothing is asked
 * or sent here.
 */
import { AppConstants } from '../../../core/constants/app-constants';
import { guidCreate } from '../../../core/helpers/ids';
import type { Id } from '../../../core/helpers/ids';
import type { SendFormPayload } from '../form-sender';
import type { Facing } from '../form-view-data';
import { tagPrefix } from './recipient-entries';

const { practitioner } = AppConstants;

/** Each must pass before the next one comes; the last one ends the chooser. */
export type SendStep =
  | 'confirmSingle'
  | 'confirmMultiple'
  | 'confirmUnfilled'
  | 'checkIntegration'
  | 'staffFill'
  | 'send';

/**
 * An empty list counts as single as well; a lone tag such as 'tag-601' does not.
 */
export function isSingleRecipient(ids: readonly string[]): boolean {
  return ids.length <= 1 && !ids.some(isTag);
}

export function sendSteps(send: {
  facing?: Facing;
  ids: readonly string[];
  isStaffFill: boolean;
  /** Completed forms then leave as files, and there is no integration to check. */
  usesSftp: boolean;
}): SendStep[] {
  if (!isSingleRecipient(send.ids)) {
    // Staff can fill in their part for one recipient only.
    return [send.isStaffFill ? 'confirmUnfilled' : 'confirmMultiple', 'send'];
  }
  // A staff fill ends with staffFill and has no send step after it.
  const end: SendStep[] = send.isStaffFill ? ['staffFill'] : ['confirmSingle', 'send'];
  // Tested before SFTP, so a practitioner form gets neither the SFTP question nor the integration
  // check.
  if (send.facing === practitioner) return end;
  if (send.usesSftp) return ['confirmSingle', ...end];
  return send.isStaffFill ? end : ['checkIntegration', ...end];
}

/**
 * Falsy patientId, admissionId and copyOfRecipient leave their keys out of the payload, but an
 * empty array of copies still sends an empty text.
 */
export function sendFormPayload(send: {
  formId: Id;
  facing?: Facing;
  ids: readonly string[];
  /** Whom a practitioner form is about. */
  patientId?: Id;
  admissionId?: Id;
  /** Who gets a copy of the completed form. */
  copyOfRecipient?: '' | readonly Id[];
  userSiteIds: readonly Id[];
  sendsLinks: boolean;
  socketClientId?: string;
}): SendFormPayload {
  const { formId, facing, ids, patientId, admissionId, copyOfRecipient } = send;
  // Groups go out without their prefix, so 'tag-601' becomes '601'; people keep the whole id, such
  // as '151--61'.
  const tagIds = ids.filter(isTag).map((id) => id.slice(tagPrefix.length));
  return {
    form_id: formId,
    recipients: ids.filter((id) => !isTag(id)),
    tagRecipients: tagIds.join(','),
    message: '',
    formSubmissionId: AppConstants.emptySubmissionId,
    siteIds: send.userSiteIds.join(','),
    formSendMode: '',
    applessMode: send.sendsLinks ? AppConstants.applessDevices : '',
    staffFacing: facing === practitioner ? facing : String(facing === AppConstants.staffValue),
    sendForm: 1,
    savedDraftID: 0,
    bottombtn: 0,
    callbackURL: '',
    formUniqueId: guidCreate(formId, send.socketClientId),
    formSendingSource: `Desktop-patient-${isSingleRecipient(ids) ? 'SingleUser' : 'MultipleUser'}`,
    formType: facing,
    useragent: 'mobile',
    ...(facing === practitioner &&
      !!patientId && { practitioner: 1, practitionerAssociatePatient: [patientId] }),
    ...(admissionId && { admissionId }),
    ...(copyOfRecipient && { copyOfRecipient: copyOfRecipient.join(',') }),
  };
}

function isTag(id: string): boolean {
  return id.startsWith(tagPrefix);
}
