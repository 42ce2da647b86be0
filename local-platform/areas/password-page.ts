import { escapeMarkup, outsidePage } from '../server/choice-page';
import type { Answer } from '../server/route';
import type { World } from '../world/world';

const minPasswordLength = 8;

export function isLongEnough(password: unknown): password is string {
  return typeof password === 'string' && password.length >= minPasswordLength;
}

/** A page outside the app on which somebody chooses a password. */
export function passwordForm(title: string, problem?: string): Answer {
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

/** @param userName for those who have not signed in before */
export function signInLink({ links }: World, userName?: string): string {
  const hint = userName ? `<p>Your user name is ${escapeMarkup(userName)}.</p>` : '';
  return `${hint}<a href="${escapeMarkup(links.to('app', 'login'))}">Sign in</a>`;
}
