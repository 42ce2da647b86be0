// Message groups and patient discussion groups: each is a set of rooms, one for each topic.
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ChatThreadType } from '../../../src/app/core/constants/chat-enumerations';
import { Privileges } from '../../../src/app/core/constants/privileges';
import type { GroupRoom } from '../../../src/app/message-center/new-chat/new-chat.records';
import { fieldsOf, numbersOf, textOf } from '../../server/incoming';
import { Refusal, type Route } from '../../server/route';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import { mayBeIn } from '../messaging/membership';
import {
  activeMembers,
  addMember,
  createRoom,
  findRoom,
  takesPart,
  type MessageGroup,
  type Room,
  type RoomFields,
} from '../messaging/rooms';
import { requirePrivilege } from '../rights';
import { aboutPatient, admissionOf, sharesSite, succeeded, type AboutPatient } from './chat-rights';

/** Either kind of group, as one user meets it. */
interface Group {
  /**
   * For a discussion group, these are only the rooms of one admission if an admission is named.
   */
  rooms: Room[];
  /**
   * If false, the group has a single room, which topicRoom reuses whatever topic is asked for.
   */
  hasTopics: boolean;
  /**
   * Worked out for one user, so a Group must not be reused for another. requireOpen still adds the
   * privilege and turns away the patient group.
   */
  isOpenToUser: boolean;
  /** Of a new topic's room. */
  fields: Omit<RoomFields, 'createdBy'>;
}

export const groupRoutes: Route[] = [
  {
    method: 'GET',
    version: 'v5',
    endpoint: ApiEndpoints.getMessageGroups,
    answer: ({ user, query }, { world }) => {
      requirePrivilege(user, Privileges.chatWithMessageGroups);
      const { data, siteIds } = payloadOf(query['payload']);
      const sites = numbersOf(siteIds);
      // The first filter returns a new array, so sorting does not reorder world.messageGroups.
      // Access and sites are filtered before paging, so groups the user can't open take up no
      // places on a page.
      const groups = world.messageGroups
        .filter((one) => messageGroup(world, user, one).isOpenToUser)
        .filter((one) => sites.length === 0 || sharesSite(one, sites))
        .sort((one, other) => one.name.localeCompare(other.name));
      const messageGroups = pageOf(groups, data, ({ name }) => name).map((one) => ({
        groupId: String(one.id),
        groupName: one.name,
        ...groupRoom(world, messageGroup(world, user, one), user),
      }));
      return succeeded({ messageGroups });
    },
  },
  {
    method: 'GET',
    version: 'v5',
    endpoint: ApiEndpoints.getMessagGroupTopics,
    answer: ({ user, query }, { world }) => {
      const { data } = payloadOf(query['payload']);
      const { id, filter, admissionId } = fieldsOf(data);
      // The id is a patient's for "pdg" and a message group's for anything else, so the two
      // branches must not be swapped.
      const isPdg = fieldsOf(filter)['groupType'] === 'pdg';
      const { rooms } = isPdg
        ? requirePdg(world, user, id, admissionId)
        : requireMessageGroup(world, user, id);
      // By name, which puts the topic that is the search text before those that begin with it.
      const sorted = [...rooms].sort((one, other) => one.subject.localeCompare(other.subject));
      const topics = pageOf(sorted, data, ({ subject }) => subject).map((room) => ({
        chatRoomId: String(room.id),
        subject: room.subject,
        isParticipant: flag(takesPart(world, room, user.id)),
      }));
      return succeeded({ [isPdg ? 'patientGroupTopics' : 'messageGroupTopics']: topics });
    },
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.addUserToMessageGroup,
    answer: ({ user, body }, { world }) => {
      const room = findRoom(world, fieldsOf(body)['roomId']);
      if (room?.kind === ChatThreadType.PDG) {
        // The room itself carries the patient, sites and admission, so the group is built from it
        // and not from further ids in the request.
        const about = { ...room, patientId: room.patientId! };
        // Needed besides requireOpen: discussionGroup calls a group without active members open to
        // everyone, so the user's right to be in this room has to be settled first.
        if (!mayBeIn(world, room, user)) throw notOpen();
        requireOpen(user, discussionGroup(world, user, about));
      } else if (room?.groupId) {
        requireMessageGroup(world, user, room.groupId);
      } else {
        // An unknown room and a direct chat both end here with the same 403, so this route can't
        // be used to enter a chat that belongs to no group.
        throw notOpen();
      }
      enter(room, user);
      return succeeded({ roomId: room.id });
    },
  },
];

export function requireMessageGroup(world: World, user: Person, id: unknown): Group {
  const group = world.messageGroups.find((one) => one.id === Number(id));
  // An unknown id passes undefined on, so a group that does not exist gets the same refusal as one
  // that is closed.
  return requireOpen(user, group && messageGroup(world, user, group));
}

export function requirePdg(
  world: World,
  user: Person,
  patientId: unknown,
  admissionId: unknown,
): Group {
  return requireOpen(
    user,
    discussionGroup(world, user, aboutPatient(world, user, patientId, admissionId)),
  );
}

