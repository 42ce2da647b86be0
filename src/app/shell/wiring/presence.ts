import { DOCUMENT, Service, inject } from '@angular/core';
import { PlatformInfo } from '../../core/device/platform-info';
import { SessionTimeout } from '../../core/session/session-timeout';
import { SharedService } from '../../core/state/shared-service';

/** Tells the session whether somebody is there: the app in front, the page touched. */
@Service()
export class Presence {
  private readonly document = inject(DOCUMENT);
  private readonly platform = inject(PlatformInfo);
  private readonly session = inject(SessionTimeout);
  private readonly shared = inject(SharedService);

  follow(): void {
    this.document.addEventListener('visibilitychange', () => {
      // The phone itself tells of its app: see `PhoneWiring`.
      if (this.platform.isNative) return;
      if (this.document.hidden) this.session.pause();
      else this.session.resume();
    });
    this.document.body.addEventListener('click', () => {
      // While the countdown shows, only its buttons count; a page over the app has its own clicks.
      const counts = !this.session.sessionModal() && !this.shared.browser();
      if (this.shared.userData() && counts) this.session.setidleTimeStamp();
    });
  }
}
