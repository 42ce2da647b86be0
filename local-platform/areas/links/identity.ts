// Whoever holds a link shows that it was meant for them: by what they know, and by a code.
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { fieldsOf } from '../../server/incoming';
import { Refusal, type Call, type Route } from '../../server/route';
import type { Sessions } from '../../server/sessions';
import { accountRefusal } from '../../world/account-refusal';
import { nowInSeconds } from '../../world/clock';
import type { LinkClaims } from '../../world/link-tokens';
import { isInPatientGroup } from '../../world/patient-access';
import type { Person } from '../../world/people';
import { userRecord, uuidOf } from '../../world/user-record';
import type { World } from '../../world/world';
import { isCodeRight, sendCode } from '../one-time-codes';
import { hasHome, settingFor, type HomeLink } from './mail-link';

type Fields = Record<string, unknown>;

const flowsWithFields = ['forms', 'document', 'message', 'download'];

const wrongDetails = "These details don't match our records. Please check them and try again.";
const wrongCode =
  'This code is wrong or has expired. Check it, or ask for a new one when the time is up.';

const facts: Record<string, ((patient: Person) => string | undefined) | undefined> = {
  dob: ({ dateOfBirth }) => dateOfBirth?.replace(/(\d+)\/(\d+)\/(\d+)/, '$3-$1-$2'),
  firstname: ({ firstName }) => firstName,
  lastname: ({ lastName }) => lastName,
  mrn: ({ mrn }) => mrn,
  zip: ({ zip }) => zip,
};

function askedFields(world: World, person: Person): string[] {
  const validates = Number(settingFor(world, person, ConfigKeys.enablePatientIdentityValidation));
  if (!isInPatientGroup(person) || !(validates || hasHome(world, person))) return [];
  return settingFor(world, person, ConfigKeys.patientIdentityValidationFields)
    .split(',')
    .map((name) => name.trim().toLowerCase().replaceAll('_', ''))
    .filter(Boolean);
}

/** Relatives are asked about a patient whom they look after. */
function knowsPatient(world: World, person: Person, asked: string[], given: Fields): boolean {
  const plain = (value: unknown) =>
    String(value ?? '')
      .trim()
      .toLowerCase();
  const patients = person.patientIds?.map((id) => world.person(id)) ?? [person];
  return (
    !asked.length ||
    patients.some((patient) =>
      asked.every(
        (name) => plain(given[name]) && plain(given[name]) === plain(facts[name]?.(patient)),
      ),
    )
  );
}

/** The details come first, so that a slip in them does not use up the code. */
function problemOf(
  world: World,
  person: Person,
  given: Fields,
  asked: string[],
  needsCode: boolean,
): string | undefined {
  if (!knowsPatient(world, person, asked, given)) return wrongDetails;
  const isChecked = needsCode || !asked.length || given['otp'] !== undefined;
  return isChecked && !isCodeRight(world, person, given['sessionId'], given['otp'])
    ? wrongCode
    : undefined;
}

function requireHomeLink(world: World, id: unknown): HomeLink {
  const link = world.homeLinks.get(String(id));
  if (!link)
    throw new Refusal(404, 'This link is not valid. Please ask your care team for a new one.');
  if (link.validUntil <= nowInSeconds()) {
    throw new Refusal(404, 'This link has expired. Please ask your care team for a new one.');
  }
  return link;
}

function requireClaims(world: World, { headers }: Call): LinkClaims {
  const { claims } = world.linkTokens.read(headers['token'], ...flowsWithFields, 'visit-view');
  if (!claims)
    throw new Refusal(
      400,
      'This link is no longer valid. Please ask your care team for a new one.',
    );
  return claims;
}

function sendLinkCode(world: World, call: Call, isResend: boolean) {
  const id = call.headers['notificationid'];
  const link = id ? requireHomeLink(world, id) : requireClaims(world, call);
  const person = world.person(Number('userId' in link ? link.userId : link.personId));
  const refusal = accountRefusal(person);
  if (refusal) return { status: false, message: refusal.message };
  if (isResend) {
    const last = String(fieldsOf(call.body)['sessionId']);
    if (world.codes.get(last)?.personId !== person.id) {
      return { status: false, message: 'This code was never sent. Please open your link again.' };
    }
    world.codes.delete(last);
  }
  const channel = link.channel ?? 'email';
  // Without the address: whoever reads this has not yet shown that it is theirs.
  const message = `We have sent you a code by ${channel === 'sms' ? 'text message' : 'email'}.`;
  return { ...sendCode(world, person, channel), status: true, message };
}

function settingsOf(world: World, { personId, item }: HomeLink) {
  const person = world.person(personId);
  const setting = (key: ConfigKeys) => settingFor(world, person, key);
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
    navigateToApplessHome: item ? AppConstants.NAVIGATE_TO_APPLESS_HOME : null,
  };
}

/** The sign-in route's answer to the holder of a home link. */
export function homeLogin(world: World, sessions: Sessions, given: Fields): object {
  const person = world.person(requireHomeLink(world, given['notificationId']).personId);
  const asked = askedFields(world, person);
  const period = settingFor(world, person, ConfigKeys.magiclinkVerificationExpiryTime);
  const isWaived =
    period === AppConstants.magiclinkVerificationTokenExpirationTime && asked.length > 1;
  const message =
    hasHome(world, person) && given['userId'] === uuidOf(person)
      ? problemOf(world, person, given, asked, !isWaived)
      : wrongDetails;
  if (message) return { status: AppConstants.statusFailure, message };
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
    answer: (call, { world }) => sendLinkCode(world, call, false),
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.identityValidationReSendOtp,
    open: true,
    answer: (call, { world }) => sendLinkCode(world, call, true),
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.identityValidation,
    open: true,
    answer: (call, { world }) => {
      const { flow, userId } = requireClaims(world, call);
      const person = world.person(userId);
      const asked = flowsWithFields.includes(flow) ? askedFields(world, person) : [];
      // A device that remembers an earlier code sends the details alone.
      const message = problemOf(world, person, fieldsOf(call.body), asked, false);
      return { status: !message, message };
    },
  },
];
