// One check of a link's token, and the four shapes in which the servers answer it.
import { randomUUID } from 'node:crypto';

import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import type { UserData } from '../../../src/app/core/state/user-data';
import type { Platform } from '../../platform';
import { fieldsOf } from '../../server/incoming';
import { withoutPrivateFacts } from '../../server/private-facts';
import { Answer, type Route } from '../../server/route';
import { accountRefusal } from '../../world/account-refusal';
import type { LinkClaims } from '../../world/link-tokens';
import { guestRecord, maskedPhone, strangerRecord } from './guest-record';
import { demandOfToken, opensChatOfVisit } from './identity-rules';
import { confineToItem, confineUntilChecked } from './link-sessions';
import { linkedItem, withoutContent } from './linked-item';
import type { Flow } from './mail-link';

const { accessCodeSentMedium, invalidCode, loginResponseStatus } = AppConstants;

interface Refused {
  status: number;
  message: string;
  /** Only for a token that is worth nothing. */
  tokenExpire?: boolean;
}

/**
 * The reply functions tell the two results apart by `'status' in result`, so this type must not
 * get a `status` key of its own.
 */
interface Passed {
  claims: LinkClaims;
  userData: UserData;
  details: object;
  isCodeRequired: boolean;
  isChatLocked: boolean;
}

/**
 * Both cases share one status. `wrappedReply` looks at `tokenExpire` to give them different codes.
 */
function invalid(tokenExpire: boolean): Refused {
  const message = tokenExpire ? 'This link has expired.' : 'This link is not valid.';
  return { status: loginResponseStatus.invalid, tokenExpire, message };
}

/**
 * Turns a token into a new session and the details of its item. Every refusal returns before the
 * session is opened, so a failed check leaves none behind. Each call that passes opens its own
 * session, which keeps two browsers with the same link apart.
 */
function check({ world, sessions }: Platform, token: unknown, ...flows: Flow[]): Passed | Refused {
  const { claims, isExpired } = world.linkTokens.read(token, ...flows);
  const person = world.people.find(({ id }) => id === claims?.userId);
  if (!claims || !person) return invalid(!!isExpired);
  const refusal = accountRefusal(person, claims.flow === 'user-consent');
  if (refusal) return refusal;
  // Drawn this early because the details are built with it. The session is filed under the same ID
  // further down, once it exists.
  const checkId = randomUUID();
  const details = linkedItem(world, person, { ...claims, checkId });
  // `linkedItem` has three outcomes: nothing makes the link invalid, a string is the reason for a
  // refusal, and an object holds the details.
  if (!details) return invalid(false);
  if (typeof details === 'string') return { status: 505, message: details };

  const session = sessions.open(person);
  const { fields, needsCode } = demandOfToken(world, person, claims);
  // A consent link skips the check whatever the rules demand. That is why `isCodeRequired` below
  // combines `needsCode` with this value instead of passing it on alone.
  const isChecked = claims.flow !== 'user-consent' && (needsCode || fields.length > 0);
  if (isChecked) confineUntilChecked(session, claims);
  else confineToItem(world, session, claims);
  // Remembers which session and link belong to the check, and whether the person still has to
  // prove who they are.
  world.linkSessions.set(checkId, { session, linkToken: String(token), isWaiting: isChecked });
  // This is false for e-mail, and spreading false adds nothing. For a text message it is spread
  // after the record, so its values win. While a check is due, the record is the stranger's and
  // the details come without content. The chat is reported as locked only when no check is due, so
  // false says nothing about the chat before that.
  const phone = claims.channel === 'sms' && maskedPhone(person);
  return {
    claims,
    isCodeRequired: isChecked && needsCode,
    isChatLocked: !isChecked && !opensChatOfVisit(world, person),
    details: isChecked ? withoutContent(details) : withoutPrivateFacts(details),
    userData: {
      ...(isChecked ? strangerRecord : guestRecord)(world, person, session.token),
      ...phone,
    },
  };
}

/**
 * A refusal goes out as it is. Otherwise the details are spread last, so one of their keys would
 * replace a field of the same name.
 */
function flatReply(result: Passed | Refused): object {
  if ('status' in result) return result;
  const { claims, details, userData, isCodeRequired } = result;
  const medium =
    claims.channel === 'sms' ? accessCodeSentMedium.mobile : accessCodeSentMedium.email;
  const { userId, tenantId } = userData;
  return {
    status: 200,
    userId,
    tenantId,
    userData,
    device: medium.toLowerCase(),
    isCodeRequired,
    ...details,
  };
}

function tokenDataOf({ claims, details, userData: { userId, tenantId } }: Passed) {
  return { userId, tenantId, tokenExpire: false, notificationMode: claims.channel, ...details };
}

/**
 * Only an invalid token shows in the outer status. Other refusals, such as that of an account or
 * the 505, travel in `data` under an outer code of 200.
 */
function wrappedReply(result: Passed | Refused) {
  if ('status' in result && result.status === loginResponseStatus.invalid) {
    const code = result.tokenExpire ? loginResponseStatus.Unauthorized : invalidCode;
    return { status: { code, message: result.message } };
  }
  return { status: { code: 200 }, data: flatReply(result) };
}

/**
 * An invalid token becomes an HTTP 422 with a list of errors. Any other refusal is an ordinary
 * answer with the reason in `userSessionData`.
 */
function messageReply(result: Passed | Refused) {
  const status = { code: 200 };
  if (!('status' in result)) {
    const userSessionData = { status: 200, response: result.userData };
    const data = { status: 200, userSessionData, tokenData: tokenDataOf(result) };
    return { status, data, isCodeRequired: result.isCodeRequired };
  }
  return result.status === loginResponseStatus.invalid
    ? new Answer(422, { status: { code: 422 }, data: { errors: [result] } })
    : { status, data: { status: result.status, userSessionData: result } };
}

/**
 * Here every refusal is an HTTP 400, whatever its own status. `device` is present only for text
 * messages.
 */
function visitReply(result: Passed | Refused) {
  if ('status' in result) return new Answer(400, result);
  const data = { userData: { response: result.userData }, tokenData: tokenDataOf(result) };
  const isSms = result.claims.channel === 'sms';
  return {
    success: true,
    data,
    isCodeRequired: result.isCodeRequired,
    isChatLocked: result.isChatLocked,
    ...(isSms && { device: accessCodeSentMedium.mobile.toLowerCase() }),
  };
}

/**
 * The route is open because whoever follows a link has no session yet; this call is what creates
 * it. The flows go to the reader of the token along with it.
 */
function byQuery(
  endpoint: string,
  reply: (result: Passed | Refused) => unknown,
  ...flows: Flow[]
): Route {
  return {
    method: 'GET',
    endpoint,
    open: true,
    answer: ({ query }, platform) => reply(check(platform, query['token'], ...flows)),
  };
}

/**
 * The visit check replaces the server and prefix it gets from `byQuery`, so those two lines must
 * stay behind the spread.
 */
export const tokenChecks: Route[] = [
  byQuery(ApiEndpoints.verifyApplessFormToken, flatReply, 'forms'),
  byQuery(ApiEndpoints.verifyApplessDocumentToken, flatReply, 'document'),
  byQuery(ApiEndpoints.tokenValidate, wrappedReply, 'download', 'user-consent'),
  {
    ...byQuery(ApiEndpoints.verifyApplessVisitToken, visitReply, 'visit-view'),
    server: 'visits',
    prefix: '/',
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.verifyApplessMessageToken,
    version: 'v5',
    open: true,
    answer: ({ body }, platform) =>
      messageReply(check(platform, fieldsOf(body)['token'], 'message')),
  },
];
