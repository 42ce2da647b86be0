import { DestroyRef, Injectable, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Observable, Subject, Subscription, filter, merge } from 'rxjs';
import {
  ChatMessage,
  ChatRoomHistory,
  RoomChannel,
  addRow,
  changeRow,
  isMessageSending,
  liveRow,
  prependPage,
  takeNewestPage,
  takeQueueChange,
  toChatMessage,
} from '../../chat-room';
import { AppConstants } from '../../core/constants/app-constants';
import { MessagePriority } from '../../core/constants/chat-enumerations';
import { ConfigKeys } from '../../core/constants/config-keys';
import { QueryParams } from '../../core/http/http-request-options';
import { SessionTimeout } from '../../core/session/session-timeout';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import {
  IncomingMessage,
  MessageAcknowledgement,
  MessageCenterService,
  ThreadStore,
} from '../../message-center';

type Rows = readonly ChatMessage[];

const inOrder = ({ content = [] }: ChatRoomHistory): Rows => content.map(toChatMessage).reverse();

/** The messages of a visit's room, for as long as its modal is open. */
@Injectable()
export class VisitChat {
  private readonly channel = inject(RoomChannel);
  private readonly destroyRef = inject(DestroyRef);
  private readonly messages = inject(MessageCenterService);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly store = inject(ThreadStore);

  private readonly rows = signal<Rows>([]);
  private readonly room = signal<ChatRoomHistory | undefined>(undefined);
  private readonly hasEarlier = signal(false);
  private readonly loadsEarlier = signal(false);
  private readonly messageFilter =
    this.settings.getConfigValue(ConfigKeys.defaultCategoryOfMessageDisplay) ||
    AppConstants.messageFilterOptions[1].value;

  /** Oldest first. */
  readonly chatMessages = this.rows.asReadonly();
  /** Unset until the first page has come. */
  readonly selectedMessageData = this.room.asReadonly();
  readonly showLoadMore = this.hasEarlier.asReadonly();
  readonly isLoadingMore = this.loadsEarlier.asReadonly();
  /** The room can't be shown; the user has been told. */
  readonly failed$ = new Subject<void>();
  readonly endWanted$ = new Subject<void>();

  private roomId = 0;
  private pageNumber: number = AppConstants.defaultPageCount;
  private isInFront = true;
  private newestRequest?: Subscription;
  private earlierRequest?: Subscription;
  /** What was stored since the newest page was asked for, whose answer may be older. */
  private meanwhile: ChatMessage[] = [];

