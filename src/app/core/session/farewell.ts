import { parseJson } from '../helpers/json';

/** What users are told once they are signed out. */
export interface Farewell {
  /** A translation key. */
  message: string;
  /** The organisation's own words to new patients. */
  welcome?: string;
}

const storeKey = 'farewell';

/**
 * Has the login page say it, once. The way there may lead over a page of the identity service, where
 * everything that the app shows is lost. To be called after the logout, which empties the store.
 */
export function leaveFarewell(farewell: Farewell): void {
  sessionStorage.setItem(storeKey, JSON.stringify(farewell));
}

export function takeFarewell(): Farewell | undefined {
  const text = sessionStorage.getItem(storeKey) ?? '';
  sessionStorage.removeItem(storeKey);
  return parseJson<Farewell>(text) || undefined;
}
