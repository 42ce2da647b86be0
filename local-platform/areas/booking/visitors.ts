/*
 * Turns someone without an account into a visitor who may book. Details are checked and kept as a
 * request, a six-digit code goes to the given address, and the right code together with a captcha
 * answer yields a token. The patient is looked up or created at that last step and not before. The
 * state lives in world.booking: requests by uuid, one visitor for each patient, and tokens,
 * several of which may lead to the same visitor.
 */
import { randomBytes, randomInt, randomUUID } from 'node:crypto';
import type { IncomingHttpHeaders } from 'node:http';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { textOf } from '../../server/incoming';
import { Refusal } from '../../server/route';
import { added, addVirtualPatient } from '../../world/builders';
import { actsFor, isPatient, type Person } from '../../world/people';
import type { World } from '../../world/world';
import { passesCaptcha } from '../captcha';
import { birthDateOf } from '../enrolment/fields';
import { isSamePerson, recordsOf } from '../enrolment/known-people';

type Fields = Record<string, unknown>;
/**
 * The username is the email address in lower case.
 */
type Details = Partial<Person> & Pick<Person, 'username' | 'firstName' | 'lastName'>;

/** What the clinic offers to people without an account, and who of them has come. */
export interface Booking {
  regId: string;
  /** The clinic's zone, as a key of the app's table. */
  timeZone: string;
  /** Who has asked for a code, by the id that names them to the app. */
  requests: Map<string, CodeRequest>;
  visitors: Visitor[];
  /** Whose booking each token is. They open nothing else. */
  tokens: Map<string, Visitor>;
}

/**
 * The code is missing once it has been used, while the details stay, so a resend can put a new one
 * in place.
 */
interface CodeRequest {
  details: Details;
  code?: { digits: string; validUntil: number };
}

/** A patient who has shown that the address is theirs. */
export interface Visitor {
  patientId: number;
  /**
   * Once true it stays true, for later visits and later tokens too.
   */
  hasConsented: boolean;
}

declare module '../../world/world' {
  interface World {
    booking: Booking;
  }
}

const secondsValid = 180;

export function requireRegId({ booking }: World, regId: unknown): void {
  if (regId !== booking.regId) throw new Refusal(400, 'This clinic takes no bookings here.');
}

function readDetails(fields: Fields): Details {
  const [firstName, lastName, email, phone, dob] = [
    'firstName',
    'lastName',
    'email',
    'phoneNumber',
    'dob',
  ].map((name) => textOf(fields[name]));
  const check = (isRight: boolean, what: string) => {
    if (!isRight) throw new Refusal(400, `Please check ${what}.`);
  };
  check(
    [firstName, lastName].every((name) => /[\p{L}_]/u.test(name)),
    'your name',
  );
  check(/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email), 'your email address');
  // Empty passes, as the number is optional. Otherwise 7 to 12 digits are needed, so '12' is
  // refused.
  check(/^(\d{7,12})?$/.test(phone), 'your phone number');
  // The app's default date counts as no date given.
  const dateOfBirth = dob === AppConstants.defaultDateOfBirth ? undefined : birthDateOf(dob, 'mdy');
  check(!dateOfBirth || Date.parse(dateOfBirth) <= Date.now(), 'your date of birth');
  const mobile = phone ? textOf(fields['countryCode']) + phone : undefined;
  return { username: email.toLowerCase(), firstName, lastName, dateOfBirth, mobile };
}

function sendCode({ mailbox }: World, request: CodeRequest): void {
  // The upper bound is exclusive and short numbers are padded: 4211 becomes 004211.
  const digits = String(randomInt(1_000_000)).padStart(6, '0');
  // Replaces any earlier code, which ends at once even if its three minutes are not over.
  request.code = { digits, validUntil: Date.now() + secondsValid * 1000 };
  const text = `Your code for booking a visit is ${digits}.`;
  mailbox.email(request.details.username, 'Your booking code', text);
}

export function createOtp(world: World, fields: Fields) {
  // Throws on bad details before anything is stored or mailed.
  const request = { details: readDetails(fields) };
  const patientUuid = randomUUID();
  world.booking.requests.set(patientUuid, request);
  sendCode(world, request);
  return { patientUuid };
}

function requireRequest({ booking }: World, uuid: unknown): CodeRequest {
  const request = booking.requests.get(String(uuid));
  if (!request) throw new Refusal(400, 'Please enter your details first.');
  return request;
}

export function resendOtp(world: World, uuid: unknown) {
  sendCode(world, requireRequest(world, uuid));
  return { status: 'SUCCESS' };
}

export function verifyOtp(world: World, { uuid, otp, recaptcha }: Fields) {
  const { tokens, timeZone } = world.booking;
  const request = requireRequest(world, uuid);
  // Checked before the code, so a wrong code costs a captcha answer as well.
  if (!passesCaptcha(world, recaptcha)) {
    throw new Refusal(400, 'Please complete the security check again.');
  }
  const { code, details } = request;
  if (!code || code.digits !== otp || code.validUntil <= Date.now()) return { status: 'FAILED' };
  // The code works once: a second call with it finds none and fails.
  request.code = undefined;
  const visitor = enter(world, details);
  const session = randomBytes(24).toString('hex');
  tokens.set(session, visitor);
  return { status: 'SUCCESS', session, userConsent: visitor.hasConsented, timeZone };
}

/** Only now does the clinic get a record of whoever is new. That of a known patient stays as it is. */
function enter(world: World, details: Details): Visitor {
  const addresses = [details.username];
  const known = [...recordsOf(world, details, { addresses }), ...lookedAfter(world, details)];
  // Records with a branchId are passed over, and whoever has no other match gets a new one.
  const { id: patientId } =
    known.find((one) => isPatient(one) && !one.branchId) ?? addVirtualPatient(world, details);
  const { visitors } = world.booking;
  return (
    visitors.find((one) => one.patientId === patientId) ??
    added(visitors, { patientId, hasConsented: false })
  );
}

/** Parents book for their children at their own address. */
function lookedAfter(world: World, details: Details): Person[] {
  // A child booked at the father's address is found through him. At a mistyped address there is no
  // such relative, and the child is added as a new patient.
  const relatives = world.peopleAt(details.username);
  return world.people.filter(
    (one) => isSamePerson(one, details) && relatives.some((relative) => actsFor(relative, one)),
  );
}

/**
 * The authorization header is the bare token, without a scheme such as Bearer in front.
 */
export function visitorOf({ booking }: World, headers: IncomingHttpHeaders): Visitor {
  const visitor = booking.tokens.get(headers.authorization ?? '');
  if (!visitor) throw new Refusal(401, 'Your booking has ended. Please start again.');
  return visitor;
}
