/*
 * Shows the action sheet of a message and gives back the chosen action, without carrying it out.
 * What is offered comes from menuActions, which gets the state of the room, its switches and the
 * platform at the moment of the call.
 */
import { Injectable, inject } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { PlatformInfo } from '../../core/device/platform-info';
import { TextService } from '../../core/ui/text-service';
import { ChatMessage } from '../chat-records';
import { Room } from '../page/room';
import { RoomSwitches } from '../page/room-switches';
import { MenuAction, menuActions } from './menu-rules';

/**
 * The Record type makes the compiler ask for a label when a new action is added.
 */
const labels: Record<MenuAction, string> = {
  reply: 'BUTTONS.REPLY',
  tag: 'BUTTONS.TAG_MESSAGE',
  sign: 'BUTTONS.SIGN_MESSAGE',
  copy: 'BUTTONS.COPY_MESSAGE',
  delete: 'BUTTONS.DELETE_MESSAGE',
};

/** Asks what is to be done with a message. */
@Injectable()
export class MessageMenu {
  private readonly platform = inject(PlatformInfo);
  private readonly room = inject(Room);
  private readonly sheets = inject(ActionSheetController);
  private readonly switches = inject(RoomSwitches);
  private readonly texts = inject(TextService);

  /**
   * Asking this first tells whether a menu would have anything to offer, without opening one.
   */
  actionsOf(row: ChatMessage): MenuAction[] {
    return menuActions(row, {
      currentUser: this.room.currentUser,
      takesReplies: this.room.takesReplies(),
      enableTagging: this.switches.enableTagging(),
      enableSign: this.switches.enableSign(),
      canCopy: this.platform.platformValue !== 'web',
    });
  }

  /** Nothing when the user cancels, or when there is nothing to offer. */
  async presentActionSheet(row: ChatMessage): Promise<MenuAction | undefined> {
    const actions = this.actionsOf(row);
    // Otherwise a sheet with nothing but Cancel would open.
    if (actions.length === 0) return undefined;
    // The entry for a message with tagged items looks different but can still be chosen.
    // MessageDeletion then refuses with an explanation, which a missing entry could not give.
    const deleteClass = row.tagedItems?.length ? 'delete-message-disabled' : 'delete-message';
    const sheet = await this.sheets.create({
      mode: 'ios',
      htmlAttributes: { 'aria-label': this.texts.translate('BUTTONS.MESSAGE_ACTIONS') },
      buttons: [
        ...actions.map((action) => ({
          id: action,
          text: this.texts.translate(labels[action]),
          data: action,
          ...(action === 'delete' && { cssClass: deleteClass }),
        })),
        { id: 'cancel', text: this.texts.translate('BUTTONS.CANCEL'), role: 'cancel' },
      ],
    });
    // Not before it has gone: it hands the focus back then, which the next step may want.
    const closed = sheet.onDidDismiss<MenuAction | undefined>();
    // Closing was subscribed to before this, so it can't be missed. Cancel carries no data and
    // therefore gives undefined, while the other buttons give their action.
    await sheet.present();
    return (await closed).data;
  }
}
