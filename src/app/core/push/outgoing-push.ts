import { Service, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { environment } from '../../../environments/environment';
import { ApiEndpoints } from '../constants/api-endpoints';
import { ConfigKeys } from '../constants/config-keys';
import { PushWire } from '../constants/push-wire';
import { isPresent } from '../helpers/blank';
import { convertTimeByOffset } from '../helpers/offset-time';
import { HttpService } from '../http/http-service';
import { SocketService } from '../socket/socket-service';
import { SharedService } from '../state/shared-service';
import { TenantSettings } from '../state/tenant-settings';
import { TextService } from '../ui/text-service';
import { PushDeepLink } from './deep-link-target';
import { ClockTime, isWithinWorkingHours } from './working-hours';

/** Why a notification is sent: a value of `AppConstants.sourceId` as text, one of `sourceCategoryId`. */
export interface PushSource {
  sourceId?: string;
  sourceCategoryId?: string;
}

export interface OutgoingNotification {
  /** A chat room, or the people to notify. */
  chatRoomOrToId: unknown;
  /** "0" for nobody in particular. */
  userId: number | string;
  message: string;
  /** Only recipients with this privilege are notified. */
  privilegeKey?: string;
  pushDeepLink?: PushDeepLink;
  /** Not 0 while the chat asks for a second check: then no push goes out. */
  showDoubleVerificationStatus?: boolean | number;
  source?: PushSource;
}

export interface BranchHours {
  isWorkingHours: boolean;
  /** The window that was used, on the device's clock; missing for a branch that never closes. */
  homeInfusionStartTimeHours?: number;
  homeInfusionStartTimeMinutes?: number;
  homeInfusionEndTimeHours?: number;
  homeInfusionEndTimeMinutes?: number;
}

/** "6:0" is six in the morning: without settings a branch is closed only from then until nine. */
const defaults = { workingDays: '1,2,3,4,5,6,0', start: '9:0', end: '6:0' };

/** Has the server notify other people on their devices, or by e-mail while their branch is closed. */
@Service()
export class OutgoingPush {
  private readonly http = inject(HttpService);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);
  private readonly texts = inject(TextService);

  /** Rejects when the server refuses the push; the mail has no answer to wait for. */
  async sentPushNotification(notification: OutgoingNotification): Promise<[]> {
    const isPatient = this.settings.loggedUserIsPatient();
    const mayPush =
      !notification.showDoubleVerificationStatus &&
      (!isPatient || this.checkBranchHours(true).isWorkingHours);
    if (mayPush) await this.push(notification);
    else if (isPatient) this.sendMail(notification);
    return [];
  }

  /** @param forChat true for the hours of the chat, false for those of the branch itself */
  checkBranchHours(forChat: boolean): BranchHours {
    const isMultiSite = this.settings.isEnableConfig(ConfigKeys.enableMultiSite);
    const read = (ofTenant: ConfigKeys, ofSite = ofTenant) =>
      isMultiSite
        ? this.settings.getSiteConfigValue(ofSite)
        : this.settings.getConfigValue(ofTenant);

    const isAlwaysOpen = Boolean(Number(read(ConfigKeys.workingHour)));
    if (isAlwaysOpen && forChat) return { isWorkingHours: true };

    const [from, to] = isAlwaysOpen
      ? [read(ConfigKeys.branchStartTime), read(ConfigKeys.branchEndTime)]
      : [
          read(ConfigKeys.homeInfusionStartTime, ConfigKeys.chatStartTime),
          read(ConfigKeys.homeInfusionEndTime, ConfigKeys.chatEndTime),
        ];
    const [start, end] = [onDeviceClock(from, defaults.start), onDeviceClock(to, defaults.end)];
    const days = read(ConfigKeys.branchWorkingDays);
    return {
      isWorkingHours: isWithinWorkingHours(
        new Date(),
        isPresent(days) ? days : defaults.workingDays,
        start,
        end,
      ),
      homeInfusionStartTimeHours: start.hours,
      homeInfusionStartTimeMinutes: start.minutes,
      homeInfusionEndTimeHours: end.hours,
      homeInfusionEndTimeMinutes: end.minutes,
    };
  }

  private async push(notification: OutgoingNotification): Promise<void> {
    const { chatRoomOrToId, userId, message, privilegeKey, pushDeepLink, source } = notification;
    const { sourceId, sourceCategoryId } = source ?? {};
    await firstValueFrom(
      this.http.doPost({
        endpoint: ApiEndpoints.pushNotification,
        contentType: 'form',
        loader: false,
        // What the others are notified of has been done.
        skipErrorHandling: true,
        payload: {
          chatRoomOrToId,
          userId,
          message,
          environment: environment.alias,
          pushNotificationUpdated: true,
          senderId: this.shared.userData()?.userId,
          ...(isPresent(privilegeKey) && { privilegeKey }),
          ...(isPresent(pushDeepLink) && { pushDeepLink }),
          ...(isPresent(sourceId) && { sourceId }),
          ...(isPresent(sourceCategoryId) && { sourceCategoryId }),
        },
      }),
    );
  }

  private sendMail({ chatRoomOrToId, userId, message }: OutgoingNotification): void {
    const user = this.shared.userData();
    this.socket.emitEvent(PushWire.sendEmailNotification, {
      chatRoomOrToId,
      userId,
      message,
      senderName: user?.displayName,
      tenantId: user?.tenantId,
      subject: this.texts.translate('MESSAGES.EMAIL_NOTIFICATION_MESSAGE'),
      roleId: user?.group,
    });
  }
}

/** Settings hold times of the server's zone. */
function onDeviceClock(setting: string | undefined, fallback: string): ClockTime {
  const time = isPresent(setting) ? setting : fallback;
  const local = time.includes(':')
    ? convertTimeByOffset(time, true, environment.timezone)
    : fallback;
  const [hours, minutes] = local.split(':').map(Number);
  return { hours, minutes };
}
