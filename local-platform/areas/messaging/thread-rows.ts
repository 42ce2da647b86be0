// A room as the inbox shows it to one of its members.
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ChatThreadType, TagType } from '../../../src/app/core/constants/chat-enumerations';
import type {
  InboxThread,
  RawThread,
  ThreadFields,
  ThreadTag,
} from '../../../src/app/message-center/store/inbox.records';
import type { Person } from '../../world/people';
import { avatarOf } from '../../world/pictures';
import { nameFor } from '../../world/names';
import type { World } from '../../world/world';
import { sitesOf } from './membership';
import {
  asReadBy,
  deletedTime,
  isSystemMessage,
  isUnread,
  shownText,
  unreadMessages,
  type Message,
} from './messages';
import {
  activeMembers,
  isOneWay,
  memberOf,
  messageTypeOf,
  replyRooms,
  type Member,
  type Room,
} from './rooms';

const { patientGroupId, staffGroupId } = AppConstants;

/**
 * Preview, counts and marks come from the member's view that `asReadBy` gives, so they rest on the
 * same messages. `fields` is spread first, so whatever is named after it wins over a field of the
 * same name.
 */
export function threadRow(world: World, wholeRoom: Room, member: Member): InboxThread {
  const room = asReadBy(wholeRoom, member);
  const fields = threadFields(world, room, member);
  const marks = marksOf(room, member);
  const replies = repliesOf(world, room, member);
  // Unread answers are counted apart from the masked room's own messages. With replies holding 2
  // and 1 unread this is 3, and `hasUnreadMessages` is true even if `unreadCount` is 0.
  const maskedUnreadCount = replies.reduce((sum, one) => sum + unreadMessages(...one).length, 0);
  return {
    ...fields,
    ...headings(world, room, member),
    chatroomId: room.id,
    chatAvatar: avatarOf(world, otherParty(world, room, member)),
    messageOrder: lastActivity(world, room, member),
    deliveryTime: lastActivity(world, room, member),
    isSelfMessage: fields.userid === member.userId,
    hasUnreadMessages: Boolean(fields.unreadCount || maskedUnreadCount),
    maskedSubCount: replies.length,
    maskedUnreadCount,
    messageForwarded: fields.forwardName ? `Forwarded to ${fields.forwardName}` : '',
    chatroomFlag: member.flag,
    messageFlag: marks.flag,
    messagePriorityUnread: marks.unreadPriority,
    messagePriorityRead: marks.readPriority,
    messageMentionUnread: marks.unreadMention,
    messageMentionRead: marks.readMention,
  };
}

/** Reply threads come without their display fields, and with their numbers as text. */
export function replyRow(world: World, room: Room, member: Member): RawThread {
  const marks = marksOf(room, member);
  return {
    ...threadFields(world, room, member),
    chatroomid: String(room.id),
    thread_flag: String(member.flag),
    msg_flag: String(marks.flag),
    unReadPriority: String(marks.unreadPriority),
    readPriority: String(marks.readPriority),
    unReadMention: String(marks.unreadMention),
    readMention: String(marks.readMention),
  };
}

/** The answers to a masked message, newest first. Only its sender has any. */
export function repliesOf(world: World, room: Room, { userId }: Member): [Room, Member][] {
  // Replies that hold nothing but system messages are dropped before the sort, which is what
  // permits the `!` on `lastMessage` there. `memberOf` also drops the replies that the sender is
  // no longer in.
  if (room.kind !== ChatThreadType.MASKED || room.createdBy !== userId) return [];
  return replyRooms(world, room)
    .filter((reply) => lastMessage(reply) && memberOf(world, reply, userId))
    .sort((a, b) => lastMessage(b)!.id - lastMessage(a)!.id)
    .map((reply) => [reply, memberOf(world, reply, userId)!]);
}

/**
 * Relies on the messages lying oldest first. Deleted messages still count, so `threadFields` can
 * report one with status 0 and its time of deletion.
 */
export function lastMessage(room: Room): Message | undefined {
  return room.messages.findLast((message) => !isSystemMessage(message));
}

