/*
 * Turns three socket events into changes of the thread store and into notices for the open pages.
 * A polling event is first screened by thread type, then reported and acknowledged through
 * `MessageArrival`, and at last changes a row or, when no list has been fetched, asks for a
 * recount. A deletion event fetches the thread again and copies only the state of its last
 * message. Nothing arrives until the two enabling methods have subscribed, and the open room is
 * read from the router's URL at each use.
 */
import { Service, inject } from '@angular/core';
import { Router } from '@angular/router';
import { RoutePaths } from '../../core/constants/route-paths';
import { SocketEvents } from '../../core/constants/socket-events';
import { logError } from '../../core/http/log-error';
import { LostMembership } from '../../core/inbox/lost-membership';
import { ThreadTypeFilter } from '../../core/inbox/thread-type-filter';
import type { MessagePollingArgs } from '../../core/socket/socket-protocol';
import { SocketService } from '../../core/socket/socket-service';
import { SharedService } from '../../core/state/shared-service';
import type { DeleteStatus } from '../message-center.events';
import { InboxClient } from './inbox-client';
import { InboxThread } from './inbox.records';
import { MessageArrival } from './message-arrival';
import {
  findReply,
  includesMessage,
  isMasked,
  unreadOf,
  updateMessageDetailsFromSocket,
  withDeleteStatus,
  withMaskedReply,
  withReply,
  withTagChange,
} from './thread-changes';
import { ThreadStore } from './thread-store';

