/*
 * Exercises the routes for new chats and bulk messages on a running platform that each test starts
 * and closes for itself. One table collects requests that must be refused, and checks that no room
 * is left behind. The other tests cover when equal requests share a room and when an existing room
 * must not be reused. Several change platform.world directly between requests to bring about a
 * state that the routes alone would not.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { ChatThreadType } from '../../../src/app/core/constants/chat-enumerations';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { callServer } from '../../server/testing';
import { startPlatform, type RunningPlatform } from '../../start';
import { addContact } from '../../world/builders';
import { nowInSeconds } from '../../world/clock';
import { demoAccounts } from '../../world/people';
import { switchOn } from '../../world/settings';
import type { World } from '../../world/world';
import { addRoom } from '../messaging/builders';
import { addMessage } from '../messaging/messages';
import type { RoomFields } from '../messaging/rooms';
import { addVisit } from '../visits/visits';

const { nurse, scheduler, patient, caregiver, partner } = demoAccounts;
const { createChatRoom, addUserToMessageGroup, broadcastMessage, maskedMessage } = ApiEndpoints;
/**
 * The refusals below hold only while the seeded people and the group with these ids stay as the
 * names say.
 */
const [patientElsewhere, nurseElsewhere, disabledNurse, closedGroup] = [108, 40, 37, 204];

let platform: RunningPlatform;
// The void keeps the hook from resolving to the platform object; the hook is there only for the
// assignment.
beforeEach(async () => void (platform = await startPlatform()));
afterEach(() => platform.close());

