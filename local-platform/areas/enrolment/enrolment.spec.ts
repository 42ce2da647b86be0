/*
 * Tests enrolment from the outside: requests go over HTTP to a running platform, and the results
 * are read from its world in memory as well as from the replies. The cases cover adding users and
 * contacts, looking for people who exist already, deleting, invitations through the web hook, and
 * the links sent to contacts. Where a link matters, the test takes it out of the mailbox and opens
 * it as the receiver would. The ids in the cases are those of people the platform starts with, so
 * a change to that starting world can break them.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { ServerPaths } from '../../../src/app/core/constants/server-paths';
import type { AccountName } from '../../platform';
import { callServer } from '../../server/testing';
import { startPlatform, type RunningPlatform } from '../../start';
import { addContact } from '../../world/builders';
import { emailOf, linksIn } from '../../world/mailbox';
import { linkFields } from '../form-center/recipient-rows';
import { openLink } from '../links/testing';
import { sendCode } from '../one-time-codes';
import { mailPasswordResetLink } from '../password-reset';
import { askToLookAfter } from './contacts';

/**
 * Replaced before each test, because the tests change people, requests and mail directly.
 */
let platform: RunningPlatform;

beforeEach(async () => {
  platform = await startPlatform();
});
// The arrow function reads the variable when a test ends; passing platform.close itself would
// fail, as nothing is assigned yet at this point.
afterEach(() => platform.close());

/**
 * Opens a new session for the account on each call. The HTTP status joins the reply as "http", so
 * one expected object can describe either a refusal by status code or an answer in the body.
 */
async function post(account: AccountName, endpoint: string, body: object, version = 'v4') {
  const answer = await callServer(platform, 'api', `/clinic/vorabel/${version}/${endpoint}`, {
    method: 'POST',
    headers: { 'authentication-token': platform.openSession(account).token },
    body: JSON.stringify(body),
  });
  return { http: answer.status, ...(await answer.json()) };
}

/**
 * A patient nobody knows yet. The cases lay their own fields over these, so each row shows only
 * what differs.
 */
const zoe = {
  firstname: 'Zoe',
  lastname: 'Abbott',
  dob: '03/07/1950',
  userType: 'patient',
  source: 'addUser',
  siteIds: '7',
};
/**
 * In small letters here and as Maria among the contact cases; both find the patient, so names are
 * compared without regard to case.
 */
const maria = { firstname: 'maria', lastname: 'Santos' };
/**
 * The capitals matter too: the same address is written in lower case elsewhere and has to count as
 * equal.
 */
const herReach = { email: 'Maria.Santos@mail.test' };
/**
 * Empties Zoe's date of birth, which would otherwise be sent along for a member of staff.
 */
const ann = { firstname: 'Ann', lastname: 'Lee', dob: '', userType: 'staff', tenantRoleId: 2 };

