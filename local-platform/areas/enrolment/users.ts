/*
 * Adds, updates, signs up and deletes people on behalf of a signed-in user. A request to create
 * somebody may turn out to mean an entry that is being corrected or a record that is here already,
 * so both are looked up before a new person is made. Refusals come before the stored person is
 * touched: the fields to change are first worked out as a separate object and merged at the end.
 * Sign-up with a password translates its field names and then shares the same lookups and change
 * rules. Deletion works on accounts at linked branches.
 */
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import type {
  InviteTab,
  SignUpReply,
  VirtualUserReply,
} from '../../../src/app/user-enrolment/enrolment.records';
import { fieldsOf, idsIn, textOf } from '../../server/incoming';
import { Refusal } from '../../server/route';
import { added } from '../../world/builders';
import { nowInSeconds } from '../../world/clock';
import { addressFields, emailOf } from '../../world/mailbox';
import { mayReadPatient } from '../../world/patient-access';
import {
  hasAccount,
  isPatient,
  partner,
  patient,
  staff,
  virtual,
  type Person,
} from '../../world/people';
import type { World } from '../../world/world';
import { requirePatient, requireStaff } from '../rights';
import { followPhone } from '../visits/phones';
import { bringContact, placeWithPatients } from './contacts';
import {
  birthDateOf,
  hasName,
  isSameText,
  mobileOf,
  namesOf,
  optedOutOf,
  type Fields,
} from './fields';
import { actsForOthers, recordsOf } from './known-people';
import { allowedSites, kindOfPerson, kindOfType, requireRight } from './rights';
import { nameNeeded, tellOfNewName, wouldLoseName } from './sign-in-names';
import { branchOf, holderOfId, namesakes } from './user-checks';

const { statusSuccess, statusFailure, duplicateUserRegType } = AppConstants;

const idTaken = 'This MRN or staff ID belongs to somebody else.';
const nameTaken = 'This email address belongs to somebody else.';
const isHere = 'This person is here already. Nobody was added.';
const makers = { patient, staff, partner };

