import { Service, inject } from '@angular/core';
import type { LocalNotificationSchema } from '@capacitor/local-notifications';
import { phoneEvents } from './phone-events';
import { PlatformInfo } from './platform-info';

export type PhoneNotification = LocalNotificationSchema;

/** Notifications that the running app itself puts into the phone's tray. */
@Service()
export class PhoneNotifications {
  private readonly platform = inject(PlatformInfo);

  /** The `extra` of each one that the user taps. */
  readonly tapped = phoneEvents<unknown>(this.platform, async (next) => {
    const { LocalNotifications } = await import('@capacitor/local-notifications');
    await LocalNotifications.addListener('localNotificationActionPerformed', ({ notification }) =>
      next(notification.extra),
    );
  });

  async show(notification: PhoneNotification): Promise<void> {
    const { LocalNotifications } = await import('@capacitor/local-notifications');
    await LocalNotifications.schedule({ notifications: [notification] });
  }
}
