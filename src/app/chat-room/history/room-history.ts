import { DestroyRef, Injectable, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Observable, Subject, Subscription, map } from 'rxjs';
import { AppIdentity } from '../../core/config/app-identity';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { TenantSettings } from '../../core/state/tenant-settings';
import { MessageCenterService } from '../../message-center';
import { isMessageSending, isSystemMessage, toChatMessage } from '../chat-message';
import type { ChatMessage, ChatMessageRecord, ChatRoomHistory } from '../chat-records';
import { Room } from '../page/room';
import { HistoryFilter, filterQuery, noFilter } from './history-filter';
import { Rows, addRow, changeRow, prependPage, renewRows, takeNewestPage } from './merge-rows';

export interface PageLoaded {
  isEarlierPage: boolean;
}

type Change = (rows: Rows) => Rows;

const refused = 'Error Code: 403';

/** The rows of the room: its pages from the server, and every change to them. */
@Injectable()
export class RoomHistory {
  private readonly destroyRef = inject(DestroyRef);
  private readonly messageCenterService = inject(MessageCenterService);
  private readonly room = inject(Room);

  private readonly rows = signal<Rows | undefined>(undefined);
  private readonly hasEarlier = signal(false);
  private readonly loadsEarlier = signal(false);
  private readonly chosenFilter = signal<HistoryFilter>({
    ...noFilter,
    filterOptions:
      inject(TenantSettings).getConfigValue(ConfigKeys.defaultCategoryOfMessageDisplay) ||
      noFilter.filterOptions,
  });

  /** Oldest first; unset until the first answer. */
  readonly chatMessages = this.rows.asReadonly();
  readonly showLoadMore = this.hasEarlier.asReadonly();
  readonly isLoadingMore = this.loadsEarlier.asReadonly();
  readonly filter = this.chosenFilter.asReadonly();

  readonly loaded$ = new Subject<PageLoaded>();
  /** A message that the server has just stored: somebody else's, or the user's own. */
  readonly arrived$ = new Subject<ChatMessage>();
  /** The list should show its end. */
  readonly endWanted$ = new Subject<void>();
  /** The room can't be shown; the user has been told why. */
  readonly failed$ = new Subject<void>();

  private pageNumber = 0;
  /** The filter that the shown rows answer. */
  private shownFilter?: HistoryFilter;
  /** Up to this id the shown rows have no gap; what came live after it may have one. */
  private completeUpTo = 0;
  /** Changes since the newest page was asked for: its answer may be older than they are. */
  private meanwhile?: Change[];
  private newestRequest?: Subscription;
  private earlierRequest?: Subscription;
  private recheckRequest?: Subscription;

  get isFirstPageAwaited(): boolean {
    return !this.shownFilter && !!this.meanwhile;
  }

  /** Asks for the newest page. An answer that is still awaited no longer counts. */
  fetchChatMessages({ showLoader = true } = {}): void {
    const filter = this.filter();
    const isRefresh = filter === this.shownFilter;
    if (!isRefresh) this.dropEarlierRequest();
    this.meanwhile ??= [];
    this.recheckRequest?.unsubscribe();
    // The first page is marked once it is on screen.
    if (this.shownFilter) this.room.markAsRead();
    this.newestRequest?.unsubscribe();
    this.newestRequest = this.request(0, 0, showLoader || !isRefresh).subscribe({
      next: (answer) => this.takeNewest(answer, filter, isRefresh && !showLoader),
      error: (error: unknown) => {
        this.meanwhile = undefined;
        // On a weak network the rows are worth more than a fresh list, and they answer this filter.
        if (this.shownFilter && !isRefused(error)) this.chosenFilter.set(this.shownFilter);
        else this.failed$.next();
      },
    });
  }

  loadMoreMessages(): void {
    const oldest = this.rows()?.find((row) => !isMessageSending(row.id));
    if (!oldest || this.isLoadingMore() || this.filter() !== this.shownFilter) return;
    this.loadsEarlier.set(true);
    this.room.markAsRead();
    this.earlierRequest = this.request(this.pageNumber + 1, Number(oldest.id), false).subscribe({
      next: ({ content = [] }) => {
        this.pageNumber++;
        this.rows.update((rows = []) => prependPage(rows, inOrder(content)));
        this.hasEarlier.set(content.length >= AppConstants.messageLoadLimit);
        this.loadsEarlier.set(false);
        this.loaded$.next({ isEarlierPage: true });
      },
      error: (error: unknown) => {
        this.loadsEarlier.set(false);
        if (isRefused(error)) this.failed$.next();
      },
    });
  }

  setFilter(change: Partial<HistoryFilter>): void {
    this.chosenFilter.update((filter) => ({ ...filter, ...change }));
    this.fetchChatMessages();
  }