export function createUser(world: World, user: Person, fields: Fields): VirtualUserReply {
  const kind = kindOfType(fields['userType']);
  const isQuickForm = kind === 'patient' && ['form', 'document'].includes(textOf(fields['page']));
  const [contact] = Array.isArray(fields['alternateContacts']) ? fields['alternateContacts'] : [];
  // Entering a patient from a form or document page takes no more than being staff, as long as no
  // stored patient is named and no contact comes along. Otherwise the right to add or to invite
  // this kind of person is required.
  if (isQuickForm && !fields['virtualPatientId'] && !contact) requireStaff(user);
  else requireRight(user, fields['source'] === AppConstants.addUserSource ? 'add' : 'invite', kind);

  // Parsed once, for two uses: finding a known person, and as the `dateOfBirth` field that
  // changesOf stores when `dob` was sent. The user checks parse with 'dmy' instead, so the two
  // requests don't share a date format.
  const dateOfBirth = birthDateOf(fields['dob'], 'mdy', 'MMMDYYYY');
  const edited = findEntered(world, user, kind, fields);
  const known = edited ?? findKnown(world, fields, dateOfBirth);
  // Compares object identity with the person found above. When nobody is known, whoever holds the
  // id or name counts as somebody else.
  const isAnother = (holder?: Person) => !!holder && holder !== known;
  if (isAnother(holderOfId(world, fields['mrn']))) return { status: statusFailure, error: idTaken };
  // Most accounts sign in with their address, so nobody else's account may have it.
  const address = textOf(fields['email']);
  const isRenamed = !!address && !!edited && hasAccount(edited);
  // A user name that was sent goes first. Otherwise an edited account is tested under the user
  // name that its new address would give it.
  const userName = fields['userId'] || (isRenamed && addressFields(edited, address).username);
  if (isAnother(world.ownerOf(userName))) return { status: statusFailure, error: nameTaken };

  if (edited && wouldLoseName(edited, fields['email'])) {
    return { status: statusFailure, error: nameNeeded };
  }

  // True for a record that was found but not named for editing. Such a person is reported back,
  // and their fields stay as they are unless this is an enrolment invitation.
  const already = !!known && !edited;
  const person = known ?? virtual(newPerson(world, kind, fields));
  // A contact's invitation only names the patient.
  const isInvited =
    isEnrolment(fields) &&
    fields['userId'] !== undefined &&
    kindOfPerson(person) === kind &&
    !hasAccount(person);
  // An empty object leaves the known record untouched. Otherwise the parsed birth date goes along,
  // because changesOf doesn't parse `dob` itself.
  const changes =
    already && !isInvited ? {} : changesOf(world, user, person, { ...fields, dateOfBirth });
  // A copy, so that the stored person still holds the old values while the contact is checked and
  // old and new are compared below.
  const saved = { ...person, ...changes };
  const isUsable = isPatient(saved) && mayReadPatient(user, saved);

  // The contact first: when it is refused, nothing of the request is kept.
  if (contact && !isUsable) return { status: statusFailure };
  // The contact is handled with the patient's new values. Its reply is spread last into the
  // answer, so its fields win over those of the same name.
  const ofContact = contact ? bringContact(world, saved, fieldsOf(contact)) : {};
  if (ofContact.status === statusFailure) return ofContact;

  // Both calls compare the old person with the new one, so they have to come before Object.assign
  // overwrites the old values in place. The user name is kept in `before` for the same reason.
  endMisdirected(world, person, saved);
  followPhone(world, person, saved);
  const { username: before } = person;
  Object.assign(known ?? added(world.people, person), changes);
  tellOfNewName(world, person, before);
  // People linked to this patient are placed again, now that the patient's changes are stored.
  const relatives = world.people.filter(({ patientIds }) => patientIds?.includes(person.id));
  relatives.forEach((one) => placeWithPatients(world, one));
  return {
    status: statusSuccess,
    userId: person.id,
    ...(kind === 'patient' && { virtualPatientId: person.id }),
    ...(already && {
      already,
      message: isUsable ? AppConstants.messageHasGroup : AppConstants.messageNoGroup,
    }),
    ...ofContact,
  };
}

/** Whoever reads the mail at a mistyped address must not get the account. */
function endMisdirected(world: World, before: Person, { username, mobile }: Person): void {
  // An invitation stays if it is for somebody else, went somewhere other than the old address, or
  // went to an address that is still right. One with an email is judged by that alone, one without
  // by the mobile number: if the number changes from 555 to 556, an invitation sent to 555 goes
  // and one sent to 557 stays.
  world.invitations = world.invitations.filter(
    (one) =>
      one.virtualUserId !== before.id ||
      (one.email
        ? !isSameText(one.email, before.username) || isSameText(one.email, username)
        : one.mobile !== before.mobile || one.mobile === mobile),
  );
}

function findKnown(world: World, fields: Fields, dateOfBirth?: string): Person | undefined {
  const who = { firstName: fields['firstname'], lastName: fields['lastname'], dateOfBirth };
  const reach = {
    addresses: [fields['userId'], fields['email']],
    mobile: mobileOf(fields['countryCode'], fields['cell']),
  };
  // Hits from recordsOf come first and so take precedence. Namesakes are asked for only with a
  // birth date, because without one that lookup accepts partners by name alone.
  const found = [
    ...recordsOf(world, who, reach),
    ...(dateOfBirth ? namesakes(world, fields, dateOfBirth) : []),
  ];
  return found.find((one) => !actsForOthers(one));
}

