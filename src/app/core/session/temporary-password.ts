import { StartConstants } from '../constants/start-constants';
import { UserData } from '../state/user-data';

/** Somebody else has given it out, and may still know it. */
export function hasTemporaryPassword(user: UserData | undefined): boolean {
  return Number(user?.status) === StartConstants.userFirsrtLoginStatus;
}
