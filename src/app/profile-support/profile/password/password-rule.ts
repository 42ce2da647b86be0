import { AppConstants } from '../../../core/constants/app-constants';
import { PasswordOwner, meetsOktaPolicy } from '../../../core/session/password-policy';

/** The identity service's policy, and no part of the user name either. */
export function isAllowedPassword(password: string, user: PasswordOwner): boolean {
  const parts = user.username?.split(AppConstants.validationPattern.usernameDelimiters);
  return meetsOktaPolicy(password, user, parts);
}
