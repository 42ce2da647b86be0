// Links are forwarded, and mailboxes are shared. What becomes of a link in a stranger's hands?
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { graphqlEndpoints } from '../../server/graphql';
import type { ServerName } from '../../server/servers';
import { callServer } from '../../server/testing';
import { startPlatform, type RunningPlatform } from '../../start';
import { addContact, addPatient } from '../../world/builders';
import { linksIn } from '../../world/mailbox';
import { demoAccounts, type Person } from '../../world/people';
import { uuidOf } from '../../world/user-record';
import type { World } from '../../world/world';
import { addSignatureRequest } from '../documents/requests';
import { askToLookAfter } from '../enrolment/contacts';
import { addForm } from '../forms/entries';
import { addRoom } from '../messaging/builders';
import { sendLinks } from '../video/links';
import { addVideoRoom } from '../video/video-rooms';
import { addVisit } from '../visits/visits';
import { maxCodes } from './guess-limit';
import { homeLink, itemLink } from './mail-link';
import { kinds, openLink, type Kind } from './testing';

/**
 * Set anew before each test, since the tests cancel forms, expire links and change the tenant's
 * settings. The helpers below read these variables, so they work only inside a test.
 */
let platform: RunningPlatform;
let world: World;
let patient: Person;
let contact: Person;
let nurse: Person;

beforeEach(async () => {
  platform = await startPlatform();
  ({ world } = platform);
  patient = addPatient(world, {
    firstName: 'Winifred',
    username: 'winifred.hale@mail.test',
    dateOfBirth: '07/23/1953',
    zip: 'ZIP-13131',
    mrn: 'MR-4242',
    mobile: '+12125550131',
    savedSignature: 'c2lnbmF0dXJl',
  });
  // The number doubles as the username, so a reply that gives away either one matches
  // privateFacts.
  const phone = '+12125550999';
  contact = addContact(world, [patient], { username: phone, mobile: phone, firstName: 'Lucian' });
  nurse = Object.assign(platform.account('nurse'), { mobile: '+12125550034' });
});

afterEach(() => platform.close());

/** The token in a link of this kind that was sent to somebody. */
function tokenFor(kind: Kind, person: Person): string {
  const to = person.id;
  // Made for each kind, though only a message link and a call link use it. The person must be a
  // member, as linkedItem gives nothing to others.
  const room = addRoom(world, { createdBy: demoAccounts.scheduler, memberIds: [to] });
  // Functions, so that only the item of the wanted kind is added. The consent entry asks first and
  // then yields the patient's id, because a consent link's item is the patient to be looked after.
  const makers: Record<Kind, () => number | string> = {
    forms: () => addForm(world, { recipientId: to }).id,
    document: () => addSignatureRequest(world, { recipientId: to }).id,
    message: () => room.id,
    download: () =>
      addForm(world, { recipientId: to, state: 'completed', submittedAt: 1, submissionId: 7 }).id,
    'user-consent': () => (askToLookAfter(world, nurse, patient, person), patient.id),
    'visit-view': () => addVisit(world, { patientId: patient.id, staffIds: [nurse.id] }).key,
    call: () => sendLinks(world, addVideoRoom(world, room.id, demoAccounts.scheduler))[0].id,
  };
  // Has to come before the link is looked for: for a call, this is the step that sends the mail
  // searched below.
  const itemId = makers[kind]();
  // A call's link is taken from the mailbox, and the last one counts, because a test may have made
  // an earlier one. The other kinds build theirs from the item's id.
  const link =
    kind === 'call'
      ? world.mailbox.sent.flatMap(linksIn).findLast((one) => one.includes('token='))!
      : itemLink(world, person, { flow: kind, itemId, source: 'form' });
  return new URL(link).searchParams.get('token')!;
}

const open = (kind: Kind, token: string) => openLink(platform, kind, token);

/**
 * Covers the birth date in both orders, such as 07/23/1953 and 1953-07-23, and the saved signature
 * as it is stored. The digits 5550 occur in all three phone numbers set above.
 */
const privateFacts = /23.1953|1953-07|ZIP-|MR-4242|5550|c2lnbmF0dXJl/;
// A token may hold "Ann" by chance, but hardly as a word.
const names = /Winifred|winifred|Lucian|\bAnn\b|ann.lee/;
const unaskedKinds: Kind[] = ['user-consent', 'call'];
/**
 * A function, because the three are filled in before each test; an object built while the file
 * loads would hold undefined.
 */