describe('creating a user', () => {
  // Each row holds the account, the fields laid over Zoe, a part of the reply and the number of
  // people added. Maria's name and address with another birthday make a new person (1), but with
  // no birthday they lead to user 61 (0). The date 02/31/1950 doesn't exist and gets 422. Ann's
  // name with the number ending in 0134 is known already, while 0135 adds somebody.
  it.each<[AccountName, object, object, number]>([
    ['scheduler', {}, { status: 1 }, 1],
    ['nurse', {}, { http: 403 }, 0],
    ['nurse', { page: 'form' }, { status: 1 }, 1],
    ['patient', { page: 'form' }, { http: 403 }, 0],
    ['nurse', { page: 'form', siteIds: '12' }, { http: 403 }, 0],
    ['nurse', { page: 'form', virtualPatientId: 61 }, { http: 403 }, 0],
    [
      'nurse',
      { page: 'form', alternateContacts: [{ firstName: 'Ivy', lastName: 'Abbott' }] },
      { http: 403 },
      0,
    ],
    ['nurse', { page: 'form', userType: 'staff', tenantRoleId: 2 }, { http: 403 }, 0],
    ['scheduler', { userType: 'partner', tenantRoleId: 4 }, { http: 422 }, 0],
    ['scheduler', { mrn: 'MR-1061' }, { status: 0 }, 0],
    ['scheduler', { dob: '02/31/1950' }, { http: 422 }, 0],
    // Households share addresses and numbers.
    ['scheduler', { email: 'Maria.Santos@mail.test' }, { status: 1 }, 1],
    ['scheduler', { ...maria, ...herReach, dob: '02/03/1980' }, { status: 1 }, 1],
    ['scheduler', { ...maria, ...herReach, dob: '' }, { already: true, userId: 61 }, 0],
    ['scheduler', { ...ann, countryCode: '+1', cell: '2125550134' }, { already: true }, 0],
    ['scheduler', { ...ann, countryCode: '+1', cell: '2125550135' }, { status: 1 }, 1],
    ['scheduler', { userId: 'Maria.Santos@mail.test' }, { status: 0 }, 0],
    [
      'scheduler',
      { ...maria, dob: 'Mar 7, 1950', mrn: 'MR-1061' },
      { already: true, userId: 61 },
      0,
    ],
    ['scheduler', { virtualPatientId: 61, email: 'ann.lee@larkfield.test' }, { status: 0 }, 0],
    ['scheduler', { virtualPatientId: 61, email: '' }, { status: 0 }, 0],
    ['scheduler', { virtualPatientId: 34 }, { http: 404 }, 0],
    [
      'scheduler',
      {
        ...maria,
        alternateContacts: [{ firstName: 'Elena', lastName: 'Santos', relation: 'daughter' }],
      },
      { status: 0, alternateUserExists: true },
      0,
    ],
  ])('as %s with %j answers %j', async (account, fields, reply, newPeople) => {
    // A deep copy is needed, as the server works on these same objects; a plain reference would be
    // compared with itself.
    const before = structuredClone(platform.world.people);
    expect(await post(account, ApiEndpoints.saveVirtualUser, { ...zoe, ...fields })).toMatchObject(
      reply,
    );
    // New people are appended, so the first part of the list has to equal the copy even when
    // somebody was added. The length then shows whether that happened.
    expect(platform.world.people.slice(0, before.length)).toEqual(before);
    expect(platform.world.people).toHaveLength(before.length + newPeople);
  });
});

it('keeps an address that a child shares as the sign-in name of the mother', async () => {
  const { world } = platform;
  const mother = world.person(61);
  await post('scheduler', ApiEndpoints.saveVirtualUser, { ...zoe, email: mother.username });
  // Puts the child ahead of the mother. A lookup that simply took the first person with this
  // address would now return the wrong one.
  world.people.reverse();
  expect(world.findAccount(mother.username)).toBe(mother);
});

// Each row holds what is laid over patient 61, the user name expected afterwards and who gets
// mail. Only a patient who signs in with the old address gets a new user name and is told of it. A
// separate user name or a number stays as it was, and no mail goes out.
it.each([
  ['who signs in with the old one', {}, 'new@mail.test', ['new@mail.test']],
  ['who has a user name too', { email: 'home@mail.test' }, 'maria.santos@mail.test', []],
  ['who signs in with a number', { username: '+12125550161' }, '+12125550161', []],
])('a new address of a patient %s', async (_who, own, name, told) => {
  const { world } = platform;
  // Changes the stored patient itself, so the server sees these fields and the later checks on
  // patient see what the server saved.
  const patient = Object.assign(world.person(61), own);
  const edit = { ...zoe, ...maria, virtualPatientId: 61, email: 'new@mail.test' };
  expect(await post('scheduler', ApiEndpoints.saveVirtualUser, edit)).toMatchObject({ status: 1 });
  // The same save once more must change nothing and send no second mail, which the list at the end
  // would show.
  await post('scheduler', ApiEndpoints.saveVirtualUser, edit);
  expect(patient.username).toBe(name);
  expect(emailOf(patient)).toBe('new@mail.test');
  expect(linkFields(patient)).toMatchObject({ email: 'new@mail.test' });
  const check = { ...maria, email: 'new@mail.test' };
  const { data } = await post('scheduler', ApiEndpoints.checkUserExist, check);
  // The reply gives the address as username even for the patients whose real user name is
  // something else.
  expect(data.usersList).toMatchObject([{ username: 'new@mail.test' }]);
  expect(world.mailbox.sent.map(({ to }) => to)).toEqual(told);
});

