/*
 * Takes the name of an action and a message, and calls the service that carries it out. Most of
 * these calls are started and not waited for, so run returns at once. The menu is the one action
 * that leads back here: what is chosen in it goes through run again, as if it had been tapped on
 * the row. Creating this class also resolves all the services it injects, which is why a row asks
 * for it only when something is done.
 */
import { Injectable, inject } from '@angular/core';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { Questions } from '../../core/ui/questions';
import type { MenuAction } from '../actions/menu-rules';
import { MessageCopy } from '../actions/message-copy';
import { MessageDeletion } from '../actions/message-deletion';
import { MessageFlagging } from '../actions/message-flagging';
import { MessageMenu } from '../actions/message-menu';
import type { ChatMessage } from '../chat-records';
import { Draft } from '../composer/draft';
import { MessageInfo } from '../info/message-info';
import { ReadReceipts } from '../receipts/read-receipts';
import { MessageSigning } from '../signing/message-signing';
import { MessageTagging } from '../tagging/message-tagging';
import { TagSelection } from '../tagging/tag-selection';
import { RoomTranslation } from '../translation/room-translation';

/**
 * The names here are added to those of the menu, such as reply, copy and sign. The switch in run
 * has no default, so a new name does nothing until it gets a case.
 */
export type RowAction =
  | MenuAction
  | 'check'
  | 'flag'
  | 'info'
  | 'menu'
  | 'readers'
  | 'removeSign'
  | 'sendingInfo'
  | 'undo';

/** Hands a tap on one of a row's controls to the service that does it. */
@Injectable()
export class RowActions {
  private readonly questions = inject(Questions);
  private readonly draft = inject(Draft);
  private readonly copy = inject(MessageCopy);
  private readonly deletion = inject(MessageDeletion);
  private readonly flagging = inject(MessageFlagging);
  private readonly info = inject(MessageInfo);
  private readonly menu = inject(MessageMenu);
  private readonly receipts = inject(ReadReceipts);
  private readonly selection = inject(TagSelection);
  private readonly signing = inject(MessageSigning);
  private readonly tagging = inject(MessageTagging);
  private readonly translation = inject(RoomTranslation);

  run(action: RowAction, row: ChatMessage, event?: Event): void {
    switch (action) {
      case 'readers':
        return void this.receipts.presentReadPopover(event, row);
      case 'reply':
        return this.draft.replyMessage(row);
      case 'sendingInfo':
        return this.showMessageFailedPopover();
      case 'check':
        return this.selection.toggle(row);
      case 'copy':
        // The message's own text is copied only if shownFor gives null or undefined; an empty text
        // from it would be kept.
        return void this.copy.copyToClipBoard(this.translation.shownFor(row) ?? row.message);
      case 'delete':
      case 'undo':
        // Both go through the same confirmation, and the action tells it which of the two is
        // meant.
        return void this.deletion.deleteUndoMessageConfirm(row, action);
      case 'flag':
        return void this.flagging.presentActionSheetForFlag(row);
      case 'info':
        return void this.info.infoModal(row);
      case 'menu':
        return void this.openMenu(row);
      case 'removeSign':
        return void this.signing.removeSign(row);
      case 'sign':
        return void this.signing.presentSignatureModal(row);
      case 'tag':
        return void this.tagging.presentTagModal(row);
    }
  }

  /**
   * Closing the sheet without a choice gives nothing to run. As run does not hand back what it
   * starts, this ends once the chosen action has begun, not when it is done.
   */
  private readonly openMenu = oneAtATime(async (row: ChatMessage) => {
    const action = await this.menu.presentActionSheet(row);
    if (action) this.run(action, row);
  });

  private showMessageFailedPopover(): void {
    // The only choice closes the notice, so there is no answer to wait for.
    void this.questions.ask({
      message: 'MESSAGES.SENDING_DISCONNECTED_MESSAGE',
      choices: [{ text: 'BUTTONS.CLOSE', answer: undefined }],
    });
  }
}
