/*
 * Picks the text for a refused link from a normalised reply. The rules run from top to bottom and
 * the first match wins, so their order matters: a message that the server wants shown comes before
 * expiry, and the state of the account before the general texts.
 */
import { coreTexts } from '../../core/config/core-texts';
import { AppConstants } from '../../core/constants/app-constants';
import { invalidLinkText, isTokenValidateAPI, tokenFlows } from './flows';
import type { VerificationReply } from './link.records';
import type { TokenLink } from './read-link';
import { showsMessage } from './verification-reply';

const { invalid, Unauthorized, pendingActivation, disable, disableAccount, dischargeUser } =
  AppConstants.loginResponseStatus;

export interface LinkRefusal {
  /** A translation key or a server's own words; never empty. */
  message: string;
  /** What the activity log is told, if anything. */
  report?: string;
}

const expiredText = 'ERROR_MESSAGES.APPLESS_LINK_EXPIRED';

/**
 * The key type is `unknown` so that a status that is an object or missing can be looked up as it
 * is; it then finds nothing.
 */
const accountTexts = new Map<unknown, string>([
  [pendingActivation, coreTexts.pendingAccountActivation],
  [disable, 'VALIDATION_MESSAGES.ACCOUNT_DISABLED_CONTACT'],
  [disableAccount, 'VALIDATION_MESSAGES.ACCOUNT_DISABLED_CONTACT'],
  [dischargeUser, coreTexts.dischargedUser],
]);

/** Why a link leads nowhere. A text in place of a reply is a failure on the way. */
export function linkRefusal(
  { flow, isCampaignForm }: Pick<TokenLink, 'flow' | 'isCampaignForm'>,
  reply: VerificationReply | string,
): LinkRefusal {
  if (typeof reply === 'string')
    return { message: 'ERROR_MESSAGES.TECHNICAL_DIFFICULTY_TRY_AGAIN' };
  const { status, tokenExpire, userData, message } = reply;
  const { invalidText } = tokenFlows[flow];
  const reported = (text: string) => ({ message: text, report: text });
  const report = userData?.message ?? '';

  if (status === showsMessage) return reported(message || invalidLinkText);
  // Both tests of `tokenExpire` are strict: when it is undefined, neither applies and the later
  // rules decide.
  if (status === invalid && tokenExpire === true) {
    return reported(
      flow === 'message' ? 'ERROR_MESSAGES.APPLESS_MESSAGE_LINK_EXPIRED' : expiredText,
    );
  }
  if (status === invalid && tokenExpire === false) {
    return reported((isCampaignForm && message) || invalidText);
  }
  const code = typeof status === 'object' ? status?.code : undefined;
  // The code may sit in the user record or in an object status. `error.message` is of unknown
  // type, hence the string test.
  if (userData?.code === invalid || userData?.code === Unauthorized || code === Unauthorized) {
    const own = reply.error?.message;
    return reported(own && typeof own === 'string' ? own : expiredText);
  }
  const ofAccount = accountTexts.get(status);
  if (ofAccount) return { message: ofAccount, report };
  if (!message || (reply.userId && !status)) {
    const isUnknown =
      isTokenValidateAPI(flow) && reply.responseStatus?.code === AppConstants.invalidCode;
    return isUnknown ? reported(invalidText) : { message: invalidLinkText };
  }
  // The reply's `message` only had to be present to get here. With `No` there and `Moved` in the
  // user record, `Moved` is shown.
  return { message: report || invalidLinkText, report };
}
