import { Service, inject } from '@angular/core';
import { RoutePaths } from '../constants/route-paths';
import { SharedService } from '../state/shared-service';
import { CommonService } from '../ui/common-service';

/** For the moment when somebody is taken out of the chat that is open on their screen. */
@Service()
export class LostMembership {
  private readonly common = inject(CommonService);
  private readonly shared = inject(SharedService);

  /** A person whom a link let in has no inbox to go to, so for them the alert stays. */
  notPartOfChatRedirect(): void {
    this.common.dismissPopover();
    void this.common
      .showAlert<boolean>({
        message: 'MESSAGES.YOU_ARE_NOT_PART_TO_CHAT_SESSION',
        cssClass: 'send-form-via-modal  show-button-center',
        backDrop: false,
        noButtons: this.shared.disableSideMenu(),
        buttons: [{ text: 'BUTTONS.GO_TO_INBOX', confirm: true }],
      })
      .then(() => {
        this.common.redirectToPage(RoutePaths.activeMessages);
        this.common.closeAllAlert();
      });
  }
}
