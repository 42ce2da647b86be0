import { Injectable, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { SharedService } from '../../core/state/shared-service';
import { type IncomingMessage, MessageCenterService, ThreadStore } from '../../message-center';
import { RoomChannel } from '../channel/room-channel';
import { RoomHistory } from '../history/room-history';
import { Room } from './room';

/** Keeps the room's thread in the inbox in step with what is read and written here. */
@Injectable()
export class RoomThread {
  private readonly history = inject(RoomHistory);
  private readonly messageCenterService = inject(MessageCenterService);
  private readonly room = inject(Room);
  private readonly shared = inject(SharedService);
  private readonly store = inject(ThreadStore);

  constructor() {
    inject(RoomChannel).message$.subscribe(({ record }) => this.takeMessage(record));
  }

  /** All that the room held has been seen, unless it could not be shown. */
  settle(): void {
    const { history, room, store } = this;
    if (!history.chatMessages()) return;
    if (store.find(room.roomId)) store.markSeen(room.roomId);
    else if (room.isMaskedChild()) store.childMessageUpdated(room.baseId());
    if (room.isChatUpdated) this.shared.messageListUpdated.next({ chatRoomId: room.roomId });
    room.isChatUpdated = false;
  }

  /** Other members' messages reach the inbox by its own events. */
  private takeMessage(record: IncomingMessage): void {
    const { roomId } = this.room;
    const thread = this.store.find(roomId);
    if (thread) return this.messageCenterService.updateChatMessageListDetails(thread, record);

    // A room comes into the inbox with its first message; replies to a masked one stay below that.
    const others = this.history.chatMessages()?.filter(({ id }) => id !== String(record.id));
    const isSystemMessage = Number(record.userId) === AppConstants.administratorId;
    const isFirst = !!others && this.messageCenterService.isFirstChat(others);
    if (isFirst && !isSystemMessage && !this.room.isMaskedChild())
      this.store.addNewChatFromAPI(roomId);
  }
}
