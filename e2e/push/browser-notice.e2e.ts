/*
 * Checks that a pushed message becomes a desktop notice with a tone, that a click on it opens the
 * right page, and that it disappears at sign-out. A script put in before the app loads replaces
 * the browser's Notification class and the start of audio, and records both on the window. The
 * tests read those records from outside, so the replacement has to be installed before the first
 * navigation.
 */
import type { Page } from '@playwright/test';
import type { RunningPlatform } from '../../local-platform/start';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import { openSignedIn } from '../support/session';
import { signIn, signOut } from '../support/sign-in';
import { expect, test } from '../support/test';

/**
 * The handler is optional because the constructor below does not set it; the app assigns it after
 * creating the notice.
 */
interface Notice {
  title: string;
  options: NotificationOptions;
  onclick?: () => void;
}
type NoticeWindow = Window & { notices: Notice[]; tones: number[] };

/** Nobody can click on the desktop of a test. Answers how many notices have left it. */
async function holdDesktop(page: Page): Promise<() => number> {
  // Kept in the test's process and not in the page, so the count outlives a page load, whereas the
  // lists on the window start empty again.
  let closed = 0;
  await page.exposeFunction('countClosed', () => closed++);
  await page.addInitScript(() => {
    const notices: Notice[] = [];
    const Notification = class {
      static permission = 'default';
      static requestPermission = async () => 'granted';
      constructor(
        readonly title: string,
        readonly options: NotificationOptions,
      ) {
        notices.push(this);
      }
      close() {
        const at = notices.indexOf(this);
        // A notice closed twice is counted once.
        if (at < 0) return;
        notices.splice(at, 1);
        (window as unknown as { countClosed(): void }).countClosed();
      }
    };
    const tones: number[] = [];
    // Records the length of the sound in seconds, or 0 without a buffer, and plays nothing.
    AudioBufferSourceNode.prototype.start = function () {
      tones.push(this.buffer?.duration ?? 0);
    };
    Object.assign(window, { notices, Notification, tones });
  });
  return () => closed;
}

/**
 * The result is a serialised copy without working functions. A click therefore has to be run
 * inside the page.
 */
const noticesOf = (page: Page) => page.evaluate(() => (window as unknown as NoticeWindow).notices);

async function notify(page: Page, platform: RunningPlatform): Promise<void> {
  await platform.push(platform.account('nurse'), SocketEvents.pushNotifyToUser, {
    data: 'Maria Santos filled in a form',
    push_deep_link: JSON.stringify({ state: 'forms-center' }),
  });
  // The list must match in length too, so a notice left from before would make this fail.
  await expect
    .poll(() => noticesOf(page))
    .toMatchObject([{ title: 'Vorabel', options: { body: 'Maria Santos filled in a form' } }]);
}

test('a browser notice opens what it is about, and leaves with its user', async ({
  page,
  platform,
}) => {
  await holdDesktop(page);
  await signIn(page, platform.account('nurse'));
  await expect(page).toHaveURL('/home');
  await notify(page, platform);
  const tones = () => page.evaluate(() => (window as unknown as NoticeWindow).tones);
  await expect.poll(tones).toEqual([expect.any(Number)]);
  await page.evaluate(() => (window as unknown as NoticeWindow).notices[0].onclick?.());
  await expect(page).toHaveURL(/\/form-center\/pending-forms\?timestamp=\d+$/);
  // Read once, without polling: the notice has to be gone by the time the address has changed.
  expect(await noticesOf(page)).toEqual([]);

  await notify(page, platform);
  await signOut(page);
  await expect(page).toHaveURL('/login');
  expect(await noticesOf(page)).toEqual([]);
});

test('a notice leaves with its user also when they sign out in another tab', async ({
  context,
  page,
  platform,
}) => {
  const closed = await holdDesktop(page);
  await openSignedIn(page, platform, 'nurse');
  await expect(page.getByRole('button', { name: 'Menu' })).toBeVisible();
  await notify(page, platform);
  const otherTab = await context.newPage();
  await otherTab.goto('/home');
  await signOut(otherTab);
  await expect(page).toHaveURL('/login');
  // Uses the count because an empty list would prove nothing if the page had been loaded anew.
  expect(closed()).toBe(1);
});