/** Whose invitation has failed, or went to a wrong address: the new entry replaces the old one. */
function findEntered(world: World, user: Person, kind: InviteTab, fields: Fields) {
  const id = fields['virtualPatientId'];
  // An edited patient may have an account; the search below, for the other kinds, passes over
  // accounts.
  if (id && kind === 'patient') return requirePatient(world, user, id);
  const mobile = mobileOf(fields['countryCode'], fields['cell']);
  const invited = world.invitations.filter(({ invitedBy }) => invitedBy === user.id);
  // Colleagues have no date of birth. The same name, role and inviter have to tell.
  const isSameColleague = (one: Person) =>
    invited.some(({ virtualUserId }) => virtualUserId === one.id) &&
    hasName(one, fields['firstname'], fields['lastname']) &&
    one.roleId === Number(fields['tenantRoleId']) &&
    (!mobile || !one.mobile || one.mobile === mobile);
  // An id settles it if there is one. Without it, only an enrolment can match, and only a
  // colleague whom this user has invited. Mobile numbers rule a match out when both are present
  // and differ; a missing one on either side is no obstacle.
  return world.people.find(
    (one) =>
      kind !== 'patient' &&
      kindOfPerson(one) === kind &&
      !hasAccount(one) &&
      (id ? one.id === Number(id) : isEnrolment(fields) && isSameColleague(one)),
  );
}

/**
 * The source has to end in exactly "Enroll": the match is case-sensitive, and text after it, as in
 * "Enrollment", fails.
 */
function isEnrolment(fields: Fields): boolean {
  return /Enroll$/.test(textOf(fields['source']));
}

/**
 * The result is not in the world's list yet. The user name stays empty until the caller merges in
 * the changes, and an unknown role throws here.
 */
function newPerson(world: World, kind: InviteTab, fields: Fields): Person {
  const person = makers[kind]({
    id: world.nextId(),
    username: '',
    ...namesOf(fields['firstname'], fields['lastname']),
    siteIds: [],
    createdAt: nowInSeconds(),
    registrationType: isEnrolment(fields)
      ? duplicateUserRegType.enroll
      : duplicateUserRegType.userCenter,
  });
  return { ...person, ...roleOf(world, person, fields) };
}

function roleOf(world: World, person: Person, fields: Fields) {
  if (kindOfPerson(person) === 'patient') return {};
  const role = world.roles.find(({ id }) => id === Number(fields['tenantRoleId']));
  // Also catches a role that doesn't exist, and keeps a person from moving to a role of another
  // group.
  if (role?.group !== person.group) throw new Refusal(422, 'There is no such role.');
  const colleague = world.people.find((one) => one.roleId === role.id && hasAccount(one));
  // Taken from the first account with this role, or else from the person's own. The array is
  // copied, so a later change to one person's privileges doesn't reach the other.
  const privileges = [...(colleague ?? person).privileges];
  return { roleId: role.id, roleName: role.name, privileges };
}

/** Every field that is sent replaces the stored one, also when it is empty. */
function changesOf(world: World, user: Person, person: Person, fields: Fields): Partial<Person> {
  const has = (name: string) => fields[name] !== undefined;
  // Empty text becomes undefined, and Object.assign then clears the stored value. With `zipcode`
  // sent as '' the result has a `zip` key set to undefined; with no `zipcode` the key is missing
  // and the old zip survives.
  const optional = (name: string) => textOf(fields[name]) || undefined;
  // These are also the choices for the home site further down: a home site outside them is stored
  // as undefined.
  const siteIds = allowedSites(world, user, fields['siteIds'], person.siteIds);
  const tagIds = world.userTags.filter(({ group }) => group === person.group).map(({ id }) => id);
  // Tags that belong to another group are dropped without an error.
  const sentTags = idsIn(fields['tags']).filter((id) => tagIds.includes(id));
  // Only a patient's form shows the tags that are there.
  const keptTags = isEnrolment(fields) && !isPatient(person) ? (person.userTagIds ?? []) : [];
  // An account can't do without the name that it signs in with.
  const keepsName =
    !has('email') || (hasAccount(person) && person.username.includes('@') && !optional('email'));
  return {
    ...namesOf(fields['firstname'], fields['lastname']),
    ...roleOf(world, person, fields),
    siteIds,
    optedOutOf: optedOutOf(fields, person.optedOutOf),
    ...(!keepsName && addressFields(person, textOf(fields['email']))),
    ...(has('dob') && { dateOfBirth: optional('dateOfBirth') }),
    ...(has('cell') && {
      mobile: mobileOf(fields['countryCode'], fields['cell']),
      countryIsoCode: optional('countryIsoCode'),
    }),
    ...(has('zipcode') && { zip: optional('zipcode') }),
    ...(has('mrn') && { [isPatient(person) ? 'mrn' : 'staffId']: optional('mrn') }),
    ...(has('tags') && { userTagIds: [...new Set([...keptTags, ...sentTags])] }),
    ...(has('homeSiteId') && {
      homeSiteId: siteIds.find((id) => id === Number(fields['homeSiteId'])),
    }),
    ...(has('companyNursingAgency') && { organisation: optional('companyNursingAgency') }),
  };
}

