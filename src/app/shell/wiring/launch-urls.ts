/*
 * Gives each address that opens the app to two readers in turn. One turns a visit's link into a
 * deep link to the schedule center, the other publishes what `readSsoReturn` finds. An address of
 * the wrong kind passes the first without effect, while the second still sends an empty object.
 */
import { Service, inject } from '@angular/core';
import { StartConstants } from '../../core/constants/start-constants';
import { DeepLinkType } from '../../core/constants/enumerations';
import { AppDevice } from '../../core/device/app-device';
import { DeepLinks } from '../../core/push/deep-links';
import { SharedService } from '../../core/state/shared-service';
import { readSsoReturn } from './sso-return';

/** Hands the addresses that open the phone app to whoever waits for them. */
@Service()
export class LaunchUrls {
  private readonly device = inject(AppDevice);
  private readonly deepLinks = inject(DeepLinks);
  private readonly shared = inject(SharedService);

  follow(): void {
    this.device.urlOpened.subscribe((address) => {
      this.openVisit(address);
      this.shared.ssoLoginValueGet.next(readSsoReturn(address));
    });
  }

  private openVisit(address: string): void {
    // `new URL` throws on a malformed address, and the sign-in reader after this call would then
    // not run.
    const query = URL.canParse(address) ? new URL(address).searchParams : new URLSearchParams();
    if (query.get('type') !== DeepLinkType.VISIT) return;
    void this.deepLinks.deepLinkRedirect({
      state: StartConstants.deepLinkingStates.scheduleCenter,
      stateParams: { targetID: query.get('visitKey') ?? '', targetDetails: {} },
    });
  }
}
