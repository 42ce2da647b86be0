import { AppConstants } from '../../src/app/core/constants/app-constants';
import { isInPatientGroup } from './patient-access';
import type { Person } from './people';
import { displayName } from './user-record';
import type { World } from './world';

/** Staff tell patients of one name apart by their dates of birth. Nobody else learns those. */
export function nameFor(world: World, person: Person, reader: Person): string {
  const name = displayName(person);
  const { dateOfBirth } = person;
  if (!dateOfBirth || !isInPatientGroup(person)) return name;
  if (reader.group !== AppConstants.staffGroupId) return name;
  const isNamesake = (one: Person) =>
    one !== person &&
    isInPatientGroup(one) &&
    displayName(one).toLowerCase() === name.toLowerCase();
  return world.people.some(isNamesake) ? `${name} (${dateOfBirth})` : name;
}

/**
 * " for Max", to whoever looks after others too: the same news may come for each of them. Others may
 * read mail and text messages, so they say no more than tells the patients apart.
 */
export function forWhom(
  world: World,
  { patientIds = [] }: Person,
  patientId: number | undefined,
  word = 'for',
): string {
  if (!patientId || !patientIds.includes(patientId) || patientIds.length < 2) return '';
  const patient = world.person(patientId);
  const { firstName } = patient;
  const alike = patientIds.filter((id) => world.person(id).firstName === firstName);
  return ` ${word} ${alike.length > 1 ? displayName(patient) : firstName}`;
}
