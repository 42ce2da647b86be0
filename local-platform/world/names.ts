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
