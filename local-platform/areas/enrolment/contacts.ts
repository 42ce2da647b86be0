/*
 * Turns the fields of a contact form into stored contacts of a patient, and runs the requests that
 * ask somebody to look after one. A save first searches the known people, so that the same person
 * isn't entered twice; then it refuses, updates the match or adds a new contact. What a contact is
 * to a patient is read through tieTo and written through tie, because one contact can serve
 * several patients. Requests sit in world.linkRequests, and the mailed link carries a hash of the
 * address it went to, so a changed address calls for a new mail.
 */
import { createHash } from 'node:crypto';

import { AppConstants } from '../../../src/app/core/constants/app-constants';
import type {
  NotificationEmailReply,
  VirtualUserReply,
} from '../../../src/app/user-enrolment/enrolment.records';
import { fieldsOf, textOf } from '../../server/incoming';
import { Refusal } from '../../server/route';
import { addContact, added } from '../../world/builders';
import { addressFields, emailOf } from '../../world/mailbox';
import {
  contactsOf,
  hasAccount,
  isPatient,
  tieTo,
  type Contact,
  type Person,
} from '../../world/people';
import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import { mailLink } from '../links/mail-link';
import { requirePatient } from '../rights';
import { followPhone } from '../visits/phones';
import { hasName, isSameText, mobileOf, namesOf, optedOutOf, type Fields } from './fields';
import { recordsOf } from './known-people';
import { requireRight } from './rights';
import { nameNeeded, tellOfNewName, wouldLoseName } from './sign-in-names';

const { statusSuccess, statusFailure } = AppConstants;

/**
 * A declined or inactive contact still counts as one; only the status 'deleted' ends that. The
 * type guard lets callers read person.contact without a further check.
 */
function isContact(person: Person | undefined): person is Contact {
  return !!person?.contact && person.contact.status !== 'deleted';
}

/** Whoever enters a known contact once more doesn't see what is stored, so nothing is emptied. */
function detailsOf(fields: Fields, before?: Contact, isEdit = false): Partial<Person> {
  const email = textOf(fields['email']);
  const mobile = mobileOf(fields['countryCode'], fields['mobile']);
  // An empty address is ignored when a known contact is entered again. In an edit it clears the
  // stored one, except for somebody with an account.
  const keepsEmail = before && !email && (hasAccount(before) || !isEdit);
  const keepsMobile = before && !isEdit && !mobile;
  // Spreading false adds nothing, so a kept address or number is absent from the result and
  // Object.assign in keep leaves the stored value alone. An undefined value in its place would
  // overwrite it.
  return {
    ...namesOf(fields['firstName'], fields['lastName']),
    ...(!keepsEmail && (before ? addressFields(before, email) : { username: email })),
    ...(!keepsMobile && { mobile, countryIsoCode: textOf(fields['countryIsoCode']) }),
    optedOutOf: optedOutOf(fields, before?.optedOutOf),
  };
}

/** Says what the contact is to this patient. For others they stay what they are. */
export function tie(
  contact: Contact,
  patient: Person,
  { relation, status }: ReturnType<typeof tieTo>,
): void {
  // Without a patient list this is undefined, and the relation then goes under the patient's id
  // like that of a shared contact.
  const isOnlyPatient = contact.patientIds?.every((id) => id === patient.id);
  const { externalId, to } = contact.contact;
  // With a single patient the relation sits at the top and older entries in "to" are dropped. With
  // patients 61 and 103, a tie for 61 replaces only to[61], so 103 keeps seeing the same relation
  // and status.
  contact.contact = isOnlyPatient
    ? { externalId, relation, status }
    : { ...contact.contact, to: { ...to, [patient.id]: { relation, status } } };
}

/** Relatives belong where their patients do, or nurses of a former site would still write to them. */
export function placeWithPatients(world: World, relative: Person): void {
  const patients = world.people.filter(({ id }) => relative.patientIds?.includes(id));
  const siteIds = patients.flatMap((patient) => patient.siteIds);
  // Replaces the sites instead of adding to them: patients at sites [12] and [9] give [12, 9],
  // whatever stood there before. Somebody with no patient left keeps the sites they had.
  if (siteIds.length) relative.siteIds = [...new Set(siteIds)];
}

