/*
 * Applies tag changes to the rows of the history, whether made here or by another member. Both
 * ways meet in apply: announce calls it and then emits the change, while the channel's
 * subscription calls it for incoming news.
 */
import { Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { SocketEvents } from '../../core/constants/socket-events';
import { SocketService } from '../../core/socket/socket-service';
import { RoomChannel } from '../channel/room-channel';
import { RoomHistory } from '../history/room-history';
import { Room } from '../page/room';
import { TagChange, applyTagUpdate } from './tag-update';

/** Keeps the tags of the rows in step between this room and those of the other members. */
@Injectable()
export class RoomTags {
  private readonly history = inject(RoomHistory);
  private readonly room = inject(Room);
  private readonly socket = inject(SocketService);

  constructor() {
    inject(RoomChannel)
      .tagUpdate$.pipe(takeUntilDestroyed())
      .subscribe((update) => {
        // The user's own changes were applied by announce already. Number lets an id that comes as
        // a string match the current user.
        if (Number(update.updatedBy) !== this.room.currentUser) this.apply(update);
      });
  }

  /** For a change that the server has stored. */
  announce(change: TagChange): void {
    this.apply(change);
    this.room.isChatUpdated = true;
    this.socket.emitEvent(SocketEvents.updateMessageTags, {
      ...change,
      currentChatroomId: String(this.room.roomId),
      updatedBy: this.room.currentUser,
    });
  }

  /** The chips have removed the tag on the server already. */
  removeMessageTags(removedTagId: number | string, messageId: string): void {
    // A message that isn't in the history is neither changed nor announced.
    if (!this.history.find(messageId)) return;
    this.announce({ autoApprove: false, tagNames: [], messageIds: [messageId], removedTagId });
  }

  /**
   * With ids 5 and 9 and only 5 in the history, row 5 is updated and 9 is skipped. The room's
   * patient follows if at least one row was found and the change names a patient with a userId.
   */
  private apply(change: TagChange): void {
    const ids = change.messageIds.filter((id) => this.history.find(id));
    ids.forEach((id) => this.history.updateRow(id, (row) => applyTagUpdate(row, change)));
    const patient = change.assosiatedPatient;
    if (ids.length > 0 && patient?.userId) {
      this.room.setPatient({ ...patient, displayName: patient.displayname });
    }
  }
}
