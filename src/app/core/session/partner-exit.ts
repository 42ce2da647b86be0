import { DOCUMENT, Service, inject } from '@angular/core';
import { webAddress } from '../helpers/web-address';
import { SocketService } from '../socket/socket-service';
import { BusyOverlay } from '../state/busy-overlay';
import { SharedService } from '../state/shared-service';
import { TextService } from '../ui/text-service';
import { LogoutService } from './logout-service';

/** The way out of a session that a partner system launched, back to that system. */
@Service()
export class PartnerExit {
  private readonly logout = inject(LogoutService);
  private readonly overlay = inject(BusyOverlay);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);
  private readonly texts = inject(TextService);
  private readonly window = inject(DOCUMENT).defaultView!;

  /**
   * Without an address to return to, the window closes after the delay, in milliseconds. Where it
   * can't, the page stays, with nobody signed in.
   * @param messageKey names what is shown meanwhile
   */
  harbrookAppExit(delay = 5000, messageKey = ''): void {
    // The address came with the launch link, which anybody may have written.
    const target = webAddress(this.shared.automaticLinkedItems()?.callbackUrl);
    const isCovered = this.shared.harbrookLoader();
    this.shared.automaticLinkedItems.set(undefined);
    this.shared.harbrookUserData.set(undefined);
    this.shared.disableSideMenu.set(false);
    this.logout.forgetSession();
    this.socket.closeSocket();
    if (target) {
      this.window.location.replace(target);
      return;
    }
    // A page on which the flow has ended stays in view; any other must not be used any more.
    const endWait =
      messageKey || isCovered
        ? this.overlay.begin({ message: messageKey && this.texts.translate(messageKey) })
        : undefined;
    setTimeout(() => {
      endWait?.();
      this.window.close();
    }, delay);
  }
}
