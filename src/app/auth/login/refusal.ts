import { coreTexts } from '../../core/config/core-texts';
import { StartConstants } from '../../core/constants/start-constants';
import { isBlank } from '../../core/helpers/blank';
import { LoginResponse } from '../../core/session/auth-service';

const { loginResponseStatus } = StartConstants;

export interface Refusal {
  /** What the user is told: a translation key or a finished text; empty when the server is silent. */
  text: string;
  /** What the activity log is told. */
  report: string;
}

const wrongPassword = 'VALIDATION_MESSAGES.INVALID_EMAIL_PASSWORD';

/** States in which an account may not be used, also when the server sends its whole record. */
const refusedStates: Readonly<Record<number, string>> = {
  [loginResponseStatus.pendingActivation]: coreTexts.pendingAccountActivation,
  [loginResponseStatus.disable]: 'VALIDATION_MESSAGES.ACCOUNT_DISABLED_CONTACT',
  [loginResponseStatus.disableAccount]: 'VALIDATION_MESSAGES.ACCOUNT_DISABLED_CONTACT',
  [loginResponseStatus.dischargeUser]: coreTexts.dischargedUser,
};

/** Why this answer signs nobody in; nothing when it does. */
export function refusalOf(reply: LoginResponse): Refusal | undefined {
  const isUser = !isBlank(reply.userId);
  const { invalid, Unauthorized } = loginResponseStatus;
  const message = reply.message ?? '';
  if (!isUser && [invalid, Unauthorized].some((code) => code === Number(reply.code))) {
    return { text: wrongPassword, report: wrongPassword };
  }
  const ofState = refusedStates[Number(reply.status)];
  if (ofState) return { text: ofState, report: message };
  return isUser ? undefined : { text: message, report: message };
}
