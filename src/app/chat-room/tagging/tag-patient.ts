/*
 * Works out which patient a set of messages belongs to and turns that patient into what the tag
 * modal expects. Rows are reduced to keys and compared, the tag info of the one patient becomes a
 * room patient, and that in turn a tag patient. The functions hold no state and return new
 * objects.
 */
import { isPresent } from '../../core/helpers/blank';
import type { TagPatient } from '../../message-center';
import type { ChatMessage, PatientTagInfo, RoomPatient } from '../chat-records';

/** Rows with equal keys belong to the same patient and admission; empty without a patient. */
function patientKey({ patientTagInfo: info }: ChatMessage, byAdmission: boolean): string {
  // A missing id gives NaN and an id of 0 or '0' gives 0, so these rows have no patient.
  if (!Number(info?.patientId)) return '';
  // Patient 61 with admission a gives '61/a' if admissions count, otherwise '61/'. Building a
  // string makes 61 and '61' equal.
  return `${info?.patientId}/${(byAdmission && info?.admissionId) || ''}`;
}

/** Tags that go to a patient's record need messages of one patient at most. */
export function patientOfRows(
  rows: readonly ChatMessage[],
  byAdmission: boolean,
): { allowIntegrationTags: boolean; patientTagInfo?: PatientTagInfo | null } {
  const tied = rows.filter((row) => patientKey(row, byAdmission));
  const patients = new Set(tied.map((row) => patientKey(row, byAdmission)));
  // Rows without a patient don't stand in the way: [none, 61] still yields 61, and no tied row at
  // all allows the tags with patientTagInfo undefined.
  return patients.size > 1
    ? { allowIntegrationTags: false }
    : { allowIntegrationTags: true, patientTagInfo: tied[0]?.patientTagInfo };
}

export function taggedPatient(info: ChatMessage['patientTagInfo']): RoomPatient | undefined {
  if (!info || !Number(info.patientId)) return undefined;
  const { patient_data: record, ...ids } = info;
  // The order decides: the ids of the tag info override those in the patient's record, and userId
  // is set last from patientId.
  return { ...record, ...ids, userId: info.patientId };
}

/** The patient as the tag modal shows one, also where the record is a caregiver's. */
export function toTagPatient(
  patient: RoomPatient,
  isAlternateContactWorkflow: boolean,
): TagPatient {
  const { associatedUserId, patientId, userId, caregiver_displayname: caredFor } = patient;
  // Caregiver fields go before the patient's own where they are filled. The password status is
  // chosen by the caregiver's name instead, since a caregiver status of false has to count.
  return {
    ...patient,
    userId: [associatedUserId, patientId, userId].find(isPresent) ?? '',
    IdentityValue: patient.caregiver_identityvalue || patient.IdentityValue,
    displayname:
      patient.formattedDisplayName || patientDisplayNameForTag(patient, isAlternateContactWorkflow),
    passwordStatus: isPresent(caredFor) ? patient.caregiver_passwordStatus : patient.passwordStatus,
    dob: patient.caregiver_dob || patient.dob,
    tenantId: patient.tenantid,
  };
}

function patientDisplayNameForTag(
  patient: RoomPatient,
  isAlternateContactWorkflow: boolean,
): string {
  const { caregiver_displayname: caredFor } = patient;
  const name = patient.displayName ?? patient.displayname ?? '';
  if (!caredFor) return name;
  const hasBirthDate = isPresent(patient.caregiver_dob || patient.dob);
  // For George and Joan this gives 'George (Joan)', or 'George' in the alternate contact workflow
  // when a birth date is known.
  return isAlternateContactWorkflow && hasBirthDate ? caredFor : `${caredFor} (${name})`;
}
