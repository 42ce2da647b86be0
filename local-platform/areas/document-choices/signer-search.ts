/*
 * Finds the people to whom the care team can send a document, and turns them into rows for two
 * GraphQL queries. `findSigners` decides who qualifies, `signerRows` gives a person one row for
 * each patient meant, and `signerRow` fills it, with the contacts nested inside. The staff query
 * skips the middle step, as its rows concern no patient. `nameFields` and `reachFields` are the
 * schema side of `namesOf` and `reachOf`, so each pair has to change together.
 */
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import type { GraphqlPart } from '../../server/graphql';
import { idsIn } from '../../server/incoming';
import { Refusal } from '../../server/route';
import { emailOf } from '../../world/mailbox';
import { isInPatientGroup } from '../../world/patient-access';
import {
  actsFor,
  contactsOf,
  hasAccount,
  phoneOf,
  relationTo,
  type Contact,
  type Person,
} from '../../world/people';
import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import { findUsers, patientsMeant } from '../user-search';

/**
 * Both queries share this type; the staff query passes on only the roles, so everything here has
 * to work when it is absent.
 */
interface SignerQuery {
  roles?: string;
  search?: string;
  site_id?: string;
  admissionId?: string;
  filterByPatientId?: number;
  includeAllContacts?: boolean;
}

/**
 * Refuses people of the patient group before anything is searched. What `findUsers` returns is
 * only narrowed afterwards, never widened.
 */
export function findSigners(world: World, user: Person, query: SignerQuery): Person[] {
  if (isInPatientGroup(user)) throw new Refusal(403, 'Only the care team sends documents.');
  const { filterByPatientId: patientId } = query;
  const roles = idsIn(query.roles ?? '');
  const found = findUsers(world, user, {
    formRecipients: AppConstants.formRecipients,
    needVirtualPatients: 'true',
    searchKeyword: query.search,
  });
  const sites = idsIn(query.site_id ?? '');
  // A patient's admission may be at another site than the patient's own.
  const isAtSites = (one: Person) => !sites.length || one.siteIds.some((id) => sites.includes(id));
  // With a patient given, people of the patient group are judged by that patient alone and their
  // sites don't matter, while staff still have to be at one of the sites. For patient 62 this
  // keeps 62 and those whose `patientIds` include 62. An empty list of roles or sites filters
  // nothing.
  return found
    .filter(({ roleId }) => !roles.length || roles.includes(roleId))
    .filter((one) =>
      patientId && isInPatientGroup(one)
        ? one.id === patientId || one.patientIds?.includes(patientId)
        : isAtSites(one),
    );
}

function signerRows(world: World, user: Person, person: Person, query: SignerQuery) {
  const { filterByPatientId: patientId, search } = query;
  // An entry may be empty, for somebody who stands for no patient; it passes the filter and gives
  // a row without `careGiver`. A caregiver of 62 and 70 gets two rows if both are meant, but only
  // the one for 62 when the query asks for that patient.
  return patientsMeant(world, user, person, search)
    .filter((patient) => !patient || !patientId || patient.id === patientId)
    .map((patient) => signerRow(world, person, query, patient));
}

function signerRow(world: World, person: Person, query: SignerQuery, patient?: Person) {
  // Prefers a site that the query names and the person has, or else takes the person's first. For
  // somebody at [9, 12], '7,12' gives 12, while '7' or no site at all gives 9.
  const siteId = idsIn(query.site_id ?? '').find((id) => person.siteIds.includes(id));
  const site = world.sites.find(({ id }) => id === (siteId ?? person.siteIds[0]));
  // On a caregiver's row the mrn is the patient's, not the caregiver's own. Without one the whole
  // identity is null.
  const mrn = (patient ?? person).mrn;
  return {
    ...namesOf(person),
    ...reachOf(person),
    role: person.group,
    dateOfBirth: person.dateOfBirth ?? '',
    cmisId: person.id,
    siteId: site?.id,
    site_id: site?.id,
    sitename: site?.name,
    isVirtual: !hasAccount(person),
    passwordStatus: String(hasAccount(person)),
    patientIdentity: mrn ? { IdentityValue: mrn } : null,
    // On a caregiver's row this field holds the patient.
    careGiver: patient && {
      ...namesOf(patient),
      dob: patient.dateOfBirth,
      mobile: phoneOf(patient).mobile,
    },
    alternateContacts: contactsOf(world.people, person)
      .filter((contact) => actsFor(contact, person))
      .map((contact) => contactRow(contact, person))
      .filter(({ isContactable }) => isContactable || query.includeAllContacts),
  };
}

