import type { Id } from '../../core/helpers/ids';
import type { RowActionButton } from '../../shared-ui/row-actions/row-action-buttons';

type Text = string | null;

/** A sent form or a draft as the worklist endpoints list it. */
export interface FormWorklistRow {
  id: Id;
  form_id: Id;
  form_name: string;
  formname?: string;
  tenant_id?: Id;
  tenantName?: Text;
  sent_id: Id;
  form_submission_id?: Id | null;
  /** The row's own status word, such as "completed". */
  formStatus?: string;
  status?: Id;
  /** 1 when an administrator archived it, 2 when it was cancelled. */
  admin_archived?: Id;
  /** "1" when it can be changed after its submission. */
  allow_edit?: Id;
  applessMode?: Id;
  /** Whom the form faces: 0 patients, 1 staff, 2 practitioners; like `facing_new`. */
  staffFacing?: Id;
  facing_new?: Id;
  unreadCount?: Id;
  message?: Text;
  /** The names of those who get a copy of the completed form. */
  completedFormRecipients?: Text;
  siteId?: Id;
  siteName?: Text;
  admissionId?: Text;
  admissionName?: Text;

  // Seconds since the epoch
  senton?: Id;
  created_date?: Id;
  created_on?: Id;
  updatedtimestamp?: Id;

  // The sender
  fromId?: Id;
  sender?: Text;
  createdUser?: Text;
  createdUserEmail?: Text;
  from_role_name?: Text;

  // The recipient, or the patient of a staff form or a draft
  recipient_id: Id;
  /** The recipient's user group. */
  fgrp?: Id;
  recipient_role_name?: Text;
  patienUser_role_name?: Text;
  patient_id?: Id;
  patientName?: Text;
  patientDob?: Text;
  patientIdentityValue?: Text;
  fname?: Text;
  lname?: Text;
  username?: Text;
  mobile?: Text;
  countryCode?: Text;
  /** 0 unless it is a practitioner form. */
  practitionerid?: Id;
  patient_associated_id?: Id;

  // The patient for whom the recipient acts
  caregiver_userid?: Id | null;
  caregiver_displayname?: Text;
  caregiver_dob?: Text;
  cgiverIdentityValue?: Text;

  // Drafts only
  formid?: Id;
  from_id?: Id;
  recepient_id?: Id;
  caregiver?: Id | boolean | null;
  original_patient_displayname?: Text;
  modified_firstname?: Text;
  modified_lastname?: Text;
  /** Set when the form goes to a recipient once staff have filled their part. */
  tag_meta?: Text;
}

export interface FormWorklistAnswer {
  response?: readonly FormWorklistRow[] | null;
}

/** A worklist row with the names that lists, row actions and the viewer go by. */
export interface FormWorklistItem extends FormWorklistRow {
  allowEdit?: Id;
  associated_user_id: Id;
  caregiver_displayname: string;
  caregiverIdentityValue?: Text;
  formId: Id;
  tenantId?: Id;
  formName: string;
  fromName?: Text;
  fromUsername?: Text;
  IdentityValue?: Text;
  patientDisplayName: string;
  patientDOB?: Text;
  patientFirstname?: Text;
  patientLastname?: Text;
  patienUsername?: Text;
  practitioner_id?: Id;
  appless_mode?: Id;
  recipient_grp_id?: Id;
  sent?: Id;
  sent_status?: Id;
  sentId: Id;
  siteId: number;
  staff_facing?: Id;
  displayLabel: string;
  /** Seconds since the epoch. */
  time?: Id;
  isRead: boolean;
  swipeButtons: readonly RowActionButton[];
}
