/*
 * Searches the people of the world for a user and returns them as rows, a page at a time. The
 * route lets findUsers filter and sort, then spreads each caregiver over the patients they were
 * found by, cuts out the page, and only then builds the rows. Access rules and query filters are
 * applied together, so a person has to pass both. The row builders share the contact fields, which
 * say whether somebody can be reached but not how.
 */
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../src/app/core/constants/app-constants';
import type { AlternateContactRow, UserRow } from '../../src/app/core/people/user-row';
import type { Area } from '../area';
import { idsIn } from '../server/incoming';
import { emailOf } from '../world/mailbox';
import { mayReadPatient } from '../world/patient-access';
import { actsFor, contactsOf, hasAccount, relationTo, type Person } from '../world/people';
import { displayName } from '../world/user-record';
import type { World } from '../world/world';
import { formSearchedFor, isFormRecipient, linkFields } from './form-center/recipient-rows';
import { pdgInfo } from './new-chat/groups';

type Query = Record<string, string | undefined>;

const { offset: usersPerPage, patientGroupId, staffGroupId } = AppConstants;

export const userSearch: Area = {
  routes: [
    {
      method: 'GET',
      endpoint: ApiEndpoints.getUsersByTenantRole,
      answer: ({ user, query }, { world }) => {
        // Caregivers are spread out before the page is cut, so one with two matching patients
        // takes two places, and a page never grows beyond its size. One without a matching patient
        // whom the user may read drops out here.
        const found = findUsers(world, user, query).flatMap((person) =>
          patientsMeant(world, user, person, query['searchKeyword']).map((patient) => ({
            person,
            patient,
          })),
        );
        // Rows are built for the page alone. The later spreads win, so the alternate contacts from
        // formRecipientFields replace those from userRow.
        return pageOf(found, query).map(({ person, patient }) => ({
          ...userRow(world, person, patient),
          ...(formSearchedFor(world, query) && formRecipientFields(world, person)),
          ...(query['includePDGInfo'] === 'true' && pdgInfo(world, user, patient ?? person)),
        }));
      },
    },
  ],
};

/** Everybody whom the user may see and the query asks for, by name. */
export function findUsers(world: World, user: Person, query: Query): Person[] {
  return (
    world.people
      .filter(
        (person) => mayFind(user, person) && String(person.id) !== query['excludeLogginedUser'],
      )
      .filter((person) => isListed(person, query) && hasRole(person, query))
      .filter((person) => isFormRecipient(world, user, person, query))
      .filter((person) => isAtSites(person, query))
      // A caregiver is found by the patient's name too.
      .filter((person) =>
        matchesKeyword([person, ...patientsOf(world, person)], query.searchKeyword),
      )
      .sort((a, b) => displayName(a).localeCompare(displayName(b)) || a.id - b.id)
  );
}

/**
 * Pages count from 0; a missing, negative or unreadable pageCount gives the first. With twenty a
 * page, "2" starts at row 40, so 45 rows leave five there. A page past the end is empty.
 */
export function pageOf<Row>(rows: Row[], query: Query): Row[] {
  const start = Math.max(Number(query['pageCount']) || 0, 0) * usersPerPage;
  return rows.slice(start, start + usersPerPage);
}

/**
 * What goes to a caregiver is about one of their patients, so they are listed once for each whom the
 * search has found them by. Everybody else stands for nobody.
 */
export function patientsMeant(
  world: World,
  user: Person,
  person: Person,
  keyword?: string,
): (Person | undefined)[] {
  if (!person.patientIds) return [undefined];
  return patientsOf(world, person).filter(
    (patient) => mayReadPatient(user, patient) && matchesKeyword([person, patient], keyword),
  );
}

/** Colleagues are found across sites; patients only at one's own, and never by other patients. */
export function mayFind(user: Person, person: Person): boolean {
  const sharesSite = person.siteIds.some((id) => user.siteIds.includes(id));
  // For a patient this settles it: nobody outside the staff group is found, not even at a shared
  // site.
  if (user.group === patientGroupId) return sharesSite && person.group === staffGroupId;
  return sharesSite || person.group !== patientGroupId;
}

/** Alternate contacts come with their patient; a linked branch has a search of its own. */
function isListed(person: Person, query: Query): boolean {
  if (person.contact || person.branchId) return false;
  // People without an account are left out unless the query asks for them; the status below
  // applies only to those who have one.
  if (!hasAccount(person)) return query['needVirtualPatients'] === 'true';
  return person.account === 'active' || person.account === 'pending';
}

/** `roleId` names a kind of user, which every role of the clinic belongs to. */
function hasRole(person: Person, query: Query): boolean {
  // A form may go to anybody; its `roleId` is the sender's own.
  if (query['formRecipients'] === AppConstants.formRecipients) return true;
  // This filter comes before roleId, so with it both roleId and excludeRoleId have no effect.
  if (query['optionShow'] === AppConstants.userTypes.staff) return person.group === staffGroupId;
  // A missing roleId becomes NaN, which equals no group: nobody is found then, or with
  // excludeRoleId everybody passes.
  const isOfKind = person.group === Number(query['roleId']);
  return query['excludeRoleId'] === 'true' ? !isOfKind : isOfKind;
}

