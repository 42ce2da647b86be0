/*
 * Turns socket events into changes of the shared state. `joinAppSocket` needs a confirmed
 * connection and a user's record; it then emits the join, subscribes the listeners and fires
 * `joinedToApp`, without waiting for the server's acknowledgement, which `joined` takes in later.
 * The listeners hand document events, changed settings and the targets of notifications to
 * SharedService, where pages pick them up.
 */
import { Service, inject } from '@angular/core';
import { Subject } from 'rxjs';
import { ActivityService } from '../activity/activity-service';
import { AppIdentity } from '../config/app-identity';
import { StartConstants } from '../constants/start-constants';
import { StartConfigKeys } from '../constants/start-config-keys';
import { ServerPaths } from '../constants/server-paths';
import { SocketEvents } from '../constants/socket-events';
import { Sounds } from '../device/sounds';
import { isPresent } from '../helpers/blank';
import { parseJson } from '../helpers/json';
import { InboxService } from '../inbox/inbox-service';
import { PermissionStore } from '../permissions/permission-store';
import { SharedService } from '../state/shared-service';
import { TenantSettings } from '../state/tenant-settings';
import { UserData } from '../state/user-data';
import { applyConfigUpdate } from '../socket/config-update';
import { SocketService } from '../socket/socket-service';
import { showWebPushNotification } from '../socket/web-push-notification';

/** Announces the signed-in user to the socket server and follows the events that concern every page. */
@Service()
export class AppSocketEvents {
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);
  private readonly settings = inject(TenantSettings);
  private readonly sounds = inject(Sounds);
  private readonly permissions = inject(PermissionStore);
  private readonly activity = inject(ActivityService);
  private readonly inbox = inject(InboxService);

  /** The user was announced; further listeners of the whole app subscribe now. */
  readonly joinedToApp = new Subject<void>();

  /**
   * Holds what was shown since the last `closePushNotifications`, also notifications that the user
   * has closed meanwhile. An entry is undefined where none could be shown.
   */
  private notifications: (Notification | undefined)[] = [];
  /**
   * Until this is set, an incoming notification reaches `notifiedOf` but is neither shown nor
   * heard.
   */
  private openLink?: (data: string) => void;

  /** Without a confirmed connection it only connects; every confirmation asks for the join again. */
  joinAppSocket(): void {
    if (!this.socket.status) {
      this.socket.connectSocket();
      return;
    }
    // Without a record nothing is emitted and nothing subscribed, so the join has to be asked for
    // again once there is one.
    const user = this.shared.userData();
    if (!user) return;
    this.socket.emitEvent(SocketEvents.joinToApp, joinRecord(user), (...answer: unknown[]) =>
      this.joined(answer),
    );
    this.inbox.enableFormPolling();
    this.enableDocumentPolling();
    this.enableConfigSocket();
    this.enableNotifications();
    // Fires on every join, so after a reconnection subscribers hear it again.
    this.joinedToApp.next();
  }

  enableDocumentPolling(): void {
    // Read only when this method runs: a setting switched on later takes effect with the next
    // call.
    if (!this.settings.isEnableConfig(StartConfigKeys.enableDocCenter)) return;
    this.socket.subscribeEvent(SocketEvents.obtainSignPolling, this).subscribe((args) => {
      this.shared.documentPollingEvent.next(args);
      // The payload may be absent. Such an event is passed on all the same but refreshes no
      // counts.
      const event = args[0];
      if (event?.message || event?.signatureStatus === 'SIGNED' || event?.notifyOnSubmit) {
        this.shared.documentCountUpdated.next(0);
      }
    });
  }

  enableConfigSocket(): void {
    // Every join comes through here again, yet an event must be handled once. That rests on
    // `subscribeEvent`, which gets `this` along with the event's name.
    this.socket.subscribeEvent(SocketEvents.updateConfigPolling, this).subscribe(([message]) => {
      const user = this.shared.userData();
      if (user) {
        const updated = applyConfigUpdate(user, message ?? {});
        this.shared.userData.set(updated);
        // Compared by identity, so a new array counts as a change even when it holds the same
        // privileges.
        if (updated.privileges !== user.privileges) {
          this.permissions.setPermissions(updated.privileges);
        }
      }
      // Comes after the record is set, so subscribers read the new values. It is sent without a
      // user too, and for changes that the record doesn't hold.
      this.shared.configValuesUpdated.next(null);
    });
  }

  /**
   * Shows notifications on the desktop.
   * @param openLink gets the clicked one's data, the JSON text of a record with `pushDeepLink`
   */
  enablePushNotificationSocket(openLink: (data: string) => void): void {
    // The listener reads this field at each event, so it doesn't matter whether a join has
    // subscribed it before.
    this.openLink = openLink;
    this.enableNotifications();
  }

  /** Open pages follow what they tell of, also where the browser may not show them. */
  private enableNotifications(): void {
    this.socket.subscribeEvent(SocketEvents.pushNotifyToUser, this).subscribe(([notification]) => {
      if (!notification) return;
      const link = parseJson<{ state?: string } | null>(notification.push_deep_link ?? '');
      // An absent or unreadable link, or one without a state, is announced as a blank text, so
      // subscribers needn't check for undefined.
      this.shared.notifiedOf.next((link && link.state) || '');
      if (!this.openLink) return;
      this.notifications.push(
        showWebPushNotification(AppIdentity.name, notification, this.openLink),
      );
      // The list's names are lowered for the comparison, the user's is taken as it stands. Without
      // a match no sound plays.
      const wanted = this.shared.userData()?.notificationSoundName;
      const sound = StartConstants.notificationSoundList.find(
        ({ name }) => name.toLowerCase() === wanted,
      );
      if (sound) this.sounds.play(ServerPaths.audioSrc + sound.url);
    });
  }

  /** Notifications stay on the desktop until somebody acts, also when nobody is signed in any more. */
  closePushNotifications(): void {
    // `splice(0)` empties the list while it hands out the entries, so a second call finds nothing
    // left to close.
    this.notifications.splice(0).forEach((notification) => notification?.close());
  }

  /**
   * Takes the acknowledgement by position: [0, 88, 0, 'C1'] reports activity 88 and stores C1. The
   * record is read anew, because the user may be gone by the time the server answers.
   */
  private joined([, activityId, , clientId]: unknown[]): void {
    const user = this.shared.userData();
    if (!user) return;
    if (!user.appLessSession) this.activity.trackLoginActivity(Number(activityId));
    // An answer without an id leaves the earlier one in place.
    if (isPresent(clientId)) this.shared.socketClientId.set(String(clientId));
  }
}

/**
 * The server gets the user's side from the record; `ver`, `application` and `calledFrom` are the
 * same for everybody.
 */
function joinRecord(user: UserData) {
  return {
    user: user.userId,
    name: user.displayName,
    tenantId: user.tenantId,
    tenantKey: user.tenantKey,
    tenantName: user.tenantName,
    avatar: user.profileImageThumbUrl,
    ver: '2.7',
    application: 'mobile',
    calledFrom: StartConstants.loginSuccessSocket,
    sites: user.mySites,
  };
}
