/*
 * From its constructor on, this service listens to the streams of the room's channel and turns
 * what they bring into changes of the rows that `RoomHistory` holds. New messages and acknowledged
 * ones share a last step, which marks the room as updated and publishes the row on `arrived$`. An
 * acknowledged message is touched once more after a delay, when its readers have been fetched. Its
 * methods are private, so creating an instance is all that is needed to set this going.
 */
import { DestroyRef, Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { switchMap, timer } from 'rxjs';
import { DeliveryStatus } from '../../core/constants/chat-enumerations';
import { isBlank } from '../../core/helpers/blank';
import {
  type IncomingMessage,
  type MessageAcknowledgement,
  MessageCenterService,
} from '../../message-center';
import { ReadStatus, RoomChannel } from '../channel/room-channel';
import { isMessageSending, isSystemMessage, liveRow } from '../chat-message';
import type { ChatMessage } from '../chat-records';
import { Room } from '../page/room';
import { DeliveryLists } from '../receipts/delivery-lists';
import { addReader, addRow, takeQueueChange } from './merge-rows';
import { RoomHistory } from './room-history';

/** The server needs a moment to note who was in the room when a message came. */
const readListDelayMs = 500;

/** Brings what happens in the room into its rows. */
@Injectable()
export class LiveRows {
  private readonly deliveryLists = inject(DeliveryLists);
  private readonly destroyRef = inject(DestroyRef);
  private readonly history = inject(RoomHistory);
  private readonly messageCenterService = inject(MessageCenterService);
  private readonly room = inject(Room);

  constructor() {
    const channel = inject(RoomChannel);
    channel.message$.subscribe(({ record, senderName }) => this.takeMessage(record, senderName));
    channel.acknowledged$.subscribe((acknowledgement) => this.takeAcknowledgement(acknowledgement));
    channel.queueChanged$.subscribe((change) =>
      this.history.change((rows) => takeQueueChange(rows, change)),
    );
    channel.readStatus$.subscribe((status) => this.takeReadStatus(status));
    channel.deleteStatus$.subscribe((id) => this.history.reloadMessage(id));
  }

  /**
   * The filter decides only whether the row is shown. A message that it hides still passes through
   * `noteArrival`, so the room and the subscribers of `arrived$` hear of it.
   */
  private takeMessage(record: IncomingMessage, displayName: string): void {
    const row = liveRow(record, displayName);
    const { filterOptions } = this.history.filter();
    if (this.messageCenterService.showIncomingMessage(record, filterOptions)) this.history.add(row);
    this.noteArrival(row);
  }

  private takeAcknowledgement({ uniqueId, id, sent }: MessageAcknowledgement): void {
    const shown = this.history.chatMessages()?.findLast((row) => row.uniqueId === uniqueId);
    // A row that is stored already was acknowledged before, so a repetition ends here and neither
    // announces the row nor fetches its readers again.
    if (shown && !isMessageSending(shown.id)) return;
    if (!shown || isBlank(id)) {
      this.history.fetchChatMessages({ showLoader: false });
      return;
    }
    // The copy keeps its `uniqueId`, by which `addRow` finds the unsent twin and removes it. The
    // id becomes a string because rows are matched by strict equality of their ids.
    const row = { ...shown, id: String(id), sent: Number(sent ?? shown.sent) };
    this.history.change((rows) => addRow(rows, row));
    this.noteArrival(row);
    this.fetchReaders(row.id);
  }

  private takeReadStatus(status: ReadStatus): void {
    if (status.id === undefined) {
      this.history.change((rows) => addReader(rows, this.room.currentUser, status.readUsers));
    } else {
      this.history.updateRow(status.id, { readUsers: status.readUsers });
    }
  }

  private noteArrival(row: ChatMessage): void {
    this.room.isChatUpdated = true;
    if (!isSystemMessage(row)) this.room.noteMessage(row.sent);
    this.history.arrived$.next(row);
  }

  private fetchReaders(messageId: string): void {
    const request = { messageId, deliveryStatus: DeliveryStatus.ALL, showLoader: false };
    // `takeUntilDestroyed` stands last, so that it ends the wait as well as a request under way.
    // It needs the reference passed in, since this runs outside an injection context.
    timer(readListDelayMs)
      .pipe(
        switchMap(() => this.deliveryLists.getMessageDeliveredUsers(request)),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe({
        // Nobody unreads: an empty list is older than a reader who has come over the socket.
        next: ({ readUsers }) => {
          if (readUsers.length > 0) this.history.updateRow(messageId, { readUsers });
        },
        // The row keeps the readers it has. Without a handler RxJS would report the failure as an
        // unhandled error.
        error: () => undefined,
      });
  }
}
