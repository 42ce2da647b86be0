import { signInFlags } from '../../core/constants/sign-in-flags';
import { SsoReturn } from '../../core/state/shared-events';
import { generateRandomString } from './pkce';

/** A phone may end the app, and with it the session store, while the user is in the phone's browser. */
const stores = [sessionStorage, localStorage];

/** The user leaves to sign in elsewhere. The returned text goes along, and comes back with the user. */
export function beginVisit(): string {
  const state = generateRandomString(64);
  for (const store of stores) store.setItem(signInFlags.ssoState, state);
  return state;
}

/**
 * Whether this is the way back of a visit that began here. Anybody can write a link to the app's
 * return address, with a code that would sign the user in to a stranger's account.
 */
export function endVisit({ code, url = '' }: Partial<SsoReturn>): boolean {
  const [sent, kept] = stores.map((store) => store.getItem(signInFlags.ssoState));
  const query = queryOf(url);
  const returned = query.get('state');
  const isAnswer = !!code || query.has('error');
  // Some providers leave the state out.
  const isOurs = returned ? returned === sent || returned === kept : !!sent;
  if (!isAnswer || !isOurs) return false;
  for (const store of stores) store.removeItem(signInFlags.ssoState);
  return true;
}

function queryOf(url: string): URLSearchParams {
  const [, ...query] = url.split(/[?#]/);
  return new URLSearchParams(query.join('&'));
}
