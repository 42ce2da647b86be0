/*
 * Follows a message that cannot leave the page through reloads, outages, changes of user,
 * time-outs and sign-outs. Most tests start with `writeInVain`, which cuts the sockets and writes
 * one text; they then end the session or the outage in some way and compare two places: what the
 * browser still keeps, read by `waiting`, and what the room on the platform has received, read by
 * `stored`. Sockets stay refused until a test allows them again, so the moment at which the
 * message may leave is under its control.
 */
import type { Page } from '@playwright/test';
import { removeMember } from '../../local-platform/areas/messaging/announcements';
import { addRoom } from '../../local-platform/areas/messaging/builders';
import type { Room } from '../../local-platform/areas/messaging/rooms';
import type { RunningPlatform } from '../../local-platform/start';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { storageKeys } from '../../src/app/core/constants/storage-keys';
import { writeMessage } from '../chat-room/composer-box';
import { enterRoom, leaveRoom, roomPath, rowWith } from '../chat-room/room-page';
import { expectAccessible } from '../support/accessibility';
import { answerAlert } from '../support/alerts';
import { signIn, signInHere, signOut, userNameField } from '../support/sign-in';
import { expect, test } from '../support/test';

const text = 'The wound looks better.';
const stored = (room: Room) => room.messages.map((message) => message.text);
/**
 * Joins what both storages hold under the key, with a missing entry counting as empty text. An
 * empty result therefore means that neither storage keeps anything.
 */
const waiting = (page: Page) =>
  page.evaluate(
    (key) => `${localStorage.getItem(key) ?? ''}${sessionStorage.getItem(key) ?? ''}`,
    storageKeys.failedMessages,
  );

/** In a chat, with one message that cannot leave. */
async function writeInVain(page: Page, platform: RunningPlatform): Promise<Room> {
  const room = addRoom(platform.world);
  await enterRoom(page, platform, 'nurse', room);
  // Refusing comes before disconnecting, or the page could connect again in between and send the
  // message. The wait for a refused attempt makes sure that the page is cut off before anything is
  // written.
  platform.sockets.refuse(true);
  platform.sockets.disconnect();
  await expect.poll(() => platform.sockets.refused).toBeGreaterThan(0);
  await writeMessage(page, text);
  await expect(rowWith(page, text)).toContainText('Sending');
  return room;
}

/**
 * Each outage is a function that starts it and returns another one that ends it, so the test below
 * can run the same steps around both.
 */
const outages: [string, (platform: RunningPlatform) => () => void][] = [
  [
    'only the session request fails',
    ({ faults }) => {
      const fault = faults.fail(ApiEndpoints.getUserSessionDataByToken, 502);
      return () => fault.end();
    },
  ],
  [
    'the servers are away',
    (platform) => {
      platform.goDown();
      return () => platform.comeBack();
    },
  ],
];
for (const [what, begin] of outages) {
  test(`a reload while ${what} costs neither session nor message`, async ({ page, platform }) => {
    const room = await writeInVain(page, platform);
    const end = begin(platform);
    await page.reload();
    await expect(page.getByRole('alert')).toContainText("You're still signed in.");
    await expect(userNameField(page)).toBeVisible();
    await expectAccessible(page);

    end();
    // The sockets were refused separately from the outage, so ending the outage alone would leave
    // the message waiting.
    platform.sockets.refuse(false);
    await page.getByRole('button', { name: 'Try again' }).click();
    await expect(page).toHaveURL(roomPath(room));
    await expect(rowWith(page, text)).toContainText('Sent');
    // Comparing the whole list also rules out a second copy, which a repeated sending could leave
    // in the room.
    expect(stored(room)).toEqual([text]);
  });
}

test('who signs in instead finds nothing, and the message still waits for its writer', async ({
  page,
  platform,
}) => {
  const room = await writeInVain(page, platform);
  const fault = platform.faults.fail(ApiEndpoints.getUserSessionDataByToken, 502);
  // Stands for something the nurse leaves behind in the browser. The next user's sign-in must
  // clear it, yet keep the unsent message, which lies in the same browser.
  await page.evaluate(() => localStorage.setItem('searchPatientActivityHub', 'Santos'));
  await page.reload();
  await expect(page.getByRole('alert')).toBeVisible();
  fault.end();
  platform.sockets.refuse(false);
  await signInHere(page, platform.account('scheduler'));
  await platform.sockets.untilJoined(platform.account('scheduler'));
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain('Santos');
  expect(await waiting(page)).toContain(text);
  // Checked only after the scheduler's socket has joined. Before that nothing could have been
  // sent, and an empty room would prove little.
  expect(stored(room)).toEqual([]);

  // However the sessions of others end, it is neither lost nor told to them.
  await page.goto('/assets/i18n/en.json');
  // The page shows a plain file of the same origin at this point, so the app is not running when
  // the session expires. It has to find out at its next start.
  platform.sessions.expire(platform.account('scheduler'));
  await page.goto('/');
  // The pattern is tied to the end of the text, so the alert cannot go on to mention unsent
  // messages of another user.
  await expect(page.getByRole('alert')).toHaveText(/Please sign in again\.\s*$/);
  await signInHere(page, platform.account('patient'));
  await platform.sockets.untilJoined(platform.account('patient'));
  await signOut(page);
  await expect(page).toHaveURL('/login');
  // Nor by a start behind a page that needs no account.
  await page.goto('/forgot-username');
  await expect(page.getByRole('main')).toBeVisible();
  await signIn(page, platform.account('nurse'));
  await expect.poll(() => stored(room)).toEqual([text]);
});

