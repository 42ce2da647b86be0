import type { WireNumber } from '../search/patient-search.records';

/** Somebody who may be reached in a patient's place. */
export interface AlternateContact {
  userId: WireNumber;
  patientId: WireNumber;
  /** Of the relation; it is sent back when the contact is edited. */
  contactId?: WireNumber;
  firstName: string;
  lastName: string;
  /** The contact's id in the clinic's other systems. */
  ESIValue?: string | null;
  email?: string | null;
  mobile?: string | null;
  countryCode?: string | null;
  countryIsoCode?: string | null;
  alternateUsername?: string | null;
  relation?: string | null;
  /** One of `AppConstants.alternateContactStatus`. */
  status: WireNumber;
  isVirtual?: unknown;
  roleId?: WireNumber;
  roleName?: string;
  tenantId?: WireNumber;
  created_at?: string | null;
  enable_sms_notifications?: WireNumber;
  enable_email_notifications?: WireNumber;
}

/** The navigation state of the contact list. */
export interface AlternateListState {
  patientId: WireNumber;
  /** One of the contacts is to be chosen for an invitation. */
  alternateInviteFromDetails: boolean;
}

export interface ContactStatusChange {
  contactId: number;
  /** A contact may be needed by one patient and no longer by another. */
  patientId: AlternateContact['patientId'];
  status: number;
  action: string;
}

export interface AlternateContactSaveReply {
  /** 1 after a save, the server's own sentence after a change of status; unset after a failure. */
  status?: WireNumber | null;
  alternateUserExists?: unknown;
  /** Why the contact was refused, as a translation key or a text. */
  error?: string;
}
