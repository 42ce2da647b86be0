// Whoever holds a link shows that it was meant for them: by what they know, and by a code.
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { SignatureConstants } from '../../../src/app/core/constants/signature-constants';
import { nowInSeconds } from '../../world/clock';
import type { LinkClaims } from '../../world/link-tokens';
import { isInPatientGroup } from '../../world/patient-access';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import { isCodeRight, useUpCode } from '../one-time-codes';
import { settingFor } from './mail-link';
import { limitGuesses } from './guess-limit';

declare module '../../world/world' {
  interface World {
    /** By person: until when a device of theirs may leave out the code. */
    rememberedUntil: Map<number, number>;
  }
}

/** What the holder of a link has to give. */
export interface Demand {
  fields: string[];
  needsCode: boolean;
}

type Given = Record<string, unknown>;

const flowsWithFields = ['forms', 'document', 'message', 'download'];
const automatic = AppConstants.magiclinkVerificationTokenExpirationTime;

export const wrongDetails =
  "These details don't match our records. Please check them and try again.";
const wrongCode =
  'This code is wrong or has expired. Check it, or ask for a new one when the time is up.';

const facts: Record<string, ((patient: Person) => string | undefined) | undefined> = {
  dob: ({ dateOfBirth }) => dateOfBirth?.replace(/(\d+)\/(\d+)\/(\d+)/, '$3-$1-$2'),
  firstname: ({ firstName }) => firstName,
  lastname: ({ lastName }) => lastName,
  mrn: ({ mrn }) => mrn,
  zip: ({ zip }) => zip,
};

function identityFields(world: World, person: Person): string[] {
  return settingFor(world, person, ConfigKeys.patientIdentityValidationFields)
    .split(',')
    .map((name) => name.trim().toLowerCase().replaceAll('_', ''))
    .filter(Boolean);
}

function periodOf(world: World, person: Person): string {
  return settingFor(world, person, ConfigKeys.magiclinkVerificationExpiryTime);
}

export function demandOfHomeLink(world: World, person: Person): Demand {
  const fields = identityFields(world, person);
  return { fields, needsCode: periodOf(world, person) !== automatic || fields.length < 2 };
}

export function demandOfToken(
  world: World,
  person: Person,
  { flow, itemId }: Pick<LinkClaims, 'flow' | 'itemId'>,
): Demand {
  // The session of a nurse opens the records of others.
  if (!isInPatientGroup(person)) return { fields: [], needsCode: true };
  const fields = fieldsOfFlow(world, person, flow);
  const isAutomatic = periodOf(world, person) === automatic;
  const isRemembered = (world.rememberedUntil.get(person.id) ?? 0) > nowInSeconds();
  const needsCode = isAutomatic ? fields.length === 1 : !isRemembered;
  const isTelling =
    (flow === 'document' && showsRecordNumber(world, itemId)) ||
    (flow === 'forms' && world.forms.some(({ id, submittedAt }) => id === itemId && submittedAt));
  return { fields, needsCode: needsCode || isTelling };
}

function fieldsOfFlow(world: World, person: Person, flow: string): string[] {
  const validates = Number(settingFor(world, person, ConfigKeys.enablePatientIdentityValidation));
  return flowsWithFields.includes(flow) && validates ? identityFields(world, person) : [];
}

/** It may open charts elsewhere, so that a birth date is not enough to read it. */
function showsRecordNumber(world: World, requestId: number | string): boolean {
  const { mrn, guid } = SignatureConstants.prepopulationFields;
  const request = world.signatureRequests.find(({ id }) => id === requestId);
  return !!request?.fields.some(({ textFieldActAs: kind }) => kind === mrn || kind === guid);
}

/** The visit behind a link opens on a remembered device, or on one that says so. Its chat does not. */
export function opensChatOfVisit(world: World, person: Person): boolean {
  return (
    isInPatientGroup(person) &&
    periodOf(world, person) === automatic &&
    !fieldsOfFlow(world, person, 'message').length
  );
}

export function rememberCheck(world: World, person: Person): void {
  const days = parseInt(periodOf(world, person) || AppConstants.defaultTokenRememberDefaultTime);
  world.rememberedUntil.set(person.id, nowInSeconds() + days * 86_400);
}

/** Relatives are asked about a patient whom they look after. */
function knowsPatient(world: World, person: Person, fields: string[], given: Given): boolean {
  const plain = (value: unknown) =>
    String(value ?? '')
      .trim()
      .toLowerCase();
  const patients = person.patientIds?.map((id) => world.person(id)) ?? [person];
  const fits = (patient: Person, name: string) =>
    plain(given[name]) && plain(given[name]) === plain(facts[name]?.(patient));
  return !fields.length || patients.some((one) => fields.every((name) => fits(one, name)));
}

/** Else the details were enough. */
export function needsRightCode({ fields, needsCode }: Demand, given: Given): boolean {
  return needsCode || !fields.length || 'sessionId' in given;
}

/** The details come first, so that a slip in them does not use up the code. */
export function identityProblem(
  world: World,
  person: Person,
  demand: Demand,
  given: Given,
): string | undefined {
  return limitGuesses(world, person, () => {
    if (!knowsPatient(world, person, demand.fields, given)) return wrongDetails;
    if (!needsRightCode(demand, given)) return undefined;
    if (!isCodeRight(world, person, given['sessionId'], given['otp'])) return wrongCode;
    useUpCode(world, given['sessionId']);
    return undefined;
  });
}
