/*
 * Checks the requests and questions that drafts of partners, staff and patients are turned into,
 * from plain facts and without a server. The first tests settle when a delegatee is enrolled fully
 * and what they take from their provider. The next one holds staff and partners side by side, and
 * the last two cover a contact's phone and a patient's changed address.
 */
import { emptyPerson } from '../fields/person-draft';
import { PartnerFacts, delegateeInvitee, partnerInvitee } from '../partner/partner-requests';
import { contactDraftOf, patientDraftOf } from '../patient/patient-drafts';
import { contactInvitee, patientChecks } from '../patient/patient-requests';
import { emptyStaff } from '../staff/staff-draft';
import { staffChecks, staffInvitee } from '../staff/staff-requests';
import { isFull } from './outcome';
import { clinic } from './testing';

/**
 * Has both ways to reach a person; the rows below take one away to see what becomes of the
 * enrolment.
 */
const both = { ...emptyPerson, email: 'a@mail.test', mobile: '5550100100' };
const role = { id: 21, name: 'Provider', vorabel_role_id: 20 };
const delegatedRole = { id: 22, vorabelRoleId: 20, displayName: 'Assistant' };
/**
 * The given fields are spread last, so a row overrides just what it is about.
 */
const provider = (
  fields: Partial<PartnerFacts['partner']>,
  forcesPartial = false,
): PartnerFacts => ({
  partner: {
    ...both,
    roleId: '21',
    siteIds: [9, 7],
    homeSiteIds: [7],
    tags: [],
    companyNursingAgency: '',
    partnerOnbehalf: false,
    sendInvitation: false,
    ...fields,
  },
  role,
  appName: 'Care',
  clinic: { ...clinic, forcesPartial },
});

// In these rows an enrolment is full unless the clinic forces a partial one, the delegatee's email
// is blank, or the provider is to be invited too and has no mobile. A missing mobile alone changes
// nothing, as the fourth row shows, and a single space counts as no email.
it.each([
  [{}, {}, false, true],
  [{}, {}, true, false],
  [{}, { email: ' ' }, false, false],
  [{ mobile: '' }, {}, false, true],
  [{ mobile: '', sendInvitation: true }, {}, false, false],
])(
  'provider %j, delegatee %j, partial forced: %s is full: %s',
  (partner, own, forced, expected) => {
    const delegation = { delegatee: { ...both, ...own }, role: delegatedRole };
    const invitee = delegateeInvitee(provider(partner, forced), delegation);
    expect(isFull(invitee)).toBe(expected);
    expect(invitee.virtualUser.source).toBe(expected ? 'fullEnroll' : 'partialEnroll');
  },
);

it("gives the delegatee the provider's country, and the provider a token of their own", () => {
  const delegation = { delegatee: both, role: delegatedRole, delegatorId: 42 };
  const { userInfo } = delegateeInvitee(
    provider({ countryIsoCode: 'gb' }),
    delegation,
  ).registerUserData;
  // Both tokens come from the same moment. The provider's has 10 appended as text, which keeps the
  // two apart.
  expect(userInfo).toMatchObject({
    countryCode: '+44',
    tenantRoleId: '22',
    token: clinic.now,
    delegators: [{ staffId: 42, isVirtualStaff: 'yes', token: `${clinic.now}10` }],
  });
});

it('keeps the small differences between staff and partners', () => {
  const staff = { ...emptyStaff([9, 7]), ...both, homeSiteIds: [7], userName: 'u@mail.test' };
  const facts = { staff, role, appName: 'Care', clinic };
  const [ofStaff, ofPartner] = [staffInvitee(facts), partnerInvitee(provider({}))];
  const sites = [{ siteId: '9' }, { siteId: '7' }];

  // The types are part of the check: the role id goes out as the string '21' for staff and as the
  // number 21 for partners.
  expect(ofStaff.virtualUser).toMatchObject({ source: 'fullEnroll', tenantRoleId: '21' });
  expect(ofPartner.virtualUser).toMatchObject({ source: 'partialEnroll', tenantRoleId: 21 });
  // The home site differs the other way round: a number for staff, a string for partners. The list
  // of sites has strings for both, in the order they were chosen.
  expect(ofStaff.onceCreated({ virtualUserId: 3 })).toMatchObject({
    virtualUserId: 3,
    sites,
    homeSite: [{ siteId: 7 }],
  });
  expect(ofPartner.onceCreated({ userId: 4 })).toMatchObject({
    sites,
    homeSite: [{ siteId: '7' }],
  });
  // The draft does have an email, so this shows that the check leaves it out on purpose.
  expect(staffChecks(facts).personCheck).not.toHaveProperty('email');
});

// With alternate contacts no phone stands on the request itself. Without them the country code is
// the patient's +44, not the contact's +49, and the patient's number goes along only when there is
// an id, here 61.
it.each([
  [true, '', {}],
  [true, 61, {}],
  [false, '', { countryCode: '+44', cell: '' }],
  [false, 61, { countryCode: '+44', cell: '5550100100' }],
])('with alternate contacts: %s, patient %j goes with %j', (hasAlternateContacts, id, phone) => {
  const patient = patientDraftOf({ mobile: '5550100100', country_code: '+44' });
  const { virtualUser } = contactInvitee(
    {
      patient,
      virtualPatientId: id,
      siteIds: [7],
      appName: '',
      clinic: { ...clinic, hasAlternateContacts },
    },
    { contact: contactDraftOf({ countryCode: '+49' }) },
  );
  // toEqual treats an undefined property like a missing one, so {} expects both to be undefined.
  expect({ countryCode: virtualUser.countryCode, cell: virtualUser.cell }).toEqual(phone);
  expect(virtualUser.dob).toBe('');
  expect(virtualUser.alternateContacts).toHaveLength(hasAlternateContacts ? 1 : 0);
});

// The first two rows differ only in the account's userName: without one, the question is about
// updating user and name. Only the new last name leads to a comparison with others; a new address
// alone does not.
it.each([
  ['who signs in with it', { username: 'ann@mail.test' }, {}, 'UPDATE_USER_AND_NAME', false],
  ['of an account with a name', { username: 'ann@mail.test', userName: 'ann' }, {}, 'SITE', false],
  ['without an account', undefined, {}, 'SITE', false],
  ['and a new name', undefined, { lastName: 'Lea' }, 'SITE', true],
])('a patient with a new address %s', (_who, account, change, key, isComparedWithOthers) => {
  const before = patientDraftOf({ firstname: 'Ann', lastname: 'Lee', username: 'ann@mail.test' });
  const patient = { ...before, email: 'ann@new.test', ...change };
  const facts = {
    patient,
    before,
    account,
    virtualPatientId: 61,
    siteIds: [7],
    appName: '',
    clinic,
  };
  const { question, personCheck } = patientChecks(facts);
  // Fails as well when there is no question, so each row also requires that one is asked.
  expect(question?.key).toContain(key);
  expect(!!personCheck).toBe(isComparedWithOthers);
});
