/*
 * Lists somebody's message threads page by page and records which messages reached them or were
 * read. The list is filtered by membership, archive, site and date, sorted by rank, and cut to one
 * page of rows. Delivery reports write the person's id into the deliveredTo and readBy lists of
 * the messages, and unreadCount reads the latter, so the next list shows the new counts. A thread
 * needs at least one message, since order, filter and row all look at the last one.
 */
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../src/app/core/constants/app-constants';
import type { Area } from '../area';
import { fieldsOf } from '../server/incoming';
import { Refusal } from '../server/route';
import { nowInSeconds } from '../world/clock';
import type { Person } from '../world/people';
import type { Thread } from '../world/threads';
import { displayName } from '../world/user-record';
import type { World } from '../world/world';

const pageLength = AppConstants.messageListLoadLimit;

export const inbox: Area = {
  routes: [
    {
      method: 'POST',
      endpoint: ApiEndpoints.fetchMessages,
      version: 'v5',
      answer: ({ user, body }, { world }) => {
        const { archived, page, filter } = fieldsOf(body);
        const threads = world.threads
          .filter((thread) => thread.memberIds.includes(user.id))
          .filter((thread) => thread.archivedBy.includes(user.id) === Boolean(archived))
          .filter((thread) => passes(thread, fieldsOf(filter)))
          .sort((a, b) => rank(b, user) - rank(a, user));
        // Pages count from 1, and a missing, unreadable or negative page becomes the first. With a
        // length of 20, page 3 starts at 40. The unread total is summed over all threads that
        // passed the filters, not just this page.
        const start = (Math.max(Number(page) || 1, 1) - 1) * pageLength;
        return {
          success: true,
          data: {
            messages: threads.slice(start, start + pageLength).map((one) => row(world, one, user)),
            totalUnreadMessagesCount: threads.reduce((sum, one) => sum + unreadCount(one, user), 0),
          },
        };
      },
    },
    {
      method: 'POST',
      endpoint: ApiEndpoints.updateDeliveryMessage,
      answer: ({ user, body }, { world }) => {
        const fields = fieldsOf(body);
        // The id in the body has to be the caller's own, or one person could mark messages as read
        // for another.
        if (Number(fields['user_id']) !== user.id) {
          throw new Refusal(403, 'Delivery can only be reported for oneself.');
        }
        // Takes one id, a list or nothing: 5 gives [5], ['5', '6'] gives [5, 6], and a missing
        // field gives an empty list, which below means all of the person's threads.
        const rooms = [fields['chatroom_id'] ?? []].flat().map(Number);
        // The presence of the key counts, not its value. Without it the messages are only marked
        // as delivered.
        const isRead = 'read_time' in fields;
        for (const thread of world.threads) {
          if (thread.memberIds.includes(user.id) && (!rooms.length || rooms.includes(thread.id))) {
            thread.messages.forEach((message) => {
              addOnce(message.deliveredTo, user.id);
              if (isRead) {
                addOnce(message.readBy, user.id);
              }
            });
          }
        }
        return { status: 1, updatedAt: nowInSeconds() };
      },
    },
  ],
};

export function unreadCount(thread: Thread, user: Person): number {
  return thread.messages.filter(({ readBy }) => !readBy.includes(user.id)).length;
}

function addOnce(ids: number[], id: number): void {
  // The same delivery may be reported again, and a second report must leave the list as it is.
  if (!ids.includes(id)) {
    ids.push(id);
  }
}

/** Pinned threads come first, then the one with the latest message. */
function rank(thread: Thread, user: Person): number {
  const latest = thread.messages[thread.messages.length - 1].sent;
  // Times are in seconds, around 1.7e9, so 1e12 lifts a pinned thread above all others, while
  // pinned threads keep their order by time among themselves.
  return latest + (thread.pinnedBy.includes(user.id) ? 1e12 : 0);
}

function passes(thread: Thread, filter: Record<string, unknown>): boolean {
  // No sites, or the default site among them, lets threads of every site pass.
  const sites = [filter['siteIds'] ?? []].flat().map(Number);
  const { start, end } = fieldsOf(filter['dateRange']);
  // Seconds become milliseconds here, because Date.parse gives milliseconds for both ends of the
  // range. A missing end leaves that side open.
  const latest = thread.messages[thread.messages.length - 1].sent * 1000;
  return (
    (!sites.length ||
      sites.includes(Number(AppConstants.defaultSiteId)) ||
      sites.includes(thread.siteId)) &&
    (!start || latest >= Date.parse(String(start))) &&
    (!end || latest <= Date.parse(String(end)))
  );
}

/** A thread as the inbox shows it to one of its members. */
function row(world: World, thread: Thread, user: Person) {
  const latest = thread.messages[thread.messages.length - 1];
  const sender = world.person(latest.fromId);
  // The first member who is not the reader. In a thread with nobody else it is the reader, so the
  // row still has a name to show.
  const other = world.person(thread.memberIds.find((id) => id !== user.id) ?? user.id);
  // The heading names whoever wrote last, or the other member if that was the reader. People are
  // compared as objects, so user has to be the very object that world.person returns.
  const partner = sender === user ? other : sender;
  const unread = unreadCount(thread, user);
  return {
    chatroomId: thread.id,
    baseId: 0,
    messageType: thread.kind,
    chatSubject: thread.subject,
    siteName: world.sites.find(({ id }) => id === thread.siteId)?.name ?? '',
    message: latest.text,
    messageOrder: latest.sent,
    sent: latest.sent,
    unreadCount: unread,
    hasUnreadMessages: unread > 0,
    pinnedStatus: thread.pinnedBy.includes(user.id),
    userid: sender.id,
    grp: String(sender.group),
    fromName: displayName(sender),
    role: sender.roleName,
    chatWith: displayName(other),
    chatWithUserId: other.id,
    chatWithRole: other.roleName,
    chatHeading: displayName(partner),
    chatSubHeading: partner.roleName,
    chatAvatar: '',
    isSelfMessage: sender === user,
    messageStatus: 1,
  };
}
