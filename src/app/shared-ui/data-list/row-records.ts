import type { RowActionButton } from '../row-actions/row-action-buttons';

// What the lists read of the records that pages give them. Servers leave fields out, and ids and
// flags may come as numbers or as text.

type Id = number | string | null;
type Text = string | null;
type Flag = number | string | boolean | null;

export interface ActionableRecord {
  swipeButtons?: readonly Readonly<RowActionButton>[];
}

export interface DocumentRecord extends ActionableRecord {
  displayText?: { text?: Text } | null;
  siteName?: Text;
  type?: { name?: Text; allowRecipientRoles?: Flag } | null;
  signatureByUsers?: { userId?: Id; displayName?: Text } | null;
  owner?: Text;
  document?: { associatePatient?: Text; associatePatientDetails?: unknown } | null;
  caregiverAssociatePatient?: Id;
  admissionName?: Text;
  signatureStatus?: Text;
  /** Seconds, like `signedOn`. */
  createdOn?: Id;
  signedOn?: Id;
  isRead?: boolean;
  archiveing?: unknown;
}

export interface FormRecord extends ActionableRecord {
  formId?: Id;
  formName?: Text;
  /** The name in drafts and offline forms; the names of forms may hold character entities. */
  formname?: Text;
  tenantId?: Id;
  tenantName?: Text;
  fromId?: Id;
  recipient_id?: Id;
  /** The recipient's group. */
  fgrp?: Id;
  facing_new?: Id;
  staff_facing?: Id;
  unreadCount?: Id;
  patientDisplayName?: Text;
  fromName?: Text;
  patientFirstname?: Text;
  patientLastname?: Text;
  patientName?: Text;
  caregiver_displayname?: Text;
  caregiver_userid?: Id;
  patientDOB?: Text;
  patientDob?: Text;
  IdentityValue?: Id;
  caregiver_dob?: Text;
  caregiverIdentityValue?: Id;
  patienUser_role_name?: Text;
  recipient_role_name?: Text;
  from_role_name?: Text;
  siteName?: Text;
  admissionName?: Text;
  createdUser?: Text;
  modified_firstname?: Text;
  modified_lastname?: Text;
  message?: Text;
  /** Seconds. */
  time?: Id;
  allowEdit?: Flag;

  // Forms that are kept on the phone
  isFormDataExist?: unknown;
  status?: Text;
  /** The answers have been uploaded as a draft. */
  sync?: unknown;
}

export interface MaterialRecord {
  materialName?: Text;
  description?: Text;
  fromName?: Text;
  updatedOn?: Id;
  createdOn?: Id;
}

export interface DeliveryRecord {
  courierTicketNumber?: Id;
  courierStatus?: Text;
  /** Seconds. */
  courierDateTime?: Id;
  firstname?: Text;
  mrn?: Id;
  branch?: Text;
}
