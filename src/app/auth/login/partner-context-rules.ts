/*
 * Turns the query of a partner's launch and the server's reply into the context a document or form
 * flow starts with, and that context into the form viewer's data. launchKind decides which fields
 * partnerContext adds. Nothing is stored here, and a form's name has to be merged into the context
 * before partnerFormView reads it.
 */
import { Params } from '@angular/router';
import { AppConstants } from '../../core/constants/app-constants';
import { isPresent } from '../../core/helpers/blank';
import { webAddress } from '../../core/helpers/web-address';
import { LoginResponse } from '../../core/session/auth-service';
import {
  PartnerContext,
  PartnerLaunchKind,
  PartnerPatient,
} from '../../core/state/partner-context';

/** The user's record, with what the partner's launch is about. */
export type PartnerReply = LoginResponse & {
  /** 1 when the user is signed in. */
  userStatus?: number | string;
  patientDetails?: PartnerPatient & { mrn?: string; guid?: string };
  fileDetails?: unknown;
  documentTypeDetails?: unknown;
};

/**
 * All optional, as an empty answer is read as {} and then counts as an inactive form.
 */
export interface FormTypeRecord {
  status?: string;
  type?: string;
  form_name?: string;
}

/** Partners write the kind in letters of any case. */
export function launchKind({ type }: Params): PartnerLaunchKind {
  const { documents, forms } = PartnerLaunchKind;
  // A missing type becomes the text 'undefined' and so means documents, as does every kind other
  // than forms.
  return String(type).toLowerCase() === AppConstants.forms ? forms : documents;
}

/** What the launched document or form flow starts with. */
export function partnerContext(launch: Params, reply: PartnerReply): PartnerContext {
  const { mrn, guid, ...details } = reply.patientDetails ?? {};
  // Picked one by one, so that nothing else in the patient's record reaches the context.
  const { id, displayName, firstName, lastName, dob, gender, mobile, email } = details;
  const type = launchKind(launch);
  const common: PartnerContext = {
    type,
    patientMrn: mrn,
    patientGuid: guid,
    callbackUrl: webAddress(launch['callbackUrl']) ?? false,
    externalDocumentId: isPresent(launch['externalDocumentId']) ? launch['externalDocumentId'] : '',
    patient: { id, displayName, firstName, lastName, dob, gender, mobile, email },
  };
  // A form's context carries none of the document fields below.
  if (type === PartnerLaunchKind.forms) return { ...common, formId: launch['formId'] };
  const nobody = { id: 0, displayName: '' };
  return {
    ...common,
    documentCategoryId: launch['documentCategoryId'],
    fileDetails: reply.fileDetails,
    documentTypeDetails: reply.documentTypeDetails,
    recipients: { ...nobody, cmisId: 0, careGiver: nobody },
    associate: { ...nobody, cmisId: 0 },
  };
}

/** The form as the viewer expects it from whoever opens one. */
export function partnerFormView(context: PartnerContext) {
  // Without the default, a missing patientMrn would be encoded as the text 'undefined'.
  const { externalDocumentId, formId, formName, patient, patientMrn = '' } = context;
  return {
    facing: AppConstants.staffValue,
    form: {
      externalDocumentId,
      patientData: encodeURIComponent(JSON.stringify(patient)),
      patientMRN: encodeURIComponent(patientMrn),
      formId,
      formName,
      name: formName,
      staffFacing: true,
      patientId: patient?.id,
      loginUserId: patient?.id,
      patient_id: patient?.id,
      patientName: patient?.displayName,
      id: formId,
    },
  };
}
