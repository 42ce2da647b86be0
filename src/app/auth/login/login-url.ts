import { Params } from '@angular/router';
import { StartConstants } from '../../core/constants/start-constants';
import { isPresent } from '../../core/helpers/blank';
import { SsoReturn } from '../../core/state/shared-events';

/** Whether a partner system opened the login page, for a document or a form of one patient. */
export function isPartnerLaunch(query: Params): boolean {
  const { clientId, patientMRN, type, documentCategoryId, formId } = query;
  if (![clientId, patientMRN, type].every(isPresent)) return false;
  const kind = String(type).toLowerCase();
  return (
    (kind === 'documentcategories' && isPresent(documentCategoryId)) ||
    (kind === StartConstants.forms && isPresent(formId))
  );
}

/** What an identity provider sent the browser back to the login page with; a refusal has no code. */
export function providerReturn(query: Params, url: string): SsoReturn | undefined {
  const { code = '', error, state = '' } = query;
  return isPresent(code) || isPresent(error)
    ? { code, state, url, scheme: url.split('?')[0] }
    : undefined;
}
