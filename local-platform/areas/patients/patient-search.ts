/*
 * Answers staff questions about patients on a single POST route: a search by words, or a check
 * before somebody is invited. The route first requires staff, then picks the operation from the
 * body and hands it the world, the user and the raw fields. A search narrows the people by kind,
 * reach and words, sorts them, cuts out one page and turns that page into the records clients
 * expect. It reads the world and changes nothing in it.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import type { PatientRecord } from '../../../src/app/patients/search/patient-search.records';
import type { Area } from '../../area';
import { fieldsOf, idsIn } from '../../server/incoming';
import { Refusal } from '../../server/route';
import { instantText } from '../../world/clock';
import { emailOf } from '../../world/mailbox';
import { mayReadPatient } from '../../world/patient-access';
import {
  caregiversOf,
  contactsOf,
  hasAccount,
  isCaregiver,
  isPatient,
  phoneOf,
  tieTo,
  type AccountState,
  type Person,
} from '../../world/people';
import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import { checkBeforeInviting } from '../enrolment/user-checks';
import { requireStaff } from '../rights';
import { contactStatusCodes } from './alternate-contacts';

/**
 * The shared signature lets the search and the imported check sit in one map. The fields arrive
 * unchecked, so each operation has to convert what it reads.
 */
type Operation = (world: World, user: Person, fields: Record<string, unknown>) => unknown;

/** One endpoint serves several questions about patients, told apart by `operation`. */
const operations = new Map<unknown, Operation>([
  [AppConstants.operationSearch, search],
  [AppConstants.associatedPatientSearch, search],
  [AppConstants.operationCheck, checkBeforeInviting],
  [AppConstants.mrnChecking, checkBeforeInviting],
]);

export const patientSearch: Area = {
  routes: [
    {
      method: 'POST',
      endpoint: ApiEndpoints.checkPatientForCaregiverDocument,
      answer: ({ user, body }, { world }) => {
        // Rights come before the operation, so a patient gets 403 whatever the body asks.
        requireStaff(user, 'Only staff can search for patients.');
        const fields = fieldsOf(body);
        const operation = operations.get(fields['operation']);
        // A missing operation ends here too, since the map has no entry for undefined.
        if (!operation) throw new Refusal(422, 'There is no such operation.');
        return operation(world, user, fields);
      },
    },
  ],
};

function search(world: World, user: Person, fields: Record<string, unknown>) {
  // "Zebra, bea" becomes "zebra" and "bea", and both must occur, in either order and in any
  // searched field. Without a text the one word left is empty, which every text contains, so
  // everybody in reach is found.
  const words = String(fields['searchText'] ?? '')
    .toLowerCase()
    .split(/[\s,]+/);
  // An empty list means no limit by site. The search spec passes "0" for this.
  const siteIds = idsIn(fields['siteIds']);
  // Linked branches are searched so that nobody is added twice; the clinic's sites say nothing there.
  const isInReach = (person: Person) =>
    person.branchId
      ? user.group === AppConstants.staffGroupId
      : mayReadPatient(user, person) &&
        (!siteIds.length || person.siteIds.some((id) => siteIds.includes(id)));
  // The id breaks ties between people of the same name. This keeps the order fixed from call to
  // call, so nobody is repeated or skipped between pages while the people stay the same. The
  // filters make new arrays, so the sort does not reorder world.people.
  const found = world.people
    .filter((person) => (isPatient(person) || isCaregiver(person)) && isInReach(person))
    .filter((person) => words.every((word) => searchedText(person).includes(word)))
    .sort(
      (a, b) =>
        a.lastName.localeCompare(b.lastName) ||
        a.firstName.localeCompare(b.firstName) ||
        a.id - b.id,
    );
  // Missing or non-numeric text falls back to 0 here and to the default limit below, which also
  // replaces a limit of 0. An offset of 40 with a limit of 20 gives the matches at positions 40 to
  // 59.
  const offset = Number(fields['offset']) || 0;
  const limit = Number(fields['limit']) || AppConstants.defaultLimit;
  // Records are built after the cut, as each one looks through branches, sites, caregivers and
  // contacts.
  return { data: found.slice(offset, offset + limit).map((one) => patientRecord(world, one)) };
}

function searchedText(person: Person): string {
  const { username, email, mrn, dateOfBirth, mobile } = person;
  // An absent field joins as nothing. The spaces keep a search word, which has none itself, from
  // matching across the end of one field and the start of the next.
  return [displayName(person), username, email, mrn, dateOfBirth, mobile].join(' ').toLowerCase();
}

/**
 * People who are active and those without an account share code 1, so the status alone does not
 * tell them apart. The record's user and passwordStatus do.
 */
const statusCodes: Readonly<Record<AccountState, keyof typeof AppConstants.userStatus>> = {
  active: 1,
  none: 1,
  disabled: 2,
  pending: 3,
  discharged: 5,
};

/**
 * Flattens a person and what is tied to them into the client's format, where many numbers and
 * flags travel as text. The birth date becomes "1950-03-07" from "03/07/1950", without the time
 * that the hub adds.
 */
function patientRecord(world: World, person: Person): PatientRecord {
  // A person without a linked branch belongs to the clinic itself. The branch also names the site
  // when none of the person's site ids is known.
  const branch = world.linkedBranches.find(({ id }) => id === person.branchId) ?? world.tenant;
  const sites = world.sites.filter(({ id }) => person.siteIds.includes(id));
  const { countryCode, mobile } = phoneOf(person);
  return {
    userid: String(person.id),
    tenantid: branch.id,
    tenantName: branch.name,
    tenantKey: branch.key,
    grp: String(person.group),
    firstname: person.firstName,
    lastname: person.lastName,
    displayname: displayName(person),
    dob: person.dateOfBirth?.replace(/^(\d+)\/(\d+)\/(\d+)$/, '$3-$1-$2') ?? '',
    email: emailOf(person),
    // Clients show and change this as the address.
    username: emailOf(person) || person.username,
    userName: person.username,
    country_code: countryCode,
    countryIsoCode: person.countryIsoCode,
    mobile,
    zip: person.zip ?? '',
    gender: person.gender,
    mrn: person.mrn ?? '',
    IdentityValue: person.mrn ?? '',
    siteIds: person.siteIds.join(','),
    siteName: sites.map(({ name }) => name).join(', ') || branch.name,
    user: hasAccount(person) ? AppConstants.realUser : AppConstants.virtualUser,
    password: hasAccount(person),
    passwordStatus: String(hasAccount(person)),
    isCaregiver: isCaregiver(person),
    isRelative: !!person.contact,
    caregiver: caregiversOf(world.people, person).map(({ account }) => ({
      caregiver_status: String(statusCodes[account]),
    })),
    alternateContacts: contactsOf(world.people, person).map((contact) => ({
      status: String(contactStatusCodes[tieTo(contact, person).status]),
    })),
    relation_type_id: isCaregiver(person) ? AppConstants.relation_type : '',
    registration_type: person.registrationType ?? '',
    status: String(statusCodes[person.account]),
    last_login: person.lastLoginAt ?? null,
    created_at: person.createdAt ? instantText(person.createdAt) : null,
    createdOn: person.createdAt ?? null,
    userTags: person.userTagIds?.join(',') ?? '',
    userRole: person.roleName,
  };
}
