import { DestroyRef, type Signal, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Observable, Subject, Subscription, map } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { isBlank } from '../../core/helpers/blank';
import type { QueryParams } from '../../core/http/http-request-options';
import { readRows } from '../../core/http/read-rows';
import { TenantSettings } from '../../core/state/tenant-settings';
import {
  type IncomingMessage,
  type MessageAcknowledgement,
  MessageCenterService,
} from '../../message-center';
import { RoomChannel } from '../channel/room-channel';
import { isMessageSending, isSystemMessage, liveRow, toChatMessage } from '../chat-message';
import type { ChatMessage, ChatMessageRecord, ChatRoomHistory, RoomRecord } from '../chat-records';
import { HistoryFilter, noFilter } from './history-filter';
import {
  Rows,
  addRow,
  changeRow,
  prependPage,
  renewRows,
  takeNewestPage,
  takeQueueChange,
} from './merge-rows';

export interface PageLoaded {
  isEarlierPage: boolean;
}

type Change = (rows: Rows) => Rows;

const refused = 'Error Code: 403';

/** The rows of one chat: its pages from the server, what happens live, and every other change. */
export abstract class ChatRows {
  protected readonly channel = inject(RoomChannel);
  protected readonly destroyRef = inject(DestroyRef);
  protected readonly messageCenterService = inject(MessageCenterService);