/** Keeps the thread store current by what the server announces, whichever page is open. */
@Service()
export class InboxEvents {
  private readonly arrival = inject(MessageArrival);
  private readonly client = inject(InboxClient);
  private readonly membership = inject(LostMembership);
  private readonly router = inject(Router);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);
  private readonly store = inject(ThreadStore);
  private readonly threadTypes = inject(ThreadTypeFilter);

  enableMessageSocket(): void {
    this.socket
      .subscribeEvent(SocketEvents.messagePolling, this)
      .subscribe(([event]) => this.takePolling(event?.args ?? {}));
    this.socket
      .subscribeEvent(SocketEvents.updateChatMessageDeleteStatus, this)
      .subscribe((args) => {
        this.takeDeleteStatus(args[0] ?? {});
        // Passed on without waiting for the fetches started above, so a listener cannot count on
        // the store holding the new text yet.
        this.shared.messageDeleteRestore.next(args);
      });
  }

  enablePDGParticipantUpdateSocket(): void {
    const source = SocketEvents.pdgParticipantUpdate;
    this.socket.subscribeEvent(source, this).subscribe(() => {
      const { url } = this.router;
      // Addresses that also contain `/chat/` are kept out of this branch, so that an open chat
      // gets the membership check and not a refresh of the list.
      if (url.includes('/message-center/messages') && !url.includes('/chat/')) {
        this.shared.messageListUpdated.next({ refresh: true, source });
      } else if (this.openRoomId()) {
        this.checkChatroomMembership();
      } else {
        this.store.recount(true);
      }
    });
  }

  /**
   * Ids are compared as text. A missing answer leaves the user where they are, whereas an empty
   * list counts as being out of the room.
   */
  checkChatroomMembership(): void {
    const roomId = this.openRoomId();
    if (!roomId) return;
    this.client.fetchParticipantIds(roomId).subscribe({
      next: (ids) => {
        const isOut = ids && !ids.includes(String(this.userId));
        // The URL is read again because the user may have moved on meanwhile: an answer about room
        // 7 must not redirect somebody who is now in room 9.
        if (!isOut || roomId !== this.openRoomId()) return;
        void this.membership.notPartOfChatRedirect(roomId);
      },
      error: logError,
    });
  }

  private get userId(): number {
    return Number(this.shared.userData()?.userId);
  }

  /**
   * `parseInt` stops at the first character that is no digit, so `12/info` and `12?x=1` both give
   * 12. Without a room in the URL it yields NaN, which becomes undefined, as does 0.
   */
  private openRoomId(): number | undefined {
    const [, rest = ''] = this.router.url.split(`${RoutePaths.chatRoom}/`);
    return parseInt(rest, 10) || undefined;
  }

  private takePolling(event: MessagePollingArgs): void {
    // An event stopped here is neither acknowledged nor counted.
    if (event.pdgUpdate || !this.threadTypes.updateInboxOnThreadTypeFilter(event)) return;
    const chatRoomId = this.openRoomId();
    if (event.chatroomId && Number(event.chatroomId) !== chatRoomId) {
      this.shared.hideMessageCount.set(false);
    }
    this.arrival.notify(event);
    this.arrival.acknowledge(event);
    if (chatRoomId && event.removeChatroomFromListOnPolling) {
      this.shared.chatroomUserCountUpdated.next({ chatRoomId });
    }
    if (this.store.messageList()) this.changeThread(event);
    else this.store.recount(true);
  }

  /**
   * The order of the cases matters: a removal must be handled even without a row, and a tag change
   * must leave before the branches that count a new message.
   */
  private changeThread(event: MessagePollingArgs): void {
    const { chatroomId, baseId, customData } = event;
    // A reply in room 9 to masked room 5 finds row 5 by its `baseId`, unless room 9 is itself
    // listed.
    const row = this.store.find(chatroomId) ?? this.store.find(baseId);
    const lookedUp = Number(baseId) || Number(chatroomId);
    if (event.removeChatroomFromListOnPolling) {
      this.remove(event, row);
    } else if (!row) {
      if (lookedUp) this.store.addNewChatFromAPI(lookedUp, event.messageId);
    } else if (customData?.action === 'updateInboxTags') {
      this.replace(withTagChange(row, customData), 0, event);
    } else if (event.meessageFromMaskedChild && isMasked(row)) {
      this.addMaskedReply(row, event);
    } else if (!includesMessage(row, event)) {
      // The 1 moves the title's number; the badge gets its own 1 from the default `delta` of
      // `sortMessageList`.
      this.replace(updateMessageDetailsFromSocket(row, event, this.userId), 1, event);
      this.store.sortMessageList();
    }
  }

  /**
   * The store is changed before the announcement, so whoever reads it on hearing the news finds
   * the new row.
   */
  private replace(row: InboxThread, increment: number, { chatThreadType = '' }): void {
    this.store.updateThread(row.chatroomId, () => row);
    this.store.announce(row, increment, { chatThreadType });
  }

  private remove(event: MessagePollingArgs, row: InboxThread | undefined): void {
    const chatroomId = Number(event.chatroomId);
    const details = { removeThread: true, chatThreadType: event.chatThreadType ?? '' };
    // A row found by `baseId` has another id and must stay in the list, since only one of its
    // replies is gone.
    if (row?.chatroomId === chatroomId) {
      // With 4 unread this is -4, which `announce` takes from the title and `sortMessageList` from
      // the badge.
      const delta = 0 - unreadOf(row);
      this.store.removeThread(chatroomId);
      this.store.announce(row, delta, details);
      this.store.sortMessageList(true, delta);
      return;
    }
    // One reply has gone from under its masked message, or a thread that only a filtered list shows.
    if (row) this.store.childMessageUpdated(row.chatroomId);
    else this.store.announce({ chatroomId }, 0, details);
    this.store.recount(true);
  }

  private addMaskedReply(row: InboxThread, event: MessagePollingArgs): void {
    const reply = findReply(row, event.chatroomId);
    // Compared with the reply, not the row, whose `id` belongs to the masked message. An unknown
    // reply never counts as included, because its missing id becomes NaN.
    if (includesMessage(reply, event)) return;
    this.replace(withMaskedReply(row, event, this.userId), 1, event);
    this.store.sortMessageList();
    // `withMaskedReply` cannot update a reply that is not loaded, so the replies are fetched, and
    // their sum then replaces the unread count raised above.
    if (!reply) this.store.childMessageUpdated(row.chatroomId);
  }

  private takeDeleteStatus(status: DeleteStatus): void {
    const { chatroomId, messageId, isChildThread, parentChatRoomId } = status;
    if (chatroomId && messageId) this.refetchPreview(chatroomId);
    if (!isChildThread || !parentChatRoomId) return;
    this.client.fetchReplyMessagesofMasked(parentChatRoomId).subscribe({
      next: ({ message }) => {
        // Looked up only now, since the row may have been replaced while the request ran.
        const parent = this.store.find(parentChatRoomId);
        // Matches only if the message is still the last of its reply thread: with 80 as the last,
        // a change to 75 alters nothing here.
        const fetched = message.find(
          (reply) => reply.chatroomId === Number(chatroomId) && reply.id === Number(messageId),
        );
        if (!parent || !fetched) return;
        const changed = withReply(parent, chatroomId, (one) => withDeleteStatus(one, fetched));
        this.replace(changed, 0, {});
      },
      error: logError,
    });
  }

  private refetchPreview(chatroomId: number | string): void {
    this.client.fetchThread(chatroomId).subscribe({
      next: (thread) => {
        if (!thread) return;
        const { message: fetched, baseId } = thread;
        const row =
          this.store.find(fetched.chatroomId) ??
          (Number(fetched.baseChatroomId) ? this.store.find(baseId) : undefined);
        // A masked message keeps its own words when one of the replies below it is deleted.
        const isOfReply = row && isMasked(row) && row.chatroomId !== fetched.chatroomId;
        if (row && !isOfReply) this.replace(withDeleteStatus(row, fetched), 0, thread);
      },
      error: logError,
    });
  }
}
