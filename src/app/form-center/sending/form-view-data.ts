import { AppConstants } from '../../core/constants/app-constants';
import type { Id } from '../../core/helpers/ids';
import type { UserRow } from '../../core/people/user-row';

/** The side that a form faces. */
export type Facing =
  | typeof AppConstants.staffValue
  | typeof AppConstants.patientValue
  | typeof AppConstants.practitioner;

/** What travels with the choice of a form. The server's flags are texts. */
export interface FormSummary {
  id: Id;
  name: string;
  populatePreviousSubmission?: string;
  confirmActionPrefill?: string;
  /** "true" when staff fill it on behalf of its recipient. */
  staffFill?: string;
  externalFileExchange?: string;
  /** Set when the sender chooses who gets a copy of the completed form. */
  sendCompletedForm?: string | number | boolean | null;
}

/** A form that is offered for sending. */
export interface SendableForm extends FormSummary {
  /** "true" faces staff, "practitioner" practitioners, anything else patients. */
  stafFacing?: string;
  tagId?: Id | null;
  /** "false" when a staff or practitioner form needs no patient. */
  patientAssociation?: string;
}

/** A form with what was chosen for it. */
export interface ChosenForm extends FormSummary {
  /** In place of `staffFill` when staff are about to fill it. */
  staffFilling?: string;
  /** The user id of a contact or caregiver, "--" and the patient's. */
  alternateSelectedId?: string;
  admissionId?: Id;
}

/** A person as the recipient chooser lists one. */
export interface FormRecipientRow extends UserRow {
  userid: Id;
  siteId?: Id;
  sitename?: string | null;
  patientId?: Id;
  /** Of a caregiver's row: its `userId`, "--" and its `caregiver_userid`. */
  compainedId?: string;
}

/** Whom a form is opened for: a listed person, a patient who was just added, or the user. */
export interface FormRecipient extends Partial<FormRecipientRow> {
  userid: Id;
  tenantid?: Id;
  patientAssociation?: boolean;
}

/** What the recipient chooser closes with, and what the viewer gets as `viewData`. */
export interface FormViewData<Form = ChosenForm> {
  form: Form;
  recipient: FormRecipient;
  facing?: Facing;
  tagId?: Id | null;
  /** `AppConstants.appless` or `mobileapp`, when the user was asked. */
  interactionChannel?: string;
  copyOfRecipient?: '' | readonly Id[];
  /** The patient whom a practitioner form is about. */
  associatedPatient?: FormRecipient;
  /** The practitioner of a form without a patient. */
  practitionerId?: Id;
}