/** Two people who start the same topic at once meet in one room. */
export function topicRoom(world: World, user: Person, group: Group, topic: unknown): Room {
  const subject = textOf(topic);
  if (!subject) throw new Refusal(422, 'A topic needs a name.');
  // Upper and lower case don't matter: "parking" meets "Parking". A group without topics takes its
  // first room whatever the subject, yet the request must still name one.
  const known = group.rooms.find(
    (room) => !group.hasTopics || room.subject.toLowerCase() === subject.toLowerCase(),
  );
  if (known) enter(known, user);
  return known ?? createRoom(world, { ...group.fields, subject, createdBy: user.id });
}

/** Who starts it anew means to write, whoever has archived it. */
function enter(room: Room, { id }: Person): void {
  // Clears the archive mark on this user's entry only; others who have archived the room keep it
  // so.
  addMember(room, id).archivedBy = undefined;
}

/** What the user search tells of a patient's discussion group. */
export function pdgInfo(world: World, user: Person, patient: Person) {
  // No admission is named here, so the rooms of all the patient's admissions count, while the
  // settings for topics and openness come from the first admission.
  return groupRoom(
    world,
    discussionGroup(world, user, { patientId: patient.id, siteIds: patient.siteIds }),
    user,
  );
}

function messageGroup(world: World, user: Person, group: MessageGroup): Group {
  const { id: groupId, memberIds, siteIds, hasTopics } = group;
  // A public group opens to staff who share one of its sites. Listed members don't depend on this
  // and get in whatever their site.
  const isForAllStaff =
    group.isPublic && user.group === AppConstants.staffGroupId && sharesSite(user, siteIds);
  return {
    rooms: world.rooms.filter((room) => room.groupId === groupId),
    hasTopics,
    isOpenToUser: memberIds.includes(user.id) || isForAllStaff,
    fields: { kind: ChatThreadType.MESSAGE_GROUP, groupId, memberIds, siteIds },
  };
}

/**
 * Its members are whoever is in one of its rooms. The first to write founds it, or takes it up again
 * where the patient has moved away from all of them.
 */
function discussionGroup(world: World, user: Person, about: AboutPatient): Group {
  const { patientId, admissionId, siteIds } = about;
  const admission = admissionOf(world, about);
  const rooms = world.rooms.filter(
    (room) =>
      room.kind === ChatThreadType.PDG &&
      room.patientId === patientId &&
      (!admissionId || room.admissionId === admissionId),
  );
  // Members are gathered over all rooms of the group, so whoever is active in one topic counts as
  // a member for the others and is also put into the fields for a new topic's room.
  const memberIds = rooms.flatMap((room) => activeMembers(world, room)).map(({ userId }) => userId);
  // Without an admission on record, the group has no topics and counts as public. A private group
  // opens to its active members, or to anyone while it has none.
  return {
    rooms,
    hasTopics: admission?.allowsSeveralThreads ?? false,
    isOpenToUser:
      memberIds.length === 0 || (admission?.isGroupPublic ?? true) || memberIds.includes(user.id),
    fields: { kind: ChatThreadType.PDG, patientId, admissionId, siteIds, memberIds },
  };
}

function requireOpen(user: Person, group: Group | undefined): Group {
  requirePrivilege(user, Privileges.chatWithMessageGroups);
  // Users of the patient group are refused even if they are among the members, as a patient is in
  // the rooms about her.
  if (!group?.isOpenToUser || user.group === AppConstants.patientGroupId) throw notOpen();
  return group;
}

function notOpen(): Refusal {
  return new Refusal(403, 'This group is not open to you.');
}

function groupRoom(world: World, { rooms, hasTopics }: Group, user: Person) {
  // With topics there is no single room to name, so the id is null and the participant flag false;
  // the rooms are then listed by the topics route.
  const room = hasTopics ? undefined : rooms.at(0);
  return {
    allowMultiThreadChat: flag(hasTopics),
    chatRoomId: room ? String(room.id) : null,
    isParticipant: flag(room && takesPart(world, room, user.id)),
  } satisfies GroupRoom;
}

function flag(value: unknown): string {
  // Goes by truthiness, so an undefined value counts as false; groupRoom relies on this when it
  // has no room.
  return value ? AppConstants.configTrue : AppConstants.configFalse;
}

function payloadOf(text: string | undefined): Record<string, unknown> {
  // Malformed JSON becomes a 400 here; without the catch the parser's own error would leave the
  // route.
  try {
    return fieldsOf(JSON.parse(text ?? ''));
  } catch {
    throw new Refusal(400, 'The payload is no JSON.');
  }
}

function pageOf<Row>(rows: Row[], data: unknown, nameOf: (row: Row) => string): Row[] {
  const { filter, pagination } = fieldsOf(data);
  const search = String(fieldsOf(filter)['search'] ?? '')
    .trim()
    .toLowerCase();
  const { page = 1, limit = AppConstants.offset } = fieldsOf(pagination);
  // Pages count from 1: page 2 with a limit of 20 gives an end of 40 and the slice from 20 to 40.
  // The search runs before the slice, so pages are made of hits, and a page past the last hit is
  // empty.
  const end = Number(page) * Number(limit);
  return rows
    .filter((row) => nameOf(row).toLowerCase().includes(search))
    .slice(end - Number(limit), end);
}
