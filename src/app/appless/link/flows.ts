/*
 * Holds one row for each token flow: the endpoint that checks its token, and the texts that go
 * with it. LinkClient takes the endpoint from here, linkRefusal the text for an invalid token, and
 * tokenLinkSettings whether patients may be asked. `home` and `general` have no row, as readLink
 * makes no token link of them.
 */
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { ApiBaseType } from '../../core/constants/enumerations';

export type TokenFlow =
  'forms' | 'document' | 'message' | 'download' | 'user-consent' | 'visit-view';

/** The route data `applessFor`. */
export type Flow = TokenFlow | 'home' | 'general';

interface FlowRow {
  endpoint: string;
  /**
   * Reaches the call only through the GET in tokenRequest; the POST of `message` leaves it out.
   */
  base?: ApiBaseType;
  subTitle?: string;
  invalidText: string;
  /** Patients may be asked for identity fields. */
  asksPatients?: boolean;
}

export const invalidLinkText = 'ERROR_MESSAGES.INVALID_APPLESS_TOKEN';

export const tokenFlows: Readonly<Record<TokenFlow, FlowRow>> = {
  forms: {
    endpoint: ApiEndpoints.verifyApplessFormToken,
    subTitle: 'TITLES.APPLESS_FORM_SUB_TITLE',
    invalidText: 'ERROR_MESSAGES.INVALID_APPLESS_TOKEN_FORM',
    asksPatients: true,
  },
  document: {
    endpoint: ApiEndpoints.verifyApplessDocumentToken,
    subTitle: 'TITLES.APPLESS_DOCUMENT_SUB_TITLE',
    invalidText: 'ERROR_MESSAGES.INVALID_APPLESS_TOKEN_DOCUMENT',
    asksPatients: true,
  },
  message: {
    endpoint: ApiEndpoints.verifyApplessMessageToken,
    subTitle: 'TITLES.APPLESS_MESSAGE_SUB_TITLE',
    invalidText: invalidLinkText,
    asksPatients: true,
  },
  download: {
    endpoint: ApiEndpoints.tokenValidate,
    subTitle: 'TITLES.APPLESS_DOWNLOAD_SUB_TITLE',
    invalidText: 'ERROR_MESSAGES.INVALID_APPLESS_TOKEN_DOWNLOAD',
    asksPatients: true,
  },
  'user-consent': {
    endpoint: ApiEndpoints.tokenValidate,
    invalidText: 'ERROR_MESSAGES.INVALID_APPLESS_TOKEN_USER_CONSENT',
  },
  'visit-view': {
    endpoint: ApiEndpoints.verifyApplessVisitToken,
    base: ApiBaseType.VISIT_SCHEDULE_ROOT,
    subTitle: 'TITLES.APPLESS_VISIT_SUB_TITLE',
    invalidText: invalidLinkText,
  },
};

/**
 * Goes by endpoint, so `download` and `user-consent` both pass. normaliseReply uses this to take
 * such a reply out of `data`.
 */
export function isTokenValidateAPI(flow: TokenFlow): boolean {
  return tokenFlows[flow].endpoint === ApiEndpoints.tokenValidate;
}