/**
 * Only adds, in contrast to placeWithPatients. The sets make a second call for the same patient
 * harmless.
 */
export function link(contact: Person, patient: Person): void {
  contact.patientIds = [...new Set([...(contact.patientIds ?? []), patient.id])];
  contact.siteIds = [...new Set([...contact.siteIds, ...patient.siteIds])];
}

/**
 * Without a known contact it adds one that has no account. Otherwise it changes the stored object
 * in place, so callers who need a former value have to read it first.
 */
function keep(
  world: World,
  patient: Person,
  fields: Fields,
  known?: Contact,
  isEdit = false,
): Contact {
  const relation = textOf(fields['relation']);
  const externalId = textOf(fields['ESIValue']);
  if (!known) {
    const contact = { relation, externalId, status: 'active' } as const;
    const details = { ...detailsOf(fields), contact, account: 'none' } as const;
    return addContact(world, [patient], details) as Contact;
  }
  // Has to be read before link adds the patient, or a contact new to this patient would pass for a
  // listed one. Such a contact starts as active with no relation.
  const isListed = known.patientIds?.includes(patient.id);
  const before = isListed ? tieTo(known, patient) : { relation: '', status: 'active' as const };
  const details = detailsOf(fields, known, isEdit);
  // Runs before Object.assign, while the stored contact still holds the former number and the
  // merged copy holds the new one.
  followPhone(world, known, { ...known, ...details });
  Object.assign(known, details);
  // An empty external id clears the stored one only in an edit.
  if (externalId || isEdit) known.contact = { ...known.contact, externalId };
  link(known, patient);
  // Follows link, because tie looks at the patient list to see whether this patient is the only
  // one. The status is carried over, so saving details doesn't reactivate a declined contact.
  tie(known, patient, { ...before, relation: isEdit ? relation : relation || before.relation });
  return known;
}

const nameTaken = 'This email address belongs to somebody else.';

/** The person whom the request describes, as a contact where they are one. */
function findKnown(world: World, fields: Fields): Person | undefined {
  const who = { firstName: fields['firstName'], lastName: fields['lastName'] };
  const mobile = mobileOf(fields['countryCode'], fields['mobile']);
  const records = recordsOf(world, who, { addresses: [fields['email']], mobile });
  // Several records can match; a contact that isn't deleted goes before a patient or colleague,
  // and undefined means that nobody matched.
  return records.find(isContact) ?? records[0];
}

/** A deleted contact gives up their user name, so that they can be entered again. */
function ownerOf(world: World, userName: unknown): Person | undefined {
  // The lookup has a side effect: a deleted owner loses the name at once, even if the save is
  // refused afterwards.
  const owner = world.ownerOf(userName);
  if (owner?.contact?.status !== 'deleted') return owner;
  owner.username = '';
  return undefined;
}

/** Why somebody who is known can't become a contact in this way. */
function refusalOf(known: Person): { status: number; error: string } {
  const name = displayName(known);
  // Callers come here only with somebody who is no contact or who has an account, so a contact at
  // this point is one with an account.
  const error = isContact(known)
    ? `${name} has an account. Please invite them as a contact, so that they can agree.`
    : `${name} is a ${isPatient(known) ? 'patient' : 'user'} here, and can't be added as a contact.`;
  return { status: statusFailure, error };
}

/**
 * The name alone isn't enough: the relation to this very patient has to agree as well, with no
 * regard to address or number.
 */
function isTwin(contact: Contact, patient: Person, fields: Fields): boolean {
  return (
    hasName(contact, fields['firstName'], fields['lastName']) &&
    isSameText(tieTo(contact, patient).relation, fields['relation'])
  );
}

