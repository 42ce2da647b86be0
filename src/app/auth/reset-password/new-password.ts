import { AppConstants } from '../../core/constants/app-constants';
import { isPresent } from '../../core/helpers/blank';
import { UserData } from '../../core/state/user-data';

const minLength = 8;
const minLengthAtIdentityService = 9;

export interface NewPassword {
  password: string;
  confirmPassword: string;
}

export interface PasswordProblem {
  /** A translation key. */
  text: string;
  field: keyof NewPassword;
}

type Names = Pick<UserData, 'username' | 'firstName' | 'secondName'>;

export function isTooShort(password: string): boolean {
  return password.length < minLength;
}

/** The identity service is stricter: it refuses simple passwords and those that hold a name. */
export function meetsOktaPolicy(password: string, user: Partial<Names> = {}): boolean {
  const { username, firstName, secondName } = user;
  const lowered = password.toLowerCase();
  return (
    password.length >= minLengthAtIdentityService &&
    AppConstants.validationPattern.oktaPasswordPattern.test(password) &&
    // Every password contains the name of somebody who has none.
    ![username, firstName, secondName]
      .filter(isPresent)
      .some((name) => lowered.includes(name.trim().toLowerCase()))
  );
}

/** The first thing that is wrong, in the order in which people fill in the form. */
export function problemOf(
  { password, confirmPassword }: NewPassword,
  isAllowed: (password: string) => boolean,
): PasswordProblem | undefined {
  const missing = 'VALIDATION_MESSAGES.FILL_ALL_THE_FIELDS';
  if (!password.trim()) return { text: missing, field: 'password' };
  if (isTooShort(password)) {
    return { text: 'VALIDATION_MESSAGES.PASSWORD_LENGTH_ERROR', field: 'password' };
  }
  if (!confirmPassword) return { text: missing, field: 'confirmPassword' };
  if (!isAllowed(password)) {
    return { text: 'VALIDATION_MESSAGES.PASSWORD_REQUIREMENTS', field: 'password' };
  }
  return password === confirmPassword
    ? undefined
    : { text: 'VALIDATION_MESSAGES.PASSWORD_MISMATCH', field: 'confirmPassword' };
}
