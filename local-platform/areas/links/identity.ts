// The calls by which the holder of a link gets a code and passes the check.
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import type { Platform } from '../../platform';
import { fieldsOf } from '../../server/incoming';
import { Refusal, type Call, type Route } from '../../server/route';
import type { Sessions } from '../../server/sessions';
import { tokenOf } from '../../server/violations';
import { accountRefusal } from '../../world/account-refusal';
import { nowInSeconds } from '../../world/clock';
import type { LinkClaims } from '../../world/link-tokens';
import { userRecord, uuidOf } from '../../world/user-record';
import type { World } from '../../world/world';
import { sendCode } from '../one-time-codes';
import { limitCodes } from './guess-limit';
import { guestRecord } from './guest-record';
import {
  demandOfHomeLink,
  demandOfToken,
  identityProblem,
  needsRightCode,
  rememberCheck,
  wrongDetails,
} from './identity-rules';
import { admitSession, hasGivenRightCode } from './link-sessions';
import { linkedItem } from './linked-item';
import { hasHome, settingFor, type HomeLink } from './mail-link';

/**
 * Tokens of other flows, such as 'user-consent' or 'call', are not accepted by the calls here.
 */
const checkedFlows = ['forms', 'document', 'message', 'download', 'visit-view'];

/**
 * A link ends at validUntil itself: when that second is reached, it has already expired.
 */
function requireHomeLink(world: World, id: unknown): HomeLink {
  const link = world.homeLinks.get(String(id));
  if (!link)
    throw new Refusal(404, 'This link is not valid. Please ask your care team for a new one.');
  if (link.validUntil <= nowInSeconds()) {
    throw new Refusal(404, 'This link has expired. Please ask your care team for a new one.');
  }
  return link;
}

/**
 * Counterpart of requireHomeLink for links that carry a signed token, which arrives in the
 * request's 'token' header.
 */
function requireClaims(world: World, { headers }: Call): LinkClaims {
  const { claims } = world.linkTokens.read(headers['token'], ...checkedFlows);
  if (!claims)
    throw new Refusal(
      400,
      'This link is no longer valid. Please ask your care team for a new one.',
    );
  return claims;
}

/**
 * Serves the first code and the repeat for both sorts of link. The order matters: refusals come
 * first, then the limit, then the old code is dropped and a new one sent.
 */
function sendLinkCode({ world }: Platform, call: Call, isResend: boolean) {
  const id = call.headers['notificationid'];
  // A notificationid header means a home link and takes precedence; without it the token decides.
  // The two name their person differently, as personId and as userId.
  const link = id ? requireHomeLink(world, id) : requireClaims(world, call);
  const person = world.person(Number('userId' in link ? link.userId : link.personId));
  const refusal = accountRefusal(person);
  if (refusal) return { status: false, message: refusal.message };
  const last = String(fieldsOf(call.body)['sessionId']);
  // A repeat has to name an earlier code of the same person. Otherwise it could delete a code that
  // went to somebody else.
  if (isResend && world.codes.get(last)?.personId !== person.id) {
    return { status: false, message: 'This code was never sent. Please open your link again.' };
  }
  // limitCodes counts the code as soon as it allows it, so it is asked after the refusals above,
  // which then use up none of the ten.
  const excess = limitCodes(world, person);
  if (excess) return { status: false, message: excess };
  // Dropped only once a new code is certain to be allowed, so whoever reaches the limit can still
  // use the last one.
  if (isResend) world.codes.delete(last);
  const channel = link.channel ?? 'email';
  // Without the address: whoever reads this has not yet shown that it is theirs.
  const message = `We have sent you a code by ${channel === 'sms' ? 'text message' : 'email'}.`;
  return { ...sendCode(world, person, channel), status: true, message };
}

/**
 * Tells the page what to ask for before anybody has passed the check. The userId given here is the
 * one that homeLogin expects back.
 */