/** The contact that comes with a patient's save. A listed one may come without their id. */
export function bringContact(world: World, patient: Person, fields: Fields): VirtualUserReply {
  const known = findKnown(world, fields);
  const id = textOf(fields['ESIValue']);
  const contacts = contactsOf(world.people, patient);
  // The id decides first; a missing one becomes NaN, which equals no id. The check that the
  // external id isn't empty keeps two contacts without one from being taken for each other.
  const listed =
    contacts.find((one) => one.id === Number(fields['contactId'])) ??
    contacts.find(
      (one) =>
        one === known || isTwin(one, patient, fields) || (id && one.contact.externalId === id),
    );
  const rowOf = (contact: Contact) => {
    const { id: contactId, firstName: firstname, lastName: lastname } = contact;
    return [{ contactId, firstname, lastname, relation: tieTo(contact, patient).relation }];
  };
  // Somebody with an account isn't changed through a patient's save. The reply names the listed
  // contact instead.
  if (listed && hasAccount(listed)) {
    return { status: statusFailure, alternateUserExists: true, alternateContacts: rowOf(listed) };
  }
  const owner = ownerOf(world, fields['userId']);
  if (owner && owner !== known) return { status: statusFailure, error: nameTaken };
  // A listed contact goes before a match found elsewhere. With neither, keep adds a new one.
  const kept = listed ?? known;
  if (kept && (!isContact(kept) || hasAccount(kept))) return refusalOf(kept);
  return { alternateContacts: rowOf(keep(world, patient, fields, kept)) };
}

/** The add page's save of a new or an edited contact. */
export function saveContact(world: World, user: Person, fields: Fields) {
  requireRight(user, 'add', 'patient');
  const patient = requirePatient(world, user, fields['patientId']);
  const listed = contactsOf(world.people, patient);
  const edited = listed.find(({ id }) => id === Number(fields['contactId']));
  // An id that isn't among this patient's contacts ends here; otherwise the save would go on as if
  // a new contact were meant.
  if (fields['contactId'] && !edited) throw new Refusal(404, 'There is no such contact.');

  const known = findKnown(world, fields);
  // The edited contact is left out, since it would usually match itself.
  if (listed.some((one) => one !== edited && (one === known || isTwin(one, patient, fields)))) {
    return { status: statusFailure, alternateUserExists: true };
  }
  if (edited) {
    if (wouldLoseName(edited, fields['email'])) return { status: statusFailure, error: nameNeeded };
    // Taken before keep, which writes the new details onto this same object.
    const { username } = edited;
    const email = textOf(fields['email']);
    const owner =
      hasAccount(edited) && email && ownerOf(world, addressFields(edited, email).username);
    if (owner && owner !== edited) return { status: statusFailure, error: nameTaken };
    // Taken before the save and compared after it. Only a real change of address mails the open
    // requests again; a change of capitals gives the same mark.
    const address = addressMark(edited);
    keep(world, patient, fields, edited, true);
    tellOfNewName(world, edited, username);
    if (addressMark(edited) !== address) repeatRequests(world, user, edited);
    return { status: statusSuccess, contactId: edited.id };
  }
  // One virtual contact may look after several patients; an enrolled one has to be asked.
  if (known && (!isContact(known) || hasAccount(known))) return refusalOf(known);
  return { status: statusSuccess, contactId: keep(world, patient, fields, known).id };
}

export function insertRelation(world: World, user: Person, fields: Fields) {
  requireRight(user, 'invite', 'patient');
  const patient = requirePatient(world, user, fields['patientId']);
  const contact = world.people.find(({ id }) => id === Number(fields['contactId']));
  if (!contact?.contact || contact.branchId) throw new Refusal(404, 'There is no such contact.');
  if (contact.patientIds?.includes(patient.id)) {
    return { status: statusFailure, alternateUserExists: true };
  }
  // Stores the request but sends no mail and doesn't link the two yet. The mail goes out through
  // sendNotification.
  openLinkRequest(world, user, patient, contact, textOf(fields['relation']));
  return { status: statusSuccess };
}

/**
 * A rejected request doesn't count, so the same contact can be asked again.
 */
