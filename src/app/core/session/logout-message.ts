import { parseJson } from '../helpers/json';

/** What users are told once they are signed out. */
export interface LogoutMessage {
  /** A text, or the key of one that the login page has too: after a reload it has only its own. */
  message: string;
  /** Whose session it was. */
  userId?: number | string;
  /** How many messages were lost with the session. */
  unsent?: number;
  /** Something else that was begun was lost, too. */
  hasLostInput?: boolean;
  /** The organisation's own words to new patients. */
  welcome?: string;
}

const storeKey = 'logoutMessage';

/**
 * Has the login page say it, once. The way there may lead over a page of the identity service, where
 * everything that the app shows is lost. To be called after the logout, which empties the store.
 */
export function setLogoutMessage(logoutMessage: LogoutMessage): void {
  sessionStorage.setItem(storeKey, JSON.stringify(logoutMessage));
}

export function takeLogoutMessage(): LogoutMessage | undefined {
  const text = sessionStorage.getItem(storeKey) ?? '';
  sessionStorage.removeItem(storeKey);
  return parseJson<LogoutMessage>(text) || undefined;
}
