/*
 * Builds the page of messages that a room shows, together with the data of the room itself. A
 * request passes the membership check, is cut down to what the member may read, then filtered and
 * paged, and each remaining message is turned into a record for this particular reader. Names,
 * tags, flags, read receipts and patient details all depend on that reader, so records can't be
 * shared between people.
 */
import type {
  ChatMessageRecord,
  ChatRoomHistory,
  RoomPatient,
  RoomRecord,
} from '../../../src/app/chat-room/chat-records';
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ChatThreadType, TagType } from '../../../src/app/core/constants/chat-enumerations';
import { numbersOf } from '../../server/incoming';
import type { Route, SignedInCall } from '../../server/route';
import { readablePatient } from '../../world/patient-access';
import type { Person } from '../../world/people';
import { avatarOf } from '../../world/pictures';
import { nameFor } from '../../world/names';
import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import { deleteUndoHistory } from '../message-actions/deleting';
import { sitesOf } from '../messaging/membership';
import {
  asReadBy,
  deletedTime,
  isSystemMessage,
  shownText,
  type Message,
} from '../messaging/messages';
import { messageTypeOf, requireRoom, type Member, type Room } from '../messaging/rooms';
import { seesTags, tagRecords, threadRow } from '../messaging/thread-rows';
import { userRow } from '../user-search';
import { deliveryList } from './delivery';

const { messageFilterOptions, messageLoadLimit } = AppConstants;
/**
 * The options are taken by position: the first is skipped, the second shows only members'
 * messages, the third only system messages. Reordering the constant would swap the filters.
 */
const [, membersOnly, systemOnly] = messageFilterOptions.map(({ value }) => value);

/** A page of a room's messages, newest first, or the one message that `id` names. */
export const historyRoute: Route = {
  method: 'GET',
  endpoint: ApiEndpoints.getChatMessages,
  answer: (call, { world }): ChatRoomHistory => {
    const [room, member] = requireRoom(world, call.query['room'], call.user);
    const id = Number(call.query['id']);
    // A missing or unreadable `last` becomes NaN and then Infinity, which every message id is
    // below, so the newest page is returned.
    const last = Number(call.query['last']) || Infinity;
    const readable = asReadBy(room, member).messages;
    // A message asked for by id skips the filters, but it still has to be among those that
    // `asReadBy` leaves to this member.
    const messages = id
      ? readable.filter((message) => message.id === id)
      : readable.filter((message) => message.id < last).filter(filterOf(call));
    // Filtering comes before the cut, or a page could come out short while older matches exist.
    // With 22 matches and a limit of 20, `slice` keeps the last 20, and `reverse` puts the newest
    // first.
    return {
      success: true,
      ...roomRecord(world, room, member),
      content: messages
        .slice(-messageLoadLimit)
        .reverse()
        .map((message) => messageRecord(world, room, message, call.user)),
    };
  },
};

/**
 * Reads the query once and returns the test for a single message. A filter that is missing or 0
 * lets everything through, and those given must all hold.
 */
function filterOf({ query, queryLists, user }: SignedInCall): (message: Message) => boolean {
  const priority = Number(query['messagePriority']);
  const flag = Number(query['flagVlaue']);
  // Tags arrive as one text with commas, and dropping empty pieces keeps `401,` from adding an id
  // that was never asked for.
  const tagIds = numbersOf(query['tagIds']?.split(',').filter(Boolean));
  const mentioned = numbersOf(queryLists['mentionedUsers']);
  // One common id is enough, and an empty list of wanted ids counts as no filter.
  const isAnyOf = (wanted: number[], ids: number[]) =>
    !wanted.length || wanted.some((id) => ids.includes(id));
  // The comparison works by exclusion: system messages drop out when only members' are wanted, and
  // the other way round, while any other value drops neither. System messages never match a
  // priority, and only the reader's own flag counts, since flags are kept by user.
  return (message) =>
    query['messageFilter'] !== (isSystemMessage(message) ? membersOnly : systemOnly) &&
    (!priority || (message.priority === priority && !isSystemMessage(message))) &&
    (!flag || message.flags.get(user.id) === flag) &&
    isAnyOf(tagIds, tagsFor(user, message)) &&
    isAnyOf(mentioned, message.mentionedIds);
}

/**
 * Serves both the filter and the record. Readers who may not see tags therefore can't find out
 * about them by filtering either, as nothing matches for them.
 */
