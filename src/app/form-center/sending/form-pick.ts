/*
 * Decides from a form's text flags which side it faces and which step follows its choice. The
 * functions keep no state; FormStart combines them to route a picked form.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { pick } from '../../core/helpers/pick';
import type { Facing, FormSummary, SendableForm } from './form-view-data';

const { falseAsString, patientValue, practitioner, staffValue, trueAsString } = AppConstants;

/** What follows the choice of a form. */
export type PickOutcome =
  | 'viewer'
  | 'download'
  /** The recipient chooser, with or without an associated patient. */
  | 'chooserWithPatient'
  | 'chooserWithoutPatient';

/**
 * A missing or unknown flag counts as facing patients.
 */
export function facingOf({ stafFacing }: Pick<SendableForm, 'stafFacing'>): Facing {
  if (stafFacing === trueAsString) return staffValue;
  return stafFacing === practitioner ? practitioner : patientValue;
}

export function summaryOf(form: SendableForm): FormSummary {
  return pick(
    form,
    'id',
    'name',
    'populatePreviousSubmission',
    'confirmActionPrefill',
    'staffFill',
    'externalFileExchange',
    'sendCompletedForm',
  );
}

export function pickOutcome(
  form: Pick<SendableForm, 'stafFacing' | 'patientAssociation'>,
  { isOffline, hasPatient }: { isOffline: boolean; hasPatient: boolean },
): PickOutcome {
  const facing = facingOf(form);
  if (!hasPatient) {
    // Only the text "false" waives the patient, and never for a patient form. A staff form without
    // the flag gets the chooser with a patient; with "false" it goes on to the viewer or download.
    if (form.patientAssociation !== falseAsString || facing === patientValue) {
      return 'chooserWithPatient';
    }
    if (facing === practitioner) return 'chooserWithoutPatient';
  }
  return isOffline ? 'download' : 'viewer';
}
