/*
 * Shapes a downloaded form's data on its way into the store and back into the list. A chooser's
 * row, or an added patient turned into one, becomes a recipient, whose details offlineTemplate
 * flattens into texts to be stored as JSON. offlineWorklistItem reads that JSON again and joins it
 * with the record's own fields, so a key renamed on one side has to be renamed on the other.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { isPresent } from '../../core/helpers/blank';
import type { Id } from '../../core/helpers/ids';
import { parseJson } from '../../core/helpers/json';
import { readInstant } from '../../core/helpers/read-date';
import type { OfflineFormRecord } from '../../core/storage/offline-records';
import { RowActionButtons } from '../../shared-ui/row-actions/row-action-buttons';

/** What is stored with a downloaded form. */
export interface OfflineFormTemplate {
  /**
   * The caregiver's details where the row is a caregiver's, otherwise the patient's.
   */
  firstName: string;
  lastName: string;
  site: string;
  dob: string;
  mrn: string;
  /** Of the recipient; empty without one. */
  id: string;
  formName: string;
  formContent: string;
  /**
   * Written as '' without an admission; reading also copes with a template that lacks both.
   */
  admissionId?: string;
  admissionName?: string;
}

/**
 * Sent into the form's frame, where the type decides how the value is put back.
 */
export interface OfflineFieldValue {
  id: string;
  value: unknown;
  type: string;
}

/** What a download reads of a chooser's row. */
export interface OfflineRecipientRow {
  /**
   * Two spellings of the same thing for recipientIdOf, which prefers this one.
   */
  userId?: unknown;
  userid?: Id;
  role?: unknown;
  siteId?: unknown;
  sitename?: unknown;
  firstname?: unknown;
  lastname?: unknown;
  dob?: unknown;
  IdentityValue?: unknown;
  /**
   * This and the fields below replace the patient's when the role is caregiver.
   */
  caregiver_userid?: unknown;
  c_fname?: unknown;
  c_lname?: unknown;
  caregiver_dob?: unknown;
  caregiverIdentityValue?: unknown;
}

/** From the add-patient screen, which finds patients and creates new ones. */
interface AddedPatient extends OfflineRecipientRow {
  displayname?: unknown;
  mrn?: unknown;
  /** Joined by commas. */
  siteIds?: unknown;
  createdPatientDetails?: unknown;
}

export interface OfflineRecipient {
  id: Id;
  row: OfflineRecipientRow;
  /** With multiple admissions the form belongs to the admission's site, not the patient's. */
  admission?: {
    admissionId: Id;
    admissionName?: string;
    admissionSiteId?: Id;
    admissionSiteName?: string;
  };
}

export type OfflineWorklistItem = ReturnType<typeof offlineWorklistItem>;

/**
 * An exact comparison: a missing role, or one in other letter case, counts as a patient.
 */
function isCaregiver({ role }: OfflineRecipientRow): boolean {
  return role === AppConstants.roleName.caregiver;
}

/**
 * A caregiver's row with userId 71 and caregiver_userid 62 gives '62'. Without a caregiver_userid
 * it gives '', never the patient's id.
 */
export function recipientIdOf(row: OfflineRecipientRow): Id {
  return String((isCaregiver(row) ? row.caregiver_userid : (row.userId ?? row.userid)) ?? '');
}

/** With the first of the patient's sites, as in the chooser. */
export function addedPatientRow(
  added: AddedPatient,
  sites: readonly { id: Id; name?: string }[] = [],
): OfflineRecipientRow {
  // Details of a newly created patient win over those of the same name around them; without any,
  // the spread adds nothing.
  const patient = { ...added, ...(added.createdPatientDetails as AddedPatient | undefined) };
  // '7,12' gives '7'. Without sites the split still yields one empty text, so siteId is '' and not
  // undefined.
  const [siteId] = String(patient.siteIds ?? '').split(',');
  return {
    ...patient,
    firstname: patient.firstname ?? patient.displayname,
    IdentityValue: patient.mrn || patient.IdentityValue,
    siteId,
    sitename: sites.find(({ id }) => String(id) === siteId)?.name,
  };
}

export function offlineTemplate(
  formName: string,
  formContent: string,
  { id, row, admission }: OfflineRecipient,
): OfflineFormTemplate {
  // The order has to match the destructuring below: first name, last name, birth date, mrn.
  const person = isCaregiver(row)
    ? [row.c_fname, row.c_lname, row.caregiver_dob, row.caregiverIdentityValue]
    : [row.firstname, row.lastname, row.dob, row.IdentityValue];
  // For such an id the four personal fields are emptied, while the id itself, the site and the
  // admission are kept.
  const isTag = String(id).startsWith('tag-');
  const [firstName, lastName, dob, mrn] = person.map((value) => (isTag ? '' : String(value ?? '')));
  return {
    firstName,
    lastName,
    site: String((admission ? admission.admissionSiteName : row.sitename) ?? ''),
    dob,
    mrn,
    id: String(id),
    formName,
    formContent,
    admissionId: String(admission?.admissionId ?? ''),
    admissionName: String(admission?.admissionName ?? ''),
  };
}

/** A record that can't be read is listed too, so that it can be deleted. */
export function offlineWorklistItem(record: OfflineFormRecord) {
  // Unreadable data becomes an empty object, so the names fall back to ''. The ids come from the
  // record itself, so deleting still works.
  const template = parseJson<Partial<OfflineFormTemplate>>(record.data ?? '') || {};
  const { formName = '', id: recipientId = '' } = template;
  // A missing name joins as empty text and is trimmed away: only 'Lund' as the last name gives
  // 'Lund'.
  return {
    id: record.id,
    offlineFormId: record.id,
    formId: record.formId,
    tenantId: record.tenantId,
    formname: formName,
    displayLabel: formName,
    patientDOB: template.dob,
    siteName: template.site,
    recipient_id: recipientId,
    patientName: [template.firstName, template.lastName].join(' ').trim(),
    IdentityValue: template.mrn,
    patientAssociation: recipientId !== '',
    isFormDataExist: isPresent(record.formData),
    status: record.status,
    time: readInstant(record.modifiedOn, AppConstants.timezoneDefault) / 1000,
    sync: record.sync,
    formContent: template.formContent ?? '',
    draftId: record.draftId,
    draftuniqueID: record.draftuniqueID,
    swipeButtons: [{ ...RowActionButtons.delete, show: true }],
    admissionId: template.admissionId ?? '',
    admissionName: template.admissionName ?? '',
  };
}
