import type { Page } from '@playwright/test';
import type { Person } from '../../local-platform/world/records';

/** Opens the login page and answers its first question. */
export async function giveUserName(page: Page, { username }: Pick<Person, 'username'>) {
  await page.goto('/login');
  await page.getByLabel('User name', { exact: true }).fill(username);
  await page.getByRole('button', { name: 'Next' }).click();
}

/** Signs in as a user does who has a password and nothing else. */
export async function signIn(page: Page, person: Pick<Person, 'username' | 'password'>) {
  await giveUserName(page, person);
  await passwordField(page).fill(person.password);
  await page.keyboard.press('Enter');
}

/** The one that is to be seen: the identity widget waits behind the page with another. */
export function passwordField(page: Page) {
  return page.getByRole('textbox', { name: 'Password', exact: true });
}
