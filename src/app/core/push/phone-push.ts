import { Service, inject } from '@angular/core';
import { merge } from 'rxjs';
import { ActivityService } from '../activity/activity-service';
import { AppIdentity } from '../config/app-identity';
import { AppConstants } from '../constants/app-constants';
import { CoreActivities } from '../constants/core-activities';
import { storageKeys } from '../constants/storage-keys';
import { PhoneNotifications } from '../device/phone-notifications';
import { PlatformInfo } from '../device/platform-info';
import { PushDevice } from '../device/push-device';
import { isPresent } from '../helpers/blank';
import { SharedService } from '../state/shared-service';
import { DeepLinks, readDeepLink } from './deep-links';
import { DeviceRegistration, registrationKeys } from './device-registration';

interface NotificationData {
  'user-data'?: unknown;
  aps?: { 'user-data'?: unknown };
}

/** Notifications as the phone app has them; browsers never load this. */
@Service()
export class PhonePush {
  private readonly activity = inject(ActivityService);
  private readonly deepLinks = inject(DeepLinks);
  private readonly device = inject(PushDevice);
  private readonly notifications = inject(PhoneNotifications);
  private readonly platform = inject(PlatformInfo);
  private readonly registration = inject(DeviceRegistration);
  private readonly shared = inject(SharedService);

  constructor() {
    // Once for the whole run of the app: a tap may be what started it, with nobody signed in.
    merge(this.device.tapped, this.notifications.tapped).subscribe((data) =>
      this.handlePushNotificationAction(data as NotificationData | undefined),
    );
    this.device.registered.subscribe((token) => void this.registration.registerToken(token));
  }

  async nativePushNotificationEnable(): Promise<void> {
    const isAllowed = await this.device.isAllowed();
    this.shared.isPermissionGranted.set(isAllowed);
    if (this.platform.platformValue === 'android') {
      // The oldest phones know no channels, and get notifications all the same.
      await this.createChannelsFromSoundList().catch(() => undefined);
    }
    if (isAllowed) await this.device.register();
    this.activity.trackActivity({
      type: CoreActivities.notifications,
      name: CoreActivities.pushNotificationEvents,
      des: {
        data: {
          device: this.platform.platformValue,
          appName: AppIdentity.name,
          uniqueDeviceId: localStorage.getItem(storageKeys.deviceID),
          token: localStorage.getItem(registrationKeys.token),
        },
        desConstant: CoreActivities.pushNotificationEventsDes,
      },
    });
  }

  clearAllDeliveredNotifications(): Promise<void> {
    return this.device.clearTray();
  }

  /** Android ties each sound to a channel of its own. */
  private async createChannelsFromSoundList(): Promise<void> {
    const existing = await this.device.channelIds();
    const { pushDefaultForeground, notificationSoundList } = AppConstants;
    // It would play its own sound in place of the chosen one.
    if (existing.includes(pushDefaultForeground)) {
      await this.device.deleteChannel(pushDefaultForeground);
    }
    for (const { name } of notificationSoundList) {
      const id = name.toLowerCase();
      if (existing.includes(id)) continue;
      const title = `Vorabel Notification ${name}`;
      const channel = { id, name: title, description: title, sound: id };
      await this.device.createChannel({ ...channel, visibility: 1, importance: 5 });
    }
  }

  private handlePushNotificationAction(data: NotificationData | undefined): void {
    const userData = data?.aps?.['user-data'] ?? data?.['user-data'];
    if (!userData) return;
    const text = typeof userData === 'string' ? userData : JSON.stringify(userData);
    const newRoom = readDeepLink(text)?.activeMessage?.chatroomid;
    // An open chat page goes by this id, so it must hold the next room before the page changes.
    if (this.shared.roomID() && isPresent(newRoom)) this.shared.roomID.set(Number(newRoom));
    this.deepLinks.addRouteLink(text);
  }
}
