import { randomBytes, randomInt, randomUUID } from 'node:crypto';
import type { IncomingHttpHeaders } from 'node:http';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { textOf } from '../../server/incoming';
import { Refusal } from '../../server/route';
import { addVirtualPatient } from '../../world/builders';
import { isPatient, type Person } from '../../world/people';
import type { World } from '../../world/world';
import { passesCaptcha } from '../captcha';
import { birthDateOf } from '../enrolment/fields';
import { recordsOf } from '../enrolment/known-people';

type Fields = Record<string, unknown>;

/** What the clinic offers to people without an account, and who of them has come. */
export interface Booking {
  regId: string;
  /** The clinic's zone, as a key of the app's table. */
  timeZone: string;
  visitors: Visitor[];
  /** Whose booking each token is. They open nothing else. */
  tokens: Map<string, Visitor>;
}

export interface Visitor {
  uuid: string;
  patientId: number;
  hasConsented: boolean;
  code?: { digits: string; validUntil: number };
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

function readDetails(
  fields: Fields,
): Partial<Person> & Pick<Person, 'username' | 'firstName' | 'lastName'> {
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
  check(/^(\d{7,12})?$/.test(phone), 'your phone number');
  const dateOfBirth = dob === AppConstants.defaultDateOfBirth ? undefined : birthDateOf(dob, 'mdy');
  check(!dateOfBirth || Date.parse(dateOfBirth) <= Date.now(), 'your date of birth');
  const mobile = phone ? textOf(fields['countryCode']) + phone : undefined;
  return { username: email.toLowerCase(), firstName, lastName, dateOfBirth, mobile };
}

function sendCode(world: World, visitor: Visitor): void {
  const digits = String(randomInt(1_000_000)).padStart(6, '0');
  visitor.code = { digits, validUntil: Date.now() + secondsValid * 1000 };
  const { username } = world.person(visitor.patientId);
  world.mailbox.email(username, 'Your booking code', `Your code for booking a visit is ${digits}.`);
}

/** A known patient's record stays as it is: nobody has proved yet that the address is theirs. */
export function createOtp(world: World, fields: Fields) {
  const details = readDetails(fields);
  const patient =
    recordsOf(world, details, { addresses: [details.username] }).find(
      (one) => isPatient(one) && !one.branchId,
    ) ?? addVirtualPatient(world, details);
  let visitor = world.booking.visitors.find(({ patientId }) => patientId === patient.id);
  if (!visitor) {
    visitor = { uuid: randomUUID(), patientId: patient.id, hasConsented: false };
    world.booking.visitors.push(visitor);
  }
  sendCode(world, visitor);
  return { patientUuid: visitor.uuid };
}

function requireVisitor({ booking }: World, uuid: unknown): Visitor {
  const visitor = booking.visitors.find((one) => one.uuid === uuid);
  if (!visitor) throw new Refusal(400, 'Please enter your details first.');
  return visitor;
}

export function resendOtp(world: World, uuid: unknown) {
  sendCode(world, requireVisitor(world, uuid));
  return { status: 'SUCCESS' };
}

export function verifyOtp(world: World, { uuid, otp, recaptcha }: Fields) {
  const { tokens, timeZone } = world.booking;
  const visitor = requireVisitor(world, uuid);
  if (!passesCaptcha(world, recaptcha)) {
    throw new Refusal(400, 'Please complete the security check again.');
  }
  const { code } = visitor;
  if (!code || code.digits !== otp || code.validUntil <= Date.now()) return { status: 'FAILED' };
  visitor.code = undefined;
  const session = randomBytes(24).toString('hex');
  tokens.set(session, visitor);
  return { status: 'SUCCESS', session, userConsent: visitor.hasConsented, timeZone };
}

export function visitorOf({ booking }: World, headers: IncomingHttpHeaders): Visitor {
  const visitor = booking.tokens.get(headers.authorization ?? '');
  if (!visitor) throw new Refusal(401, 'Your booking has ended. Please start again.');
  return visitor;
}
