import { Service, inject } from '@angular/core';
import { AppIdentity } from '../config/app-identity';
import { PhoneNotifications } from '../device/phone-notifications';
import { PlatformInfo } from '../device/platform-info';
import { isNumeric } from '../helpers/blank';

export interface LocalPushData {
  /** Name of a sound of `notificationSoundList` in lower case. */
  soundname: string;
  message: string;
  /** A record with `pushDeepLink`, or its JSON text. */
  'user-data': unknown;
  [field: string]: unknown;
}

/** Shows messages that arrive while the phone app is open like any other notification. */
@Service()
export class LocalPush {
  private readonly notifications = inject(PhoneNotifications);
  private readonly platform = inject(PlatformInfo);

  pushLocalNotification(push: { data: LocalPushData; id?: number | string; body?: string }): void {
    const { data, id, body } = push;
    const { platformValue } = this.platform;
    const notification = {
      id: isNumeric(id) ? Number(id) : Math.floor(Math.random() * 100),
      title: AppIdentity.name,
      body: body || data.message,
      // iOS wants the name of the sound file, Android that of its resource.
      sound: platformValue === 'ios' ? `${data.soundname}.caf` : data.soundname,
      actionTypeId: '',
      extra: data,
      ...(platformValue === 'android'
        ? { channelId: data.soundname, smallIcon: 'ic_notifications_small' }
        : { largeIcon: 'ic_notifications' }),
    };
    // A phone that refuses notifications still shows the message in the app.
    this.notifications.show(notification).catch(() => undefined);
  }
}