describe('saving a contact', () => {
  // A sister whom patient 61 doesn't have yet. The rows replace single fields to turn her into
  // somebody known.
  const ivy = { firstName: 'Ivy', lastName: 'Santos', relation: 'Sister', patientId: 61 };

  // Elena is contact 151 of patient 61 and has an account. Entered again for 61 she is reported as
  // listed; for patient 103, who doesn't have her, she is refused because of the account. Sophie's
  // row accepts any reply, as it is about the stored contact staying unchanged.
  it.each([
    ["at the patient's address", { email: 'maria.santos@mail.test' }, { status: 1 }],
    ['who is a contact of another patient', { firstName: 'Sophie', lastName: 'Whitaker' }, {}],
    ['who is a patient', { firstName: 'Maria' }, { error: expect.stringMatching(/is a patient/) }],
    [
      'who is listed already',
      { firstName: 'Elena', email: 'elena.santos@mail.test' },
      { alternateUserExists: true },
    ],
    [
      'without the address that they sign in with',
      { firstName: 'Elena', email: '', contactId: 151 },
      { error: expect.stringMatching(/signs in/) },
    ],
    [
      'who has an account',
      { firstName: 'Elena', email: 'elena.santos@mail.test', patientId: 103 },
      { error: expect.stringMatching(/has an account/) },
    ],
  ])('%s is answered by what is the matter', async (_who, fields, reply) => {
    const before = structuredClone(platform.world.people);
    // The order of the spreads counts: the address at the front is a default, which a row can
    // replace, even with an empty one.
    const contact = { email: 'maria.santos@mail.test', ...ivy, ...fields };
    expect(await post('scheduler', ApiEndpoints.createAlternateContact, contact)).toMatchObject(
      reply,
    );
    // Looks only at the people from before, so a newly added contact doesn't disturb it, but an
    // overwritten one does.
    expect(platform.world.people.slice(0, before.length)).toEqual(before);
  });
});

it('tells only those who may add users who exists already', async () => {
  // Asks by record number alone, which belongs to patient 61. A reply would tell a nurse that this
  // patient exists.
  const ask = (account: AccountName) =>
    post(account, ApiEndpoints.checkUserExist, { MRNumber: 'MR-1061' });
  expect(await ask('nurse')).toMatchObject({ http: 403 });
  expect(await ask('scheduler')).toMatchObject({ esiExist: true });
});

// Dates with dashes are read with the day first here: 07-03-1950 is the patient's birthday, March
// 7, and 03-07-1950 finds nobody. Sending userId 61 along leaves that patient out of the search,
// so neither their name nor their own record number is reported as taken.
it.each([
  [{}, { userExist: false, esiExist: false, sameTenant: true }],
  [
    { ...maria, dob: '07-03-1950' },
    { userExist: true, data: { userid: '61', realUser: true } },
  ],
  [{ ...maria, dob: '03-07-1950' }, { userExist: false }],
  [
    { ...maria, dob: '07-03-1950', MRNumber: 'MR-1061', userId: '61' },
    { userExist: false, esiExist: false },
  ],
  [
    { email: 'peter.whitcomb@mail.test' },
    { sameTenant: true, data: expect.not.objectContaining({ realUser: true }) },
  ],
])('the check for %j finds %j', async (fields, reply) => {
  const body = { operation: 'check', ...fields };
  // The nurse gets an answer here, although checkUserExist turns the same account away with 403.
  expect(await post('nurse', ApiEndpoints.checkPatientForCaregiverDocument, body)).toMatchObject(
    reply,
  );
});

// A refusal comes either as HTTP 403 or as status 0 in an ordinary reply. User 120 shows both,
// depending on the account and the tenant key.
it.each<[AccountName, number, string, object]>([
  ['nurse', 120, 'larkfield-north', { http: 403 }],
  ['scheduler', 61, 'larkfield', { http: 403 }],
  ['scheduler', 140, 'larkfield-north', { http: 403 }],
  ['scheduler', 120, 'larkfield', { status: 0 }],
])('the %s does not delete user %i of %s', async (account, userId, tenantKey, reply) => {
  const person = platform.world.person(userId);
  const body = { userId, tenantKey, username: person.username };
  expect(await post(account, ApiEndpoints.deleteUser, body)).toMatchObject(reply);
  // Compares by identity, so the very same record has to be still in the list, not just one that
  // looks like it.
  expect(platform.world.people).toContain(person);
});