/**
 * `password` only tells whether there is an account, as '1' or '0'. Mind the two roles: `roleId`
 * holds the person's group, and `tenantRoleId` holds their `roleId`. `isContactable` comes in with
 * `reachOf`, and `signerRow` filters on it after this row is built.
 */
function contactRow(person: Contact, patient: Person) {
  return {
    ...reachOf(person),
    id: person.id,
    cmisid: person.id,
    username: emailOf(person),
    displayName: displayName(person),
    relation: relationTo(person, patient),
    roleId: person.group,
    tenantRoleId: person.roleId,
    password: hasAccount(person) ? '1' : '0',
    patientDisplayName: displayName(patient),
    patientDob: patient.dateOfBirth,
    patientMrn: patient.mrn,
  };
}

/**
 * Serves the signer and the patient under `careGiver` alike.
 */
function namesOf(person: Person) {
  const { id: userId, firstName, lastName, gender } = person;
  // Documents are filled in with it as the address.
  const userName = emailOf(person);
  return { userId, displayName: displayName(person), firstName, lastName, userName, gender };
}

/**
 * An account is enough to be contactable. Without one it takes an email address or a mobile number
 * whose channel the person has not opted out of. Somebody with only a mobile number who opted out
 * of 'sms' is not contactable, although `mobileVerified` is 1, since that tells only that there is
 * a number.
 */
function reachOf(person: Person) {
  const { mobile, optedOutOf = [] } = person;
  const email = emailOf(person);
  const getsEmail = !!email && !optedOutOf.includes('email');
  const getsSms = !!mobile && !optedOutOf.includes('sms');
  return {
    ...phoneOf(person),
    userEMverification: { emailVerified: Number(!!email), mobileVerified: Number(!!mobile) },
    isContactable: hasAccount(person) || getsEmail || getsSms,
  };
}

/**
 * Used by signers and their contacts, because both rows spread `reachOf`.
 */
const reachFields = `
  mobile: String
  countryCode: String
  countryIsoCode: String
  userEMverification: Any
  isContactable: Boolean
`;
const nameFields = `
  userId: Int
  displayName: String
  firstName: String
  lastName: String
  userName: String
  gender: String
`;

export const signerSearch: GraphqlPart = {
  endpoint: 'middleware',
  schema: `
    type SignerIdentity { IdentityValue: String }
    type SignerPatient { ${nameFields} dob: String, mobile: String }
    type SignerContact {
      ${reachFields}
      id: Int
      cmisid: Int
      username: String
      displayName: String
      relation: String
      roleId: Int
      tenantRoleId: Int
      password: String
      tag_type_id: Int
      patientDisplayName: String
      patientDob: String
      patientMrn: String
    }
    type PossibleSigner {
      ${nameFields}
      ${reachFields}
      role: Int
      dateOfBirth: String
      cmisId: Int
      siteId: Int
      site_id: Int
      sitename: String
      isVirtual: Boolean
      passwordStatus: String
      patientIdentity: SignerIdentity
      careGiver: SignerPatient
      alternateContacts: [SignerContact]
    }
    extend type Query {
      signatureRequestTextsDisplaySearch(
        sessionId: String!
        roles: String
        search: String
        site_id: String
        admissionId: String
        filterByPatientId: Int
        includeAllContacts: Boolean
      ): [PossibleSigner]
      signatureRequestTextsDisplay(
        sessionId: String!
        roles: String
        siteId: String
        admissionId: String
      ): [PossibleSigner]
    }
  `,
  answers: {
    // A person can give several rows or none at all, hence the flattening.
    signatureRequestTextsDisplaySearch: (query: SignerQuery, { user }, { world }) =>
      findSigners(world, user, query).flatMap((one) => signerRows(world, user, one, query)),
    // Its `siteId` names the tenant. Staff sign in the app, so they need an account.
    signatureRequestTextsDisplay: ({ roles }: SignerQuery, { user }, { world }) =>
      findSigners(world, user, { roles })
        .filter((person) => person !== user && hasAccount(person) && !isInPatientGroup(person))
        .map((person) => signerRow(world, person, {})),
  },
};
