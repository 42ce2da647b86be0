/*
 * Fills in the searches for people and groups on the page for a new chat; chooseRow opens the
 * field and picks from the results of search.
 */
import type { Page } from '@playwright/test';

export async function search(page: Page, text: string): Promise<void> {
  await page.locator('app-people-search').getByRole('searchbox').fill(text);
  await page
    .locator('app-people-search')
    .getByRole('button', { name: 'Search', exact: true })
    .click();
}

export async function chooseRow(page: Page, text: string, name: string): Promise<void> {
  await page.locator('#select-user').click();
  await search(page, text);
  await page.locator('app-recipient-sheet').getByRole('button', { name }).click();
}
