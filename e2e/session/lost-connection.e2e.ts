/*
 * Breaks the app's connections in turn, by cutting the network, aborting script files, holding a
 * request or stopping the servers, and checks that the user is told or the app recovers. Script
 * files are lost through page routes that abort requests until a flag changes or the route is
 * removed, while server trouble goes through the platform fixture. The unread count on the
 * Messages button shows whether a message written meanwhile was fetched.
 */
import type { Page } from '@playwright/test';
import { addMessage } from '../../local-platform/areas/messaging/messages';
import type { RunningPlatform } from '../../local-platform/start';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { roomPath } from '../chat-room/room-page';
import { untilMessagesCanShow } from '../support/alerts';
import { openSignedIn } from '../support/session';
import { giveUserName, passwordField } from '../support/sign-in';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';

/** A message comes in while the user cannot hear of it. */
function writeToNurse({ world }: RunningPlatform): void {
  addMessage(world, world.rooms[0], { fromId: world.rooms[0].createdBy, text: 'It has stopped.' });
}

test('a lost network is told, and what was missed is there when it is back', async ({
  context,
  page,
  platform,
}) => {
  const nurse = platform.account('nurse');
  await openSignedIn(page, platform, 'nurse');
  await platform.sockets.untilJoined(nurse);
  const messages = page.getByRole('button', { name: 'Messages' });
  await expect(messages).toContainText('2 unread');

  await untilMessagesCanShow(page);
  await context.setOffline(true);
  platform.sockets.drop();
  await expectToast(page, "You're offline.");
  // With the network off and the sockets dropped, this message can't arrive live. The step from 2
  // to 3 unread after the return therefore shows that the app catches up.
  writeToNurse(platform);

  await context.setOffline(false);
  await expectToast(page, "You're back online.");
  await expect(messages).toContainText('3 unread');
});

test('a start without a network goes on when it is back', async ({ page, platform }) => {
  // The getter reads the flag at each access, and without the flag the browser counts as offline.
  // The script runs before the app's own code, so the start already sees it.
  await page.addInitScript(() =>
    Object.defineProperty(navigator, 'onLine', { get: () => sessionStorage.getItem('on') === '1' }),
  );
  await openSignedIn(page, platform, 'nurse');
  await expect(page).toHaveURL('/login');
  await expect(page.getByText("You're offline. We'll reconnect")).toBeVisible();

  await page.evaluate(() => {
    sessionStorage.setItem('on', '1');
    // The real network never went away, so the browser sends no event of its own.
    dispatchEvent(new Event('online'));
  });
  await expect(page.getByText('Welcome, Ann')).toBeVisible();
});

// Files that are still under way when a test ends would fail it.
test.afterEach(({ page }) => page.unrouteAll({ behavior: 'ignoreErrors' }));

test('a page whose files are lost on the way opens all the same', async ({ page, platform }) => {
  const nurse = platform.account('nurse');
  // What draws messages is lost as well, which must not hold up the new start.
  const letThrough = await loseCodeOf(page, 'app-home', 'app-common-message');
  await giveUserName(page, nurse);
  await passwordField(page).fill(nurse.password);
  // Waiting starts before Enter, or a quick navigation could pass unseen. The files go through
  // again only after the new page load has been requested, so the loss is met first.
  const newStart = page.waitForRequest((request) => request.isNavigationRequest());
  await page.keyboard.press('Enter');
  await newStart;
  letThrough();
  await expect(page.getByText('Welcome, Ann')).toBeVisible();
});

for (const [what, address, mark, opened] of [
  ['its page', '/forgot-password', 'FORGOT_PASSWORD_INTRO', 'User name'],
  ['what a mistyped link opens', '/appless-massage?id=1', 'TITLES.NOT_FOUND', 'Page not found'],
]) {
  test(`a start that lost ${what} on the way can be tried again`, async ({ page }) => {
    // The file names don't tell what a chunk holds, so the response is fetched first and aborted
    // if its text contains the mark.
    await page.route('**/chunk-*.js', async (route) => {
      const response = await route.fetch();
      const isLost = (await response.text()).includes(mark);
      return isLost ? route.abort() : route.fulfill({ response });
    });
    await page.goto(address);
    const retry = page.getByRole('button', { name: 'Try again' });
    await expect(retry).toBeVisible();
    // Files that are still under way have to be dealt with.
    await page.unrouteAll({ behavior: 'wait' });
    await retry.click();
    await expect(page.getByText(opened).first()).toBeVisible();
    await expect(page.getByText('Please wait')).toHaveCount(0);
  });
}