function pendingRequest(world: World, patientId: number, contactId: number) {
  return world.linkRequests.find(
    (one) => one.patientId === patientId && one.contactId === contactId && one.status === 'pending',
  );
}

/** Whoever reads the mail at a mistyped address must not accept in the contact's place. */
export function addressMark(person: Person): string {
  return createHash('sha256')
    .update((emailOf(person) || (person.mobile ?? '')).toLowerCase())
    .digest('hex');
}

/** Somebody whom the patient doesn't want any more can't accept either. */
export function withdrawRequest(world: World, { id: patientId }: Person, contact: Person): void {
  // With no open request this is undefined, and the filter keeps the whole list.
  const request = pendingRequest(world, patientId, contact.id);
  world.linkRequests = world.linkRequests.filter((one) => one !== request);
}

/** Those that went to the contact's former address. */
function repeatRequests(world: World, user: Person, contact: Person): void {
  // Mailing while walking the list is fine here: the request is still pending, so openLinkRequest
  // returns early and adds nothing to it.
  for (const { patientId, contactId, status } of world.linkRequests) {
    if (contactId !== contact.id || status !== 'pending') continue;
    askToLookAfter(world, user, world.person(patientId), contact);
  }
}

function openLinkRequest(
  world: World,
  user: Person,
  { id: patientId }: Person,
  contact: Person,
  relation = '',
) {
  // Keeps one open request for a patient and contact. Asking again only repeats the mail.
  if (pendingRequest(world, patientId, contact.id)) return;
  const isListed = isContact(contact) && contact.patientIds?.includes(patientId);
  added(world.linkRequests, {
    patientId,
    contactId: contact.id,
    relation: relation || (isListed ? tieTo(contact, { id: patientId }).relation : ''),
    askedBy: user.id,
    status: 'pending',
  });
}

export function askToLookAfter(
  world: World,
  user: Person,
  patient: Person,
  contact: Person,
  relation?: string,
): void {
  // The request comes before the mail, so the link never goes out without an open request behind
  // it.
  openLinkRequest(world, user, patient, contact, relation);
  mailLink(world, contact, {
    flow: 'user-consent',
    itemId: patient.id,
    address: addressMark(contact),
    subject: `Will you be a contact of ${patient.firstName}?`,
    text: `${world.tenant.name} asks you to be a contact of ${displayName(patient)}`,
  });
}

export function sendNotification(world: World, user: Person, body: Fields): NotificationEmailReply {
  const data = fieldsOf(body['data']);
  // Ids may arrive as text, while pendingRequest compares strictly. A missing one becomes NaN and
  // matches nothing.
  const [patientId, contactId] = [Number(data['patientId']), Number(data['recipientId'])];
  const request = pendingRequest(world, patientId, contactId);
  const sent = { success: true, data: { status: { statusCode: 0 }, enrollUserId: contactId } };
  const refused = (message: string) => ({ success: false, status: { message } });

  if (body['action'] === 'reject') {
    if (user.id !== contactId) throw new Refusal(403, 'Only who was asked can decline.');
    if (!request) return refused('This request is no longer open.');
    request.status = 'rejected';
    const patient = world.person(patientId);
    // A listed contact who declines stays in the list, marked as declined for this patient only.
    if (isContact(user) && user.patientIds?.includes(patientId)) {
      tie(user, patient, { ...tieTo(user, patient), status: 'declined' });
    }
    const text = `${displayName(user)} does not want to be a contact of ${displayName(patient)}.`;
    world.mailbox.notify(world.person(request.askedBy), 'A contact has declined', text);
    return sent;
  }
  requireRight(user, 'invite', 'patient');
  const patient = requirePatient(world, user, patientId);
  const contact = world.people.find(({ id }) => id === contactId);
  // An open request or an existing link is needed, so that not just any contact can be sent mail
  // about this patient.
  if (!contact?.contact || !(request || contact.patientIds?.includes(patientId))) {
    return refused('This is no contact of the patient.');
  }
  askToLookAfter(world, user, patient, contact);
  return sent;
}
