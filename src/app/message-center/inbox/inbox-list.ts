import { DestroyRef, Injectable, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { map } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { MessageListChange } from '../../core/state/shared-events';
import { SharedService } from '../../core/state/shared-service';
import { type PageRequest, PagedList } from '../../shared-ui/paged-list/paged-list';
import { InboxThread } from '../store/inbox.records';
import { joinPages, sortThreads } from '../store/thread-changes';
import { ThreadStore } from '../store/thread-store';
import { InboxFilter, isFilterApplied } from './inbox-filter';

/**
 * The threads that one inbox page shows. It follows the store's events for as long as the page
 * lives, and hands the store its rows while nothing narrows them.
 */
@Injectable()
export class InboxList {
  private readonly store = inject(ThreadStore);

  readonly isArchived =
    inject(ActivatedRoute).snapshot.params['type'] === AppConstants.messageTypes.archived;

  readonly paged = new PagedList<InboxThread, InboxFilter>({
    fetchPage: (request) => this.fetchPage(request),
    idOf: (thread) => thread.chatroomId,
    pageSize: AppConstants.messageListLoadLimit,
    joinPages,
  });
  readonly rows = this.paged.rows;
  /** Of the first thread below the pinned ones. */
  readonly pinnedIndex = computed(() =>
    this.isArchived ? -1 : this.rows().findIndex((thread) => !thread.pinnedStatus),
  );
  /** The room that was just left after a change in it. */
  private readonly staleRoom = signal<number | undefined>(undefined);
  readonly staleRoomId = this.staleRoom.asReadonly();
  private readonly reloading = signal(false);
  /** The rows on screen are from an earlier visit, or from before an action. */
  readonly isReloading = this.reloading.asReadonly();

  /** The sites that the user's inbox has without a choice. */
  usualSiteIds: readonly number[] = [];
  /** A thread changed while the first page was on its way, which may not know of it. */
  private isAnswerStale = false;

  constructor() {
    const { messageListUpdated, outdated } = inject(SharedService);
    messageListUpdated
      .pipe(takeUntilDestroyed())
      .subscribe((change) => this.updateMessagesOnEvents(change));
    outdated.pipe(takeUntilDestroyed()).subscribe(() => void this.catchUp());
    inject(DestroyRef).onDestroy(() => this.paged.clear());
  }

  /** Something to look at until the first answer. */
  showCached(filter: InboxFilter): void {
    const cached = this.store.messageList();
    const isWholeInbox = this.isShared(filter) && filter.chatThreadTypes.length === 0;
    if (cached?.length && isWholeInbox) this.paged.startWith(filter, cached);
  }

  /** Other threads are asked for, so those on screen go at once. */
  load(filter: InboxFilter): Promise<void> {
    return this.settle(this.paged.load(filter));
  }

  /** The rows stay until the first page has come again. */
  refresh(filter = this.paged.query()): Promise<void> {
    return filter ? this.settle(this.paged.refresh(filter)) : Promise.resolve();
  }

  /** For a change whose outcome only the server knows, such as the order after a pin. */
  loadAllMessages(filter?: InboxFilter): void {
    this.reloading.set(true);
    void this.refresh(filter);
    this.refreshCount();
  }

  refreshCount(): void {
    this.store.recount();
  }

  find(roomId: number): InboxThread | undefined {
    return this.paged.find(roomId);
  }

  /** Events may have replaced the row while a request ran, so it is looked up only now. */
  change(roomId: number, change: (thread: InboxThread) => InboxThread): void {
    const thread = this.find(roomId);
    if (thread) this.paged.replace(change(thread));
    if (!this.isArchived) this.store.updateThread(roomId, change);
  }

  remove(roomId: number): void {
    this.paged.remove(roomId);
    if (!this.isArchived) this.store.removeThread(roomId);
  }

  /** Lowers the badge and the title; what lies in the archive was never in them. */
  uncount(unread: number): void {
    if (this.isArchived || !unread) return;
    this.isAnswerStale ||= this.isFetchingFirstPage();
    this.store.lowerMessageCount(unread);
    this.store.changeUnreadTotal(-unread);
  }

  private fetchPage({ query: filter, page: pageCount, context }: PageRequest<InboxFilter>) {
    if (pageCount === 0) this.isAnswerStale = false;
    return this.store.fetchAllMessages({ ...filter, pageCount }, context).pipe(
      map(({ message, totalUnreadMessagesCount, failed }) => {
        if (failed) throw new Error('The inbox did not load.');
        // What changes while a later page is on its way is counted already.
        if (!this.isArchived && this.isFetchingFirstPage())
          this.store.setUnreadTotal(totalUnreadMessagesCount, filter);
        // By then the list has taken the page.
        queueMicrotask(() => this.afterPage(filter, pageCount));
        return message;
      }),
    );
  }

  private afterPage(filter: InboxFilter, pageCount: number): void {
    if (this.isShared(filter)) this.store.setMessageList(this.rows());
    if (pageCount === 0 && this.isAnswerStale) void this.catchUp();
  }

  /** Fetches what was missed. Whoever has scrolled beyond the first page stays there. */
  private catchUp(): Promise<void> {
    return this.settle(this.paged.refreshQuietly());
  }

  private async settle(request: Promise<boolean>): Promise<void> {
    await request;
    if (this.isFetchingFirstPage()) return;
    this.staleRoom.set(undefined);
    this.reloading.set(false);
  }

  private isShared(filter: InboxFilter): boolean {
    return !isFilterApplied(filter, this.usualSiteIds);
  }

  private isFetchingFirstPage(): boolean {
    return this.paged.status() === 'loading' || this.paged.status() === 'refreshing';
  }

  private updateMessagesOnEvents(change: MessageListChange): void {
    const filter = this.paged.query();
    if (!change || !filter) return;
    if (typeof change === 'string') {
      // Phones lose the connection each time that their user looks at something else.
      if (change === AppConstants.update) void this.catchUp();
    } else if ('refresh' in change) {
      void this.load(filter);
    } else if ('chatRoomId' in change) {
      this.staleRoom.set(Number(change.chatRoomId));
      // The room says so when it has gone, which may be after this page has come back and fetched.
      if (!this.isFetchingFirstPage()) void this.refresh();
    } else if (change.message) {
      this.merge(change.message as InboxThread, !!change.removeThread);
    }
  }

  private merge(thread: InboxThread, isRemoved: boolean): void {
    const listed = this.find(thread.chatroomId);
    if (this.isArchived) {
      // A thread with news is an active one; and one that left the inbox may have come here.
      if (listed || isRemoved) void this.catchUp();
      return;
    }
    this.isAnswerStale ||= this.isFetchingFirstPage();
    if (isRemoved) return this.paged.remove(thread.chatroomId);
    const { childExpanded, loadingChild } = listed ?? {};
    const merged = { ...listed, ...thread, childExpanded, loadingChild };
    this.paged.updateRows((rows) =>
      sortThreads(listed ? rows.map((row) => (row === listed ? merged : row)) : [merged, ...rows]),
    );
  }
}
