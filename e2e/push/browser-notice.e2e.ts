import { SocketEvents } from '../../src/app/core/constants/socket-events';
import { signIn, signOut } from '../support/sign-in';
import { expect, test } from '../support/test';

interface Notice {
  title: string;
  options: NotificationOptions;
  onclick?: () => void;
}
type NoticeWindow = Window & { notices: Notice[]; tones: number[] };

test('a browser notice opens what it is about, and leaves with its user', async ({
  page,
  platform,
}) => {
  // Nobody can click on the desktop of a test.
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
        notices.splice(notices.indexOf(this), 1);
      }
    };
    const tones: number[] = [];
    AudioBufferSourceNode.prototype.start = function () {
      tones.push(this.buffer?.duration ?? 0);
    };
    Object.assign(window, { notices, Notification, tones });
  });
  const nurse = platform.account('nurse');
  await signIn(page, nurse);
  await expect(page).toHaveURL('/home');
  const notices = () => page.evaluate(() => (window as unknown as NoticeWindow).notices);
  const notify = async () => {
    await platform.push(nurse, SocketEvents.pushNotifyToUser, {
      data: 'Maria Santos filled in a form',
      push_deep_link: JSON.stringify({ state: 'forms-center' }),
    });
    await expect
      .poll(notices)
      .toMatchObject([{ title: 'Vorabel', options: { body: 'Maria Santos filled in a form' } }]);
  };
  await notify();
  const tones = () => page.evaluate(() => (window as unknown as NoticeWindow).tones);
  await expect.poll(tones).toEqual([expect.any(Number)]);
  await page.evaluate(() => (window as unknown as NoticeWindow).notices[0].onclick?.());
  await expect(page).toHaveURL(/\/form-center\/pending-forms\?timestamp=\d+$/);
  expect(await notices()).toEqual([]);

  await notify();
  await signOut(page);
  await expect(page).toHaveURL('/login');
  expect(await notices()).toEqual([]);
});
