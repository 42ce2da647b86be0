/*
 * Serves people of the patient group who start a chat, and holds the search for a fitting direct
 * room that staff chats use too. The GET route finds the staff at the patient's sites and then,
 * depending on world.patientsChoose, returns persons, returns roles, or opens a room with all of
 * them at once. onBehalfOf must run first, since it checks the user's rights and yields the sites
 * and the patient fields on which the later steps build.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ChatThreadType } from '../../../src/app/core/constants/chat-enumerations';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { Privileges } from '../../../src/app/core/constants/privileges';
import type { StartNewChatAnswer } from '../../../src/app/message-center/new-chat/new-chat.records';
import { Refusal, type Route } from '../../server/route';
import { nowInSeconds } from '../../world/clock';
import { isInPatientGroup } from '../../world/patient-access';
import type { Person } from '../../world/people';
import { isOn } from '../../world/user-record';
import type { World } from '../../world/world';
import { isSystemMessage } from '../messaging/messages';
import { createRoom, type Room, type RoomFields } from '../messaging/rooms';
import { requirePrivilege } from '../rights';
import { userRow } from '../user-search';
import { aboutPatient, sharesSite, type AboutPatient } from './chat-rights';

/**
 * Adds this area's own setting to the shared World type. The area's seed sets it to 'roles'.
 */
declare module '../../world/world' {
  interface World {
    /** What patients choose from. With "nothing" they write to all staff of their site at once. */
    patientsChoose: 'roles' | 'staff' | 'nothing';
  }
}

export const startNewChat: Route = {
  method: 'GET',
  endpoint: ApiEndpoints.startNewChat,
  answer: ({ user, query }, { world }): StartNewChatAnswer => {
    const about = onBehalfOf(world, user, query['associatedPatient'], query['admissionId']);
    const staff = staffAt(world, about.siteIds);
    // Sent as an ordinary answer with a message, not as a refusal. It comes before the choice of
    // mode, so no mode has to deal with an empty staff list.
    if (staff.length === 0) {
      return { data: { message: 'Nobody can take messages for your site now. Please call us.' } };
    }
    if (world.patientsChoose === 'staff') {
      return {
        staffLists: staff.map((one) => ({ ...userRow(world, one), isScheduled: !one.outOfOffice })),
      };
    }
    if (world.patientsChoose === 'roles') {
      // Keyed by role id, so a role that several staff members hold is offered once.
      const roles = new Map(staff.map(({ roleId, roleName }) => [roleId, roleName]));
      const tenant = { tenant_id: world.tenant.id, tenant_name: world.tenant.name };
      return {
        data: {
          roleList: [...roles].map(([roleId, roleName]) => ({ roleId, roleName, ...tenant })),
        },
      };
    }
    // In this mode the GET request itself may create a room. Repeating it leads to the same room
    // as long as the staff at the site stay the same and the room still takes replies.
    const memberIds = staff.map(({ id }) => id);
    const kind = ChatThreadType.PATIENT_INITIATED;
    return {
      data: { roomId: roomOf(world, { ...about, kind, createdBy: user.id, memberIds }).id },
    };
  },
};

/** Without a patient's id, users write for themselves. */
export function onBehalfOf(
  world: World,
  user: Person,
  patientId: unknown,
  admissionId: unknown,
): AboutPatient {
  requirePrivilege(user, Privileges.chatWithClinician);
  if (!isInPatientGroup(user))
    throw new Refusal(403, 'Only patients and their contacts start a chat so.');
  // A contact who names no patient is looked up under their own id, and aboutPatient refuses
  // anyone who is not a patient.
  return aboutPatient(world, user, patientId ?? user.id, admissionId);
}

export function staffAt(world: World, siteIds: readonly number[]): Person[] {
  return world.people.filter(
    (one) =>
      one.group === AppConstants.staffGroupId &&
      one.account === 'active' &&
      sharesSite(one, siteIds),
  );
}

/**
 * The same people go on in the room that they have for the same matter. Whom only a record keeps out
 * today may be back tomorrow, and would read what was written without them.
 */
export function roomOf(world: World, fields: RoomFields): Room {
  // Makes two lists comparable regardless of order and duplicates, so it does no harm if the
  // creator is also among memberIds. The default sort goes by text, which is fine because both
  // sides use it: 5, 40 and 101 become "101,40,5" each time.
  const sorted = (ids: Iterable<number>) => [...new Set(ids)].sort().join();
  const wanted = sorted([fields.createdBy, ...(fields.memberIds ?? [])]);
  // Any of the direct kinds fits, so staff and patient can go on in a room that the other side
  // began. Rooms with a subject or a visit are left alone. The time to reply matters only if the
  // creator is in the patient group; staff may go on in an older room.
  const known = world.rooms.find(
    (room) =>
      directKinds.includes(room.kind) &&
      !room.subject &&
      !room.visit &&
      (!isInPatientGroup(world.person(fields.createdBy)) || takesReplies(world, room)) &&
      room.patientId === fields.patientId &&
      room.admissionId === fields.admissionId &&
      sorted(room.roleIds) === sorted(fields.roleIds ?? []) &&
      sorted(
        room.members
          .filter(({ isDirect, removedAt }) => isDirect && !removedAt)
          .map(({ userId }) => userId),
      ) === wanted,
  );
  // Only the creator's archive mark is cleared; the other members keep theirs.
  const member = known?.members.find(({ userId }) => userId === fields.createdBy);
  if (member) member.archivedBy = undefined;
  return known ?? createRoom(world, fields);
}

/** Once the clinic's time to reply is over, patients can write only in a new chat. */
function takesReplies(world: World, { messages }: Room): boolean {
  const hours = parseFloat(world.tenant.config[ConfigKeys.messageReplyTimeout]);
  // System messages are skipped, so they don't extend the time to reply.
  const newest = messages.findLast((message) => !isSystemMessage(message));
  // There is no limit for a room without such a message, for a setting that doesn't parse as a
  // number, or while restrictToBranchHour is on.
  if (!newest || Number.isNaN(hours) || isOn(world, ConfigKeys.restrictToBranchHour)) return true;
  // With a limit of 24, a message sent 25 hours ago expired 3600 seconds ago, so the result is
  // false. Exactly at the limit the time is already over.
  return nowInSeconds() < newest.sent + hours * 3600;
}

/**
 * Broadcasts, masked messages and the rooms of groups are not among these, so roomOf can't
 * continue a direct chat in one of them, even if the members are the same.
 */
const directKinds: ChatThreadType[] = [
  ChatThreadType.PATIENT_INITIATED,
  ChatThreadType.STAFF_TO_PATIENT,
  ChatThreadType.STAFF_TO_STAFF,
];
