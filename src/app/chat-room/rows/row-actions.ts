import { Injectable, inject } from '@angular/core';
import { CommonService } from '../../core/ui/common-service';
import type { ChatMessage } from '../chat-records';
import { Draft } from '../composer/draft';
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
  private readonly common = inject(CommonService);
  private readonly draft = inject(Draft);
  private readonly receipts = inject(ReadReceipts);

  run(action: RowAction, row: ChatMessage, event?: Event): void {
    switch (action) {
      case 'readers':
        return void this.receipts.presentReadPopover(event, row);
      case 'reply':
        return this.draft.replyMessage(row);
      case 'sendingInfo':
        return this.showMessageFailedPopover();
    }
  }

  private showMessageFailedPopover(): void {
    void this.common.showCustomAlert({
      message: 'MESSAGES.SENDING_DISCONNECTED_MESSAGE',
      buttons: [{ text: 'BUTTONS.OK', cssClass: 'alert-ok' }],
    });
  }
}
