/*
 * Keeps two entries in web storage: the identity that has passed the check, which lapses after a
 * number of days, and the chosen period, which has no lapse. Forgetting the identity leaves the
 * period, so readRemembered can still return it.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { storageKeys } from '../../core/constants/storage-keys';
import { getExpiringItem, setExpiringItem } from '../../core/storage/web-storage';
import type { Remembered } from './identity-step';

// The one thing that links keep on the device: who has passed the check here, and until when.

export function readRemembered(): Remembered {
  return {
    identity: getExpiringItem(storageKeys.applessDocTokenVerified),
    period: localStorage.getItem(storageKeys.applessRememberDays),
  };
}

export function rememberPeriod(period: string): void {
  localStorage.setItem(storageKeys.applessRememberDays, period);
}

export function rememberIdentity(identity: string, period: string): void {
  // An empty period takes the default; `'30'` gives 30 days.
  const days = parseInt(period || AppConstants.defaultTokenRememberDefaultTime, 10);
  setExpiringItem(storageKeys.applessDocTokenVerified, identity, days);
}

export function forgetIdentity(): void {
  localStorage.removeItem(storageKeys.applessDocTokenVerified);
}
