import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { isPresent } from '../../core/helpers/blank';
import { decodeOrKeep } from '../../core/helpers/decode-percent';
import { guidCreate } from '../../core/helpers/ids';
import { toFormText } from '../../core/http/form-text';
import type { OpenForm } from './viewer-state';

/** A form page that the forms server has agreed to show. */
export interface EmbedPage {
  /** The forms server, with its closing "/". */
  base: string;
  formReq: Readonly<Record<string, string>>;
}

/** The parameters of the page. The ticket stands for the session, whose token no URL may hold. */
export function formRequest(open: OpenForm, ticket: string, clientId?: string) {
  const { form, viewData } = open;
  const { recipient, associatedPatient, practitionerId, copyOfRecipient } = viewData;
  const parameters = {
    id: open.formId,
    ticket,
    clientId,
    formSendMode: open.formSendMode,
    recipientId: practitionerId ?? recipient?.userid,
    patientId: associatedPatient?.userid ?? recipient?.patientId ?? form.patientId,
    alternateSelectedId: form.alternateSelectedId,
    admissionId: form.admissionId,
    copyOfRecipient: [copyOfRecipient ?? []].flat().join(','),
    populatePreviousSubmission: form.populatePreviousSubmission,
    confirmActionPrefill: form.confirmActionPrefill,
    staffFill: form.staffFilling ?? form.staffFill,
    externalFileExchange: form.externalFileExchange,
    externalDocumentId: form.externalDocumentId,
    // These two come encoded, and the address encodes every value once.
    patientData: decodeOrKeep(form.patientData ?? ''),
    patientMRN: decodeOrKeep(form.patientMRN ?? ''),
  };
  return Object.fromEntries(
    Object.entries(parameters)
      .filter(([, value]) => isPresent(value))
      .map(([name, value]) => [name, String(value)]),
  );
}

export function formEmbedUrl({ base, formReq }: EmbedPage, isCleared = false): string {
  const clearing = isCleared && {
    uniqueFormIdentity: guidCreate(formReq['id'], formReq['clientId']),
    clearForm: AppConstants.clearFormTrueValue,
    mf_page: 1,
  };
  return `${base}${ApiEndpoints.embed}?${toFormText({ ...formReq, ...clearing })}`;
}
