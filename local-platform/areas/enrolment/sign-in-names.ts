import { hasAccount, type Person } from '../../world/people';
import type { World } from '../../world/world';
import { isSameText } from './fields';

/** A nurse has changed the address of somebody who signs in with it. */
export function tellOfNewName(world: World, person: Person, before: string): void {
  const { username } = person;
  if (!hasAccount(person) || isSameText(username, before)) return;
  const text = `${world.tenant.name} has changed your email address. Please sign in with ${username} from now on.`;
  world.mailbox.tell(person, 'Your new user name', text);
}

export const nameNeeded =
  'This person signs in with an email address. Please enter another one in its place.';

/** Of an account: an update that left the address out would pass for one that took it away. */
export function wouldLoseName(person: Person, email: unknown): boolean {
  return hasAccount(person) && person.username.includes('@') && email === '';
}
