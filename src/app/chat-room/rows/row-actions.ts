import { Injectable, inject } from '@angular/core';
import type { ChatMessage } from '../chat-records';
import { ReadReceipts } from '../receipts/read-receipts';

export type RowAction =
  | 'check'
  | 'flag'
  | 'info'
  | 'menu'
  | 'readers'
  | 'removeSign'
  | 'reply'
  | 'sendingInfo'
  | 'sign'
  | 'undo';

/** Hands a tap on one of a row's controls to the service that does it. */
@Injectable()
export class RowActions {
  private readonly receipts = inject(ReadReceipts);

  run(action: RowAction, row: ChatMessage, event?: Event): void {
    switch (action) {
      case 'readers':
        return void this.receipts.presentReadPopover(event, row);
    }
  }
}
