import { AppConstants } from '../../../core/constants/app-constants';
import { isBlank, isPresent } from '../../../core/helpers/blank';
import type { ChosenForm, Facing, FormRecipient, FormViewData } from '../form-view-data';

const { formTypes, patientValue, practitioner, staffValue } = AppConstants;

export const chooserModalId = 'choose-recipient';

/** What the recipient chooser is opened for. */
export interface ChooserRequest {
  /** Unset, like `form`, when the patient is chosen before the form. */
  formFacing?: Facing;
  form?: ChosenForm;
  /** The worklist that the user came from. */
  formType?: string;
  tagId?: FormViewData['tagId'];
  drivenBy?: typeof patientValue;
  associatedPatient?: boolean;
  // What the first step of a practitioner form has settled
  selectedAssociatedPatient?: FormRecipient;
  copyOfRecipient?: FormViewData['copyOfRecipient'];
  admissionId?: number | string;
}

export interface ChooserMode {
  /** It lists patients whom a form is about, not people who get one. */
  listsPatients: boolean;
  /** What the footer does with the ticked rows. Without an action a tap closes the chooser. */
  action?: 'send' | 'next' | 'download';
  title: string;
  addPatient: boolean;
  isSecondStep: boolean;
}

export function chooserMode(request: ChooserRequest): ChooserMode {
  const { formFacing, form, associatedPatient, selectedAssociatedPatient } = request;
  const isPatientDriven = request.drivenBy === patientValue;
  const isForPractitioner = formFacing === practitioner;
  const isSecondStep = isForPractitioner && isPresent(selectedAssociatedPatient);
  const listsPatients =
    isPatientDriven ||
    formFacing === staffValue ||
    (isForPractitioner && !!associatedPatient && !isSecondStep);

  if (listsPatients) {
    return {
      listsPatients,
      action: request.formType === formTypes.offline ? 'download' : undefined,
      title: isPatientDriven
        ? 'TITLES.SELECT_ASSOCIATED_PATIENT'
        : 'TITLES.CHOOSE_ASSOCIATED_PATIENT',
      addPatient: !isPatientDriven,
      isSecondStep,
    };
  }
  const sendsAtOnce = isBlank(form?.staffFill) && (!isForPractitioner || associatedPatient);
  return {
    listsPatients,
    action: sendsAtOnce ? 'send' : 'next',
    title: 'TITLES.CHOOSE_RECIPIENTS',
    addPatient: false,
    isSecondStep,
  };
}
