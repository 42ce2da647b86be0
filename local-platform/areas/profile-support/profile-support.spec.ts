/*
 * Tests profiles, pictures, feedback, deliveries and education materials through the platform's
 * own HTTP routes. Each test starts a fresh platform, sends requests as one of the demo accounts
 * and then checks the answer, the user record or the world itself. The expected tickets, counts
 * and sites come from the seeds, so a change to the seeded data has to be matched here.
 */
import { createCanvas, loadImage } from '@napi-rs/canvas';

import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import type { AccountName } from '../../platform';
import { callServer } from '../../server/testing';
import { startPlatform, type RunningPlatform } from '../../start';
import { demoAccounts } from '../../world/people';
import { userRecord } from '../../world/user-record';
import { activeMembers } from '../messaging/rooms';
import { threadRow } from '../messaging/thread-rows';
import { mailPasswordResetLink } from '../password-reset';

// One upload is over 10 MB.
vi.setConfig({ testTimeout: 60_000 });

/**
 * Twice as wide as high, so that the thumbnail test can tell whether proportions are kept. It also
 * serves as a signature and as an attachment.
 */
const png = createCanvas(200, 100).toBuffer('image/png');

let platform: RunningPlatform;
// Tests change people, files and mail in place, so sharing one platform would let them affect each
// other.
beforeEach(async () => {
  platform = await startPlatform();
});
afterEach(() => platform.close());

/**
 * Built anew from the world at each call, so it shows the effect of the latest update.
 */
const recordOf = (who: AccountName) => userRecord(platform.world, platform.account(who), '');
/**
 * Only the path is kept from the address, because `callServer` finds the running server itself. No
 * token is sent, as when a picture is opened from its plain address.
 */
const fetchUrl = (url: unknown) => callServer(platform, 'api', new URL(String(url)).pathname);

/**
 * A body turns the call into a POST. Each call opens a session of its own, so no test depends on
 * an earlier sign-in.
 */
function call(who: AccountName, endpoint: string, body?: FormData | string) {
  return callServer(platform, 'api', `/clinic/vorabel/v4/${endpoint}`, {
    headers: { 'Authentication-Token': platform.openSession(who).token },
    ...(body && { method: 'POST', body }),
  });
}

function formWith(name: string, bytes: Buffer): FormData {
  const form = new FormData();
  form.append('file', new File([new Uint8Array(bytes)], name));
  return form;
}

/**
 * The session is the nurse's whatever `id` says, which lets a test aim at another profile. The raw
 * text is returned so that a refusal's reason can be searched for in it.
 */
async function update(params: object, id = demoAccounts.nurse): Promise<string> {
  const query = `mutation ($id: Int!, $params: UserParams!) {
    updateUser(sessionToken: "", id: $id, params: $params) { updateStatus }
  }`;
  const answer = await callServer(platform, 'api', '/graphql', {
    method: 'POST',
    headers: { authorizationtoken: platform.openSession('nurse').token },
    body: JSON.stringify({ query, variables: { id, params } }),
  });
  return answer.text();
}