/** Answers with what lets the code through again. */
async function loseCodeOf(page: Page, ...selectors: string[]): Promise<() => void> {
  // Shared by the route and the returned function. It is read after the response has come, so a
  // request still being fetched when the function is called is let through too.
  let isLost = true;
  await page.route('**/chunk-*.js', async (route) => {
    const response = await route.fetch();
    const code = await response.text();
    // A chunk is recognised by the selector as the built component code spells it, with backticks.
    // In a build that writes it otherwise nothing would match, and no file would be lost.
    const isNeeded = selectors.some((selector) => code.includes(`selectors:[[\`${selector}\`]]`));
    return isLost && isNeeded ? route.abort() : route.fulfill({ response });
  });
  return () => (isLost = false);
}

test('a button whose code was lost on the way tells so', async ({ page, platform }) => {
  const letThrough = await loseCodeOf(page, 'app-emoji-popover');
  await openSignedIn(page, platform, 'nurse', roomPath(platform.world.rooms[0]));
  const emoji = page.getByRole('button', { name: 'Emoji' });
  await emoji.click();
  await expect(page.getByText('Something went wrong. Please try again.')).toBeVisible();
  letThrough();
  await emoji.click();
  await expect(page.locator('app-emoji-popover')).toBeVisible();
});

test('the menu is fetched again by itself', async ({ page, platform }) => {
  const lost = page.waitForEvent('requestfailed', (request) => request.url().includes('chunk-'));
  const letThrough = await loseCodeOf(page, 'app-menu');
  await openSignedIn(page, platform, 'nurse');
  // Without waiting for a failed request, the test could pass although nothing was lost.
  await lost;
  letThrough();
  await expect(page.locator('app-menu')).toBeAttached();
  await page.getByRole('button', { name: 'Menu' }).click();
  await expect(page.getByRole('navigation', { name: 'Menu' })).toBeVisible();
});

test('a start whose session request hangs offers another try', async ({ page, platform }) => {
  await page.clock.install();
  const hanging = platform.faults.hold(ApiEndpoints.getUserSessionDataByToken);
  await openSignedIn(page, platform, 'nurse', '/message-center/messages/active');
  await expect
    .poll(() => platform.received(ApiEndpoints.getUserSessionDataByToken))
    .toHaveLength(1);
  // The request must have arrived before the jump, or the 30 seconds might pass before the app
  // waits for it.
  await page.clock.fastForward(30_000);
  const retry = page.getByRole('button', { name: 'Try again' });
  await expect(retry).toBeVisible();
  hanging.end();
  await retry.click();
  await expect(page.locator('app-thread-row').first()).toBeVisible();
});

test("a chat's address that lacks the chat is told", async ({ page, platform }) => {
  await openSignedIn(page, platform, 'nurse', '/message-center/messages/active/chat');
  await expect(page.getByRole('heading', { name: 'Page not found' })).toBeVisible();
});

test('a start that lost all files but the first can be tried again', async ({ page }) => {
  let isLost = true;
  await page.route('**/chunk-*.js', (route) => (isLost ? route.abort() : route.continue()));
  // With a listener in place, Playwright leaves a dialog open until it is answered. The flag falls
  // first, so that whatever accepting sets off finds the files.
  page.on('dialog', (question) => {
    isLost = false;
    void question.accept();
  });
  await page.goto('/login');
  await expect(page.getByLabel('User name', { exact: true })).toBeVisible();
});

/**
 * Each entry holds the words for the title, the loss and the recovery. In the second, connections
 * are refused before the open ones are ended, or the app could reconnect in between.
 */
const losses: [string, (platform: RunningPlatform) => void, (platform: RunningPlatform) => void][] =
  [
    ['are down for a moment', (platform) => platform.goDown(), (platform) => platform.comeBack()],
    [
      'end the connection and refuse a new one',
      ({ sockets }) => (sockets.refuse(true), sockets.disconnect()),
      ({ sockets }) => sockets.refuse(false),
    ],
  ];
for (const [what, lose, restore] of losses) {
  test(`the app goes on by itself after servers that ${what}`, async ({ page, platform }) => {
    const nurse = platform.account('nurse');
    await openSignedIn(page, platform, 'nurse');
    await platform.sockets.untilJoined(nurse);
    const messages = page.getByRole('button', { name: 'Messages' });
    await expect(messages).toContainText('2 unread');

    lose(platform);
    await expect.poll(() => platform.sockets.refused).toBeGreaterThan(0);
    // Only now has every earlier answer come.
    writeToNurse(platform);
    await expect(page).toHaveURL('/home');
    // The message exists on the platform by now, but the app can't have heard of it, so the count
    // stays at 2 until the servers are back.
    await expect(messages).toContainText('2 unread');

    restore(platform);
    await expect(messages).toContainText('3 unread');
    await platform.sockets.untilJoined(nurse);
  });
}
