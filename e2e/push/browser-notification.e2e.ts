import type { Page } from '@playwright/test';
import type { RunningPlatform } from '../../local-platform/start';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import { openSignedIn } from '../support/session';
import { signIn, signOut } from '../support/sign-in';
import { expect, test } from '../support/test';

interface ShownNotification {
  title: string;
  options: NotificationOptions;
  onclick?: () => void;
}
type NotificationWindow = Window & { notifications: ShownNotification[]; tones: number[] };

/** Nobody can click on the desktop of a test. Answers how many notifications have left it. */
async function holdDesktop(page: Page): Promise<() => number> {
  let closed = 0;
  await page.exposeFunction('countClosed', () => closed++);
  await page.addInitScript(() => {
    const notifications: ShownNotification[] = [];
    const Notification = class {
      static permission = 'default';
      /** Some browsers refuse a question that does not come with a tap or a key. */
      static requestPermission = async () =>
        window.event?.isTrusted && ['click', 'keydown'].includes(window.event.type)
          ? 'granted'
          : 'denied';
      /**
       * Creating a notification is what shows it, so the constructor adds it to the list that the
       * tests read.
       */
      constructor(
        readonly title: string,
        readonly options: NotificationOptions,
      ) {
        notifications.push(this);
      }
      close() {
        const at = notifications.indexOf(this);
        if (at < 0) return;
        notifications.splice(at, 1);
        (window as unknown as { countClosed(): void }).countClosed();
      }
    };
    const tones: number[] = [];
    // The original has to be saved before it is replaced, or the wrapper would call itself without
    // end. Calling it lets the sound really run, so whatever waits for its end can go on.
    const { start } = AudioBufferSourceNode.prototype;
    AudioBufferSourceNode.prototype.start = function () {
      tones.push(this.buffer?.duration ?? 0);
      start.call(this);
    };
    Object.assign(window, { notifications, Notification, tones });
  });
  return () => closed;
}

const notificationsOf = (page: Page) =>
  page.evaluate(() => (window as unknown as NotificationWindow).notifications);

async function notify(page: Page, platform: RunningPlatform): Promise<void> {
  // A push sent before the nurse's socket has joined could miss the page.
  await platform.sockets.untilJoined(platform.account('nurse'));
  // Shift types nothing and opens nothing, but it is a genuine keydown, which the permission
  // question needs.
  await page.keyboard.press('Shift');
  await platform.push(platform.account('nurse'), SocketEvents.pushNotifyToUser, {
    data: 'Maria Santos filled in a form',
    push_deep_link: JSON.stringify({ state: 'forms-center' }),
  });
  await expect
    .poll(() => notificationsOf(page))
    .toMatchObject([{ title: 'Vorabel', options: { body: 'Maria Santos filled in a form' } }]);
}

test('a browser notification opens what it is about, and leaves with its user', async ({
  page,
  platform,
}) => {
  await holdDesktop(page);
  await signIn(page, platform.account('nurse'));
  await expect(page).toHaveURL('/home');
  await notify(page, platform);
  const tones = () => page.evaluate(() => (window as unknown as NotificationWindow).tones);
  await expect.poll(tones).toEqual([expect.any(Number)]);
  await page.evaluate(() => (window as unknown as NotificationWindow).notifications[0].onclick?.());
  await expect(page).toHaveURL(/\/form-center\/pending-forms\?timestamp=\d+$/);
  // Polls, because the notification may leave a moment after the address has changed.
  await expect.poll(() => notificationsOf(page)).toEqual([]);

  await notify(page, platform);
  await signOut(page);
  await expect(page).toHaveURL('/login');
  await expect.poll(() => notificationsOf(page)).toEqual([]);
});

test('a notification leaves with its user also when they sign out in another tab', async ({
  context,
  page,
  platform,
}) => {
  const closed = await holdDesktop(page);
  await openSignedIn(page, platform, 'nurse');
  await expect(page.getByRole('button', { name: 'Menu' })).toBeVisible();
  await notify(page, platform);
  // The tab shares the session through the context, but the replacement was installed on the first
  // page alone, so a notification closed here would not be counted.
  const otherTab = await context.newPage();
  await otherTab.goto('/home');
  await signOut(otherTab);
  await expect(page).toHaveURL('/login');
  await expect.poll(closed).toBe(1);
});
