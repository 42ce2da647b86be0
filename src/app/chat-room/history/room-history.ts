import { Injectable, inject } from '@angular/core';
import type { Subscription } from 'rxjs';
import { AppIdentity } from '../../core/config/app-identity';
import { AppConstants } from '../../core/constants/app-constants';
import type { QueryParams } from '../../core/http/http-request-options';
import { readRows } from '../../core/http/read-rows';
import { isSystemMessage, toChatMessage } from '../chat-message';
import type { ChatMessage, RoomRecord } from '../chat-records';
import { Room } from '../page/room';
import { ChatRows } from './chat-rows';
import { HistoryFilter, filterQuery, withAllMessages } from './history-filter';
import type { Rows } from './merge-rows';

/** The rows of the chat room, which its members can filter. */
@Injectable()
export class RoomHistory extends ChatRows {
  private readonly room = inject(Room);
  readonly record = this.room.selectedMessageData;
  protected readonly roomId = this.room.roomId;
  /**
   * Up to this id a filter may hide messages. What comes live is shown in spite of it, but perhaps in a
   * tab that nobody looks at until the user writes or filters again.
   */
  private seenUpTo = 0;

  constructor() {
    super();
    this.arrived$.subscribe((row) => {
      this.room.isChatUpdated = true;
      if (row.userid === this.room.currentUser) this.noteSeen(row);
    });
  }

  setFilter(change: Partial<HistoryFilter>): void {
    this.chatMessages()?.forEach((row) => this.noteSeen(row));
    this.chosenFilter.update((filter) => ({ ...filter, ...change }));
    this.fetchChatMessages();
  }

  /**
   * Brings what was written while the page was out of the room. All of it counts as read then, so a
   * filter that would hide some of it goes.
   */
  refresh(): void {
    const refetch = () => this.fetchChatMessages({ showLoader: false });
    const everything = withAllMessages(this.filter());
    if (everything === this.filter()) return refetch();
    const known = this.seenUpTo;
    const newestPage = { page: 0, last: 0, action: AppConstants.fetchMessageAction };
    this.request({ ...this.pageQuery(everything), ...newestPage }).subscribe({
      next: ({ content }) => {
        const rows = readRows(content, toChatMessage);
        const hasNews = rows.some((row) => !isSystemMessage(row) && Number(row.id) > known);
        if (hasNews) this.chosenFilter.set(everything);
        refetch();
      },
      error: refetch,
    });
  }

  refreshTitle(): Subscription {
    return this.requestPage(0, 0).subscribe({
      next: ({ title }) => this.room.updateRecord({ title }),
      // The next refresh brings it.
      error: () => undefined,
    });
  }

  protected pageQuery(filter = this.filter()): QueryParams {
    const { currentUser } = this.room;
    return {
      userId: currentUser,
      ...filterQuery(filter, currentUser),
      bundleIdentifier: AppIdentity.bundleIdentifier,
    };
  }

  protected markAsRead(): void {
    this.room.markAsRead();
  }

  protected takeRecord(record: RoomRecord, page: Rows): void {
    this.room.takeRecord(record);
    page.slice(-1).forEach((row) => this.noteSeen(row));
  }

  protected override queuedRows(): Rows {
    return this.room.isArchivedMessage ? [] : super.queuedRows();
  }

  private noteSeen({ id }: ChatMessage): void {
    this.seenUpTo = Math.max(this.seenUpTo, Number(id) || 0);
  }
}
