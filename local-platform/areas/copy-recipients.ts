/*
 * Answers one route with a patient, one caregiver and the patient's contacts, each as a row
 * labelled with the relation to that patient. The id in the query is resolved to somebody whom the
 * user may read and, if that is no patient, on to the first patient behind them; only then are the
 * rows built.
 */
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import type { Area } from '../area';
import { Refusal } from '../server/route';
import { readablePatient } from '../world/patient-access';
import {
  actsFor,
  caregiversOf,
  contactsOf,
  isPatient,
  relationTo,
  type Person,
} from '../world/people';
import { displayName } from '../world/user-record';
import { contactFields } from './user-search';

/** A patient's people, who may get a copy of a completed document or form. */
export const copyRecipients: Area = {
  routes: [
    {
      method: 'GET',
      endpoint: ApiEndpoints.getAlternateContactsCaregiverForPatient,
      answer: ({ user, query }, { world }) => {
        const named = readablePatient(world, user, query['patientId']);
        // A caregiver or contact stands for the patient whom they look after.
        const patient =
          named && !isPatient(named) ? readablePatient(world, user, named.patientIds?.[0]) : named;
        // Query values are text, hence the conversion. An unreadable patient and a wrong tenant
        // get the same refusal.
        if (!patient || Number(query['tenantId']) !== world.tenant.id) {
          throw new Refusal(403, "You can't see the contacts of this patient.");
        }
        const rowOf = (person: Person) => copyRow(person, relationTo(person, patient));
        // Takes the first caregiver only; without any, `caregiver` stays undefined.
        const [caregiver] = caregiversOf(world.people, patient).map(rowOf);
        // With `isActive` '1' only contacts who act for the patient remain; any other value lists
        // all of them.
        const alternateContacts = contactsOf(world.people, patient)
          .filter((contact) => query['isActive'] !== '1' || actsFor(contact, patient))
          .map(rowOf);
        return { data: { alternateContacts, patient: rowOf(patient), caregiver } };
      },
    },
  ],
};

function copyRow(person: Person, relation: string) {
  return {
    userId: String(person.id),
    displayName: `${displayName(person)} (${relation})`,
    ...contactFields(person),
  };
}
