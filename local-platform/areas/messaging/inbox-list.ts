/*
 * Answers the inbox: a page of threads or a single one, the replies under a masked message, and
 * reports of delivery or reading. A thread is a room paired with the asking user's own membership,
 * and list and reports start from the pairs that threadsOf finds. For a page, hidden threads are
 * dropped, the filter is applied, and the rest is sorted before the page is cut out. The unread
 * count covers the whole filtered list and not just that page; the badge uses the same count
 * without a filter.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { Privileges } from '../../../src/app/core/constants/privileges';
import { fieldsOf, numbersOf, textOf } from '../../server/incoming';
import { Refusal, type Route } from '../../server/route';
import { isInPeriod } from '../../world/clock';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import { readRoom } from './announcements';
import { isAtSites, sitesOf } from './membership';
import { asReadBy, isSystemMessage, markDelivered, unreadMessages } from './messages';
import {
  findRoom,
  isOneWay,
  memberOf,
  parentFor,
  replyRooms,
  requireRoom,
  threadTypeNumber,
  type Member,
  type Room,
} from './rooms';
import { lastActivity, lastMessage, repliesOf, replyRow, threadRow } from './thread-rows';

const pageLength = AppConstants.messageListLoadLimit;

type Thread = [Room, Member];

export const inboxList: Route[] = [
  {
    method: 'POST',
    endpoint: ApiEndpoints.fetchMessages,
    version: 'v5',
    answer: ({ user, body }, { world }) => {
      const { archived, page } = fieldsOf(body);
      const filter = fieldsOf(fieldsOf(body)['filter']);
      // A room id wins over everything else in the request: page, archive and the other filters
      // are not looked at.
      if (filter['chatroomId']) return oneThread(world, filter['chatroomId'], user);
      if (archived && !user.privileges.includes(Privileges.showArchive)) {
        throw new Refusal(403, 'You may not see archived messages.');
      }
      const threads = listedThreads(world, user, Boolean(archived))
        .filter((thread) => passes(world, thread, filter))
        .sort((a, b) => compare(world, a, b));
      // Pages count from 1, so page 3 starts at 2 * pageLength. A missing, zero, negative or
      // unreadable page gives the first one, and a page behind the end is empty.
      const start = (Math.max(Number(page) || 1, 1) - 1) * pageLength;
      return {
        success: true,
        data: {
          messages: threads.slice(start, start + pageLength).map((one) => threadRow(world, ...one)),
          totalUnreadMessagesCount: countUnread(world, threads),
        },
      };
    },
  },
  {
    method: 'GET',
    endpoint: ApiEndpoints.getMaskedReplyMessages,
    answer: ({ user, query }, { world }) => {
      const replies = repliesOf(world, ...requireRoom(world, query['chatroomId'], user));
      return { message: replies.map((reply) => replyRow(world, ...reply)) };
    },
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.updateDeliveryMessage,
    answer: ({ user, body }, platform) => {
      const fields = fieldsOf(body);
      if (Number(fields['user_id']) !== user.id) {
        throw new Refusal(403, 'Delivery can only be reported for oneself.');
      }
      const ids = numbersOf(fields['chatroom_id']);
      // Without any ids the report is for all of the user's threads, archived ones included.
      for (const [room, member] of threadsOf(platform.world, user)) {
        if (ids.length && !ids.includes(room.id)) continue;
        // The field's presence decides; its value is not used. Reading goes through readRoom,
        // which needs the whole platform, while delivery just changes the member's record.
        if ('read_time' in fields) readRoom(platform, room, member);
        else markDelivered(room, member);
      }
      return { status: 1 };
    },
  },
];

/** The number on the user's badge. */
export function unreadTotal(world: World, user: Person): number {
  return countUnread(world, listedThreads(world, user, false));
}

function threadsOf(world: World, user: Person): Thread[] {
  return world.rooms.flatMap((room): Thread[] => {
    const member = memberOf(world, room, user.id);
    return member ? [[room, member]] : [];
  });
}

/**
 * A room in which nothing was written is in its creator's inbox alone. The sender of a masked
 * message finds the replies under it; for who has replied, the reply takes its place, until the
 * sender writes to all once more.
 */
