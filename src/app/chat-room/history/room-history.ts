import { Injectable, inject } from '@angular/core';
import type { Subscription } from 'rxjs';
import { AppIdentity } from '../../core/config/app-identity';
import type { QueryParams } from '../../core/http/http-request-options';
import { isSystemMessage } from '../chat-message';
import type { RoomRecord } from '../chat-records';
import { Room } from '../page/room';
import { ChatRows } from './chat-rows';
import { HistoryFilter, filterQuery } from './history-filter';
import type { Rows } from './merge-rows';

/** The rows of the chat room, which its members can filter. */
@Injectable()
export class RoomHistory extends ChatRows {
  private readonly room = inject(Room);
  protected readonly roomId = this.room.roomId;

  constructor() {
    super();
    this.arrived$.subscribe((row) => {
      this.room.isChatUpdated = true;
      if (!isSystemMessage(row)) this.room.noteMessage(row.sent);
    });
  }

  setFilter(change: Partial<HistoryFilter>): void {
    this.chosenFilter.update((filter) => ({ ...filter, ...change }));
    this.fetchChatMessages();
  }

  refreshTitle(): Subscription {
    return this.requestPage(0, 0).subscribe({
      next: ({ title }) => this.room.updateRecord({ title }),
      // The next refresh brings it.
      error: () => undefined,
    });
  }

  protected pageQuery(): QueryParams {
    const { currentUser } = this.room;
    return {
      userId: currentUser,
      ...filterQuery(this.filter(), currentUser),
      bundleIdentifier: AppIdentity.bundleIdentifier,
    };
  }

  protected markAsRead(): void {
    this.room.markAsRead();
  }

  protected takeRecord(record: RoomRecord, page: Rows): void {
    this.room.takeRecord(record);
    const newest = page.findLast((row) => !isSystemMessage(row)) ?? page.at(-1);
    if (newest) this.room.noteMessage(newest.sent);
  }

  protected override queuedRows(): Rows {
    return this.room.isArchivedMessage ? [] : super.queuedRows();
  }
}
