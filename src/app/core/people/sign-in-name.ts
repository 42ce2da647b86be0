import { isPresent } from '../helpers/blank';

/** As servers name it: `username` is shown and changed as the address, `userName` is signed in with. */
export interface SignInName {
  username?: string | null;
  userName?: string | null;
}

/** Others have a user name beside the address, or a number, which outlasts a new address. */
export function signsInWithAddress({ userName, username }: SignInName): boolean {
  const address = username ?? '';
  const name = isPresent(userName) ? userName.trim() : address;
  return address.includes('@') && name.toLowerCase() === address.toLowerCase();
}