const people = () => ({ patient, contact, nurse });

it.each(kinds)(
  'a %s link tells nothing by which its holder could pass for somebody',
  async (kind) => {
    for (const [name, person] of Object.entries(people())) {
      const { reply, session } = await open(kind, tokenFor(kind, person));
      expect(session, name).toBeTruthy();
      expect(reply, name).not.toMatch(privateFacts);
      if (!unaskedKinds.includes(kind)) expect(reply, name).not.toMatch(names);
    }
  },
);

/** What the session may ask for without naming anything. */
function allowed(session: string): string[] {
  // A session without a rule is not confined at all, which is how admitSession leaves it after a
  // right code. The default then lets each name through.
  const { allows = () => true } = platform.sessions.find(session)!;
  const fields = graphqlEndpoints.flatMap((endpoint) => platform.graphql.fieldsOf(endpoint));
  const calls = platform.routes.filter(({ open: isOpen }) => !isOpen);
  const names = [...calls.map(({ endpoint }) => endpoint), ...fields, ...platform.sockets.events];
  // With empty values, a rule such as names('sentId', 5) compares 'undefined' with '5' and says
  // no. What is left are the calls that pass without an id, sorted so that lists can be compared.
  return names.filter((name) => allows(name, {})).sort();
}

const dob = '1953-07-23';

async function send(endpoint: string, headers: Record<string, string>, body: object) {
  const init = { method: 'POST', headers, body: JSON.stringify(body) };
  return (await callServer(platform, 'core', `/${endpoint}`, init)).json();
}

/**
 * Asks for a code and takes it from the world instead of the mail. The sessionId belongs to the
 * code, not to the link's session. The headers say whom it is for: a token with its session, or
 * the id of a home link.
 */
async function readCode(headers: Record<string, string>) {
  const { sessionId } = await send(ApiEndpoints.identityValidationSendOtp, headers, {});
  return { sessionId, otp: world.codes.get(sessionId)?.code };
}

/** Passes the check as the person who was meant. */
async function pass(token: string, session: string): Promise<object> {
  // Both are needed: the token names the link, and the session names the browser that opened it.
  // openedBy finds an entry only if the two belong together.
  const headers = { token, 'authentication-token': session };
  return send(ApiEndpoints.identityValidation, headers, { dob, ...(await readCode(headers)) });
}

const connection = [ApiEndpoints.logout, 'forseDisconnect', 'hellow', 'isConnected', 'joinToApp'];
/**
 * These name no room and still pass: the upload asks only that the room exists, and the two events
 * are let through as they are.
 */
const chat = [ApiEndpoints.messageFileUpload, 'leaveChatRoom', 'typing'];

/** What is answered to somebody whom nobody has asked anything, for calls that name no item. */
const unasked: Record<Kind, string[]> = {
  forms: connection,
  document: [...connection, 'expireToken', 'getSiteDetails', 'siteFcMappings'],
  message: [...connection, ...chat],
  download: connection,
  'user-consent': connection,
  'visit-view': [...connection, ApiEndpoints.getTIimezones],
  call: [...connection, 'generateVidyoTocken', 'leaveChatRoom'],
};

describe.each(kinds)('whoever holds a %s link', (kind) => {
  it.each(['patient', 'contact', 'nurse'] as const)(
    'gets no further when its %s passes the check',
    async (name) => {
      const person = people()[name];
      const token = tokenFor(kind, person);
      // One link in two browsers, each with a session of its own. Passing the check in hers must
      // leave the stranger's as it was.
      const [stranger, hers] = [await open(kind, token), await open(kind, token)];
      const isAsked = !unaskedKinds.includes(kind);
      if (isAsked) expect(await pass(token, hers.session)).toMatchObject({ status: true });
      // While a document's check is pending, createDocumentActivity may pass too, but only with
      // params that name the document. The empty values used here name none, so logout stands
      // alone.
      expect(allowed(stranger.session)).toEqual(
        isAsked ? [ApiEndpoints.logout] : unasked[kind].toSorted(),
      );

      // From now on a date that relatives know is enough, for what the link is for.
      if (isAsked && name !== 'nurse') {
        const headers = { token, 'authentication-token': stranger.session };
        const reply = await send(ApiEndpoints.identityValidation, headers, { dob });
        // A visit still wants a code after somebody has passed, so the date alone fails there and
        // the session stays shut.
        const asksCode = kind === 'visit-view';
        expect(reply).toMatchObject({ status: !asksCode });
        // The same facts as in privateFacts except the birth date, which this caller has just
        // sent.
        expect(JSON.stringify(reply)).not.toMatch(/ZIP-|MR-4242|5550|c2lnbmF0dXJl/);
        // Admitted without a code, the session is confined to the item, and so has the same calls
        // as one that was never asked.
        if (!asksCode) expect(allowed(stranger.session)).toEqual(unasked[kind].toSorted());
      }

      // Now nothing more is asked of patients who open a link of theirs.
      world.tenant.config[ConfigKeys.enablePatientIdentityValidation] = '0';
      // A third session, since the new setting is tried on a link opened after the change. The
      // nurse is staff and is still asked, so hers stays at logout.
      const late = await open(kind, token);
      expect(allowed(late.session)).toEqual(
        isAsked && name === 'nurse' ? [ApiEndpoints.logout] : unasked[kind].toSorted(),
      );
    },
  );
});

