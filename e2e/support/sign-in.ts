import type { Page } from '@playwright/test';
import type { RunningPlatform } from '../../local-platform/start';
import type { Person } from '../../local-platform/world/people';
import { chooseFromMenu } from './controls';

type UserName = Pick<Person, 'username'>;
type Account = Pick<Person, 'username' | 'password'>;

/** Opens the login page and answers its first question. */
export async function giveUserName(page: Page, person: UserName): Promise<void> {
  await page.goto('/login');
  await giveUserNameHere(page, person);
}

/** The same where the login page is open already. */
export async function giveUserNameHere(page: Page, { username }: UserName): Promise<void> {
  await userNameField(page).fill(username);
  await page.getByRole('button', { name: 'Next' }).click();
}

/** Signs in as a user does who has a password and nothing else. */
export async function signIn(page: Page, person: Account): Promise<void> {
  await page.goto('/login');
  await signInHere(page, person);
}

export async function signInHere(page: Page, person: Account): Promise<void> {
  await giveUserNameHere(page, person);
  await passwordField(page).fill(person.password);
  await page.keyboard.press('Enter');
}

export async function signOut(page: Page): Promise<void> {
  await chooseFromMenu(page, 'Sign out');
}

export function userNameField(page: Page) {
  return page.getByLabel('User name', { exact: true });
}

/** The one that is to be seen: the identity widget waits behind the page with another. */
export function passwordField(page: Page) {
  return page.getByRole('textbox', { name: 'Password', exact: true });
}

/** The one-time code of the last message that was sent. */
export function lastCode({ world }: RunningPlatform): string {
  return /\d{6}/.exec(world.mailbox.sent.at(-1)?.text ?? '')![0];
}