// The token alone isn't enough: without the word in front of it the hook answers 401. A valid
// session without the right to invite gets 403.
it.each<[AccountName, string, number]>([
  ['scheduler', 'Session ', 200],
  ['scheduler', '', 401],
  ['nurse', 'Session ', 403],
])('the web hook answers the %s behind %j with %i', async (account, word, status) => {
  const answer = await callServer(platform, 'api', '/hook/web/prescribe', {
    method: 'POST',
    headers: { authorization: word + platform.openSession(account).token },
    body: JSON.stringify({
      userInfo: { userType: 'staff', virtualUserId: 43, countryCode: '+1', mobile: '5550100' },
    }),
  });
  expect(answer.status).toBe(status);
  // Country code and number are joined, so +1 and 5550100 become +15550100. A refused call must
  // not have sent anything.
  expect(platform.world.mailbox.sent).toMatchObject(status === 200 ? [{ to: '+15550100' }] : []);
});

// The list of codes holds one for each call, and the last number says how many invitations remain.
// In the third row the first call succeeds with 0 and the second gets 20, which leaves one.
it.each<[string, object, number[], number]>([
  ["for a patient's record", { email: 'ravi.menon@mail.test', virtualUserId: 136 }, [20], 0],
  ['to a colleague with an account', { mobile: '2125550134', virtualUserId: 34 }, [10], 0],
  ['twice to one number', { mobile: '2125550143', virtualUserId: 43 }, [0, 20], 1],
])('sends no staff invitation %s', async (_case, invitee, statusCodes, sent) => {
  // The calls run one after another, as the second has to meet the invitation that the first one
  // stored.
  for (const statusCode of statusCodes) {
    const answer = await callServer(platform, 'api', '/hook/web/prescribe', {
      method: 'POST',
      headers: { authorization: `Session ${platform.openSession('scheduler').token}` },
      body: JSON.stringify({ userInfo: { userType: 'staff', countryCode: '+1', ...invitee } }),
    });
    expect(await answer.json()).toMatchObject({ result: [{ status: { statusCode } }] });
  }
  expect(platform.world.invitations).toHaveLength(sent);
});

// Each row pairs the fields of an invitation with a part of the account that comes out of it. They
// also show how values are brought into shape: 'Mar 7, 1950' is stored as 03/07/1950, the sites
// '7,9' become [7, 9], and the role id '5' gives the role name Pharmacist.
it.each<[string, object, object]>([
  ['a colleague', { userType: 'staff', virtualUserId: 43 }, { id: 43, group: 2 }],
  [
    'a patient whose record at a linked branch was deleted',
    {
      ...{ userType: 'patient', birthDate: 'Mar 7, 1950', zipCode: '10004', MRNumber: 'MR-9' },
      sites: [{ siteId: '9' }],
    },
    { roleName: 'Patient', dateOfBirth: '03/07/1950', zip: '10004', mrn: 'MR-9', siteIds: [9] },
  ],
  [
    'a colleague from there',
    { userType: 'staff', tenantRoleId: '5', siteIds: '7,9' },
    { roleName: 'Pharmacist', siteIds: [7, 9] },
  ],
  [
    'a caregiver',
    { userType: 'caregiver', patients: [{ patientId: 61 }] },
    { patientIds: [61], roleName: 'Caregiver' },
  ],
  [
    'a delegated member of staff',
    {
      ...{ userType: 'delegatee', tenantRoleId: '23', virtualUserId: 84 },
      delegators: [{ isVirtualStaff: 'no', email: 'jonas.weber@aldermoor.test' }],
    },
    { roleName: 'Practice manager', siteIds: [12], partnerId: 301 },
  ],
])('%s gets an account by the link of the invitation, once', async (_who, invitee, account) => {
  const { world } = platform;
  const reach = { firstName: 'Kim', lastName: 'Reed', email: 'kim@mail.test' };
  await callServer(platform, 'api', '/hook/web/prescribe', {
    method: 'POST',
    headers: { authorization: `Session ${platform.openSession('scheduler').token}` },
    body: JSON.stringify({ userInfo: { ...reach, ...invitee } }),
  });
  // Path and query are taken from the mailed link, while callServer picks the running server, so
  // the host in the mail doesn't matter.
  const { pathname, search } = new URL(linksIn(world.mailbox.sent[0])[0]);
  // Sends the password form behind the link and gives back only the status code.
  const choose = async (password: string) =>
    (
      await callServer(platform, 'enrolment', pathname + search, {
        method: 'POST',
        headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
        body: new URLSearchParams({ password }).toString(),
      })
    ).status;
  // A password that is refused must not use up the link, so this comes before the valid one.
  expect(await choose('short')).toBe(400);
  expect(await choose('Quiet-Harbor7')).toBe(200);
  expect(world.findAccount('kim@mail.test')).toMatchObject({
    ...account,
    password: 'Quiet-Harbor7',
  });
  // The link works for one password only. The 410 proves that a later visitor can't replace it,
  // and the empty list that the invitation went with it.
  expect(await choose('Another-Harbor7')).toBe(410);
  expect(world.invitations).toEqual([]);
});