describe('a profile', () => {
  // Each update sends other fields, and the record must hold them all at the end. The last one
  // sends an empty signature, which must not erase the saved one; the mobile number is never sent
  // and must survive all three.
  it('keeps what it is sent, and leaves the rest', async () => {
    const signature = png.toString('base64');
    await update({ encodedUserSignature: signature, useSavedSign: true });
    await update({ displayName: 'Nurse Ann', defaultSitesFilter: '9', enableSmsNotifications: 0 });
    await update({ encodedUserSignature: '', notificationSoundName: 'chime' });
    expect(recordOf('nurse')).toMatchObject({
      displayName: 'Nurse Ann',
      mobile: '2125550134',
      defaultSitesFilter: [{ id: 9, name: 'Eastgate' }],
      enable_sms_notifications: '0',
      enable_email_notifications: '1',
      notificationSoundName: 'chime',
      savedUserSignature: signature,
      useSavedSign: true,
    });
  });

  // The first and third rows make the same digits, 12685550100, split in different places, so the
  // country code cannot be worked out from the joined number. The others cover a space in the code
  // and a leading zero.
  it.each([
    ['+1268', 'ag', '5550100'],
    ['+1 684', 'as', '5550100'],
    ['+1', 'us', '2685550100'],
    ['+44', 'gb', '07700900123'],
  ])('gives a number with %s back as it came', async (countryCode, countryIsoCode, mobile) => {
    await update({ countryCode, countryIsoCode, mobile });
    // Saves something unrelated, to show that the stored number is not rewritten by an update that
    // leaves it out.
    await update({ useSavedSign: false });
    expect(recordOf('nurse')).toMatchObject({ countryCode, countryIsoCode, mobile });
  });

  // The first four rows each have one bad value, and the last has none but aims at somebody else's
  // profile.
  it.each([
    [{ name: ' ' }, demoAccounts.nurse, 'is missing'],
    [{ name: 'TOM.OKAFOR@larkfield.test' }, demoAccounts.nurse, 'Somebody else'],
    [{ defaultSitesFilter: '7,12' }, demoAccounts.nurse, 'your own sites'],
    [{ encodedUserSignature: 'AAAA' }, demoAccounts.nurse, 'must be a PNG'],
    [{}, demoAccounts.scheduler, 'your own profile'],
  ])('takes nothing of %j for user %d', async (params, id, reason) => {
    // A deep copy, since a plain reference would change along with the people and always compare
    // equal.
    const before = structuredClone(platform.world.people);
    // The first name is fine by itself. It must still not be saved, so an update is taken as a
    // whole or not at all.
    expect(await update({ firstName: 'Eve', ...params }, id)).toContain(reason);
    expect(platform.world.people).toEqual(before);
  });

  // The columns are what the nurse has of her own, her username afterwards, and where her mail
  // goes. With no separate email the username itself changes to the new address; with an email or
  // a phone number as username, the username stays and only the mail address moves.
  it.each([
    [{}, 'ann@new.test', 'ann@new.test'],
    [{ email: 'lee@mail.test' }, 'ann.lee@larkfield.test', 'ann@new.test'],
    [{ username: '+12125550134' }, '+12125550134', 'ann@new.test'],
  ])('of a nurse with %j changes her address, by which she may sign in', async (own, name, to) => {
    const nurse = Object.assign(platform.account('nurse'), own);
    // Sends back the address the record already shows, as a form saved without edits would; her
    // own fields must stay as they were.
    await update({ name: recordOf('nurse').username });
    expect(nurse).toMatchObject(own);
    await update({ name: 'ann@new.test' });
    expect(nurse.username).toBe(name);
    // The reset mail shows which address is really in use, beyond what the record displays.
    mailPasswordResetLink(platform.world, nurse);
    expect(platform.world.mailbox.sent).toMatchObject([{ to }]);
    expect(recordOf('nurse')).toMatchObject({ username: to, userName: name });
  });

  it("names a caregiver's patient in the spelling of both workflows", () => {
    const george = { patientId: 62, firstName: 'George', dob: '11/21/1943' };
    expect(recordOf('caregiver')).toMatchObject({
      caregiver_userid: '62',
      caregiver_dob: george.dob,
      alternate_contact_patient: [george],
      associated_user: [{ ...george, firstname: 'George' }],
    });
    expect(recordOf('patient')).not.toHaveProperty('caregiver_userid');
  });
});

describe('a picture', () => {
  const maxSize = AppConstants.profileImageMaxSize;
  // The session is the nurse's while the query names the owner, so the scheduler's id must lead to
  // 403.
  const upload = (userId: number, bytes: Buffer) =>
    call('nurse', `${ApiEndpoints.profileImageUpload}?userId=${userId}`, formWith('me.png', bytes));

  it("shows in the others' inbox until it is removed", async () => {
    const { world } = platform;
    const { nurse, patient } = demoAccounts;
    await upload(nurse, png);
    const url = recordOf('nurse').profileImageThumbUrl;
    const thumbnail = await loadImage(await (await fetchUrl(url)).arrayBuffer());
    // 200 by 100 scaled to a width of 96 gives a height of 48.
    expect([thumbnail.width, thumbnail.height]).toEqual([96, 48]);
    // Collects the patient's rows from all rooms he is active in; at least one must carry the
    // nurse's new thumbnail.
    const pictures = world.rooms.flatMap((room) =>
      activeMembers(world, room)
        .filter(({ userId }) => userId === patient)
        .map((member) => threadRow(world, room, member).chatAvatar),
    );
    expect(pictures).toContain(url);

    await call('nurse', ApiEndpoints.deleteAvatar, JSON.stringify({ userId: nurse }));
    expect((await fetchUrl(url)).status).toBe(404);
    // The record no longer points to the deleted file, yet the address it gives must still load a
    // picture.
    expect((await fetchUrl(recordOf('nurse').profileImageUrl)).status).toBe(200);
  });

  // The second case sends SVG text under the name `me.png`, so the name alone must not let it in.
  // The third fills its buffer with repeated PNG bytes, so it passes the check of the kind and
  // fails on its size, by a single byte.
  it.each([
    ["somebody else's", demoAccounts.scheduler, () => png, 403],
    ['no picture', demoAccounts.nurse, () => Buffer.from('<svg onload="x"/>'), 400],
    ['too big', demoAccounts.nurse, () => Buffer.alloc(maxSize + 1, png), 413],
  ])('is refused if it is %s', async (_case, userId, bytes, status) => {
    expect((await upload(userId, bytes())).status).toBe(status);
    expect(platform.world.people.filter(({ avatar }) => avatar)).toEqual([]);
  });
});

