/*
 * Holds the three password inputs in one signal, checks them through a signal form and sends the
 * change to the server. A submit runs through the form's rules, the renewal of the Okta tokens and
 * the post. On success it records the activity, replaces the kept password, empties the form and
 * forces a logout. Tokens that can't be renewed also lead to the logout, while a refused change or
 * a missing reply leaves the inputs as typed.
 */
import { Injectable, inject, signal } from '@angular/core';
import { form, required, validate } from '@angular/forms/signals';
import { ActivityService } from '../../../core/activity/activity-service';
import { ActivityNames } from '../../../core/constants/activity-names';
import { ApiEndpoints } from '../../../core/constants/api-endpoints';
import { isSameRecord } from '../../../core/helpers/objects';
import { oneAtATime } from '../../../core/helpers/one-at-a-time';
import { HttpService } from '../../../core/http/http-service';
import { toldIfUnanswered } from '../../../core/interceptors/app-http-interceptor';
import { KeptPassword } from '../../../core/session/kept-password';
import { LogoutService } from '../../../core/session/logout-service';
import { OktaService } from '../../../core/session/okta-service';
import { Failures } from '../../../core/ui/failures';
import { TextService } from '../../../core/ui/text-service';
import { injectPageUser } from '../../shared/page-user';
import { isAllowedPassword } from './password-rule';

const nothingTyped = { currentPassword: '', newPassword: '', confirmPassword: '' };
/** As text, like most numbers of this server; a missing one is no 0. */
const passwordChanged = '0';

/** The password form of those who sign in at the identity service. A change ends the session. */
@Injectable()
export class PasswordChange {
  private readonly activity = inject(ActivityService);
  private readonly failures = inject(Failures);
  private readonly http = inject(HttpService);
  private readonly kept = inject(KeptPassword);
  private readonly logoutService = inject(LogoutService);
  private readonly okta = inject(OktaService);
  private readonly texts = inject(TextService);
  private readonly user = injectPageUser();
  private readonly typed = signal(nothingTyped);

  readonly resetPasswordForm = form(this.typed, (path) => {
    required(path.currentPassword, { message: 'ERROR_MESSAGES.REQUIRED_TEXT' });
    required(path.newPassword, { message: 'ERROR_MESSAGES.REQUIRED_TEXT' });
    validate(path.newPassword, ({ value }) =>
      isAllowedPassword(value(), this.user())
        ? undefined
        : { kind: 'passwordRequirements', message: 'VALIDATION_MESSAGES.PASSWORD_REQUIREMENTS' },
    );
    // `valueOf` makes this depend on both fields, so altering the new password after confirming it
    // brings the mismatch back. Two empty fields match here; it is the required rule on the new
    // password that bars them.
    validate(path.confirmPassword, ({ value, valueOf }) =>
      value() === valueOf(path.newPassword)
        ? undefined
        : { kind: 'mismatch', message: 'VALIDATION_MESSAGES.PASSWORD_MISMATCH' },
    );
  });

  /** Passwords don't wait on a page that was left. */
  restart(): void {
    this.resetPasswordForm().reset(nothingTyped);
  }

  isTyped(): boolean {
    return !isSameRecord(this.typed(), nothingTyped);
  }

  readonly resetPassword = oneAtATime(async () => {
    if (this.resetPasswordForm().invalid()) return;
    // Taken before the first await, so the passwords sent are the ones that passed the check, even
    // if someone types on meanwhile.
    const { newPassword: password, currentPassword: oldPassword } = this.typed();
    if (!(await this.okta.validateAndRenewOktaTokens())) {
      return this.logoutSaying('VALIDATION_MESSAGES.SESSION_EXPIRED');
    }

    const { userId, tenantId, tenantKey, userName, username, displayName } = this.user();
    // `||` also passes over an empty `userName`, where `??` would send it.
    const account = { userId, tenantId, tenantKey, username: userName || username };
    const reply = await this.failures.answerOf(
      this.http.doPost<{ status?: number | string; errorMessage?: string }>({
        endpoint: ApiEndpoints.resetPassword,
        payload: { password, oldPassword, ...account },
        hasOktaAuthToken: true,
        context: toldIfUnanswered('ERROR_MESSAGES.PASSWORD_MAY_BE_SET'),
      }),
    );
    if (!reply) return;
    // As text, 0 and '0' both count as success. A reply without a status becomes 'undefined' and
    // is handled as a refusal.
    if (String(reply.status) !== passwordChanged) return this.failures.show(reply.errorMessage);

    this.activity.trackActivity({
      type: ActivityNames.userAccess,
      name: ActivityNames.resetPassword,
      des: { data: { userName: displayName, userId }, desConstant: ActivityNames.resetPasswordDes },
    });
    this.kept.replace(this.user(), password);
    // With the form emptied first, `isTyped()` already answers false when the logout starts.
    this.resetPasswordForm().reset(nothingTyped);
    this.logoutSaying('SUCCESS_MESSAGES.OKTA_PASSWORD_RESET_SUCCESSFUL');
  });

  private logoutSaying(key: string): void {
    // Not awaited: `resetPassword` finishes without waiting for the logout.
    void this.logoutService.forceLogout(this.texts.translate(key));
  }
}
