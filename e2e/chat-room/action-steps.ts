/*
 * Steps shared by chat room tests: opening a room in another browser page, finding a message's row
 * by its id, and choosing from the menu of a row.
 */
import type { Browser, Locator, Page } from '@playwright/test';
import type { Room } from '../../local-platform/areas/messaging/rooms';
import type { AccountName } from '../../local-platform/platform';
import type { RunningPlatform } from '../../local-platform/start';
import { expect } from '../support/test';
import { anotherPage, enterRoom } from './room-page';

export async function enterInOtherBrowser(
  browser: Browser,
  platform: RunningPlatform,
  account: AccountName,
  room: Room,
): Promise<Page> {
  const page = await anotherPage(browser, platform);
  await enterRoom(page, platform, account, room);
  return page;
}

export function rowOf(page: Page, { id }: { id: number }): Locator {
  return page.locator(`[message-id="${id}"]`);
}

/** Presses a button of the open action sheet or popover, and waits until that has gone. */
export async function choose(page: Page, name: string): Promise<void> {
  const button = page.getByRole('button', { name, exact: true });
  // Takes the overlay that holds this button, so another one that is open neither confuses the
  // click nor keeps the wait below from ending.
  const overlay = page.locator('ion-action-sheet, ion-popover', { has: button });
  await overlay.locator(button).click();
  await expect(overlay).toHaveCount(0);
}

export async function chooseFromMenu(row: Locator, name: string): Promise<void> {
  await row.getByRole('button', { name: 'Message actions' }).click();
  // The menu isn't inside the row, so it is looked for on the whole page.
  await choose(row.page(), name);
}
