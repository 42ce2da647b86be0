import { expect, type Browser, type BrowserContextOptions, type Page } from '@playwright/test';
import type { Room } from '../../local-platform/areas/messaging/rooms';
import type { AccountName } from '../../local-platform/platform';
import type { Fault } from '../../local-platform/server/faults';
import { connectSocket } from '../../local-platform/server/testing';
import type { RunningPlatform } from '../../local-platform/start';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import { prepareContext } from '../support/context';
import { leadTo, leavePage } from '../support/controls';
import { openSignedIn } from '../support/session';

export const roomPath = ({ id }: Pick<Room, 'id'>) => `/message-center/messages/active/chat/${id}`;

/** The texts of the messages on the page in view, oldest first. */
export const messageTexts = (page: Page) => page.getByRole('log').locator('app-message-text');

export const rowWith = (page: Page, text: string) =>
  page.getByRole('log').locator('app-message-row', { hasText: text });

export async function untilInRoom(
  platform: RunningPlatform,
  account: AccountName,
  room: Room,
): Promise<void> {
  const present = () => platform.sockets.rooms.clientsIn(room.id).map(({ user }) => user.id);
  await expect
    .poll(present, { intervals: [20], timeout: 30_000 })
    .toContain(platform.account(account).id);
}

/** Opens the room, and waits until it is live. */
export async function enterRoom(
  page: Page,
  platform: RunningPlatform,
  account: AccountName,
  room: Room,
): Promise<void> {
  await openSignedIn(page, platform, account, roomPath(room));
  await untilInRoom(platform, account, room);
  // It comes with the rows above the screen, a moment after the last ones, and is empty until the
  // page knows who is in the room.
  await page.locator('app-composer-area').waitFor({ state: 'attached' });
  await page.locator('.composer-place').waitFor({ state: 'detached' });
}

/**
 * A chat fetches its messages as it opens, and once more when it is live; after each time it asks who
 * is in the room. Then it rests.
 */
export async function untilRefreshed(
  platform: RunningPlatform,
  account: AccountName,
): Promise<void> {
  const { id } = platform.account(account);
  const answered = () =>
    platform
      .received(ApiEndpoints.getRoomUsers)
      .filter((call) => call.userId === id && call.status);
  await expect.poll(() => answered().length).toBeGreaterThan(1);
}

/** Without a new start of the app. */
export function changeRoom(page: Page, room: Room): Promise<void> {
  return leavePage(page, () => leadTo(page, roomPath(room)));
}

export async function leaveRoom(page: Page): Promise<void> {
  const room = page.locator('app-chat-page');
  await room.locator('#footer-back').click();
  await expect(room).toHaveCount(0);
}

/** Somebody else's phone. */
export async function anotherPage(
  browser: Browser,
  platform: RunningPlatform,
  options: BrowserContextOptions = {},
): Promise<Page> {
  const context = await browser.newContext({
    baseURL: platform.url,
    viewport: { width: 390, height: 844 },
    serviceWorkers: 'block',
    ...options,
  });
  await prepareContext(context);
  return context.newPage();
}

/** Tells what the servers have pushed until now to somebody who has none of the chats open. */
export async function pushesTo(
  platform: RunningPlatform,
  account: AccountName,
): Promise<() => Promise<readonly string[]>> {
  const session = platform.openSession(account);
  const socket = connectSocket(platform, session.token);
  const heard: string[] = [];
  socket.on(SocketEvents.pushNotifyToUser, ({ data }: { data: string }) => heard.push(data));
  await socket.emitWithAck(SocketEvents.joinToApp, { user: platform.account(account).id });
  return async () => {
    // The answer comes behind all that was sent before it.
    await socket.emitWithAck(SocketEvents.isConnected);
    return heard;
  };
}

/** Without the pointer, which would scroll to the button at each page. */
export async function loadAllPages(page: Page): Promise<void> {
  await page.getByRole('log').evaluate(async (list) => {
    while (list.querySelector('.earlier, app-skeleton-loader')) {
      list.querySelector<HTMLElement>('.earlier')?.click();
      await new Promise(requestAnimationFrame);
    }
  });
}

/** The app tells it two seconds after the last key, when a slow page may not have shown the start. */
export function loseEndOfTyping({ faults }: RunningPlatform): Fault {
  return faults.swallowEvent(SocketEvents.userTyping, (text) => !text);
}

/** How often the reader's rows change while first the other side types, and then the reader. */
export async function redrawsWhileTyping(reader: Page, other: Page): Promise<number> {
  const changes = await reader.getByRole('log').evaluateHandle((list) => {
    const seen: MutationRecord[] = [];
    const everything = { subtree: true, childList: true, attributes: true, characterData: true };
    new MutationObserver((records) => seen.push(...records)).observe(list, everything);
    return seen;
  });
  await other.locator('#message-textarea').pressSequentially('Are you there?');
  await reader.getByText(/typing/i).waitFor();
  await reader.locator('#message-textarea').pressSequentially('Yes, I am here.');
  return changes.evaluate((seen) => seen.length);
}
