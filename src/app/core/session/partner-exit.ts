import { DOCUMENT, Service, inject } from '@angular/core';
import { webAddress } from '../helpers/web-address';
import { SocketService } from '../socket/socket-service';
import { SharedService } from '../state/shared-service';
import { TextService } from '../ui/text-service';
import { LogoutService } from './logout-service';

/** The way out of a session that a partner system launched, back to that system. */
@Service()
export class PartnerExit {
  private readonly logout = inject(LogoutService);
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
    this.shared.automaticLinkedItems.set(undefined);
    this.shared.harbrookUserData.set(undefined);
    this.shared.disableSideMenu.set(false);
    this.logout.forgetSession();
    this.socket.closeSocket();
    if (target) {
      this.window.location.replace(target);
      return;
    }
    if (messageKey) this.shared.loaderMessage.set(this.texts.translate(messageKey));
    setTimeout(() => {
      this.shared.loaderMessage.set('');
      // Left by the flow's pages, which expected the window to be gone by now.
      this.shared.harbrookLoader.set(false);
      this.window.close();
    }, delay);
  }
}
