import { AppConstants } from '../constants/app-constants';
import { isPresent } from '../helpers/blank';
import type { UserData } from '../state/user-data';

const minLength = 9;

export type PasswordOwner = Partial<Pick<UserData, 'username' | 'firstName' | 'secondName'>>;

/** The identity service refuses short and simple passwords, and those that hold a name. */
export function meetsOktaPolicy(
  password: string,
  { username, firstName, secondName }: PasswordOwner = {},
  otherNames: readonly string[] = [],
): boolean {
  const lowered = password.toLowerCase();
  return (
    password.length >= minLength &&
    AppConstants.validationPattern.oktaPasswordPattern.test(password) &&
    // Every password contains the name of somebody who has none.
    ![username, firstName, secondName, ...otherNames]
      .filter(isPresent)
      .some((name) => lowered.includes(name.trim().toLowerCase()))
  );
}