  private readonly rows = signal<Rows | undefined>(undefined);
  private readonly hasEarlier = signal(false);
  private readonly loadsEarlier = signal(false);
  private readonly newestMessage = signal<number | undefined>(undefined);
  protected readonly chosenFilter = signal<HistoryFilter>({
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
  /** When the newest message was sent, in seconds, whatever page or filter is shown. */
  readonly sent = this.newestMessage.asReadonly();

  readonly loaded$ = new Subject<PageLoaded>();
  /** A message that the server has just stored: somebody else's, or the user's own. */
  readonly arrived$ = new Subject<ChatMessage>();
  /** Of these, the ones that were sent from here. */
  readonly acknowledged$ = new Subject<ChatMessage>();
  /** The list should show its end. */
  readonly endWanted$ = new Subject<void>();
  /** The room can't be shown; the user has been told why. True if she may not see it. */
  readonly failed$ = new Subject<boolean>();

  private pageNumber = 0;
  /** The filter that the shown rows answer. */
  private shownFilter?: HistoryFilter;
  /** Up to this id the shown rows have no gap; what came live after it may have one. */
  private completeUpTo = 0;
  /** Changes since the newest page was asked for: its answer may be older than they are. */
  private meanwhile?: Change[];
  /** The same for an earlier page that is awaited. */
  private meanwhileEarlier?: Change[];
  private newestRequest?: Subscription;
  private earlierRequest?: Subscription;
  private recheckRequest?: Subscription;

  /** What the server says about the room; unset until the first page has come. */
  abstract readonly record: Signal<RoomRecord | undefined>;
  protected abstract readonly roomId: number;
  /** What the request for a page says besides its place. */
  protected abstract pageQuery(): QueryParams;
  /** Called as a page is asked for, once there are rows. */
  protected abstract markAsRead(): void;
  /** @param page the newest rows that the server has */
  protected abstract takeRecord(record: RoomRecord, page: Rows): void;

  constructor() {
    const { channel } = this;
    channel.message$.subscribe(({ record, senderName }) => this.takeMessage(record, senderName));
    channel.acknowledged$.subscribe((acknowledgement) => this.takeAcknowledgement(acknowledgement));
    channel.queueChanged$.subscribe((change) =>
      this.change((rows) => takeQueueChange(rows, change)),
    );
    channel.deleteStatus$.subscribe((id) => this.reloadMessage(id));
    this.arrived$.subscribe((row) => !isSystemMessage(row) && this.noteMessage(row));
  }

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
    if (this.shownFilter) this.markAsRead();
    this.newestRequest?.unsubscribe();
    this.newestRequest = this.requestPage(0, 0, showLoader || !isRefresh).subscribe({
      next: (answer) => this.takeNewest(answer, filter, isRefresh && !showLoader),
      error: (error: unknown) => {
        this.meanwhile = undefined;
        // On a weak network the rows are worth more than a fresh list, and they answer this filter.
        if (this.shownFilter && !isRefused(error)) this.chosenFilter.set(this.shownFilter);
        else this.failed$.next(isRefused(error));
      },
    });
  }

  loadMoreMessages(): void {
    const oldest = this.rows()?.find((row) => !isMessageSending(row.id));
    if (!oldest || this.isLoadingMore() || this.filter() !== this.shownFilter) return;
    this.loadsEarlier.set(true);
    this.meanwhileEarlier = [];
    this.markAsRead();
    this.earlierRequest = this.requestPage(this.pageNumber + 1, Number(oldest.id)).subscribe({
      next: ({ content = [] }) => {
        this.pageNumber++;
        const page = changedRows(inOrder(content), this.meanwhileEarlier);
        this.rows.update((rows = []) => prependPage(rows, page));
        this.hasEarlier.set(content.length >= AppConstants.messageLoadLimit);
        this.endEarlierRequest();
        this.loaded$.next({ isEarlierPage: true });
      },
      error: (error: unknown) => {
        this.endEarlierRequest();
        if (isRefused(error)) this.failed$.next(true);
      },
    });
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

  /** The change is made again on an answer that is awaited, so making it twice must do no harm. */
  change(change: Change): void {
    this.meanwhile?.push(change);
    this.meanwhileEarlier?.push(change);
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
    this.request({ id }).subscribe({
      next: ({ content: [record] = [] }) => {
        if (record) this.updateRow(id, () => toChatMessage(record));
      },
      // The interceptor has told the user, and the row stays as it was.
      error: () => undefined,
    });
  }

  /** What waits in the queue for this room. */
  protected queuedRows(): Rows {
    return this.messageCenterService.getFailedMessages(this.roomId).map(toChatMessage);
  }

  protected request(query: QueryParams, loader = false): Observable<ChatRoomHistory> {
    const all = { room: String(this.roomId), ...query };
    return this.messageCenterService
      .fetchChatMessages<ChatRoomHistory>(all, loader)
      .pipe(takeUntilDestroyed(this.destroyRef));
  }

  protected requestPage(page: number, last: number, loader = false): Observable<ChatRoomHistory> {
    const action = AppConstants.fetchMessageAction;
    return this.request({ ...this.pageQuery(), page, last, action }, loader).pipe(
      map((answer) => {
        if (answer.success === false) throw refused;
        // Servers write null for an empty list.
        return { ...answer, content: answer.content ?? [] };
      }),
    );
  }

  private takeNewest(answer: ChatRoomHistory, filter: HistoryFilter, isSilent: boolean): void {
    const { content = [], ...record } = answer;
    const page = inOrder(content);
    const isFull = content.length >= AppConstants.messageLoadLimit;
    const keepsEarlier = isSilent && isFull && Number(page[0].id) <= this.completeUpTo;
    const queued = this.queuedRows();
    const rows = takeNewestPage(this.rows() ?? [], { page, queued, keepsEarlier });

    this.rows.set((this.meanwhile ?? []).reduce((changed, change) => change(changed), rows));
    this.meanwhile = undefined;
    this.shownFilter = filter;
    this.completeUpTo = Number(page.at(-1)?.id ?? 0);
    this.takeRecord(record, page);
    this.noteMessage(page.findLast((row) => !isSystemMessage(row)) ?? page.at(-1));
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
    this.recheckRequest = this.requestPage(page, last).subscribe({
      next: ({ content = [] }) => {
        const fetched = inOrder(content);
        this.rows.update((rows) => rows && renewRows(rows, asked, fetched));
        if (content.length >= AppConstants.messageLoadLimit) {
          this.recheckEarlier(page + 1, Number(fetched[0].id));
        }
      },
      // The next refresh tries again.
      error: () => undefined,
    });
  }

  private dropEarlierRequest(): void {
    this.earlierRequest?.unsubscribe();
    this.endEarlierRequest();
  }

  private endEarlierRequest(): void {
    this.loadsEarlier.set(false);
    this.meanwhileEarlier = undefined;
  }

  private noteMessage(row: ChatMessage | undefined): void {
    if (row) this.newestMessage.update((newest = 0) => Math.max(newest, row.sent));
  }

  private takeMessage(record: IncomingMessage, displayName: string): void {
    const row = liveRow(record, displayName);
    const { filterOptions } = this.filter();
    if (this.messageCenterService.showIncomingMessage(record, filterOptions)) this.add(row);
    this.arrived$.next(row);
  }

  private takeAcknowledgement({ uniqueId, id, sent }: MessageAcknowledgement): void {
    const shown = this.rows()?.findLast((row) => row.uniqueId === uniqueId);
    if (shown && !isMessageSending(shown.id)) return;
    if (!shown || isBlank(id)) {
      this.fetchChatMessages({ showLoader: false });
      return;
    }
    const row = { ...shown, id: String(id), sent: Number(sent ?? shown.sent) };
    this.change((rows) => addRow(rows, row));
    this.arrived$.next(row);
    this.acknowledged$.next(row);
  }
}

function isRefused(error: unknown): boolean {
  return String(error).startsWith(refused);
}

/** Without what the changes would add. */
function changedRows(page: Rows, changes: readonly Change[] = []): Rows {
  const known = new Set(page.map(({ id }) => id));
  return changes.reduce((rows, change) => change(rows), page).filter(({ id }) => known.has(id));
}

function inOrder(content: readonly ChatMessageRecord[]): Rows {
  return readRows(content, toChatMessage).reverse();
}