/** A call about an item; `other` stands in a second place, where a server might look instead. */
async function read(kind: Kind, session: string, id: number | string, other = id) {
  // Only forms and visits have a second place. For a form, the body holds `id` and the address
  // holds `other`; for a visit, the path holds `id` and the query `other`. The remaining kinds
  // ignore `other`.
  const body = JSON.stringify({
    sentId: id,
    formId: world.forms.find((one) => one.id === id)?.formId,
  });
  const query = `{ signatureRequest(sessionId: "", id: ${id}) { id } }`;
  const calls: Partial<Record<Kind, [ServerName, string, RequestInit?]>> = {
    forms: [
      'forms',
      `${ApiEndpoints.machformAuthentication}?sentId=${other}`,
      { method: 'POST', body },
    ],
    document: ['middleware', '/graphql', { method: 'POST', body: JSON.stringify({ query }) }],
    message: [
      'api',
      `/api/vorabel/v4/${ApiEndpoints.getChatMessages}?room=${id}&action=loadmessage`,
    ],
    'visit-view': ['visits', `/api/v1/${ApiEndpoints.visits}/${id}?visitKey=${other}`],
    call: ['api', `/api/vorabel/v4/${ApiEndpoints.getRoomUsers}?targetId=${id}&status=notRejected`],
  };
  // Consent and download links have no entry above, so calling this for them would throw here.
  const [server, path, init] = calls[kind]!;
  const header = server === 'middleware' ? 'authorizationtoken' : 'authentication-token';
  const answer = await callServer(platform, server, path, {
    ...init,
    headers: { [header]: session },
  });
  return answer.text();
}

/**
 * Serves forms and documents alike, as the rules only look at whether a cancellation is there, not
 * at what it says.
 */
const removal = { byId: 34, userId: 34, at: 1, on: 1, reason: '' };

// Each row has a text that appears only if the item was really read, and a step that ends the
// holder's right to it. Steps that take the last visit or video link rely on the tested one being
// made last.
it.each<[Kind, string, (id: unknown) => void]>([
  ['forms', 'ticket', (id) => (world.forms.find((one) => one.id === id)!.cancellation = removal)],
  [
    'document',
    '"id"',
    (id) => (world.signatureRequests.find((one) => one.id === id)!.cancellation = removal),
  ],
  ['message', '"content"', () => world.rooms.forEach((room) => (room.members[1].removedAt = 1))],
  ['visit-view', 'eventVisitTitle', () => (world.visits.at(-1)!.patientId = 61)],
  ['call', 'allParticipants', () => (world.videoLinks.at(-1)!.status = '2')],
])('a %s link shows a stranger its own item, as long as that lasts', async (kind, sign, end) => {
  world.tenant.config[ConfigKeys.enablePatientIdentityValidation] = '0';
  // For a call this ignores the token and takes the newest video link, so it must run right after
  // tokenFor.
  const itemOf = (token: string) =>
    kind === 'call'
      ? world.videoLinks.at(-1)!.room.chatRoomId
      : world.linkTokens.read(token, kind).claims!.itemId;
  // Made first, so that the item under test is the newest one when `end` looks for it.
  const other = itemOf(tokenFor(kind, patient));
  const token = tokenFor(kind, patient);
  const id = itemOf(token);
  // The check is passed in a session that is then dropped. The reads below use one opened later,
  // which has given neither date nor code.
  if (kind !== 'call') await pass(token, (await open(kind, token)).session);

  const { session } = await open(kind, token);
  const shown = await read(kind, session, id);
  expect(shown).toContain(sign);
  expect(shown).not.toMatch(privateFacts);
  expect(await read(kind, session, other)).not.toContain(sign);
  // Here the holder's own id stands in the second place and the foreign one in the first. A rule
  // that looked at one place while the server read the other would show the foreign item.
  expect(await read(kind, session, other, id)).not.toContain(sign);
  end(id);
  // The session is still the old one. It loses the item because itemCalls reads the world again
  // for each call.
  expect(await read(kind, session, id)).not.toContain(sign);
  if (kind !== 'call') expect((await open(kind, token)).session).toBe('');
});

