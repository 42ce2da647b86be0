import type { Area } from '../area';
import type { Platform } from '../platform';
import { outsidePage } from '../server/choice-page';
import { fieldsOf } from '../server/incoming';
import type { Answer } from '../server/route';
import type { Session } from '../server/sessions';
import type { Person } from '../world/people';
import type { World } from '../world/world';
import { isLongEnough, passwordForm, signInLink } from './password-page';

const endpoint = 'new-password';
const title = 'Choose a new password';

/** The page outside the app that the link of a "forgot password" mail leads to. */
export const passwordReset: Area = {
  routes: [
    {
      method: 'GET',
      server: 'identity',
      endpoint,
      open: true,
      // Mail programs open links for a preview, so looking must not use the token up.
      answer: ({ query }, { world }) =>
        personOf(query['token'], world) ? passwordForm(title) : expiredLink(),
    },
    {
      method: 'POST',
      server: 'identity',
      endpoint,
      open: true,
      answer: ({ query, body }, platform) => {
        const { world } = platform;
        const person = personOf(query['token'], world);
        if (!person) return expiredLink();
        const { password } = fieldsOf(body);
        if (!isLongEnough(password)) return passwordForm(title, 'This password is too short.');
        changePassword(platform, person, password);
        return outsidePage('Your new password is set', signInLink(world));
      },
    },
  ],
};

/**
 * Somebody may have signed in with the old password, so nothing that it has opened stays open.
 * @param kept the session in which the password was changed
 */
export function changePassword(
  { world, sessions, sockets }: Platform,
  person: Person,
  password: string,
  kept?: Session,
): void {
  person.password = password;
  person.mustChangePassword = false;
  // Whoever forgot the old one has often tried it too many times.
  world.wrongGuesses.delete(person.id);
  // Links for choosing a password end with the rest.
  world.identity.endSessions(person.id);
  sessions.expire(person, kept);
  sockets.disconnect(({ session }) => !!session.ended);
}

export function mailPasswordResetLink(world: World, person: Person): void {
  const token = world.identity.give({ kind: 'reset', personId: person.id });
  const link = world.links.to('identity', endpoint, { token });
  world.mailbox.tell(person, 'Your password', `Choose a new password here: ${link}`);
}

function personOf(token: unknown, world: World): Person | undefined {
  const grant = world.identity.find('reset', token);
  return grant && world.person(grant.personId);
}

function expiredLink(): Answer {
  return outsidePage(title, '<p>This link no longer works. Please ask for a new one.</p>', 410);
}
