/*
 * Sets up chat threads on the local platform and finds their rows in the message lists of the app.
 * A test adds its threads first, then opens a list, and from there reaches a row by its room, so
 * that equal names do no harm. The list is opened only together with its socket, since later
 * events would otherwise be lost.
 */
import type { Browser, Locator, Page } from '@playwright/test';
import { addRoom } from '../../local-platform/areas/messaging/builders';
import type { Room, RoomFields } from '../../local-platform/areas/messaging/rooms';
import type { AccountName } from '../../local-platform/platform';
import type { RunningPlatform } from '../../local-platform/start';
import { nowInSeconds } from '../../local-platform/world/clock';
import { anotherPage } from '../chat-room/room-page';
import { openSignedIn } from '../support/session';
import { expect } from '../support/test';

export const inboxPath = '/message-center/messages/active';
export const archivePath = '/message-center/messages/archived';

/** A chat whose creator wrote one line, which the others have not read. Later ones sort higher. */
export function addThread(
  { world }: RunningPlatform,
  createdBy: number,
  text: string,
  fields: Partial<RoomFields> = {},
): Room {
  // Each room makes the next thread one second younger: the first in an empty world is 3600
  // seconds old, the second 3599. Threads added within the same second thus still have a fixed
  // order.
  const sent = nowInSeconds() - 3600 + world.rooms.length;
  return addRoom(world, { createdBy, ...fields }, [{ fromId: createdBy, text, sent }]);
}

/** Opens a list, and waits until its user hears of what happens. */
export async function openInbox(
  page: Page,
  platform: RunningPlatform,
  account: AccountName,
  path = inboxPath,
): Promise<void> {
  await openSignedIn(page, platform, account, path);
  await platform.sockets.untilJoined(platform.account(account));
  // It begins to load as it arrives.
  await expect(page.locator('app-messages:not(.ion-page-invisible)')).toBeVisible();
  await expect(page.locator('app-skeleton-loader')).toHaveCount(0);
}

export async function openOtherInbox(
  browser: Browser,
  platform: RunningPlatform,
  account: AccountName,
): Promise<Page> {
  const page = await anotherPage(browser, platform);
  await openInbox(page, platform, account);
  return page;
}

export function headings(page: Page): Locator {
  // Ionic can keep pages in the DOM that are out of sight, and their headings must not be counted.
  return page.locator('app-messages:visible .heading');
}

export function entryOf(page: Page, room: Room): Locator {
  return page.getByRole('listitem').filter({ has: page.locator(`#goto-chat-page-${room.id}`) });
}

/** By keyboard, which brings the option into view by itself. */
export async function swipeOption(page: Page, room: Room, name: string): Promise<void> {
  await entryOf(page, room).getByRole('button', { name, exact: true }).press('Enter');
}

export async function moreOption(page: Page, room: Room, name: string): Promise<void> {
  // More is itself one of the row's options; the sheet it opens hangs outside the row and is
  // looked up on the page.
  await swipeOption(page, room, 'More');
  await page.locator('ion-action-sheet').getByRole('button', { name, exact: true }).click();
}
