/*
 * Lets the user choose a flag for one message, then writes it into the row of the room's history
 * and marks the chat as updated.
 */
import { Injectable, inject } from '@angular/core';
import { FlagSheet } from '../../message-center';
import type { ChatMessage } from '../chat-records';
import { RoomHistory } from '../history/room-history';
import { Room } from '../page/room';

@Injectable()
export class MessageFlagging {
  private readonly history = inject(RoomHistory);
  private readonly room = inject(Room);
  private readonly sheet = inject(FlagSheet);

  async presentActionSheetForFlag({ id, msg_flag }: ChatMessage): Promise<void> {
    // The sheet gets undefined in place of a null flag.
    const message = { id, msg_flag: msg_flag ?? undefined, chatroomId: String(this.room.roomId) };
    const flag = await this.sheet.chooseFlag({ message, flagApiType: 'msg' });
    // Only undefined ends it here. A flag of 0 is a choice like the others and is stored as '0'.
    if (flag === undefined) return;
    this.history.updateRow(id, { msg_flag: String(flag) });
    this.room.isChatUpdated = true;
  }
}
