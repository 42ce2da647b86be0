import type { Id } from '../../core/helpers/ids';
import type { ChosenForm, Facing, FormRecipient } from '../sending/form-view-data';
import type { FormWorklistItem } from '../worklist/form-worklist-item';

/** A worklist's row, a form that was chosen for sending, or that of a partner launch. */
export interface ViewedForm
  extends Partial<FormWorklistItem>, Partial<Omit<ChosenForm, 'id' | 'admissionId'>> {
  interactionChannel?: string;
  isCampaignForm?: unknown;
  /** This and the rest come with a partner launch. */
  patientId?: Id;
  externalDocumentId?: string;
  /** Percent-encoded, like `patientMRN`. */
  patientData?: string;
  patientMRN?: string;
}

export interface ViewedRecipient extends Pick<
  FormRecipient,
  'userid' | 'patientId' | 'compainedId' | 'patientAssociation' | 'dob'
> {
  userId?: Id;
  displayname?: string;
  passwordStatus?: unknown;
  password?: unknown;
  mobVerificationStatus?: unknown;
  emailVerificationStatus?: unknown;
  alternateContacts?: readonly { userId?: Id; password?: unknown; isVirtual?: unknown }[];
}

/** Only the sending flow and a partner launch give more than `form`. */
export interface ViewData {
  form: ViewedForm;
  facing?: Facing;
  recipient?: ViewedRecipient;
  associatedPatient?: ViewedRecipient;
  interactionChannel?: string;
  practitionerId?: Id;
  copyOfRecipient?: '' | readonly Id[];
}

/** The navigation state with which the viewer is opened. */
export interface ViewerState {
  viewData: ViewData;
  /** Of the worklist from which the form was opened. */
  formStatus?: string;
}

/** The state with what follows from it. */
export interface OpenForm extends ViewerState {
  form: ViewedForm;
  formId: Id;
  formName: string;
  formSendMode: string;
  /** A partner system launched it. */
  harbrookFlag: boolean;
}