describe('feedback', () => {
  const attach = async (name: string) => {
    const answer = await call('nurse', ApiEndpoints.fileUpload, formWith(name, png));
    return (await answer.json()) as { status: number; url: string };
  };

  it('takes only the allowed files, and serves no other file of the store', async () => {
    expect(await attach('run.exe')).toEqual({ status: 0 });
    const { url } = await attach('screen.png');
    expect((await fetchUrl(url)).status).toBe(200);
    const [document] = platform.world.files.ownedBy(demoAccounts.nurse);
    // Resolving the name against the attachment's address replaces its last part, which asks the
    // feedback folder for a file the nurse owns.
    expect((await fetchUrl(new URL(document.name, url))).status).toBe(404);
  });

  it('is mailed for nobody without a session', async () => {
    // Sent without any token. The text and recipient are complete, so the missing session is the
    // only reason to fail.
    const answer = await callServer(platform, 'api', `/hook/web/${ApiEndpoints.notify}`, {
      method: 'POST',
      body: JSON.stringify({ message: [{ text: 'Buy now', to: [{ email: 'a@b.test' }] }] }),
    });
    expect(answer.ok).toBe(false);
    expect(platform.world.mailbox.sent).toEqual([]);
  });
});

describe('deliveries', () => {
  async function tickets(who: AccountName, endpoint: string, query: string) {
    const answer = await call(who, `${endpoint}?orderby=${AppConstants.sortOrderDesc}&${query}`);
    const { deliveryData } = (await answer.json()) as { deliveryData: Record<string, string>[] };
    return deliveryData.map((row) => row['courierTicketNumber']);
  }
  const completed = `viewStatus=${AppConstants.completed}`;

  // Rows without `viewStatus` list what is still under way. An offset of 10 leaves the last two of
  // the patient's twelve delivered boxes. The `userId` in a query has no effect: the caregiver
  // gets the delivery of the person she looks after, and the partner gets none.
  it.each<[AccountName, string, string[]]>([
    ['patient', 'limit=2', ['LF-4130', 'LF-4129']],
    ['patient', `${completed}&offset=10`, ['LF-4070', 'LF-4069']],
    ['patient', 'searchText=lf-4125', ['LF-4125']],
    ['caregiver', 'userId=61', ['LF-4140']],
    ['nurse', `${completed}&searchText=george`, ['LF-4090']],
    ['partner', 'userId=61', []],
  ])('of the %s with %s', async (who, query, expected) => {
    expect(await tickets(who, ApiEndpoints.getDeliveryListing, query)).toEqual(expected);
  });

  it('stay hidden from staff of other sites', async () => {
    const events = () =>
      tickets('nurse', ApiEndpoints.getDeliveryDetails, 'selectedDeliveryTicket=LF-4090');
    expect(await events()).toHaveLength(4);
    // Changes the nurse's sites on the running platform; the next request must already follow
    // them, and an unreachable ticket gives an empty list, not an error.
    platform.account('nurse').siteIds = [7];
    expect(await events()).toEqual([]);
  });
});

// The patient's 23 leaflets fill a page of 20 and leave 3. The caregiver was given five, and the
// `toId` in her query does not change whose materials are listed.
it.each<[AccountName, string, number]>([
  ['patient', 'pageCount=0', 20],
  ['patient', 'pageCount=1', 3],
  ['patient', 'searchKeyword=PICC', 1],
  ['caregiver', 'toId=61', 5],
])('gives the %s, for %s, %d education materials', async (who, query, count) => {
  const answer = await call(who, `${ApiEndpoints.getEduMaterials}?${query}`);
  expect(await answer.json()).toHaveLength(count);
});
