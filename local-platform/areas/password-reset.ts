import type { Area } from '../area';
import { escapeMarkup, outsidePage } from '../server/choice-page';
import { fieldsOf } from '../server/incoming';
import type { Answer } from '../server/route';
import type { Person } from '../world/people';
import type { World } from '../world/world';

export const minPasswordLength = 8;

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
        personOf(query['token'], world) ? passwordForm() : expiredLink(),
    },
    {
      method: 'POST',
      server: 'identity',
      endpoint,
      open: true,
      answer: ({ query, body }, { world }) => {
        const person = personOf(query['token'], world);
        if (!person) return expiredLink();
        const { password } = fieldsOf(body);
        if (typeof password !== 'string' || password.length < minPasswordLength) {
          return passwordForm('This password is too short.');
        }
        person.password = password;
        person.mustChangePassword = false;
        // This link and all earlier ones end with the rest.
        world.identity.endSessions(person.id);
        const login = escapeMarkup(world.links.to('app', 'login'));
        return outsidePage('Your new password is set', `<a href="${login}">Sign in</a>`);
      },
    },
  ],
};

export function mailPasswordResetLink(world: World, person: Person): void {
  const token = world.identity.give({ kind: 'reset', personId: person.id });
  const link = world.links.to('identity', endpoint, { token });
  world.mailbox.email(person.username, 'Your password', `Choose a new password here: ${link}`);
}

function personOf(token: unknown, world: World): Person | undefined {
  const grant = world.identity.find('reset', token);
  return grant && world.person(grant.personId);
}

function passwordForm(problem?: string): Answer {
  return outsidePage(
    title,
    `<form method="post">
    <label>New password, at least ${minPasswordLength} characters
      <input name="password" type="password" autocomplete="new-password" required autofocus />
    </label>
    ${problem ? `<p role="alert">${problem}</p>` : ''}
    <button>Save</button>
  </form>`,
    problem ? 400 : 200,
  );
}

function expiredLink(): Answer {
  return outsidePage(title, '<p>This link no longer works. Please ask for a new one.</p>', 410);
}