// Each row holds the fields of the invitation, where it is sent and, in the last row, an address
// that the clinic learns afterwards. In the first row the user name looks like an address too, yet
// mail has to go to the separate email.
it.each([
  [
    'a user name of their own',
    { email: 'moss@mail.test', userId: 'mia@mail.test' },
    'moss@mail.test',
  ],
  ['a number alone', { countryCode: '+1', mobile: '6465550136' }, '+16465550136'],
  [
    'a number before the clinic knew an address',
    { countryCode: '+1', mobile: '6465550136' },
    '+16465550136',
    'ravi@mail.test',
  ],
])('who was invited with %s gets mail at their address', async (_case, reach, to, later = '') => {
  const { world } = platform;
  const ravi = world.person(136);
  await callServer(platform, 'api', '/hook/web/prescribe', {
    method: 'POST',
    headers: { authorization: `Session ${platform.openSession('scheduler').token}` },
    body: JSON.stringify({ userInfo: { userType: 'patient', virtualUserId: 136, ...reach } }),
  });
  // Set between invitation and acceptance, so the account is opened from a record that has changed
  // since the mail went out.
  ravi.username = later;
  const { pathname, search } = new URL(linksIn(world.mailbox.sent[0])[0]);
  const body = new URLSearchParams({ password: 'Quiet-Harbor7' });
  await callServer(platform, 'enrolment', pathname + search, { method: 'POST', body });
  expect(ravi.account).toBe('active');
  // Three separate ways of reaching somebody follow: a notice, a reset link and a code. All of
  // them have to choose the same address.
  world.mailbox.notify(ravi, 'A form', 'A form waits for you.');
  mailPasswordResetLink(world, ravi);
  sendCode(world, ravi);
  const at = later || to;
  expect(world.mailbox.sent.map((mail) => mail.to)).toEqual([to, at, at, at]);
});

it('opens an account with a user name, whose mail and codes go by the address', async () => {
  const { world } = platform;
  const registrationToken = world.tenant.config[ConfigKeys.token];
  const [firstName, lastName, email] = ['Kim', 'Reed', 'reeds@mail.test'];
  const { uid } = await post('scheduler', ApiEndpoints.signupApi, {
    ...{ firstname: firstName, lastname: lastName, mail: email, userId: 'kim@mail.test' },
    ...{ password: 'Quiet-Harbor7', tenantRole: 2, siteIds: '7', registrationToken },
  });
  expect(world.findAccount('kim@mail.test')).toMatchObject({ id: uid, email });
  // Names the address and not the user name. The referral code can belong to the new account only
  // if the server finds its owner by that address.
  const info = { tenantId: registrationToken, userInfo: { firstName, lastName, email } };
  await callServer(platform, 'enrolment', `/${ServerPaths.signUp}`, {
    method: 'POST',
    body: JSON.stringify(info),
  });
  expect(world.referralCodes).toContainEqual(expect.objectContaining({ ownerId: uid }));
});

it("takes a patient's relatives along to another site", async () => {
  const { world } = platform;
  const [patient, other] = [world.person(61), world.person(107)];
  // Shared by two patients on purpose: with one alone, the test couldn't tell whether the other
  // patient's site survives.
  const contact = addContact(world, [patient, other]);
  expect(contact.siteIds).toEqual([7, 9]);
  // Moves patient 61 from site 7 to 12. Their contact has to leave 7 and keep 9, which comes from
  // patient 107.
  const moved = { ...maria, virtualPatientId: 61, dob: '03/07/1950', siteIds: '12' };
  await post('scheduler', ApiEndpoints.saveVirtualUser, { ...zoe, ...moved });
  expect(contact.siteIds).toEqual([12, 9]);
  // Status 0 removes the contact from patient 61 only. Site 12 goes with that patient, and 9
  // stays.
  const removal = { action: 'statusUpdate', status: 0, contactId: contact.id, patientId: 61 };
  await post('scheduler', ApiEndpoints.createAlternateContact, removal);
  expect(contact.siteIds).toEqual([9]);
});

