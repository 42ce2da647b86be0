import { DestroyRef, Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { switchMap, timer } from 'rxjs';
import { DeliveryStatus } from '../../core/constants/chat-enumerations';
import { ReadStatus, RoomChannel } from '../channel/room-channel';
import { addReader } from '../history/merge-rows';
import { RoomHistory } from '../history/room-history';
import { Room } from '../page/room';
import { DeliveryLists } from './delivery-lists';

/** The server needs a moment to note who was in the room when a message came. */
const readListDelayMs = 500;

/** Keeps in the rows who has read them. */
@Injectable()
export class RowReaders {
  private readonly deliveryLists = inject(DeliveryLists);
  private readonly destroyRef = inject(DestroyRef);
  private readonly history = inject(RoomHistory);
  private readonly room = inject(Room);

  constructor() {
    inject(RoomChannel).readStatus$.subscribe((status) => this.takeReadStatus(status));
    this.history.acknowledged$.subscribe(({ id }) => this.fetchReaders(id));
  }

  private takeReadStatus(status: ReadStatus): void {
    if (status.id === undefined) {
      this.history.change((rows) => addReader(rows, this.room.currentUser, status.readUsers));
    } else {
      this.history.updateRow(status.id, { readUsers: status.readUsers });
    }
  }

  private fetchReaders(messageId: string): void {
    const request = { messageId, deliveryStatus: DeliveryStatus.ALL, showLoader: false };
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
        error: () => undefined,
      });
  }
}
