/*
 * Works out the user's rights, offers a row's options by them, and passes the chosen action to the
 * service that carries it out. Swiping and the action sheet both end in run(): "more" opens the
 * sheet, and the sheet calls run() again with what was picked. Nothing is kept here between calls.
 * Results go into the shared InboxList, or are left to the services called.
 */
import { Injectable, computed, inject } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { addIcons } from 'ionicons';
import { arrowRedoOutline, close, flag, pricetagsOutline } from 'ionicons/icons';
import { ConfigKeys } from '../../core/constants/config-keys';
import { Privileges } from '../../core/constants/privileges';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { PermissionService } from '../../core/permissions/permission-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { TextService } from '../../core/ui/text-service';
import { RowActionButton } from '../../shared-ui/row-actions/row-action-buttons';
import { FlagSheet } from '../flags/flag-sheet';
import { InboxThread } from '../store/inbox.records';
import { InboxList } from './inbox-list';
import { pinIcons } from './pin-icons';
import { ThreadArchive } from './thread-archive';
import { ThreadForwarding } from './thread-forwarding';
import { SheetOption, ThreadRights, sheetOptions, swipeOptions } from './thread-options';
import { ThreadSelection } from './thread-selection';
import { ThreadTagging } from './thread-tagging';

/** The swipe options of a row and the sheet behind "More": offers them, and starts the chosen one. */
@Injectable()
export class ThreadMenu {
  private readonly archive = inject(ThreadArchive);
  private readonly flags = inject(FlagSheet);
  private readonly forwarding = inject(ThreadForwarding);
  private readonly list = inject(InboxList);
  private readonly permissions = inject(PermissionService);
  private readonly selection = inject(ThreadSelection);
  private readonly settings = inject(TenantSettings);
  private readonly sheets = inject(ActionSheetController);
  private readonly tagging = inject(ThreadTagging);
  private readonly texts = inject(TextService);

  /** They follow settings and privileges that change while the page is open. */
  readonly rights = computed<ThreadRights>(() => {
    // A patient may neither forward nor tag, whatever privileges are set. A partner loses tagging
    // only and may still forward with the privilege.
    const isPatient = this.settings.loggedUserIsPatient();
    return {
      isArchived: this.list.isArchived,
      enableFlagging: this.settings.isEnableConfig(ConfigKeys.enableMessageFlagging),
      mayForward: !isPatient && this.permissions.userHasPermission(Privileges.messageForwarding),
      mayTag: !isPatient && !this.settings.loggedUserIsPartner(),
      showArchive: this.permissions.userHasPermission(Privileges.showArchive),
    };
  });

  constructor() {
    // The sheet's buttons name their icons as text, such as 'arrow-redo-outline' for
    // arrowRedoOutline, so the icons have to be registered under those names first.
    addIcons({ arrowRedoOutline, close, flag, pricetagsOutline, ...pinIcons });
  }

  swipeOptions(thread: InboxThread): RowActionButton[] {
    return swipeOptions(thread, this.rights());
  }

  /**
   * An undefined or unknown action matches no case and does nothing. A sheet closed without a
   * choice relies on that.
   */
  async run(action: string | undefined, thread: InboxThread): Promise<void> {
    switch (action) {
      case 'more':
        return this.openActionSheet(thread);
      case 'archive':
        return this.archive.archiveChat(thread);
      case 'restore':
        return this.archive.restoreChat(thread);
      case 'pin':
      case 'unpin':
        // One thread takes the same path as a selection of several, so success also ends selection
        // mode and reloads the list.
        return this.selection.updatePinStatus(action, [thread]);
      case 'flag':
        return this.flag(thread);
      case 'forward':
        return this.forwarding.presentForwardModal(thread);
      case 'tags':
        return this.tagging.manageTags(thread);
    }
  }

  private readonly openActionSheet = oneAtATime(async (thread: InboxThread) => {
    // The action travels as the button's data, which the sheet hands back when it is dismissed.
    const options = sheetOptions(thread, this.rights()).map(({ action, label, icon }) => ({
      text: this.texts.translate(label),
      icon,
      data: action,
    }));
    const cancel = { text: this.texts.translate('BUTTONS.CANCEL'), icon: 'close', role: 'cancel' };
    const sheet = await this.sheets.create({
      mode: 'ios',
      buttons: [...options, cancel],
      htmlAttributes: { 'aria-label': thread.chatHeading },
    });
    await sheet.present();
    // Cancel carries no data, so data is undefined then and run() has nothing to do.
    const { data } = await sheet.onDidDismiss<SheetOption['action']>();
    // The row may have been replaced while the sheet was open, so the current one is looked up,
    // and the old one serves only if it is gone. The run is not awaited: this function is finished
    // once the choice is made, not when a following dialog closes.
    void this.run(data, this.list.find(thread.chatroomId) ?? thread);
  });

  private async flag(thread: InboxThread): Promise<void> {
    const chatroomFlag = await this.flags.chooseFlag({ message: thread, flagApiType: 'thread' });
    // Only undefined means that nothing was chosen. Any other value is stored, even a falsy one
    // such as 0.
    if (chatroomFlag === undefined) return;
    // Just the flag is replaced, on the row as it is by now, so whatever else changed during the
    // choice stays.
    this.list.change(thread.chatroomId, (row) => ({ ...row, chatroomFlag }));
  }
}
