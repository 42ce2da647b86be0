import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import { hasName } from './fields';

export interface Identity {
  firstName: unknown;
  lastName: unknown;
  /** As people's records hold it. */
  dateOfBirth?: string;
}

/** Father and son may have one name, and only their dates of birth tell them apart. */
export function isSamePerson(one: Person, { firstName, lastName, dateOfBirth }: Identity): boolean {
  const isBornThen = !dateOfBirth || !one.dateOfBirth || one.dateOfBirth === dateOfBirth;
  return hasName(one, firstName, lastName) && isBornThen && one.contact?.status !== 'deleted';
}

/** Whoever looks after a patient may be one too, or a colleague, and has another record for that. */
export function actsForOthers({ contact, patientIds = [] }: Person): boolean {
  return !!contact || patientIds.length > 0;
}

/**
 * The records of one person, whom a request describes. Households share addresses and numbers, so
 * neither says by itself who somebody is.
 */
export function recordsOf(
  world: World,
  who: Identity,
  { addresses, mobile }: { addresses: unknown[]; mobile?: string },
): Person[] {
  const reached = [
    ...addresses.flatMap((address) => world.peopleAt(address)),
    ...world.people.filter((one) => mobile && one.mobile === mobile),
  ];
  return [...new Set(reached)].filter((one) => isSamePerson(one, who));
}