/**
 * No sites in the query means no limit, and otherwise one site in common is enough. It only
 * narrows what mayFind has let through, so asking for a foreign site does not open up its
 * patients.
 */
function isAtSites(person: Person, query: Query): boolean {
  const sites = idsIn(query['siteIds']);
  return !sites.length || person.siteIds.some((id) => sites.includes(id));
}

/** Whether all words of a search are in what the row says of these people. */
function matchesKeyword(people: readonly Person[], keyword = ''): boolean {
  // Names, birth dates and record numbers of all these people form one text, so the words of a
  // search may come in any order and be spread over a caregiver and a patient.
  const known = people
    .flatMap((one) => [displayName(one), one.dateOfBirth ?? '', one.mrn ?? ''])
    .join(' ')
    .toLowerCase();
  // "whitlock, GEO" becomes "whitlock" and "geo", which may each match part of a word. An empty
  // search gives one empty word, which every text includes, so it lets everybody through.
  const words = keyword.toLowerCase().split(/[\s,]+/);
  return words.every((word) => known.includes(word));
}

/**
 * Gives an empty list for anybody without patientIds, and otherwise keeps their order, on which
 * the default patient in userRow depends.
 */
function patientsOf(world: World, person: Person): Person[] {
  return (person.patientIds ?? []).map((id) => world.person(id));
}

/**
 * An undefined patient falls back to the person's first one. Somebody who has no patients gets no
 * caregiver fields at all.
 */
export function userRow(
  world: World,
  person: Person,
  patient: Person | undefined = patientsOf(world, person)[0],
): UserRow {
  // The agency fields are filled only if the person's partner is a nursing agency; any other
  // partner leaves them empty.
  const agency = world.partners.find((one) => one.id === person.partnerId && one.isNursingAgency);
  return {
    userId: String(person.id),
    userid: String(person.id),
    displayname: displayName(person),
    firstname: person.firstName,
    lastname: person.lastName,
    dob: person.dateOfBirth ?? '',
    IdentityValue: person.mrn ?? '',
    roleId: String(person.roleId),
    role: person.roleName,
    naTags: agency ? String(agency.id) : '',
    naTagNames: agency?.name ?? '',
    tenantId: world.tenant.id,
    tenantName: world.tenant.name,
    siteName: world.sites.find(({ id }) => id === person.siteIds[0])?.name ?? '',
    oooInfo: person.outOfOffice ?? null,
    alternateContacts: alternateContactRows(world, person),
    ...contactFields(person),
    ...(patient && {
      caregiver_userid: String(patient.id),
      caregiver_displayname: displayName(patient),
      caregiver_dob: patient.dateOfBirth ?? '',
      caregiverIdentityValue: patient.mrn ?? '',
    }),
  };
}

/**
 * Being linked to the patient is not enough: actsFor has to agree too. An inactive contact, for
 * example, gets no row.
 */
function alternateContactRows(world: World, patient: Person): AlternateContactRow[] {
  return contactsOf(world.people, patient)
    .filter((person) => actsFor(person, patient))
    .map((person) => ({
      userId: String(person.id),
      contactId: String(person.id),
      patientId: String(patient.id),
      displayName: displayName(person),
      relation: relationTo(person, patient),
      roleName: person.roleName,
      tenantRoleId: person.roleId,
      ...contactFields(person),
    }));
}

/**
 * Each contact's row is turned back into a person by its id, because linkFields works on people.
 * The patient's name, birth date and number are repeated in every row.
 */
function formRecipientFields(world: World, person: Person) {
  return {
    ...linkFields(person),
    alternateContacts: alternateContactRows(world, person).map((row) => ({
      ...row,
      ...linkFields(world.person(Number(row.userId))),
      patientDisplayName: displayName(person),
      patientDobFormatted: person.dateOfBirth,
      patientMrn: person.mrn,
    })),
  };
}

/** Whether somebody can be reached; never the address or the number itself. */
export function contactFields(person: Person) {
  const [hasValidEmail, hasValidMobile] = [Boolean(emailOf(person)), Boolean(person.mobile)];
  // Despite its name, password only says whether there is an account. A person without a list of
  // opt-outs counts as not opted out.
  return {
    password: hasAccount(person),
    passwordStatus: hasAccount(person),
    isVirtual: !hasAccount(person),
    hasAnyContactMethod: hasValidEmail || hasValidMobile,
    hasValidEmail,
    hasValidMobile,
    emailOptedOut: person.optedOutOf?.includes('email') ?? false,
    smsOptedOut: person.optedOutOf?.includes('sms') ?? false,
  };
}
