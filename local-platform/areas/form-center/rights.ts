/*
 * Decides who may send forms and who may receive a given one. The sender check throws, while the
 * recipient check returns a boolean that can filter lists.
 */
import { Privileges } from '../../../src/app/core/constants/privileges';
import { Refusal } from '../../server/route';
import { isInPatientGroup, mayReadPatient } from '../../world/patient-access';
import { type Person } from '../../world/people';
import type { FormDefinition } from '../forms/definitions';

export function requireFormSender(user: Person): void {
  if (isInPatientGroup(user) || !user.privileges.includes(Privileges.fillStructuredForms)) {
    throw new Refusal(403, "You can't send forms.");
  }
}

/** Patient forms go to the user's patients and their people, practitioner forms to anybody else. */
export function mayReceive({ facing }: FormDefinition, user: Person, person: Person): boolean {
  // A form that faces neither patients nor practitioners reaches nobody, and nobody gets a
  // practitioner form from themselves.
  if (facing === 'patient') return mayReadPatient(user, person);
  return facing === 'practitioner' && !isInPatientGroup(person) && person !== user;
}