/** A colleague with a password. The request names its fields in a way of its own. */
export function signUp(world: World, user: Person, fields: Fields): SignUpReply {
  requireRight(user, 'add', 'staff');
  if (fields['registrationToken'] !== world.tenant.config[ConfigKeys.token]) {
    throw new Refusal(403, 'This is not the registration token of the clinic.');
  }
  const username = textOf(fields['userId']);
  const password = String(fields['password'] ?? '');
  if (!username || !password) return { errorMessage: 'A user name and a password are needed.' };
  if (world.ownerOf(username)) return { errorMessage: nameTaken };
  if (holderOfId(world, fields['MRNumber'])) return { errorMessage: idTaken };
  // Gives the fields the names that findKnown, newPerson and changesOf read. `userId` passes
  // through unchanged, so findKnown searches by the user name as well as by the mail address.
  const renamed = {
    ...fields,
    email: fields['mail'],
    tenantRoleId: fields['tenantRole'],
    countryCode: fields['country_code'],
    cell: fields['mobile'],
    zipcode: fields['zip'],
    mrn: fields['MRNumber'],
  };
  // No birth date is passed, so a mere namesake doesn't stop the sign-up through the namesakes
  // lookup.
  if (findKnown(world, renamed)) return { errorMessage: isHere };

  const person = newPerson(world, 'staff', renamed);
  const changes = changesOf(world, user, person, renamed);
  // The address is stored separately only if it differs from the user name. Both come after the
  // changes in the spread below, so they replace what changesOf derived from the mail address.
  const email = isSameText(fields['mail'], username) ? undefined : textOf(fields['mail']);
  added(world.people, { ...person, ...changes, username, email, password });
  return {
    uid: person.id,
    tenantName: world.tenant.name,
    wpEnrollUrl: world.tenant.config[ConfigKeys.wpEnrollUrl] || undefined,
  };
}

/** Only to invite somebody of a linked branch here. This clinic's own records are never deleted. */
export function deleteUser(world: World, user: Person, fields: Fields): { status: number } {
  requireStaff(user);
  const person = world.people.find(({ id }) => id === Number(fields['userId']));
  if (!person) return { status: statusFailure };
  requireRight(user, 'invite', kindOfPerson(person));
  const branch = branchOf(world, person);
  // An unknown branch, this clinic itself and a person without an account are all refused.
  if (!branch || branch === world.tenant || !hasAccount(person)) {
    throw new Refusal(403, 'You may not delete this user.');
  }
  // The request has to repeat the user name or address, and the key of the branch, so that a wrong
  // id alone deletes nobody.
  const isMeant = [person.username, emailOf(person)].includes(textOf(fields['username']));
  if (!isMeant || fields['tenantKey'] !== branch.key) {
    return { status: statusFailure };
  }
  world.people = world.people.filter((one) => one !== person);
  return { status: statusSuccess };
}