export function lastActivity(world: World, room: Room, member: Member): number {
  const rooms = [room, ...repliesOf(world, room, member).map(([reply]) => reply)];
  // A room without such a message counts by its creation. If the masked message was sent at 1000
  // and its answers at 1500 and 1200, the sender's row gets 1500, while a recipient's row of the
  // masked room stays at 1000.
  return Math.max(...rooms.map((one) => lastMessage(one)?.sent ?? one.createdAt));
}

/** Tags are the staff's notes. */
export function seesTags({ group }: Person): boolean {
  return group === staffGroupId;
}

/** Tags as rows, messages and events carry them. */
export function tagRecords(world: World, ids: readonly number[], type: TagType): ThreadTag[] {
  // Goes through the world's tags rather than the ids, so a repeated id gives one record and an
  // unknown id none. A tag's own `fontColor` or `meta` replaces the default, while `type` comes
  // last and is what the caller says.
  return world.tags
    .filter(({ id }) => ids.includes(id))
    .map((tag) => ({ fontColor: '#16282e', meta: '{}', ...tag, type }));
}

function threadFields(world: World, room: Room, member: Member): ThreadFields {
  const latest = lastMessage(room);
  // With no message to show, the creator stands in as the sender, just as the room's creation time
  // stands in for `sent` and 0 for the id.
  const sender = world.person(latest?.fromId ?? room.createdBy);
  const other = otherParty(world, room, member);
  const patient = room.patientId ? world.person(room.patientId) : undefined;
  const messageType = messageTypeOf(room);
  const nameOf = (person: Person) => nameFor(world, person, world.person(member.userId));
  return {
    id: latest?.id ?? 0,
    baseId: room.baseId,
    baseChatroomId: room.baseId,
    initiatedBaseId: 0,
    messageType,
    messageCategory: messageType ? room.kind : ChatThreadType.GENERAL,
    message_group_id: room.groupId ?? 0,
    createdby: room.createdBy,
    chatSubject: room.subject,
    siteName: world.sites.find(({ id }) => id === sitesOf(world, room)[0])?.name ?? '',
    patientInfo: patient && {
      patientDisplayName: nameOf(patient),
      patientSiteId: sitesOf(world, room)[0],
    },
    invited_status: 0,
    isSelfArchived: member.archivedBy === member.userId,
    isPatientInitiatedChat: room.kind === ChatThreadType.PATIENT_INITIATED,
    pinnedStatus: member.isPinned,
    message: latest ? shownText(latest) : '',
    messageStatus: latest?.deletedAt ? 0 : 1,
    messageDeletedTime: latest ? deletedTime(latest) : null,
    sent: latest?.sent ?? room.createdAt,
    unreadCount: unreadMessages(room, member).length,
    messageTagList: seesTags(world.person(member.userId)) ? tagsOf(world, room) : [],
    userid: sender.id,
    fromUserId: sender.id,
    fromName: nameOf(sender),
    fromAvatar: avatarOf(world, sender),
    displayName: nameOf(other),
    role: sender.roleName,
    grp: String(sender.group),
    chatWith: nameOf(other),
    chatWithName: nameOf(other),
    chatWithUserId: other.id,
    chatWithAvatar: avatarOf(world, other),
    chatWithRole: other.roleName,
    oooInfo: other.id === member.userId ? null : (other.outOfOffice ?? null),
    forwardName: room.forwardedToId ? nameOf(world.person(room.forwardedToId)) : null,
  };
}

/** Staff know a chat by its patient; otherwise it is whoever else wrote last. */
function otherParty(world: World, room: Room, { userId }: Member): Person {
  if (isOneWay(room)) return world.person(room.createdBy);
  const active = activeMembers(world, room);
  // Whoever is left alone still knows the chat by those who were there.
  const others = (active.length > 1 ? active : room.members)
    .filter((one) => one.userId !== userId)
    .map((one) => world.person(one.userId));
  const isPatient = ({ group }: Person) => group === patientGroupId;
  // Keeps those on the other side: patients for staff, everyone else for a patient. Where a nurse,
  // a colleague and a patient share a room, the nurse gets the patient even if the colleague wrote
  // last. Among staff alone the list is empty and `others` decides.
  const counterparts = others.filter((one) => isPatient(one) !== isPatient(world.person(userId)));
  const candidates = counterparts.length ? counterparts : others;
  // The latest writer among the candidates wins, then the first candidate in the order of the
  // records, and the member themself when there is nobody else.
  const writer = room.messages.findLast(({ fromId }) => candidates.some(({ id }) => id === fromId));
  return world.person(writer?.fromId ?? candidates[0]?.id ?? userId);
}

