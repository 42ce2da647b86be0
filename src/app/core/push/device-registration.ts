/*
 * Sends the push token, the user and the device id to the push server and follows the request to
 * its outcome. A token enters at registerToken, which makes sure of a device id and a signed-in
 * user, stores token and user under registrationKeys and starts the request. Success can bring a
 * toast and leaves an activity record; failure, once the automatic retries are used up, leads to a
 * question that can start the same request over. Storage must be written before the request,
 * because the activity record reads its values from there.
 */
import { Service, inject } from '@angular/core';
import { retry, takeUntil } from 'rxjs';
import { Questions } from '../ui/questions';
import { environment } from '../../../environments/environment';
import { ActivityService } from '../activity/activity-service';
import { AppIdentity } from '../config/app-identity';
import { AppConstants } from '../constants/app-constants';
import { CoreActivities } from '../constants/core-activities';
import { ServerPaths } from '../constants/server-paths';
import { storageKeys } from '../constants/storage-keys';
import { DeviceInfoService } from '../device/device-info-service';
import { PlatformInfo } from '../device/platform-info';
import { HttpService } from '../http/http-service';
import { LogoutService } from '../session/logout-service';
import { SharedService } from '../state/shared-service';
import { CommonService } from '../ui/common-service';

export interface PushDeviceRegistration {
  userId: number | string;
  /** The token by which the phone's push service reaches this device. */
  registrationId: string;
  osType: 'ios' | 'android' | 'web';
  bundleIdentifier: string;
  uniqueDeviceId: string;
}

interface RegistrationReply {
  status?: string;
  /** False when the server knew all this already. */
  isRegistrationUpdated?: boolean;
}

/** Under these names the device keeps its token and the user it was registered for. */
export const registrationKeys = { token: 'pushNotificationToken', userId: 'userId' } as const;

/**
 * Counts the repeats after the first attempt: up to four requests go out, with 3 × 2000 ms = 6
 * seconds of pauses between them, before the user is asked.
 */
const retries = 3;
const retryDelay = 2000;

/** Tells the push server on which device the signed-in user is. */
@Service()
export class DeviceRegistration {
  private readonly activity = inject(ActivityService);
  private readonly common = inject(CommonService);
  private readonly deviceInfo = inject(DeviceInfoService);
  private readonly http = inject(HttpService);
  private readonly logout = inject(LogoutService);
  private readonly platform = inject(PlatformInfo);
  private readonly questions = inject(Questions);
  private readonly shared = inject(SharedService);

  async registerToken(token: string): Promise<void> {
    // At the app's first start the device may still be telling its id.
    if (!localStorage.getItem(storageKeys.deviceID)) await this.deviceInfo.getDeviceID();
    // Read after the wait for the device id, so that a sign-out in the meantime counts.
    const userId = this.shared.userData()?.userId;
    if (userId === undefined) return; // Phones renew tokens at any time; the next sign-in registers.
    localStorage.setItem(registrationKeys.token, token);
    localStorage.setItem(registrationKeys.userId, String(userId));
    // Not waited for: registerToken resolves once the request is under way, whatever becomes of
    // it.
    this.userPushDeviceRegistration({
      userId,
      registrationId: token,
      osType: this.platform.platformValue,
      bundleIdentifier: AppIdentity.bundleIdentifier,
      uniqueDeviceId: localStorage.getItem(storageKeys.deviceID) ?? '',
    });
  }

  userPushDeviceRegistration(registration: PushDeviceRegistration): void {
    // The order in the pipe matters: takeUntil comes after retry so that a sign-out also ends a
    // pause between two attempts. Before retry it would miss a sign-out during the pause, and the
    // next attempt would still go out. A request ended this way calls neither handler.
    this.http
      .doPostByUrl<RegistrationReply | null>({
        apiUrl: `${environment.pushServerAPIUrl}${ServerPaths.createAWSPlatformUserEndpoint}`,
        payload: registration,
        hasAuthToken: true,
        loader: false,
      })
      .pipe(
        retry({ count: retries, delay: retryDelay }),
        // Whoever signs in next must not be asked about this user's device.
        takeUntil(this.logout.ending),
      )
      .subscribe({
        next: (reply) => this.registered(reply),
        error: (error: unknown) => void this.offerRetry(registration, error),
      });
  }

  private registered(reply: RegistrationReply | null): void {
    // A reply without the flag counts as new, so status success alone brings the toast. With the
    // flag false there is none, nor for a null reply, which has no status. The activity is
    // recorded in all three cases.
    const isNew = reply?.isRegistrationUpdated ?? true;
    if (reply?.status === AppConstants.success && isNew) {
      this.common.showToast({ message: 'SUCCESS_MESSAGES.PUSH_REGISTER_SUCCESS' });
    }
    const registrationData = {
      uniqueDeviceId: localStorage.getItem(storageKeys.deviceID),
      registrationId: localStorage.getItem(registrationKeys.token),
      userId: localStorage.getItem(registrationKeys.userId),
      platform: this.platform.platformValue,
    };
    this.activity.trackActivity({
      type: CoreActivities.notifications,
      name: CoreActivities.userPushDeviceRegistration,
      des: {
        data: { registrationData, appName: AppIdentity.name },
        desConstant: CoreActivities.userPushDeviceRegistrationDes,
      },
    });
  }

  private async offerRetry(registration: PushDeviceRegistration, error: unknown): Promise<void> {
    console.error('API request failed: ', error);
    const again = await this.questions.ask({
      id: 'push-reg-aws-failed',
      message: 'CUSTOM_ERROR.PUSH_REG_FAILED',
      deed: 'BUTTONS.RETRY',
    });
    // The same object goes out again, with the token and user of the first try, and gets four
    // fresh attempts before the question returns.
    if (again) this.userPushDeviceRegistration(registration);
  }
}