function listedThreads(world: World, user: Person, archived: boolean): Thread[] {
  // Ids stand for time here, and a room's id is compared with those of messages. With the question
  // at 12010 and the patient's answer at 12020 the question is hidden; once its sender writes
  // again under a higher id, it comes back. A reply room opened after the question hides it even
  // before anything is written there. What the staff write in the reply does not count.
  const hasReplied = (room: Room) => {
    if (!isOneWay(room) || room.createdBy === user.id) return false;
    const reply = replyRooms(world, room).find((one) => memberOf(world, one, user.id));
    const written = reply?.messages.filter(({ fromId }) => fromId === user.id) ?? [];
    const latest = lastMessage(room)?.id ?? 0;
    return !!reply && [reply, ...written].some(({ id }) => id > latest);
  };
  const isShown = (room: Room) =>
    lastMessage(room) !== undefined || room.createdBy === user.id || room.baseId > 0;
  return threadsOf(world, user).filter(
    ([room, { archivedBy }]) =>
      Boolean(archivedBy) === archived &&
      isShown(room) &&
      !parentFor(world, room, user.id) &&
      !hasReplied(room),
  );
}

function oneThread(world: World, id: unknown, user: Person) {
  const room = findRoom(world, id);
  const member = room && memberOf(world, room, user.id);
  // Unknown rooms, rooms of others and archived ones get the same answer, so it does not tell
  // which of them it was.
  if (!room || !member || member.archivedBy) return { success: false, data: {} };
  const message = threadRow(world, room, member);
  return { success: true, data: { message, baseId: room.baseId, chatThreadType: room.kind } };
}

function withReplies(world: World, thread: Thread): Thread[] {
  return [thread, ...repliesOf(world, ...thread)];
}

/**
 * Replies count too, since their sender sees them under the masked message and not as threads of
 * their own.
 */
function countUnread(world: World, threads: Thread[]): number {
  return threads
    .flatMap((thread) => withReplies(world, thread))
    .reduce((sum, thread) => sum + unreadMessages(...thread).length, 0);
}

/** Pinned threads first, then the latest; ids decide within a second, or pages would overlap. */
function compare(world: World, a: Thread, b: Thread): number {
  const latestId = ([room]: Thread) => lastMessage(room)?.id ?? room.id;
  return (
    Number(b[1].isPinned) - Number(a[1].isPinned) ||
    lastActivity(world, ...b) - lastActivity(world, ...a) ||
    latestId(b) - latestId(a)
  );
}

/**
 * Every criterion must hold, and one that is missing or empty holds for any thread.
 */
function passes(world: World, thread: Thread, filter: Record<string, unknown>): boolean {
  const [room, member] = thread;
  const sites = sitesOf(world, room);
  // Users can only choose among their own sites, so no choice would show a chat of another one.
  const isElsewhere = !isAtSites(sites, world.person(member.userId).siteIds);
  // Replies are searched along with their thread, but just in what this user may read, so a hit
  // never comes from a message that is hidden from the user.
  const threads = withReplies(world, thread);
  const messages = threads
    .flatMap(([one, reader]) => asReadBy(one, reader).messages)
    .filter((message) => !isSystemMessage(message) && !message.deletedAt);
  // Zeros are dropped, so that `[0]` means no choice of sites.
  const siteIds = numbersOf(filter['siteIds']).filter(Boolean);
  const types = numbersOf(filter['chatThreadTypes']);
  const tagIds = numbersOf(filter['tagIds']);
  // A missing flag or priority turns into NaN, which is falsy and switches its criterion off.
  const flag = Number(filter['flagId']);
  const priority = Number(filter['priority']);
  const keyword = textOf(filter['searchKeyword']);
  const isTagged = (one: { tagIds: number[] }) => one.tagIds.some((id) => tagIds.includes(id));
  // A function, because building the row and stripping the tags is needed only with a keyword and
  // after the other criteria have passed. Without tags, "air in line" finds `<b>AIR IN LINE</b>`,
  // and a search for "img" does not bring up each attachment. The line breaks keep a word from
  // matching across two texts.
  const searchable = () => {
    const { chatHeading, chatSubject } = threadRow(world, ...thread);
    const texts = messages.map(({ text }) => text.replace(/<[^>]*>/g, ''));
    return [chatHeading, chatSubject, ...texts].join('\n').toLowerCase();
  };
  const { start, end } = fieldsOf(filter['dateRange']);
  return (
    isInPeriod(lastActivity(world, ...thread), start, end) &&
    (!siteIds.length || isElsewhere || isAtSites(sites, siteIds)) &&
    (!types.length || types.includes(threadTypeNumber(room))) &&
    (!tagIds.length || isTagged(room) || messages.some(isTagged)) &&
    (!flag ||
      member.flag === flag ||
      messages.some(({ flags }) => flags.get(member.userId) === flag)) &&
    (!priority || messages.some((message) => message.priority === priority)) &&
    (!filter['mention'] || messages.some((one) => one.mentionedIds.includes(member.userId))) &&
    (!filter['unread'] || countUnread(world, [thread]) > 0) &&
    (!keyword || searchable().includes(keyword.toLowerCase()))
  );
}