function headings(world: World, room: Room, member: Member) {
  const other = otherParty(world, room, member);
  const patient = room.patientId ? world.person(room.patientId) : undefined;
  const named = (chatHeading: string, chatSubHeading: string) => ({ chatHeading, chatSubHeading });
  const nameOf = (person: Person) => nameFor(world, person, world.person(member.userId));
  if (room.kind === ChatThreadType.MESSAGE_GROUP) {
    const group = world.messageGroups.find(({ id }) => id === room.groupId);
    return named(group?.name ?? room.subject, 'Message group');
  }
  if (room.kind === ChatThreadType.PDG && patient) {
    return named(nameOf(patient), 'Patient discussion group');
  }
  if (isOneWay(room)) {
    const kind = room.kind === ChatThreadType.MASKED ? 'Masked message' : 'Broadcast';
    if (room.createdBy !== member.userId) return named(nameOf(other), room.subject || kind);
    // Takes the creator off. The records keep those who have left, so the number doesn't shrink
    // with them: 4 records read "To 3 people", 2 read "To 1 person".
    const count = room.members.length - 1;
    return named(room.subject || kind, `To ${count} ${count === 1 ? 'person' : 'people'}`);
  }
  // When the other party has this patient among their `patientIds`, the heading leads with the
  // patient and puts the other party in brackets, as in "Ann (Ben)".
  const writesForPatient = patient && other.patientIds?.includes(patient.id);
  const name = writesForPatient ? `${nameOf(patient)} (${nameOf(other)})` : nameOf(other);
  // Or a note to one colleague could go to all of them.
  const more = activeMembers(world, room).length - 2;
  const roles = world.roles.filter(({ id }) => room.roleIds.includes(id)).map((one) => one.name);
  // `more` leaves out the member and the party already named: 5 active members give "Ann + 3",
  // while 2 or fewer give the name alone.
  return named(
    more > 0 ? `${name} + ${more}` : name,
    roles.length ? `All with the role ${roles.join(', ')}` : other.roleName,
  );
}

function tagsOf(world: World, room: Room): ThreadTag[] {
  // A tag on three messages gives one record, but a tag on both the room and a message gives two,
  // told apart by their `type`.
  const ofMessages = room.messages.flatMap(({ tagIds }) => tagIds);
  return [
    ...tagRecords(world, room.tagIds, TagType.THREAD),
    ...tagRecords(world, ofMessages, TagType.MESSAGE),
  ];
}

function marksOf(room: Room, member: Member) {
  // System messages and deleted ones carry no marks. `isUnread` splits the rest, so a live message
  // counts on one side only.
  const live = room.messages.filter((one) => !isSystemMessage(one) && !one.deletedAt);
  const unread = live.filter((one) => isUnread(one, member));
  const read = live.filter((one) => !isUnread(one, member));
  // The lower number is the more urgent one.
  const priority = (messages: Message[]) =>
    messages.reduce((most, one) => Math.min(most || one.priority, one.priority), 0);
  const mention = (messages: Message[]) =>
    Number(messages.some(({ mentionedIds }) => mentionedIds.includes(member.userId)));
  const flagOf = ({ flags }: Message) => flags.get(member.userId) ?? 0;
  // The flag is that of the newest message this member has flagged: 0, 2, 5, 0 gives 5. In
  // `priority` a 0 means none so far, so 3, 1, 2 runs through 3, 1, 1, and a side without messages
  // stays 0.
  return {
    flag: live.map(flagOf).findLast(Boolean) ?? 0,
    unreadPriority: priority(unread),
    readPriority: priority(read),
    unreadMention: mention(unread),
    readMention: mention(read),
  };
}