  constructor() {
    const { channel } = this;
    channel.message$.subscribe(({ record, senderName }) => this.takeMessage(record, senderName));
    channel.acknowledged$.subscribe((acknowledgement) => this.takeAcknowledgement(acknowledgement));
    channel.queueChanged$.subscribe((change) =>
      this.rows.update((rows) => takeQueueChange(rows, change)),
    );
    channel.deleteStatus$.subscribe((id) => this.reloadMessage(String(id)));
    // A join brings what was written while the user was out of the room.
    merge(channel.joined$, this.messages.FailedMessageResendCompleted.pipe(filter(Boolean)))
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.getChatDetails(false));
    this.shared.appMinimized.pipe(filter(Boolean), takeUntilDestroyed()).subscribe(() => {
      this.isInFront = false;
      channel.leaveChatRoom();
    });
    inject(SessionTimeout)
      .resumed.pipe(takeUntilDestroyed())
      .subscribe(() => this.join());
    // The inbox has counted as unread what was read here as it came.
    this.destroyRef.onDestroy(() => this.isInFront && this.room() && this.settleThread());
  }

  open(roomId: number): void {
    this.roomId = roomId;
    this.getChatDetails(true);
    this.join();
  }

  /** False when there was nothing to send, or the room is not known yet. */
  sendMessage(text: string): boolean {
    const [room, rows] = [this.room(), this.rows()];
    if (!room) return false;
    const sent = this.messages.sendMessage(text, this.roomId, MessagePriority.NORMAL, room, rows);
    if (sent === rows) return false;
    sent.slice(rows.length).forEach((row) => this.add(toChatMessage(row)));
    return true;
  }

  loadMoreMessages(): void {
    const oldest = this.rows().find(({ id }) => !isMessageSending(id));
    if (!oldest || this.loadsEarlier()) return;
    this.loadsEarlier.set(true);
    this.earlierRequest = this.page(this.pageNumber + 1, Number(oldest.id), false).subscribe({
      next: (answer) => {
        this.pageNumber++;
        this.rows.update((rows) => prependPage(rows, inOrder(answer)));
        this.takePage(answer);
      },
      // The user has been told; closing the chat would take the typed text away.
      error: () => this.loadsEarlier.set(false),
    });
  }

  private join(): void {
    this.isInFront = true;
    this.channel.initSocketEvents(
      this.roomId,
      AppConstants.eventSourceComponent.scheduleCenterChat,
    );
  }

  /** Always starts over at the newest page, however far back the user had gone. */
  private getChatDetails(showLoader: boolean): void {
    this.newestRequest?.unsubscribe();
    this.meanwhile = [];
    const { defaultPageCount } = AppConstants;
    this.newestRequest = this.page(defaultPageCount, 0, showLoader || !this.room()).subscribe({
      next: (answer) => {
        if (answer.success === false) return this.failed$.next();
        const queued = this.messages.getFailedMessages(this.roomId).map(toChatMessage);
        const newest = { page: inOrder(answer), queued, keepsEarlier: false };
        this.earlierRequest?.unsubscribe();
        this.pageNumber = defaultPageCount;
        this.rows.update((rows) => this.meanwhile.reduce(addRow, takeNewestPage(rows, newest)));
        this.takePage(answer);
        this.endWanted$.next();
      },
      // A refresh that fails must not take the rows and the typed text away.
      error: () => this.room() ?? this.failed$.next(),
    });
  }

  private takePage(answer: ChatRoomHistory): void {
    const isFull = (answer.content?.length ?? 0) >= AppConstants.messageLoadLimit;
    const mayGoBack = this.settings.isEnableConfig(ConfigKeys.showChatHistoryToNewParticipant);
    this.room.set(answer);
    this.hasEarlier.set(isFull && mayGoBack);
    this.loadsEarlier.set(false);
    this.markAsRead();
  }

  private takeMessage(record: IncomingMessage, senderName: string): void {
    const { messages, roomId, store } = this;
    const thread = store.find(roomId);
    const isSystemMessage = Number(record.userId) === AppConstants.administratorId;
    const others = this.rows().filter(({ uniqueId }) => uniqueId !== record.uniqueId);
    if (thread) messages.updateChatMessageListDetails(thread, record);
    else if (!isSystemMessage && messages.isFirstChat(others)) store.addNewChatFromAPI(roomId);
    if (messages.showIncomingMessage(record, this.messageFilter)) {
      this.add(liveRow(record, senderName));
    }
  }

  private takeAcknowledgement({ uniqueId, id, sent }: MessageAcknowledgement): void {
    const shown = this.rows().find((row) => row.uniqueId === uniqueId);
    if (shown && id) this.add({ ...shown, id: String(id), sent: Number(sent ?? shown.sent) });
  }

  private add(row: ChatMessage): void {
    this.meanwhile.push(row);
    this.rows.update((rows) => addRow(rows, row));
    this.endWanted$.next();
  }

  private reloadMessage(id: string): void {
    this.request({ id }, false).subscribe({
      next: (answer) => {
        const row = inOrder(answer).find((one) => one.id === id);
        if (row) this.rows.update((rows) => changeRow(rows, id, () => row));
      },
      error: () => undefined,
    });
  }

  private markAsRead(): void {
    if (!this.isInFront) return;
    // The next page marks it again.
    this.messages.updateDeliveryOrReadStatus(this.roomId).subscribe({ error: () => undefined });
    this.settleThread();
  }

  private settleThread(): void {
    if (this.store.find(this.roomId)) this.store.markSeen(this.roomId);
  }

  private page(page: number, last: number, loader: boolean): Observable<ChatRoomHistory> {
    const query = {
      page,
      last,
      messageFilter: this.messageFilter,
      userId: this.shared.userData()?.userId,
      flagVlaue: AppConstants.defaultFlagValue,
      action: AppConstants.fetchMessageAction,
    };
    return this.request(query, loader);
  }

  private request(query: QueryParams, loader: boolean): Observable<ChatRoomHistory> {
    const all = { room: String(this.roomId), ...query, showAllMessageDeleteUndoHistory: true };
    return this.messages
      .fetchChatMessages<ChatRoomHistory>(all, loader)
      .pipe(takeUntilDestroyed(this.destroyRef));
  }
}