  /** Shows the rows that are new among these, and the end of the list. */
  add(...records: readonly ChatMessageRecord[]): void {
    const known = new Set(this.rows()?.map((row) => row.id));
    const added = records.filter(({ id }) => !known.has(String(id))).map(toChatMessage);
    this.change((rows) => added.reduce(addRow, rows));
    this.endWanted$.next();
  }

  updateRow(
    id: string | number,
    change: Partial<ChatMessage> | ((row: ChatMessage) => ChatMessage),
  ): void {
    const apply =
      typeof change === 'function' ? change : (row: ChatMessage) => ({ ...row, ...change });
    this.change((rows) => changeRow(rows, String(id), apply));
  }

  removeRow(id: string | number): void {
    this.change((rows) => rows.filter((row) => row.id !== String(id)));
  }

  /** The change is made again on an answer that is awaited, so making it twice must do no harm. */
  change(change: Change): void {
    this.meanwhile?.push(change);
    this.rows.update((rows) => rows && change(rows));
  }

  find(id: string | number): ChatMessage | undefined {
    return this.rows()?.findLast((row) => row.id === String(id));
  }

  /** The last row that a member wrote. */
  getLastMessage(): ChatMessage | undefined {
    return this.rows()?.findLast((row) => !isSystemMessage(row));
  }

  /** Fetches one row again, after it was deleted or restored. */
  reloadMessage(id: string | number): void {
    this.messageCenterService
      .fetchChatMessages<ChatRoomHistory>({ room: this.room.roomId, id })
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({
        next: ({ content: [record] = [] }) => {
          if (record) this.updateRow(id, () => toChatMessage(record));
        },
        // The interceptor has told the user, and the row stays as it was.
        error: () => undefined,
      });
  }

  private request(page: number, last: number, loader: boolean): Observable<ChatRoomHistory> {
    const { roomId, currentUser } = this.room;
    const query = {
      room: String(roomId),
      userId: currentUser,
      ...filterQuery(this.filter(), currentUser),
      page,
      last,
      bundleIdentifier: AppIdentity.bundleIdentifier,
      action: AppConstants.fetchMessageAction,
    };
    return this.messageCenterService.fetchChatMessages<ChatRoomHistory>(query, loader).pipe(
      map((answer) => {
        if (answer.success === false) throw refused;
        // Servers write null for an empty list.
        return { ...answer, content: answer.content ?? [] };
      }),
      takeUntilDestroyed(this.destroyRef),
    );
  }

  private takeNewest(answer: ChatRoomHistory, filter: HistoryFilter, isSilent: boolean): void {
    const { content = [], ...record } = answer;
    const { room } = this;
    const page = inOrder(content);
    const isFull = page.length >= AppConstants.messageLoadLimit;
    const keepsEarlier = isSilent && isFull && Number(page[0].id) <= this.completeUpTo;
    const queued = room.isArchivedMessage
      ? []
      : this.messageCenterService.getFailedMessages(room.roomId).map(toChatMessage);
    const rows = takeNewestPage(this.rows() ?? [], { page, queued, keepsEarlier });

    this.rows.set((this.meanwhile ?? []).reduce((changed, change) => change(changed), rows));
    this.meanwhile = undefined;
    this.shownFilter = filter;
    this.completeUpTo = Number(page.at(-1)?.id ?? 0);
    room.takeRecord(record);
    const newest = page.findLast((row) => !isSystemMessage(row)) ?? page.at(-1);
    if (newest) room.noteMessage(newest.sent);
    if (!keepsEarlier) {
      this.dropEarlierRequest();
      this.pageNumber = 0;
      this.hasEarlier.set(isFull);
    }
    if (!isSilent || (isFull && !keepsEarlier)) this.endWanted$.next();
    this.loaded$.next({ isEarlierPage: false });
    if (keepsEarlier) this.recheckEarlier(1, Number(page[0].id));
  }

  /** What was deleted, signed or tagged while the page was out of the room, page by page. */
  private recheckEarlier(page: number, last: number): void {
    const asked = this.rows()?.filter((row) => Number(row.id) < last) ?? [];
    if (asked.length === 0) return;
    this.recheckRequest = this.request(page, last, false).subscribe({
      next: ({ content = [] }) => {
        const fetched = inOrder(content);
        this.rows.update((rows) => rows && renewRows(rows, asked, fetched));
        if (fetched.length >= AppConstants.messageLoadLimit) {
          this.recheckEarlier(page + 1, Number(fetched[0].id));
        }
      },
      // The next refresh tries again.
      error: () => undefined,
    });
  }

  private dropEarlierRequest(): void {
    this.earlierRequest?.unsubscribe();
    this.loadsEarlier.set(false);
  }
}

function isRefused(error: unknown): boolean {
  return String(error).startsWith(refused);
}

function inOrder(content: readonly ChatMessageRecord[]): Rows {
  return content.map(toChatMessage).reverse();
}
