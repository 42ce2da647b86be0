/*
 * Finds people who are on record already, before somebody is added, invited or delegated to. Both
 * user checks share one search, by email address or else by name and birth date, and a separate
 * one by MRN or staff id; they differ in how they report the branch of the match. The staff check
 * has its own search order and answers with a status code. Nothing here changes the world, and the
 * code that saves users reuses the lookups by id, branch and name.
 */
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import type {
  DuplicateUser,
  StaffExistsReply,
  UserExistsReply,
} from '../../../src/app/user-enrolment/enrolment.records';
import { textOf } from '../../server/incoming';
import { emailOf } from '../../world/mailbox';
import { isInPatientGroup } from '../../world/patient-access';
import { caregiversOf, hasAccount, phoneOf, type Person } from '../../world/people';
import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import { birthDateOf, hasName, type Fields } from './fields';
import { actsForOthers, recordsOf } from './known-people';

/**
 * An id whose text is empty finds nobody, so people without an MRN or staff id don't count as
 * holders of the same one. The id is compared with both fields, whichever kind of person holds it.
 */
export function holderOfId(world: World, id: unknown): Person | undefined {
  const wanted = textOf(id);
  return world.people.find(({ mrn, staffId }) => wanted && [mrn, staffId].includes(wanted));
}

/**
 * A person without a branch id belongs to this clinic. A branch id that is not among the linked
 * ones gives undefined, which callers have to handle.
 */
export function branchOf(world: World, { branchId }: Person) {
  return branchId ? world.linkedBranches.find(({ id }) => id === branchId) : world.tenant;
}

export function namesakes(world: World, fields: Fields, dateOfBirth?: string): Person[] {
  return world.people.filter(
    (one) =>
      hasName(one, fields['firstname'], fields['lastname']) &&
      // Partners are checked by their name alone: they have no birth date.
      (dateOfBirth ? one.dateOfBirth === dateOfBirth : one.group === AppConstants.partnerGroupId),
  );
}

function identityOf({ firstname: firstName, lastname: lastName }: Record<string, unknown>) {
  return { firstName, lastName };
}

/**
 * The owner of the address is the sole match, whatever name was entered. Without an owner, the
 * records that recordsOf finds count, and an invite check leaves out those who act for others.
 * Name and birth date decide alone when no address was sent.
 */
function findMatches(world: World, fields: Fields): Person[] {
  const address = textOf(fields['email']);
  if (!address) return namesakes(world, fields, birthDateOf(fields['dob'], 'dmy'));
  const owner = world.ownerOf(address);
  if (owner) return [owner];
  const records = recordsOf(world, identityOf(fields), { addresses: [address] });
  return fields['inviteChecking'] ? records.filter((one) => !actsForOthers(one)) : records;
}

/** Who has the user name, or the name and birth date, and who the MRN or staff id. */
function check(world: World, fields: Fields) {
  // Leaves out the person being edited, who would otherwise be their own duplicate. Without a
  // userId the number is NaN, which equals no id, so everybody stays in.
  const isOther = (person: Person) => person.id !== Number(fields['userId']);
  const matches = findMatches(world, fields).filter(isOther);
  const match: Person | undefined = matches[0];
  const holder = [holderOfId(world, fields['MRNumber']) ?? []].flat().find(isOther);
  // The top-level fields describe whoever holds the MRN or staff id, `data` whoever matches by
  // address or name. These can be two different people.
  const reply: UserExistsReply = {
    userExist: !!match,
    esiExist: !!holder,
    ...(holder && {
      userid: String(holder.id),
      displayname: displayName(holder),
      firstname: holder.firstName,
      lastname: holder.lastName,
      dob: holder.dateOfBirth ?? '',
    }),
    data: match && {
      userid: String(match.id),
      tenantid: match.branchId ?? world.tenant.id,
      displayname: displayName(match),
      // An account at a linked branch can be taken over, so it must reach the list of duplicates.
      ...(hasAccount(match) && !match.branchId && { realUser: true }),
      users: { userType: match.roleName },
      usersList: matches.map((one) => duplicateRow(world, one)),
    },
  };
  return { match, reply };
}

/** Before somebody is added: here "same tenant" is this clinic alone. */
export function checkBeforeAdding(world: World, fields: Fields): UserExistsReply {
  const { match, reply } = check(world, fields);
  // No match, or a match at a branch that isn't linked, leaves this undefined, and both flags
  // below are then false.
  const branch = match && branchOf(world, match);
  return {
    ...reply,
    sameTenant: branch === world.tenant,
    crossTenant: !!branch && branch !== world.tenant,
    tenantName: branch?.name,
  };
}

/** Before somebody is invited: here it takes in the linked branches, and holds for nobody too. */
export function checkBeforeInviting(world: World, _user: Person, fields: Fields): UserExistsReply {
  const { match, reply } = check(world, fields);
  // Comes out false in one case: a match whose branch is not linked.
  return { ...reply, sameTenant: !match || !!branchOf(world, match) };
}

export function checkStaff(world: World, query: Record<string, string>): StaffExistsReply {
  const { email, firstname, lastname, mobile } = query;
  // The first hit wins: the owner of the address, then a record found by address, then name and
  // mobile number together. Without a mobile number the last step finds nobody.
  const match =
    world.ownerOf(email) ??
    recordsOf(world, identityOf(query), { addresses: [email] })[0] ??
    world.people.find(
      (one) => mobile && hasName(one, firstname, lastname) && phoneOf(one).mobile === mobile,
    );
  const { staffExist, userExists, differentTenantUser } = AppConstants.staffExistsStatus;
  if (!match) return { status: 0 };
  // Tested before the name, so somebody at a branch is reported as such even if the name fits.
  if (match.branchId) return { status: differentTenantUser };
  // Staff are delegated to this provider, not to somebody else with the same address.
  return isInPatientGroup(match) || !hasName(match, firstname, lastname)
    ? { status: userExists }
    : { status: staffExist, uid: match.id };
}

function duplicateRow(world: World, person: Person): DuplicateUser {
  const { countryCode, mobile } = phoneOf(person);
  return {
    userid: String(person.id),
    tenantid: String(person.branchId ?? world.tenant.id),
    tenantKey: branchOf(world, person)?.key,
    firstname: person.firstName,
    lastname: person.lastName,
    displayname: displayName(person),
    // An invitation goes there.
    username: emailOf(person) || person.username,
    mobile,
    country_code: countryCode,
    countryIsoCode: person.countryIsoCode,
    zip: person.zip ?? '',
    dob: person.dateOfBirth ?? '',
    mrnForStaff: person.staffId ?? '',
    tenantRoleId: String(person.roleId),
    avatar: person.avatar ?? '',
    grp: String(person.group),
    user: hasAccount(person) ? AppConstants.realUser : AppConstants.virtualUser,
    active_since: hasAccount(person) ? person.createdAt : null,
    registration_type: person.registrationType,
    status: person.account,
    associateCaregiverCount: caregiversOf(world.people, person).length,
    associatePatientsCount: person.patientIds?.length ?? 0,
  };
}