it('tells who fills in a form by its link that it was canceled meanwhile', async () => {
  world.tenant.config[ConfigKeys.enablePatientIdentityValidation] = '0';
  const token = tokenFor('forms', patient);
  await pass(token, (await open('forms', token)).session);
  const form = world.forms.at(-1)!;
  const shown = await read('forms', (await open('forms', token)).session, form.id);
  const { ticket } = JSON.parse(shown) as { ticket: string };
  // Canceled only after the ticket was handed out, so the page is already open when its sender
  // takes the form back. The request below carries that ticket and no session.
  form.cancellation = removal;
  const path = `/${ApiEndpoints.embed}?id=${form.formId}&ticket=${ticket}`;
  const answer = await callServer(platform, 'forms', path, { method: 'POST', body: '{}' });
  expect(await answer.text()).toContain('This form has been canceled.');
});

describe('whoever holds a home link', () => {
  const idOf = (link: string) => new URL(link).searchParams.get('id')!;

  // Gives an empty string when no session was handed out, which is what the refused attempts below
  // are compared with.
  async function logIn(notificationId: string, person: Person, given: object): Promise<string> {
    const fields = { notificationId, userId: uuidOf(person), ...given };
    const init = { method: 'POST', body: JSON.stringify(fields) };
    const path = `/api/vorabel/v4/${ApiEndpoints.loginApi}`;
    const answer = await callServer(platform, 'api', path, init);
    return (await answer.json()).authenticationToken ?? '';
  }

  it.each([
    ['patient', true],
    ['contact', true],
    ['nurse', false],
  ] as const)('opens no home of a %s without a code of hers', async (name, hasHome) => {
    const person = people()[name];
    const notificationid = idOf(homeLink(world, person));
    const enter = (given: object) => logIn(notificationid, person, given);
    const path = `/${ApiEndpoints.configurations.replace('{notificationId}', notificationid)}`;
    const reply = await (await callServer(platform, 'core', path)).text();
    expect(reply).toContain(uuidOf(person));
    expect(reply).not.toMatch(privateFacts);
    expect(reply).not.toMatch(names);

    expect(await enter({ dob })).toBe('');
    const code = await readCode({ notificationid });
    const session = await enter({ dob, ...code });
    // Even the right date and code open no home for the nurse, so no user is found for her.
    expect(platform.sessions.find(session)?.user).toBe(hasHome ? person : undefined);

    const strangers = idOf(homeLink(world, addPatient(world)));
    // No code, the code already used above, and a fresh one sent for another patient's link: each
    // must fail although the date is given.
    for (const given of [{}, code, await readCode({ notificationid: strangers })]) {
      expect(await enter({ dob, ...given })).toBe('');
    }
    const last = await readCode({ notificationid });
    // The code in `last` is fresh and unused, so only the expired link can be the reason for the
    // refusal.
    world.homeLinks.get(notificationid)!.validUntil = 0;
    expect(await enter({ dob, ...last })).toBe('');
    expect((await callServer(platform, 'core', path)).ok).toBe(false);
  });
});

it('a link sends its person no more than ten codes in half an hour', async () => {
  const token = tokenFor('forms', patient);
  const { session } = await open('forms', token);
  const sent = () => world.mailbox.sent.filter(({ text }) => text.includes('Your code')).length;
  // Each pass asks for exactly one code, one after the other, so the count of mails equals the
  // count of rounds.
  for (let asked = 0; asked < maxCodes; asked++) await pass(token, session);
  expect(sent()).toBe(maxCodes);
  await pass(token, session);
  expect(sent()).toBe(maxCodes);
});
