import { Service, inject } from '@angular/core';
import type { Channel } from '@capacitor/push-notifications';
import { phoneEvents } from './phone-events';
import { PlatformInfo } from './platform-info';

/** The phone's push service, which brings notifications also while the app is closed. */
@Service()
export class PushDevice {
  private readonly platform = inject(PlatformInfo);

  /** Tokens by which the phone can be reached: one after each `register`, one whenever it changes. */
  readonly registered = phoneEvents<string>(this.platform, async (next) => {
    const { PushNotifications } = await import('@capacitor/push-notifications');
    await PushNotifications.addListener('registration', ({ value }) => next(value));
  });

  /** The data of each notification that the user taps. */
  readonly tapped = phoneEvents<unknown>(this.platform, async (next) => {
    const { PushNotifications } = await import('@capacitor/push-notifications');
    await PushNotifications.addListener('pushNotificationActionPerformed', ({ notification }) =>
      next(notification.data),
    );
  });

  /** Asks the user where that is still open. */
  async isAllowed(): Promise<boolean> {
    const { PushNotifications } = await import('@capacitor/push-notifications');
    const { receive } = await PushNotifications.checkPermissions();
    if (receive === 'granted') return true;
    return (await PushNotifications.requestPermissions()).receive === 'granted';
  }

  async register(): Promise<void> {
    const { PushNotifications } = await import('@capacitor/push-notifications');
    await PushNotifications.register();
  }

  async channelIds(): Promise<string[]> {
    const { PushNotifications } = await import('@capacitor/push-notifications');
    return (await PushNotifications.listChannels()).channels.map(({ id }) => id);
  }

  async createChannel(channel: Channel): Promise<void> {
    const { PushNotifications } = await import('@capacitor/push-notifications');
    await PushNotifications.createChannel(channel);
  }

  async deleteChannel(id: string): Promise<void> {
    const { PushNotifications } = await import('@capacitor/push-notifications');
    await PushNotifications.deleteChannel({ id });
  }

  async clearTray(): Promise<void> {
    const { PushNotifications } = await import('@capacitor/push-notifications');
    await PushNotifications.removeAllDeliveredNotifications();
  }
}
