/*
 * Reports a user's first login to the enrolment endpoint and records an activity where that
 * doesn't work out. The caller gets nothing back. A user without the first-login flag is passed
 * over, one whose status or registration type doesn't fit is recorded at once, and for the rest a
 * post goes out whose reply is checked in turn.
 */
import { Service, inject } from '@angular/core';
import { environment } from '../../../environments/environment';
import { ActivityService } from '../../core/activity/activity-service';
import { StartEndpoints } from '../../core/constants/start-endpoints';
import { StartConstants } from '../../core/constants/start-constants';
import { StartConfigKeys } from '../../core/constants/start-config-keys';
import { CoreActivities } from '../../core/constants/core-activities';
import { formatNow } from '../../core/helpers/dates';
import { HttpService } from '../../core/http/http-service';
import { logError } from '../../core/http/log-error';
import { UserData } from '../../core/state/user-data';

const { appUsageEvent, dateFormat, duplicateUserRegType } = StartConstants;
const enrolled: readonly string[] = [duplicateUserRegType.enroll, duplicateUserRegType.enrollType];

/** Tells the enrolment service that somebody whom it invited has arrived. */
@Service()
export class FirstLoginReport {
  private readonly activity = inject(ActivityService);
  private readonly http = inject(HttpService);

  updateFirstLogin(user: UserData): void {
    if (user.first_login !== true) return;
    const { status, alternate_username: username, registration_type: registrationType } = user;
    // Number lets '0' through as well as 0, while an undefined status becomes NaN and ends in the
    // failure record.
    if (Number(status) !== 0 || !enrolled.includes(String(registrationType))) {
      const data = { username, status, registrationType };
      this.reportFailure(data, CoreActivities.failureFirstLoginBeforeWPCallDes);
      return;
    }
    // The endpoint loses a leading slash because the template puts one after the base: '/a/b'
    // gives base/a/b, not base//a/b.
    const request = {
      apiUrl: `${environment.apiBase}/${StartEndpoints.appUsageWrapper.replace(/^\//, '')}`,
      payload: usageReport(user),
      loader: false,
    };
    this.http.doPostByUrl<{ status?: unknown } | null>(request, true).subscribe({
      next: (reply) => {
        // Any truthy status counts as success. A null reply or a status of 0 is recorded with the
        // whole reply; a request that fails goes to logError instead.
        if (reply?.status) return;
        const data = { username, fullResponse: JSON.stringify(reply) };
        this.reportFailure(data, CoreActivities.failureFirstLoginUpdateReferralDes);
      },
      error: logError,
    });
  }

  /**
   * Both failures share type and name, so only desConstant and data tell them apart.
   */
  private reportFailure(data: Record<string, unknown>, desConstant: string): void {
    this.activity.trackActivity({
      type: CoreActivities.manageUserEnrollment,
      name: CoreActivities.failureFirstLoginUpdateReferral,
      des: { data, desConstant },
    });
  }
}

function usageReport(user: UserData) {
  const tenantId = user.config[StartConfigKeys.token];
  return {
    tenantId,
    appUsage: {
      tenantId,
      userInfo: {
        userId: user.userId,
        email: user.alternate_username,
        referalToken: user.referral_code,
      },
      events: { ...appUsageEvent, eventDateTime: formatNow(dateFormat.ddmmyyyyhma) },
    },
  };
}
