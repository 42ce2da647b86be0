import { StartConstants } from '../constants/start-constants';
import { storageKeys } from '../constants/storage-keys';
import { isBlank, isPlainObject } from '../helpers/blank';
import { parseJson } from '../helpers/json';

/**
 * A virtual session belongs to someone without an account on this device, so nothing of it may
 * reach the local store, and nothing that the device's owner left there may reach it.
 */
export function isVirtualSession(): boolean {
  return sessionStorage.getItem(storageKeys.isVirtual) === StartConstants.trueAsString;
}

/** Session store first; a new tab picks up what the local store kept. */
export function getStorageItem(key: string): string {
  let value = sessionStorage.getItem(key);
  if (isBlank(value) && !isVirtualSession()) {
    value = localStorage.getItem(key);
    if (value !== null) {
      sessionStorage.setItem(key, value);
    }
  }
  return value ?? '';
}

export function setStorageItem({ key, value }: { key: string; value: string }): void {
  sessionStorage.setItem(key, value);
  if (!isVirtualSession()) {
    localStorage.setItem(key, value);
  }
}

export function getLocalItem(key: string): string | null {
  return localStorage.getItem(key);
}

interface ExpiringItem {
  value: unknown;
  expiry: number | '';
}

export function setExpiringItem(key: string, value: unknown, days = 0, withExpiry = true): void {
  const expiry = withExpiry ? Date.now() + days * StartConstants.oneDayInMilliSeconds : '';
  localStorage.setItem(key, JSON.stringify({ value, expiry } satisfies ExpiringItem));
}

/** An item that was written without an expiry counts as expired, unless expiry is not checked. */
export function getExpiringItem<T = string>(key: string, checkExpiry = true): T | '' {
  const text = localStorage.getItem(key);
  if (!text) {
    return '';
  }
  const item = parseJson<ExpiringItem>(text);
  const readable = isPlainObject(item);
  if (checkExpiry && !(readable && Date.now() <= Number(item.expiry))) {
    localStorage.removeItem(key);
    return '';
  }
  return (readable && (item.value as T)) || '';
}
