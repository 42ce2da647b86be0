import type { RowActionButton } from '../row-actions/row-action-buttons';

// What the lists read of the records that pages give them. Servers leave fields out, and ids and
// flags may come as numbers or as text.

type WireNumber = number | string | null;
type Text = string | null;
type Flag = number | string | boolean | null;

export interface ActionableRecord {
  swipeButtons?: readonly Readonly<RowActionButton>[];
}

export interface DocumentRecord extends ActionableRecord {
  displayText?: { text?: Text } | null;
  siteName?: Text;
  type?: { name?: Text; allowRecipientRoles?: Flag } | null;
  signatureByUsers?: { userId?: WireNumber; displayName?: Text } | null;
  owner?: Text;
  document?: { associatePatient?: Text; associatePatientDetails?: unknown } | null;
  caregiverAssociatePatient?: WireNumber;
  admissionName?: Text;
  signatureStatus?: Text;
  /** Seconds, like `signedOn`. */
  createdOn?: WireNumber;
  signedOn?: WireNumber;
  isRead?: boolean;
  archiveing?: unknown;
}

export interface FormRecord extends ActionableRecord {
  formId?: WireNumber;
  formName?: Text;
  /** The name in drafts and offline forms; the names of forms may hold character entities. */
  formname?: Text;
  tenantId?: WireNumber;
  tenantName?: Text;
  fromId?: WireNumber;
  recipient_id?: WireNumber;
  /** The recipient's group. */
  fgrp?: WireNumber;
  facing_new?: WireNumber;
  staff_facing?: WireNumber;
  unreadCount?: WireNumber;
  patientDisplayName?: Text;
  fromName?: Text;
  patientFirstname?: Text;
  patientLastname?: Text;
  patientName?: Text;
  caregiver_displayname?: Text;
  caregiver_userid?: WireNumber;
  patientDOB?: Text;
  patientDob?: Text;
  IdentityValue?: WireNumber;
  caregiver_dob?: Text;
  caregiverIdentityValue?: WireNumber;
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
  time?: WireNumber;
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
  updatedOn?: WireNumber;
  createdOn?: WireNumber;
}

export interface DeliveryRecord {
  courierTicketNumber?: WireNumber;
  courierStatus?: Text;
  /** What has last happened, in the courier's or the pharmacy's words. */
  messageText?: Text;
  /** Seconds. */
  courierDateTime?: WireNumber;
  firstname?: Text;
  mrn?: WireNumber;
  branch?: Text;
}