function tagsFor(reader: Person, message: Message): number[] {
  return seesTags(reader) ? message.tagIds : [];
}

/** Being in the room gives no right to the details of a patient whom it is not about. */
function tiedPatient(world: World, room: Room, { patientId }: Message, reader: Person) {
  if (!patientId) return undefined;
  // Only the room's own patient is returned without a further check; for any other,
  // `readablePatient` decides by the reader.
  return patientId === room.patientId
    ? world.person(patientId)
    : readablePatient(world, reader, patientId);
}

function messageRecord(
  world: World,
  room: Room,
  message: Message,
  reader: Person,
): ChatMessageRecord {
  const tagIds = tagsFor(reader, message);
  // A patient is attached only along with tags that this reader sees. Without them the patient
  // fields stay empty and `patientTagInfo` is undefined.
  const patient = tagIds.length ? tiedPatient(world, room, message, reader) : undefined;
  // System messages have no author, so they get no name, no picture and no list of readers. That
  // list is meant for the author alone, and `author === reader` compares objects, not ids: the
  // reader must be the very object that `world.person` returns.
  const author = isSystemMessage(message) ? undefined : world.person(message.fromId);
  return {
    id: String(message.id),
    uniqueId: message.uniqueId,
    userid: String(message.fromId),
    displayName: author ? nameFor(world, author, reader) : '',
    avatar: author ? avatarOf(world, author) : '',
    message: shownText(message),
    sent: String(message.sent),
    sender_time: String(message.sent),
    tenantid: world.tenant.id,
    baseId: room.baseId,
    language: message.language,
    priorityId: message.priority,
    mentionedUsers: message.mentionedIds,
    repliedTo: message.repliedTo,
    messageStatus: message.deletedAt ? 0 : 1,
    messageDeletedTime: deletedTime(message),
    deleteUndoHistory: deleteUndoHistory(message),
    readUsers:
      author === reader
        ? deliveryList(world, room, message, reader).filter(({ read_time }) => read_time)
        : [],
    msg_flag: String(message.flags.get(reader.id) ?? AppConstants.flagTypes.noFlag),
    sign: (!message.deletedAt && message.signature) || AppConstants.falseAsString,
    tag: String(tagIds.length > 0),
    tagSign: String(message.areTagsApproved),
    tagedItems: tagRecords(world, tagIds, TagType.MESSAGE).map((tag) => ({
      ...tag,
      patient: patient?.id,
    })),
    patient: patient?.id ?? '',
    pdisplayname: patient ? nameFor(world, patient, reader) : '',
    patientTagInfo: patient && {
      patientId: patient.id,
      admissionId: message.admissionId,
      patient_data: patientRecord(world, patient, room),
    },
  };
}

function roomRecord(world: World, room: Room, member: Member): RoomRecord {
  const reader = world.person(member.userId);
  const { chatHeading, chatWith } = threadRow(world, room, member);
  // A partner in a patient's room is shown no more of the record than the name in the title.
  const patient =
    room.patientId && reader.group !== AppConstants.partnerGroupId
      ? world.person(room.patientId)
      : undefined;
  // `archived` reflects this member's own state, not the room's. `patient_data` is a list even
  // though it holds one patient at most, and it is empty for a room about nobody.
  return {
    title: chatHeading,
    displayName: chatWith,
    subject: room.subject,
    messageType: String(messageTypeOf(room)),
    createdBy: String(room.createdBy),
    baseId: room.baseId,
    messageGroupId: room.groupId ?? 0,
    appLessMode: room.isApplessMode,
    archived: !!member.archivedBy,
    isPdg: Number(room.kind === ChatThreadType.PDG),
    messageGroupSites: room.kind === ChatThreadType.MESSAGE_GROUP ? room.siteIds.join(',') : '',
    patient_data: patient ? [patientRecord(world, patient, room)] : [],
  };
}

/**
 * The fields after the spread replace those of the same name from `userRow`, so the order matters.
 * The site is the room's first, else the patient's first, else 0.
 */
function patientRecord(world: World, patient: Person, room: Room): RoomPatient {
  return {
    ...userRow(world, patient),
    displayName: displayName(patient),
    siteId: sitesOf(world, room)[0] ?? patient.siteIds[0] ?? 0,
    admissionId: room.admissionId,
  };
}