it('lets one person act for two providers', async () => {
  const { world } = platform;
  const dev = { firstName: 'Dev', lastName: 'Shah', email: 'dev@lund.test' };
  // The same person gets two invitations, one for each provider, before accepting either.
  for (const virtualUserId of [82, 84]) {
    const info = { ...dev, userType: 'delegatee', tenantRoleId: '23', virtualUserId };
    await callServer(platform, 'api', '/hook/web/prescribe', {
      method: 'POST',
      headers: { authorization: `Session ${platform.openSession('scheduler').token}` },
      body: JSON.stringify({ userInfo: { ...info, delegators: [{}] } }),
    });
  }
  // Opens the second mail. The account still has to get the sites of both providers, 9 and 12, and
  // the first invitation has to be used up as well.
  const { pathname, search } = new URL(linksIn(world.mailbox.sent[1])[0]);
  const body = new URLSearchParams({ password: 'Quiet-Harbor7' });
  await callServer(platform, 'enrolment', pathname + search, { method: 'POST', body });
  expect(world.findAccount(dev.email)).toMatchObject({ roleId: 23, siteIds: [9, 12] });
  expect(world.invitations).toEqual([]);
});

// Each row holds a change to the contact and the addresses that get a new mail because of it.
// Correcting the address asks again at the new one; deleting or deactivating the contact asks
// nobody.
it.each<[string, object, string[]]>([
  ['was asked at a mistyped address', { email: 'cal@mail.test' }, ['cal@mail.test']],
  ['was deleted since', { action: 'statusUpdate', status: 0 }, []],
  ['is inactive by now', { action: 'statusUpdate', status: 2 }, []],
])('the link of a contact who %s opens no more', async (_who, change, askedAgain) => {
  const { world } = platform;
  // With a second patient the contact lives on after being removed from the first, so the link has
  // to fail because of this patient's tie and not because the person is gone.
  const [patient, other] = [world.person(61), world.person(103)];
  const reach = { account: 'none', username: 'cal@mial.test' } as const;
  const contact = addContact(world, [patient, other], reach);
  askToLookAfter(world, platform.account('scheduler'), patient, contact);
  // Uses the first mail by default, which stays the old link however many mails follow. An empty
  // session means that the link didn't open.
  const opens = async (mail = world.mailbox.sent[0]) => {
    const token = new URL(linksIn(mail)[0]).searchParams.get('token')!;
    return (await openLink(platform, 'user-consent', token)).session !== '';
  };
  // Shows that the link works to begin with. Without this, the later failure could have some other
  // cause.
  expect(await opens()).toBe(true);
  const { id: contactId, firstName, lastName } = contact;
  const fields = { contactId, firstName, lastName, patientId: patient.id, ...change };
  await post('scheduler', ApiEndpoints.createAlternateContact, fields);
  expect(await opens()).toBe(false);
  const later = world.mailbox.sent.slice(1);
  expect(later.map(({ to }) => to)).toEqual(askedAgain);
  // A corrected address must get a link that opens, so closing the old one can't have closed the
  // request itself.
  expect(await Promise.all(later.map(opens))).toEqual(askedAgain.map(() => true));
});

it('lets only the contact who was asked decline, and only once', async () => {
  const request = {
    ...{ patientId: 61, contactId: 71, relation: '', askedBy: 35 },
    status: 'pending' as const,
  };
  // Placed straight into the world, so the test doesn't depend on how requests are opened. Person
  // 71 is the caregiver account, and 35 is the scheduler who asked.
  platform.world.linkRequests.push(request);
  const body = { action: 'reject', data: { patientId: 61, recipientId: 71 } };
  const reject = (account: AccountName) =>
    post(account, ApiEndpoints.sendNotificationEmail, body, 'v5');

  // The refused attempt must leave the request open, or the caregiver's turn right after it would
  // fail.
  expect(await reject('patient')).toMatchObject({ http: 403 });
  expect(await reject('caregiver')).toMatchObject({ success: true });
  // The first decline closed the request, so nothing is pending any more. The single mail to the
  // scheduler confirms that the second attempt sent no further notice.
  expect(await reject('caregiver')).toMatchObject({ success: false });
  expect(platform.world.mailbox.of(platform.account('scheduler'))).toHaveLength(1);
});
