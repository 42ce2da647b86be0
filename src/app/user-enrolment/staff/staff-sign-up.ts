/*
 * Registers a colleague from the form's facts, then tells the user in a dialog and the activity
 * log how it went. The reply decides the path: none at all, one without a `uid` (refused), or one
 * with it (account created or reactivated). Referral codes are a side request started only after
 * success, and their result reaches the log but not the caller.
 */
import { Service, inject } from '@angular/core';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { Failures } from '../../core/ui/failures';
import { UserClient } from '../clients/user-client';
import type { SignUpReply } from '../enrolment.records';
import { EnrolmentDialogs } from '../flows/enrolment-dialogs';
import { emailLabel, refusalOf } from '../flows/invitation';
import { StaffFacts, referralSignupRequest, signUpRequest } from './staff-requests';

/** Opens an account with a password for a colleague. */
@Service()
export class StaffSignUp {
  private readonly users = inject(UserClient);
  private readonly failures = inject(Failures);
  private readonly dialogs = inject(EnrolmentDialogs);
  private readonly activities = inject(ActivityService);

  /** True when the account is there. */
  async signUp(facts: StaffFacts): Promise<boolean> {
    const request = signUpRequest(facts);
    const reply = await this.failures.answerOf(this.users.signUp(request));
    // Without a reply the method just returns false: no dialog and no log entry come from this
    // class.
    if (!reply) return false;
    if (!reply.uid) {
      const { errorMessage } = reply;
      this.dialogs.tell(refusalOf({ error: errorMessage }));
      // `JSON.stringify` leaves out keys whose value is undefined, so the request is logged
      // without its password.
      this.track(ActivityNames.userRegistrationFailure, ActivityNames.userRegistrationFailureDes, {
        errorMessage,
        details: JSON.stringify({ ...request, password: undefined }),
      });
      return false;
    }

    // Not awaited: the dialog doesn't wait for the codes, and a failure there leaves the result
    // true.
    if (reply.wpEnrollUrl) void this.createReferralCodes(facts, reply, request.displayName);
    const data = { userEmail: emailLabel(request.mail) };
    if (reply.isExistingUser) {
      // `isExistingUser` is more than a flag: its value is itself the message key shown to the
      // user.
      this.dialogs.tell({ key: reply.isExistingUser });
      this.track(ActivityNames.userReactivation, ActivityNames.userReactivationDes, data);
    } else {
      const params = { userEmail: request.mail };
      this.dialogs.tell({ key: 'SUCCESS_MESSAGES.REGISTRATION_SUCCESSFUL', params });
      this.track(ActivityNames.userRegistration, ActivityNames.userRegistrationDes, data);
    }
    return true;
  }

  private async createReferralCodes(facts: StaffFacts, account: SignUpReply, displayName: string) {
    const request = referralSignupRequest(facts, account.tenantName);
    const reply = await this.failures.answerOf(this.users.createReferralCodes(request));
    if (!reply) return;
    // `String` lets the code 0 count as success whether it comes as number or text. A missing
    // status becomes 'undefined' and is logged as a failure.
    const [name, desConstant] =
      String(reply.status?.statusCode) === '0'
        ? [ActivityNames.createReferralToken, ActivityNames.createReferralTokenDes]
        : [ActivityNames.createReferralTokenFailure, ActivityNames.createReferralTokenFailedDes];
    const data = { displayName, userId: account.uid, message: reply.status?.statusMessage };
    this.track(name, desConstant, data, ActivityNames.manageUserEnrollment);
  }

  private track(
    name: string,
    desConstant: string,
    data: Record<string, unknown>,
    type: string = ActivityNames.userCreation,
  ): void {
    this.activities.trackActivity({ type, name, des: { data, desConstant } });
  }
}
