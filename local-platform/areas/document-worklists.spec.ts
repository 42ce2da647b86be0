/*
 * Tests the signature request worklists, mostly through GraphQL calls to a running platform, and
 * the announcements and the signer search by calling their functions. Each test gets a platform of
 * its own without signature requests, so it meets only those that it adds. `ask` signs a user in
 * and posts a query; `listed` and `change` write the query text for it and leave the tests to
 * compare names and error messages.
 */
import { Privileges } from '../../src/app/core/constants/privileges';
import { callServer } from '../server/testing';
import { startPlatform, type RunningPlatform } from '../start';
import { daysAgo } from '../world/clock';
import { demoAccounts } from '../world/people';
import { grant } from '../world/settings';
import { findSigners } from './document-choices/signer-search';
import { announceRequest } from './document-worklists';
import { savedField } from './documents/request-types';
import { addSignatureRequest } from './documents/requests';

const { nurse, scheduler, patient } = demoAccounts;

let platform: RunningPlatform;
// The requests are cleared after the start, so none that the world begins with can slip into an
// expected list.
beforeEach(async () => {
  platform = await startPlatform();
  platform.world.signatureRequests = [];
});
afterEach(() => platform.close());

/**
 * Opens a new session at each call. The session id goes in after the first '(' of the query, so
 * that bracket has to open the arguments of the field itself.
 */
async function ask(userId: number, query: string) {
  const { token } = platform.sessions.open(platform.world.person(userId));
  const answer = await callServer(platform, 'middleware', '/graphql', {
    method: 'POST',
    headers: { authorizationtoken: token, 'Content-Type': 'application/json' },
    body: JSON.stringify({ query: query.replace('(', `(sessionId: "${token}", `) }),
  });
  // Refusals arrive in `errors`, so a test of a change has to look there; nothing is thrown.
  return (await answer.json()) as {
    data: { list?: { signatureRequest: { documentName: string }[] } };
    errors?: { message: string }[];
  };
}

/**
 * The alias `list` gives the answer a fixed key. `args` is GraphQL text that goes in as it is. If
 * the field comes back null the result is undefined, so a failed query is not mistaken for an
 * empty list.
 */
async function listed(userId: number, status: string, args = '', text = '') {
  const filter = `signatureRequestFilterInput: { signatureStatus: "${status}", searchText: "${text}" }`;
  const { data } = await ask(
    userId,
    `{ list: mySignatureRequest(${filter} ${args}) { signatureRequest { documentName } } }`,
  );
  return data.list?.signatureRequest.map(({ documentName }) => documentName);
}

/**
 * The verb forms the name of the mutation. Only archiving declares `crossTenantId`, and requires
 * it; GraphQL would reject the argument on the other two.
 */
const change = (userId: number, verb: string, id: number, action = '') => {
  const tenant = verb === 'archive' ? 'crossTenantId: 1' : '';
  const params = `params: { id: ${id}, action: "${action}" }`;
  return ask(userId, `mutation { ${verb}SignatureDocument(${tenant} ${params}) { id } }`);
};

it('lists by user, text, dates and sites, the newest first', async () => {
  const { world } = platform;
  addSignatureRequest(world, { name: 'Old', createdOn: daysAgo(50), siteId: 9 });
  addSignatureRequest(world, { name: 'New', recipientId: 101, actsForPatientId: 105 });
  addSignatureRequest(world, { name: 'Elsewhere', createdOn: daysAgo(1), siteId: 12 });
  addSignatureRequest(world, { name: 'Draft', status: 'DRAFT' });
  // The world counts in seconds and Date in milliseconds. Thirty days ago lies between
  // 'Elsewhere', one day old, and 'Old', fifty days old, so each side of the limit is tested.
  const since = new Date(daysAgo(30) * 1000).toISOString();

  // Sites 7 and 9 cover all of the nurse's own, which counts as no filter, so the request at site
  // 12 is listed too. Site 9 alone, further down, is a real filter.
  expect(await listed(nurse, 'PENDING', 'site_id: "7,9"')).toEqual(['New', 'Elsewhere', 'Old']);
  expect(await listed(patient, 'PENDING')).toEqual(['Elsewhere', 'Old']);
  expect(await listed(scheduler, 'PENDING')).toEqual([]);
  expect(await listed(nurse, 'PENDING', 'site_id: "9"')).toEqual(['Old']);
  expect(await listed(nurse, 'PENDING', `startDate: "${since}"`)).toEqual(['New', 'Elsewhere']);
  expect(await listed(nurse, 'PENDING', `endDate: "${since}"`)).toEqual(['Old']);
  // Neither word is in a title: the search also has to look at the names of the people in a
  // request.
  for (const name of ['carter', 'lily']) {
    expect(await listed(nurse, 'PENDING', '', name)).toEqual(['New']);
  }
});

