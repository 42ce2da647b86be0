import { DOCUMENT, Injector, Service, inject } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { filter, merge } from 'rxjs';
import { PlatformInfo } from '../device/platform-info';
import { atEachTap } from '../helpers/at-each-tap';
import { LogoutService } from '../session/logout-service';
import { SessionTabs } from '../session/session-tabs';
import { SessionTimeout } from '../session/session-timeout';
import { AppSocketEvents } from '../session/app-socket-events';
import { SharedService } from '../state/shared-service';
import { DeepLinks } from './deep-links';

/** Brings notifications to the user: through the phone's push service, or as the browser's notifications. */
@Service()
export class PushService {
  private readonly deepLinks = inject(DeepLinks);
  private readonly document = inject(DOCUMENT);
  private readonly injector = inject(Injector);
  private readonly logout = inject(LogoutService);
  private readonly platform = inject(PlatformInfo);
  private readonly sessionTimeout = inject(SessionTimeout);
  private readonly shared = inject(SharedService);
  private readonly socketEvents = inject(AppSocketEvents);
  private readonly tabs = inject(SessionTabs);

  private endAsking = () => {};

  /** Called once at start, before the user is announced to the socket server. */
  follow(): void {
    if (!this.platform.isNative) {
      this.socketEvents.joinedToApp.subscribe(() => this.webPushNotificationPermission());
      const closeNotifications = () => this.socketEvents.closePushNotifications();
      this.tabs.endedElsewhere.subscribe(closeNotifications);
      // The way back to a partner system is no sign-out, and leaves nobody here either.
      toObservable(this.shared.userData, { injector: this.injector })
        .pipe(filter((user) => !user))
        .subscribe(closeNotifications);
      return;
    }
    // Loaded at once: the phone has kept the tap that started the app.
    void this.phone();
    // In the app the user sees all that is new, and after a sign-out it is nobody's business.
    merge(this.sessionTimeout.resumed, this.logout.ended).subscribe(() =>
      this.clearAllDeliveredNotifications(),
    );
  }

  /** Registers the phone with its push service and the platform; browsers need nothing of it. */
  nativePushNotificationEnable(): void {
    void this.onPhone((phone) => phone.nativePushNotificationEnable());
  }

  /** Asks whether notifications may be shown at the next tap: some browsers refuse any other time. */
  private webPushNotificationPermission(): void {
    this.endAsking();
    if (!('Notification' in globalThis)) {
      console.log('This browser does not support desktop notification');
    } else if (Notification.permission === 'default') {
      this.endAsking = atEachTap(this.document, async () => {
        if (!this.shared.userData()) return;
        this.endAsking();
        this.followWebPush(await Notification.requestPermission());
      });
    } else {
      this.followWebPush(Notification.permission);
    }
  }

  private followWebPush(permission: NotificationPermission): void {
    if (permission !== 'granted') return;
    this.shared.isPermissionGranted.set(true);
    this.socketEvents.enablePushNotificationSocket((data) => this.deepLinks.addRouteLink(data));
  }

  /** Empties the phone's notification tray of what the app put there. */
  clearAllDeliveredNotifications(): void {
    void this.onPhone((phone) => phone.clearAllDeliveredNotifications());
  }

  private async phone() {
    return this.injector.get((await import('./phone-push')).PhonePush);
  }

  /** A phone without push services, or whose user refuses them, is no reason for a message. */
  private async onPhone(act: (phone: Awaited<ReturnType<PushService['phone']>>) => Promise<void>) {
    if (this.platform.isNative) await act(await this.phone()).catch(() => undefined);
  }
}
