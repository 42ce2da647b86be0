/*
 * Checks over HTTP and sockets who may invite people to a chat room or remove them, and what the
 * people concerned get to know. Each test starts its own platform with five extra people and one
 * room, and posts as a chosen user. The post helper addresses whichever room the shared variable
 * holds, so a test that wants another kind of room replaces it first.
 */
import { onTestFinished } from 'vitest';

import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { ChatThreadType } from '../../../src/app/core/constants/chat-enumerations';
import { Privileges } from '../../../src/app/core/constants/privileges';
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import { callServer, connectSocket } from '../../server/testing';
import { startPlatform, type RunningPlatform } from '../../start';
import { addPatient, addStaff } from '../../world/builders';
import { demoAccounts } from '../../world/people';
import { addRoom } from '../messaging/builders';
import { activeMembers, type Room } from '../messaging/rooms';

const { nurse, patient, scheduler, caregiver } = demoAccounts;
const [ruth, pharmacists] = [36, 5];
/**
 * Ids for the people added before each test. The 5 here and the 5 of the pharmacists don't clash,
 * one being a user and the other a role.
 */
const [inviter, stranger, otherPatient, farPatient, farColleague] = [1, 2, 3, 4, 5];
const { inviteUserToChatRoom: invite, removeChatRoomParticipants: remove } = ApiEndpoints;

let platform: RunningPlatform;
let room: Room;

beforeEach(async () => {
  platform = await startPlatform();
  const { world } = platform;
  // Holds this one privilege, so the refusals show what it does not cover.
  addStaff(world, { id: inviter, privileges: [Privileges.inviteToChat] });
  // Has every privilege but is not in the room, so privileges alone must not be enough.
  addStaff(world, { id: stranger, privileges: Object.values(Privileges) });
  addPatient(world, { id: otherPatient });
  addPatient(world, { id: farPatient, siteIds: [12] });
  addStaff(world, { id: farColleague, siteIds: [12] });
  room = addRoom(world, { memberIds: [nurse, inviter] });
});

afterEach(() => platform.close());

/**
 * Opens a new session for the user on each call. The given fields come last, so they could also
 * name another chatroomId.
 */
async function post(userId: number, endpoint: string, fields: object): Promise<Response> {
  const { token } = platform.sessions.open(platform.world.person(userId));
  return callServer(platform, 'api', `/clinic/vorabel/v4/${endpoint}`, {
    method: 'POST',
    headers: { 'authentication-token': token },
    body: JSON.stringify({ chatroomId: room.id, ...fields }),
  });
}

it.each([
  ['an invitation by a stranger', stranger, invite, scheduler],
  ['an invitation by a patient', patient, invite, scheduler],
  ['another patient without the privilege', inviter, invite, otherPatient],
  ['a patient of a foreign site', nurse, invite, farPatient],
  ['a colleague of another site than the patient’s', nurse, invite, farColleague],
  ['a removal by a stranger', stranger, remove, nurse],
  ['a removal without the privilege', inviter, remove, nurse],
  ['a patient who removes herself', patient, remove, patient],
])('refuses %s', async (_what, by, endpoint, userId) => {
  expect((await post(by, endpoint, { userId })).status).toBe(403);
  // A refusal must also leave the membership as it was.
  expect(activeMembers(platform.world, room)).toHaveLength(3);
});

it('tells the newcomers from those who were there', async () => {
  // Both lists travel as JSON strings inside the JSON body. The nurse is in the room already and
  // has to come back as failed, without stopping the other invitations.
  const multipleInvite = JSON.stringify([{ id: ruth }, { id: nurse }]);
  const inviteRoles = JSON.stringify([pharmacists]);
  expect(await (await post(inviter, invite, { multipleInvite, inviteRoles })).json()).toMatchObject(
    {
      data: {
        inviteStatus: 1,
        invitedUsersInfo: [{ displayName: 'Ruth Varga' }],
        invitedRoles: [{ roleName: 'Pharmacist' }],
        inviteFailedStatus: 1,
        failedUsersInfo: [{ displayName: 'Ann Lee' }],
      },
    },
  );
});

it('gives each recipient of a masked message one reply room, and its sender none', async () => {
  const fields = { kind: ChatThreadType.MASKED, createdBy: nurse, memberIds: [patient, caregiver] };
  room = addRoom(platform.world, fields);
  const reply = async (by: number) => (await post(by, ApiEndpoints.maskedMessageReply, {})).text();
  const first = await reply(patient);
  // Asking again leads to the same reply room and makes no second one.
  expect(await reply(patient)).toBe(first);
  expect(await reply(caregiver)).not.toBe(first);
  expect(await reply(nurse)).toContain('Only the recipients');
});

it.each([
  [ChatThreadType.PDG, 2],
  [ChatThreadType.STAFF_TO_STAFF, 0],
])('tells who enters and leaves a room of the kind %s of it %i times', async (kind, times) => {
  // Being a member here, the stranger may use those privileges to invite and remove.
  room = addRoom(platform.world, { kind, createdBy: nurse, memberIds: [stranger] });
  const socket = connectSocket(platform, platform.openSession('scheduler').token);
  onTestFinished(() => void socket.disconnect());
  const told = vi.fn();
  socket.on(SocketEvents.pdgParticipantUpdate, told);
  const join = () => socket.emitWithAck(SocketEvents.joinToApp, { user: scheduler });
  // Joins before the first change, so that the socket is known as the scheduler's when the news
  // goes out.
  await join();

  // The scheduler hears of entering and of leaving, which makes two. Ruth's entry in between is
  // not told to this socket, and a staff room tells none of it.
  await post(stranger, invite, { userId: scheduler });
  await post(stranger, invite, { userId: ruth });
  await post(stranger, remove, { userId: scheduler });
  // Events keep their order, so whatever was sent has come before this answer.
  await join();
  expect(told).toHaveBeenCalledTimes(times);
});