it('archives for one user only', async () => {
  const { id } = addSignatureRequest(platform.world, { status: 'SIGNED' });
  // Archiving moves the request between the nurse's own lists, while the patient goes on seeing it
  // as signed.
  await change(nurse, 'archive', id, 'ARCHIVE');
  expect(await listed(nurse, 'ARCHIVE')).toEqual(['Consent']);
  expect(await listed(nurse, 'SIGNED')).toEqual([]);
  expect(await listed(patient, 'SIGNED')).toEqual(['Consent']);
});

it.each([
  ['a resend by a signer', scheduler, 'resend', { associateId: scheduler }, /Only the sender/],
  ['a resend after signing', nurse, 'resend', { status: 'SIGNED' }, /been signed/],
  ['a cancel by a stranger', scheduler, 'cancel', {}, /no such document/],
  ['a cancel by the patient', patient, 'cancel', {}, /Only the care team/],
  ['a cancel after signing', nurse, 'cancel', { status: 'SIGNED' }, /been signed/],
  ['archiving without the right', patient, 'archive', { status: 'SIGNED' }, /the right/],
  ['archiving what is pending', nurse, 'archive', {}, /Only a finished/],
] as const)('refuses %s', async (_what, userId, verb, fields, message) => {
  // With this privilege the patient gets past the check of rights, so that the row about a cancel
  // by the patient reaches the rule about the care team.
  grant(platform.world, 'patient', Privileges.cancelSignatureRequest);
  // The old time matters: a resend that wrongly went through would set it to now, and the
  // comparison would notice.
  const request = addSignatureRequest(platform.world, { createdOn: 1, ...fields });
  // A deep copy, so that changes inside nested lists show up as well.
  const before = structuredClone(request);
  const { errors } = await change(userId, verb, request.id, verb.toUpperCase());
  expect(errors?.[0].message).toMatch(message);
  expect(request).toEqual(before);
});

it('sends no second link to who has signed, while others are asked again', async () => {
  const { world } = platform;
  const signed = { ...savedField({ id: 1 }), fieldForUser: patient, isStamped: true };
  const open = { ...savedField({ id: 2 }), fieldForUser: scheduler };
  const people = { associateId: scheduler, isSentAsLink: true };
  // In the first round the recipient's field is still open and a link is mailed. In the second it
  // is stamped and only the associate's is open, so the resend succeeds without mail. That makes
  // one mail for two resends.
  for (const fields of [
    [{ ...signed, isStamped: false }, open],
    [signed, open],
  ]) {
    const { id } = addSignatureRequest(world, { ...people, fields });
    expect((await change(nurse, 'resend', id)).errors).toBeUndefined();
  }
  expect(world.mailbox.sent).toHaveLength(1);
});

// The draft is on nobody's worklist, so both recorded calls belong to the second request.
it("tells only a request's own people of it, and nobody of a draft", () => {
  const send = vi.spyOn(platform.sockets, 'send');
  announceRequest(platform, addSignatureRequest(platform.world, { status: 'DRAFT' }));
  announceRequest(platform, addSignatureRequest(platform.world));
  expect(send.mock.calls.map(([person]) => person.id)).toEqual([nurse, patient]);
});

it('narrows the signers to one patient and the staff, and keeps them from patients', () => {
  const { world } = platform;
  const query = { roles: '3,6', filterByPatientId: 62 };
  const found = findSigners(world, world.person(nurse), query);
  // Sorted because the order of the search is not under test. The default sort compares as text,
  // which suits two ids of two digits.
  expect(
    found
      .filter(({ roleId }) => roleId === 3)
      .map(({ id }) => id)
      .sort(),
  ).toEqual([62, 71]);
  // Staff have to survive the filter by patient.
  expect(found.map(({ roleId }) => roleId)).toContain(6);
  expect(() => findSigners(world, world.person(patient), query)).toThrow('care team');
});