function post(userId: number, endpoint: string, body: object): Promise<Response> {
  // Each call opens a session for the given user, so one test can act as several people in turn.
  const { token } = platform.sessions.open(platform.world.person(userId));
  return callServer(platform, 'api', `/clinic/vorabel/v4/${endpoint}`, {
    method: 'POST',
    headers: { 'Authentication-Token': token, 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  });
}

/**
 * The const assertion makes this a tuple of endpoint and body, which can be spread into post after
 * the user's id.
 */
const chat = (chatWith: string, data: object) => [createChatRoom, { chatWith, data }] as const;
const masked = (selectedRolesPatient: number[]) =>
  [
    maskedMessage,
    { maskedMessage: { message: 'Hi', messageSubject: 'Hi', selectedRolesPatient } },
  ] as const;
/**
 * The role id is text here because the role list hands its ids out as text.
 */
const toNurses = (siteIds: string) =>
  [broadcastMessage, { message: 'Hi', selectedRoles: [{ id: '2' }], siteIds }] as const;

// Each row gives a name, the sender, the request and the expected status. The broadcast to site 12
// gets 422 and not 403: ownSites drops the foreign site without a word, and send then finds nobody
// to write to.
it.each([
  ['a patient of another site', nurse, chat('patient', { userId: patientElsewhere }), 403],
  [
    "a stranger as a patient's contact",
    nurse,
    chat('patient', { userId: 101, associatedPatient: patient }),
    422,
  ],
  ['a patient among colleagues', nurse, chat('staff', { userIds: [35, patient] }), 422],
  ['a disabled colleague', nurse, chat('staff', { userIds: [disabledNurse] }), 422],
  ['one patient to another', patient, chat('staff', { userIds: [101] }), 422],
  [
    "a chat for somebody else's patient",
    caregiver,
    chat('role', { roleId: 2, associatedPatient: patient }),
    403,
  ],
  ['a group of others', nurse, chat('messageGroup', { groupId: closedGroup, topic: 'Hi' }), 403],
  [
    'a discussion group without the privilege',
    partner,
    chat('patientGroup', { patientId: patient, topic: 'Hi' }),
    403,
  ],
  ['joining a chat that is no group', nurse, [addUserToMessageGroup, { roomId: 1003 }], 403],
  [
    'a patient joining her own discussion group',
    patient,
    [addUserToMessageGroup, { roomId: 1104 }],
    403,
  ],
  ['a broadcast by a patient', patient, toNurses('7'), 403],
  ["a broadcast to a site that is not the sender's", nurse, toNurses('12'), 422],
  ['a masked message beyond the own sites', nurse, masked([patient, patientElsewhere]), 403],
  ['a masked message to nobody', nurse, masked([]), 422],
] as const)('refuses %s', async (_what, userId, [endpoint, body], status) => {
  // The status alone would not show a room that was made before the refusal, so the rooms are
  // counted as well.
  const count = platform.world.rooms.length;
  expect((await post(userId, endpoint, body)).status).toBe(status);
  expect(platform.world.rooms).toHaveLength(count);
});

it("refuses another patient's admission", async () => {
  // With the setting off, aboutPatient ignores the admission and the request would not be refused
  // for it. With it on, the id must belong to an admission of this very patient.
  switchOn(platform.world, ConfigKeys.enableMultiAdmissions);
  const body = { chatWith: 'patient', data: { userId: patient }, admissionId: 'adm-101-1' };
  expect((await post(nurse, createChatRoom, body)).status).toBe(422);
});

it.each([
  chat('staff', { userIds: [41, 40] }),
  chat('messageGroup', { groupId: 201, topic: 'Parking' }),
  chat('patientGroup', { patientId: 101, topic: 'James' }),
])('makes one room of two equal calls (%#)', async (endpoint, body) => {
  // Exactly one more room after two calls shows two things: the first call did not land in a
  // seeded room, and the second reused the new one.
  const count = platform.world.rooms.length;
  const first: unknown = await (await post(nurse, endpoint, body)).json();
  expect(await (await post(nurse, endpoint, body)).json()).toEqual(first);
  expect(platform.world.rooms).toHaveLength(count + 1);
});

// The rows hold functions because the table is built before any platform runs; the visit and the
// contact can be added only inside the test.
it.each<[string, (world: World) => RoomFields]>([
  [
    'the nurse of a visit',
    (world) => ({ createdBy: scheduler, memberIds: [scheduler, patient], visit: addVisit(world) }),
  ],
  [
    'a daughter who is inactive today',
    (world) => {
      // Her record keeps her out today, but she stays a member. roomOf compares all members who
      // have not been removed, so a chat with the patient alone must not continue in this room.
      const contact = { relation: 'Daughter', externalId: 'AC-1', status: 'inactive' } as const;
      const { id } = addContact(world, [world.person(patient)], { contact });
      return { createdBy: scheduler, memberIds: [patient, id] };
    },
  ],
])('keeps what is written to a patient alone from %s', async (_whom, fieldsIn) => {
  const { world } = platform;
  // Starting without rooms makes the last check exact: the shared room and one new one. If the
  // second post did not reuse the room of the first, there would be three.
  world.rooms = [];
  const shared = addRoom(world, fieldsIn(world));
  await post(scheduler, ...chat('patient', { userId: patient }));
  await post(scheduler, ...chat('patient', { userId: patient }));
  expect(world.rooms).toEqual([shared, expect.anything()]);
});

it('gives a patient a new chat when the old one takes no replies any more', async () => {
  const { world } = platform;
  const roomId = async () => {
    const answer = await post(patient, ...chat('role', { roleId: 5 }));
    return ((await answer.json()) as { data: { roomId: number } }).data.roomId;
  };
  const first = await roomId();
  const room = world.rooms.find(({ id }) => id === first)!;
  // The message is 25 hours old. Under the seeded setting the room is still reused; with a limit
  // of 24 hours the time to reply ended one hour ago, and the same request must give another room.
  addMessage(world, room, { fromId: patient, text: 'Hi', sent: nowInSeconds() - 25 * 3600 });
  expect(await roomId()).toBe(first);
  world.tenant.config[ConfigKeys.messageReplyTimeout] = '24';
  expect(await roomId()).not.toBe(first);
});

it('leaves a discussion group, even a private one, to the staff of the site to which the patient moves', async () => {
  const { world } = platform;
  const fields = { kind: ChatThreadType.PDG, createdBy: nurse, memberIds: [], patientId: patient };
  const { id: roomId } = addRoom(world, fields);
  // Other rooms about this patient would add their members to the group, so only the new one is
  // kept.
  world.rooms = world.rooms.filter(({ id }) => id === roomId);
  // In a public group the openness check would let everyone through, and the private case would go
  // untested.
  world.admissions.forEach((one) => (one.isGroupPublic = false));
  const status = async (userId: number) =>
    (await post(userId, addUserToMessageGroup, { roomId })).status;
  expect(await status(nurseElsewhere)).toBe(403);
  // The move turns both answers round: the group no longer has an active member, so the nurse at
  // the new site may take it up, while the nurse who created the room is refused.
  world.person(patient).siteIds = [12];
  expect([await status(nurseElsewhere), await status(nurse)]).toEqual([200, 403]);
});
