import type { HttpContext } from '@angular/common/http';
import { Service, inject } from '@angular/core';
import { Observable } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { SocketEvents } from '../../core/constants/socket-events';
import { StartConstants } from '../../core/constants/start-constants';
import type { Id } from '../../core/helpers/ids';
import { logError } from '../../core/http/log-error';
import { InboxService } from '../../core/inbox/inbox-service';
import { untold } from '../../core/interceptors/app-http-interceptor';
import { SocketService } from '../../core/socket/socket-service';
import { SharedService } from '../../core/state/shared-service';
import { InboxClient } from './inbox-client';
import { InboxListQuery, InboxPage, InboxThread } from './inbox.records';
import { sortThreads, unreadOf, withFetchedReplies } from './thread-changes';

const { newMessageAckOnPollingStatus, pollingAckStatus } = AppConstants;

/** A thread that the server has announced may not be in its lists yet. */
const newThreadRetries = 3;

/** The threads of the active inbox without any filter, and how much in them is unread. */
@Service()
export class ThreadStore {
  private readonly client = inject(InboxClient);
  private readonly counts = inject(InboxService);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);

  private readonly rows = this.shared.ofSession<readonly InboxThread[] | undefined>(undefined);
  private readonly unreadTotal = this.shared.ofSession<number | undefined>(undefined);
  /** The list whose total the title shows. */
  private readonly totalQuery = this.shared.ofSession<InboxListQuery | undefined>(undefined);

  /** In display order; unset until it was fetched. */
  readonly messageList = this.rows.asReadonly();
  /** The number in the inbox's title. The badge, `messageCount`, counts beyond its filters. */
  readonly messageUnreadCount = this.unreadTotal.asReadonly();

  fetchAllMessages(query?: InboxListQuery, context?: HttpContext): Observable<InboxPage> {
    return this.client.fetchAllMessages(query, context);
  }

  fetchReplyMessagesofMasked(id: Id, archived = false): Observable<{ message: InboxThread[] }> {
    return this.client.fetchReplyMessagesofMasked(id, archived);
  }

  find(chatroomId: Id | undefined): InboxThread | undefined {
    return this.rows()?.[this.getChatroomIndex(chatroomId)];
  }

  getChatroomIndex(chatroomId: Id | undefined): number {
    return this.rows()?.findIndex((row) => row.chatroomId === Number(chatroomId)) ?? -1;
  }

  setMessageList(rows: readonly InboxThread[]): void {
    this.rows.set(rows);
  }

  setUnreadTotal(total: number, query?: InboxListQuery): void {
    this.totalQuery.set(query);
    this.unreadTotal.set(Math.max(total, 0));
  }

  changeUnreadTotal(delta: number): void {
    this.unreadTotal.update((total = 0) => Math.max(total + delta, 0));
  }

  lowerMessageCount(by: number): void {
    this.shared.messageCount.update((count) => count && Math.max(count - by, 0));
  }

  /** All that the room held has been seen: its thread and both counts lose what was unread. */
  markSeen(roomId: number): void {
    const unread = Number(this.find(roomId)?.unreadCount ?? 0);
    this.lowerMessageCount(unread);
    this.changeUnreadTotal(-unread);
    this.updateThread(roomId, (row) => ({
      ...row,
      unreadCount: 0,
      hasUnreadMessages: Number(row.maskedUnreadCount) > 0,
    }));
  }

  /** The changed row, or nothing when the thread is not listed. Nobody is told. */
  updateThread(
    chatroomId: Id | undefined,
    change: (row: InboxThread) => InboxThread,
  ): InboxThread | undefined {
    const row = this.find(chatroomId);
    const changed = row && change(row);
    if (changed) this.rows.update((rows) => rows?.map((one) => (one === row ? changed : one)));
    return changed;
  }

  removeThread(chatroomId: Id | undefined): void {
    const row = this.find(chatroomId);
    if (row) this.rows.update((rows) => rows?.filter((one) => one !== row));
  }

  /** Tells the pages of a row that has changed, and moves the title's number with it. */
  announce(
    message: InboxThread,
    incrementCount: number,
    details: { chatThreadType?: string; removeThread?: boolean } = {},
  ): void {
    this.changeUnreadTotal(incrementCount);
    this.shared.messageListUpdated.next({ message, incrementCount, ...details });
  }

  /** Puts the list in order and moves the badge, or asks the server where it has none to move. */
  sortMessageList(isCounted = true, delta = 1): void {
    this.rows.update((rows) => rows && sortThreads(rows));
    const count = this.shared.messageCount();
    if (!count) this.recount();
    else if (isCounted) this.shared.messageCount.set(Math.max(count + delta, 0));
    this.shared.messageListUpdated.next({ incrementCount: delta });
  }

  recount(isPolling = false): void {
    this.counts.getMessageFormCounts(StartConstants.countTypes.messages, isPolling);
  }

  /** Fetches a thread into the list, and tells the server how that went. */
  addNewChatFromAPI(chatroomId: Id, messageId?: Id, reloadForNewChatroomPollling = 0): void {
    if (!this.rows()) return;
    const acknowledge = (status: string) => {
      const user = this.shared.userData();
      this.socket.emitEvent(SocketEvents.messagePollingNewThreadAck, {
        userid: user?.userId,
        displayName: user?.displayName,
        chatroomId: String(chatroomId),
        messageId: messageId ?? 0,
        status,
      });
    };
    this.client.fetchThread(chatroomId).subscribe({
      next: (thread) => {
        if (thread) {
          acknowledge(newMessageAckOnPollingStatus.success);
          this.putFirst(thread.message, messageId ? 1 : 0);
        } else if (reloadForNewChatroomPollling < newThreadRetries) {
          acknowledge(pollingAckStatus.retry);
          this.addNewChatFromAPI(chatroomId, messageId, reloadForNewChatroomPollling + 1);
        } else {
          acknowledge(pollingAckStatus.unknown);
        }
      },
      error: () => acknowledge(pollingAckStatus.failedWithoutRetry),
    });
  }

  /** Fetches the replies to a masked message again, after one of them was read or answered. */
  childMessageUpdated(chatroomId: Id): void {
    if (!this.find(chatroomId)) return;
    this.client.fetchReplyMessagesofMasked(chatroomId).subscribe({
      next: ({ message }) => {
        const row = this.updateThread(chatroomId, (one) => withFetchedReplies(one, message));
        if (!row) return;
        this.announce(row, 0);
        this.sortMessageList(false);
      },
      error: logError,
    });
  }

  private putFirst(row: InboxThread, newMessages: number): void {
    const listed = this.find(row.chatroomId);
    // Of two quick answers for one thread, the older may come last.
    if (!this.rows() || Number(listed?.id) > Number(row.id)) return;
    const delta = unreadOf(row) - unreadOf(listed);
    this.rows.update((rows = []) => [row, ...rows.filter((one) => one !== listed)]);
    this.announce(row, delta);
    this.sortMessageList(true, delta);
    if (delta <= newMessages) return;
    // Badge and title may have counted the older ones all along, in a thread of a later page.
    this.recount();
    this.recountTotal();
  }

  private recountTotal(): void {
    const query = this.totalQuery();
    this.client
      .fetchAllMessages(query, untold)
      .subscribe(({ failed, totalUnreadMessagesCount }) => {
        if (!failed && query === this.totalQuery())
          this.setUnreadTotal(totalUnreadMessagesCount, query);
      });
  }
}
