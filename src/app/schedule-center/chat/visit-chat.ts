import { Injectable, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Observable, filter, merge, take } from 'rxjs';
import { type ChatRoomHistory, ChatRows, type RoomRecord } from '../../chat-room';
import { AppConstants } from '../../core/constants/app-constants';
import { MessagePriority } from '../../core/constants/chat-enumerations';
import { ConfigKeys } from '../../core/constants/config-keys';
import type { QueryParams } from '../../core/http/http-request-options';
import { SessionTimeout } from '../../core/session/session-timeout';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { type IncomingMessage, ThreadStore } from '../../message-center';

/** The messages of a visit's room, for as long as its modal is open. */
@Injectable()
export class VisitChat extends ChatRows {
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly store = inject(ThreadStore);

  private readonly room = signal<RoomRecord | undefined>(undefined);
  readonly record = this.room.asReadonly();
  readonly offersEarlier = computed(
    () =>
      this.showLoadMore() &&
      this.settings.isEnableConfig(ConfigKeys.showChatHistoryToNewParticipant),
  );

  protected roomId = 0;
  private isInFront = true;

  constructor() {
    super();
    const { channel } = this;
    channel.message$.subscribe(({ record }) => this.tellInbox(record));
    // A join brings what was written while the user was out of the room.
    merge(
      channel.joined$,
      this.messageCenterService.FailedMessageResendCompleted.pipe(filter(Boolean)),
    )
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.fetchChatMessages({ showLoader: false }));
    this.loaded$.pipe(take(1)).subscribe(() => this.markAsRead());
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
    this.fetchChatMessages();
    this.join();
  }

  /** False when there was nothing to send, or the room is not known yet. */
  sendMessage(text: string): boolean {
    const [room, rows = []] = [this.room(), this.chatMessages()];
    if (!room) return false;
    const { NORMAL } = MessagePriority;
    const sent = this.messageCenterService.sendMessage(text, this.roomId, NORMAL, room, rows);
    if (sent === rows) return false;
    this.add(...sent.slice(rows.length));
    return true;
  }

  protected pageQuery(): QueryParams {
    return {
      messageFilter: this.filter().filterOptions,
      userId: this.shared.userData()?.userId,
      flagVlaue: AppConstants.defaultFlagValue,
    };
  }

  protected override request(query: QueryParams, loader?: boolean): Observable<ChatRoomHistory> {
    return super.request({ ...query, showAllMessageDeleteUndoHistory: true }, loader);
  }

  protected takeRecord(record: RoomRecord): void {
    this.room.set(record);
  }

  protected markAsRead(): void {
    if (!this.isInFront) return;
    // The next page marks it again.
    this.messageCenterService
      .updateDeliveryOrReadStatus(this.roomId)
      .subscribe({ error: () => undefined });
    this.settleThread();
  }

  private join(): void {
    const { scheduleCenterChat } = AppConstants.eventSourceComponent;
    this.isInFront = true;
    this.channel.initSocketEvents(this.roomId, scheduleCenterChat);
  }

  /** A room comes into the inbox with its first message. */
  private tellInbox(record: IncomingMessage): void {
    const { messageCenterService, roomId, store } = this;
    const thread = store.find(roomId);
    if (thread) return messageCenterService.updateChatMessageListDetails(thread, record);
    const others = this.chatMessages()?.filter(({ id }) => id !== String(record.id));
    const isSystemMessage = Number(record.userId) === AppConstants.administratorId;
    const isFirst = !!others && messageCenterService.isFirstChat(others);
    if (isFirst && !isSystemMessage) store.addNewChatFromAPI(roomId);
  }

  private settleThread(): void {
    if (this.store.find(this.roomId)) this.store.markSeen(this.roomId);
  }
}