test('a session that is gone costs its own user only, though another tab is of somebody else', async ({
  context,
  page,
  platform,
}) => {
  const [nurse, scheduler] = [platform.account('nurse'), platform.account('scheduler')];
  const room = addRoom(platform.world, { memberIds: [nurse.id, scheduler.id] });
  await enterRoom(page, platform, 'nurse', room);
  const tab = await context.newPage();
  await enterRoom(tab, platform, 'scheduler', room);
  platform.sockets.refuse(true);
  platform.sockets.disconnect();
  // Two tabs are cut off here, so at least two refusals are awaited instead of one.
  await expect.poll(() => platform.sockets.refused).toBeGreaterThan(1);
  await writeMessage(page, text);
  for (const each of ['One', 'Two']) {
    await writeMessage(tab, each);
    await expect(rowWith(tab, each)).toContainText('Sending');
  }

  platform.sessions.expire(nurse);
  await page.reload();
  // Three messages are waiting in the browser, but only one is the nurse's, so the alert must say
  // 1.
  await expect(page.getByRole('alert')).toContainText('could not be sent: 1.');
  expect(await waiting(page)).not.toContain(text);
  platform.sockets.refuse(false);
  // The scheduler's two arrive in the order of writing. The nurse's text has to be missing, as it
  // was dropped with her session.
  await expect.poll(() => stored(room)).toEqual(['One', 'Two']);
});

test('a time-out sends what waits, if it can', async ({ page, platform }) => {
  // The clock is installed before the page opens, so that the app's timers run on it from the
  // start.
  await page.clock.install();
  const room = await writeInVain(page, platform);
  platform.sockets.refuse(false);
  // The last try has five seconds, which pass no faster than the machine works.
  await page.clock.pauseAt(Date.now() + 16 * 60_000);
  // Each look at the room first lets 50 ms pass on the page's clock. Five seconds thus take 100
  // looks, which gives the real connection time to do its work in between.
  const sent = () => page.clock.runFor(50).then(() => stored(room));
  await expect.poll(sent, { intervals: [50] }).toEqual([text]);
  await page.clock.resume();
  await expect(page).toHaveURL('/login');
  await expect(page.getByRole('alert')).toHaveText(/the app wasn't used for a while\.\s*$/);
});

test('a session that ends with a message unsent says so, in every tab', async ({
  context,
  page,
  platform,
}) => {
  const room = await writeInVain(page, platform);
  const tab = await context.newPage();
  await tab.goto('/home');
  await expect(tab.locator('#form-center')).toBeVisible();
  platform.sessions.expire(platform.account('nurse'));
  // Any request tells it, unless one that was still on its way has done so already.
  await tab.evaluate(() => document.querySelector<HTMLElement>('#form-center')?.click());
  for (const each of [page, tab]) {
    await expect(each).toHaveURL('/login');
    await expect(each.getByRole('alert')).toContainText('Your session has ended.');
    await expect(each.getByRole('alert')).toContainText('could not be sent: 1.');
    // The message was written in one tab, yet both tabs report it, and afterwards neither may keep
    // it.
    expect(await waiting(each)).toBe('');
  }
  expect(stored(room)).toEqual([]);
});

test('signing out asks first when a message would be lost', async ({ page, platform }) => {
  const room = await writeInVain(page, platform);
  await signOut(page);
  await expect(page.locator('ion-alert')).toContainText('not sent yet: 1');
  await expectAccessible(page);
  await answerAlert(page, 'Stay signed in');
  await expect(page).toHaveURL(roomPath(room));

  await signOut(page);
  await answerAlert(page, 'Sign out');
  await expect(page).toHaveURL('/login');
  await expect(userNameField(page)).toBeVisible();
  // Who signs out knowingly, after being asked, gets no further notice about the message on the
  // login page.
  await expect(page.getByRole('alert')).toHaveCount(0);
  expect(await waiting(page)).toBe('');
});

test('who was taken out of a closed chat reads why, and takes the waiting words along', async ({
  context,
  page,
  platform,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  const room = await writeInVain(page, platform);
  await leaveRoom(page);
  await expect(page.locator('app-thread-row').first()).toBeVisible();
  // The membership ends while the sockets are still refused. In the other order the message could
  // reach the room before the removal.
  removeMember(platform, room, platform.account('nurse').id);
  platform.sockets.refuse(false);
  await page.getByRole('button', { name: 'Read why' }).click();
  await expect(page.getByRole('alertdialog')).toContainText('no longer part of this chat');
  await answerAlert(page, 'Copy my text');
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe(text);
  await expect.poll(() => waiting(page)).not.toContain(text);
});