function settingsOf(world: World, { personId, item }: HomeLink) {
  const person = world.person(personId);
  const setting = (key: ConfigKeys) => settingFor(world, person, key);
  // At most one of the three ids is filled: a home link for document 42 gives documentId '42' and
  // null for sendId and chatRoomId.
  const idOf = (flow: string) => (item?.flow === flow ? String(item.itemId) : null);
  return {
    magicLinkVerificationExpiryTime: setting(ConfigKeys.magiclinkVerificationExpiryTime),
    magicLinkVerificationTokenExpirationTime: setting(
      ConfigKeys.magiclinkVerificationTokenExpirationTime,
    ),
    enableAppLessHome: setting(ConfigKeys.enableApplessHome),
    enablePatientIdentityValidation: setting(ConfigKeys.enablePatientIdentityValidation),
    patientIdentityValidationFields: setting(ConfigKeys.patientIdentityValidationFields),
    otpSingleFieldEntry: setting(ConfigKeys.otpSingleFieldEntry),
    userId: uuidOf(person),
    tenantId: String(world.tenant.id),
    sendId: idOf('forms'),
    documentId: idOf('document'),
    chatRoomId: idOf('message'),
    tenantName: world.tenant.name,
    roleName: person.roleName,
    navigateToApplessHome: item ? AppConstants.NAVIGATE_TO_APPLESS_HOME : null,
  };
}

/** The sign-in route's answer to the holder of a home link. */
export function homeLogin(
  world: World,
  sessions: Sessions,
  given: Record<string, unknown>,
): object {
  const person = world.person(requireHomeLink(world, given['notificationId']).personId);
  // A person without a home page, or a userId that does not fit the link, gets the same words as
  // wrong details.
  const message =
    hasHome(world, person) && given['userId'] === uuidOf(person)
      ? identityProblem(world, person, demandOfHomeLink(world, person), given)
      : wrongDetails;
  if (message) return { status: AppConstants.statusFailure, message };
  // The state of the account is told only after the check is passed. Since ?? stops at a refusal,
  // no session is opened for a refused account.
  return accountRefusal(person) ?? userRecord(world, person, sessions.open(person).token);
}

export const identityRoutes: Route[] = [
  {
    method: 'GET',
    endpoint: ApiEndpoints.configurations,
    open: true,
    answer: ({ params }, { world }) =>
      settingsOf(world, requireHomeLink(world, params['notificationId'])),
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.identityValidationSendOtp,
    open: true,
    answer: (call, platform) => sendLinkCode(platform, call, false),
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.identityValidationReSendOtp,
    open: true,
    answer: (call, platform) => sendLinkCode(platform, call, true),
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.identityValidation,
    open: true,
    // Checks the holder, finds the item, admits the session and only then remembers the person. A
    // failure at any step answers with status false, and the later steps do not happen.
    answer: (call, { world, sessions }) => {
      const claims = requireClaims(world, call);
      const person = world.person(claims.userId);
      const demand = demandOfToken(world, person, claims);
      const given = fieldsOf(call.body);
      // This call opens no session; it admits the one that the request already carries, and
      // without one it ends in 'Please open your link again.'
      const session = sessions.find(tokenOf(call.server, call.headers));
      // identityProblem uses up a right code, so the same request sent twice would fail the second
      // time. A session that has already given the right code for this token skips that check.
      const isRepeated = session && hasGivenRightCode(world, call.headers['token'], session);
      const message = isRepeated ? undefined : identityProblem(world, person, demand, given);
      if (message) return { status: false, message };
      // A text is the reason why the item cannot be opened. It is looked at before admitSession,
      // so the session is not admitted for such an item.
      const details = linkedItem(world, person, claims);
      if (typeof details === 'string') return { status: false, message: details };
      // Holds because a code that was demanded or sent along has been found right by now.
      const hasGivenCode = needsRightCode(demand, given);
      const isAdmitted =
        session && admitSession(world, call.headers['token'], session, { claims, hasGivenCode });
      if (!details || !isAdmitted) {
        return { status: false, message: 'Please open your link again.' };
      }
      // Lets demandOfToken leave out the code for a while: a period of '7' lasts 7 * 86,400 =
      // 604,800 seconds from now.
      rememberCheck(world, person);
      // A session limited to certain calls gets the reduced record, an unlimited one the full
      // record.
      const record = session.allows ? guestRecord : userRecord;
      return { status: true, userData: record(world, person, session.token), ...details };
    },
  },
];
