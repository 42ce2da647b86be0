import { storageKeys } from '../constants/storage-keys';

const { rememberUsername, touchIdKey, touchIdUsername } = storageKeys;

/**
 * People change the name that they sign in with. Whatever this device would fill in next time has to
 * follow, or their right password is refused.
 */
export function renameOnDevice(before: string, after: string): void {
  if (before === after) return;
  const isTheirs = (name: string | null) => name?.toLowerCase() === before.toLowerCase();
  if (isTheirs(localStorage.getItem(rememberUsername))) {
    localStorage.setItem(rememberUsername, after);
  }
  if (isTheirs(userOfFinger())) localStorage.setItem(touchIdUsername, after);
}

/** Whom a fingerprint or a face signs in. The phone keeps the password under their former name. */
export function userOfFinger(): string | null {
  return localStorage.getItem(touchIdUsername) ?? localStorage.getItem(touchIdKey);
}
