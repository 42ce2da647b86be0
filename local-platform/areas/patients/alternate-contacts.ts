/*
 * Lists the alternate contacts of a patient and changes them. One POST endpoint serves several
 * changes, and its action field decides whether a contact is saved, a relation is added or a
 * status is set. Saving and relating are left to the enrolment code, while a change of status is
 * done here: it rewrites the tie between contact and patient and signs the contact out unless the
 * new status is active. Both directions, listing and changing, use the same table of status codes.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { CountryList } from '../../../src/app/core/constants/country-list';
import type { Area } from '../../area';
import type { Platform } from '../../platform';
import { fieldsOf } from '../../server/incoming';
import { Refusal } from '../../server/route';
import { instantText } from '../../world/clock';
import { emailOf } from '../../world/mailbox';
import { readablePatient } from '../../world/patient-access';
import {
  actsFor,
  contactsOf,
  hasAccount,
  phoneOf,
  tieTo,
  type Contact,
  type ContactDetails,
  type Person,
} from '../../world/people';
import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import {
  insertRelation,
  placeWithPatients,
  saveContact,
  tie,
  withdrawRequest,
} from '../enrolment/contacts';
import { requireStaff } from '../rights';

type ContactStatus = ContactDetails['status'];

const { alternateContactStatus: codes } = AppConstants;

/** The app names each code after the action that it offers, hence the crossing. */
export const contactStatusCodes: Readonly<Record<ContactStatus, number>> = {
  active: codes.inActivate,
  inactive: codes.activate,
  deleted: codes.delete,
  declined: codes.declined,
};

export const alternateContacts: Area = {
  routes: [
    {
      method: 'GET',
      endpoint: ApiEndpoints.getAlternateContacts,
      answer: ({ user, query }, { world }) => {
        const patient = readablePatient(world, user, query['patientId']);
        // A missing tenantId becomes NaN, which equals no id, so such a request is refused too.
        if (!patient || Number(query['tenantId']) !== world.tenant.id) {
          throw new Refusal(403, "You can't see the contacts of this patient.");
        }
        // Only the text 1 in isActive narrows the list to those who may act for the patient; with
        // any other value everybody from contactsOf stays in it.
        const data = contactsOf(world.people, patient)
          .filter((contact) => query['isActive'] !== '1' || actsFor(contact, patient))
          .map((contact) => contactRecord(world, contact, patient));
        return { data };
      },
    },
    {
      method: 'POST',
      endpoint: ApiEndpoints.createAlternateContact,
      answer: ({ user, body }, platform) => {
        requireStaff(user, 'Only staff can change contacts.');
        const fields = fieldsOf(body);
        switch (fields['action']) {
          // A request without an action saves the contact's details.
          case undefined:
            return saveContact(platform.world, user, fields);
          case 'insertRelation':
            return insertRelation(platform.world, user, fields);
          case AppConstants.statusUpdate:
            return changeStatus(platform, user, fields);
          default:
            throw new Refusal(422, 'There is no such action.');
        }
      },
    },
  ],
};

/** Clients send the patient's id for some rows: a patient's own account must never change here. */
function changeStatus(platform: Platform, user: Person, fields: Record<string, unknown>) {
  const { world, sessions, sockets } = platform;
  // The comparison is strict, so the text 12 does not find the id 12. Nobody found means
  // undefined, which is no contact either and ends in the 404 below.
  const person = world.people.find(({ id }) => id === fields['contactId']);
  const patient = readablePatient(world, user, fields['patientId']);
  // The person must be among this patient's contacts, which also justifies the cast to Contact
  // that follows.
  if (!patient || !contactsOf(world.people, patient).some((one) => one === person)) {
    throw new Refusal(404, 'This person is not a contact of the patient any more.');
  }
  const contact = person as Contact;
  // Reads the table backwards, from code to status. Both sides are compared as text, so a code may
  // arrive as a number or as a string.
  const status = (Object.keys(contactStatusCodes) as ContactStatus[]).find(
    (name) => String(contactStatusCodes[name]) === String(fields['status']),
  );
  // A contact can be listed as declined, but nobody can set that status through this request.
  if (!status || status === 'declined') throw new Refusal(422, 'There is no such status.');

  // The existing tie is spread first, so the relation stays and only the status changes.
  tie(contact, patient, { ...tieTo(contact, patient), status });
  if (status === 'deleted') {
    // With patientIds 4 and 9, deleting the contact of patient 4 leaves 9. The removal comes first
    // so that placeWithPatients already sees the shortened list.
    contact.patientIds = contact.patientIds?.filter((id) => id !== patient.id);
    placeWithPatients(world, contact);
  }
  // Inactive and deleted contacts are signed out as persons, whichever patient they were looking
  // at. Their open sockets are closed as well, since a connection could otherwise outlast the
  // session.
  if (status !== 'active') {
    withdrawRequest(world, patient, contact);
    sessions.expire(contact);
    sockets.disconnect((client) => client.user === contact);
  }
  return { status: `${displayName(contact)} is now ${status}.` };
}

/**
 * A row describes a contact together with one patient: relation and status come from their tie, so
 * the same person can have others in another patient's list.
 */
function contactRecord(world: World, person: Contact, patient: Person) {
  const phone = phoneOf(person);
  const { relation, status } = tieTo(person, patient);
  // A stored country code wins. Otherwise the field stays empty without a mobile number or for the
  // default country, and else the first country with the dial code is taken, or an empty text if
  // there is none.
  const isDefaultCountry = !phone.mobile || phone.countryCode === AppConstants.defaultCountryId;
  const country = CountryList.find(({ dialCode }) => dialCode === phone.countryCode);
  // Somebody who has opted out of sms alone gets 0 for sms and 1 for email; without any list both
  // are 1.
  const wants = (channel: 'email' | 'sms') => (person.optedOutOf?.includes(channel) ? '0' : '1');
  return {
    userId: String(person.id),
    contactId: String(person.id),
    firstName: person.firstName,
    lastName: person.lastName,
    ESIValue: person.contact.externalId,
    email: emailOf(person),
    alternateUsername: person.username,
    ...phone,
    countryIsoCode: person.countryIsoCode ?? (isDefaultCountry ? '' : (country?.code ?? '')),
    relation,
    status: String(contactStatusCodes[status]),
    isVirtual: !hasAccount(person),
    roleId: String(person.roleId),
    roleName: person.roleName,
    tenantId: world.tenant.id,
    created_at: person.createdAt ? instantText(person.createdAt) : null,
    enable_sms_notifications: wants('sms'),
    enable_email_notifications: wants('email'),
    patientId: String(patient.id),
    patientFirstName: patient.firstName,
    patientLastName: patient.lastName,
  };
}
