import { Service } from '@angular/core';

/** Registers this device for notifications and shows those that arrive. */
@Service()
export class PushService {
  /** Registers the phone with its push service and the platform. */
  nativePushNotificationEnable(): void {}

  /** Asks the browser whether notices may be shown, and follows them once they may. */
  webPushNotificationPermission(): void {}

  /** Empties the phone's notification tray of what the app put there. */
  clearAllDeliveredNotifications(): void {}
}
