import { Service, inject } from '@angular/core';
import { AppIdentity } from '../../core/config/app-identity';
import { storageKeys } from '../../core/constants/storage-keys';
import { AppDevice } from '../../core/device/app-device';
import { PhoneFiles } from '../../core/device/phone-files';
import { PushService } from '../../core/push/push-service';
import { LogoutService } from '../../core/session/logout-service';
import { PhoneSession } from '../../core/session/phone-session';
import { SessionTimeout } from '../../core/session/session-timeout';
import { DeviceLocation } from '../../core/state/device-location';
import { SharedService } from '../../core/state/shared-service';
import { PersistentService } from '../../core/storage/persistent-service';
import { getStorageItem } from '../../core/storage/web-storage';
import { UnsentOnPhone } from '../../core/unsent/unsent-on-phone';
import { HardwareBackButton } from './hardware-back-button';
import { LaunchUrls } from './launch-urls';

/** Notifications that brought the user here need a moment before the tray is emptied. */
const trayDelay = 5000;

/** What only the phone app has, so that browsers don't load it. */
@Service()
export class PhoneWiring {
  private readonly backButton = inject(HardwareBackButton);
  private readonly database = inject(PersistentService);
  private readonly device = inject(AppDevice);
  private readonly files = inject(PhoneFiles);
  private readonly launchUrls = inject(LaunchUrls);
  private readonly location = inject(DeviceLocation);
  private readonly logout = inject(LogoutService);
  private readonly phoneSession = inject(PhoneSession);
  private readonly push = inject(PushService);
  private readonly session = inject(SessionTimeout);
  private readonly shared = inject(SharedService);
  private readonly unsent = inject(UnsentOnPhone);

  follow(): void {
    this.device.paused.subscribe(() => this.session.pause());
    this.device.resumed.subscribe(() => this.session.resume());
    this.launchUrls.follow();
    this.backButton.follow();
    void this.device.showScreen(AppIdentity.statusBarColor);
    // The user may keep the place to themselves.
    this.location.getLatLong().catch(() => undefined);
    void this.database.init();
    setTimeout(() => this.push.clearAllDeliveredNotifications(), trayDelay);
    if (this.shared.userData()) {
      this.push.nativePushNotificationEnable();
      void this.phoneSession.remindOfForms();
    }

    this.shared.onSessionEnd(() => void this.files.clearCache());
    this.logout.ended.subscribe(() => void this.unsent.putAway());
    // The last session may have expired while the app was closed.
    if (!this.shared.userData()) void this.files.clearCache();
    // One that can still be taken up finds its messages where it left them.
    if (!getStorageItem(storageKeys.authToken)) void this.unsent.putAway();
  }
}
