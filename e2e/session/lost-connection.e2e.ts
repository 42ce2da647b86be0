import { addMessage } from '../../local-platform/areas/messaging/messages';
import type { RunningPlatform } from '../../local-platform/start';
import { openSignedIn } from '../support/session';
import { giveUserName, passwordField } from '../support/sign-in';
import { expect, test } from '../support/test';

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

  // The message itself has to be fetched while there is a network.
  await page.waitForFunction(() => customElements.get('ion-toast'));
  await context.setOffline(true);
  platform.sockets.drop();
  await expect(page.getByText("You're offline.")).toBeVisible();
  writeToNurse(platform);

  await context.setOffline(false);
  await expect(page.getByText("You're back online.")).toBeVisible();
  await expect(messages).toContainText('3 unread');
});

test('a start without a network goes on when it is back', async ({ page, platform }) => {
  await page.addInitScript(() =>
    Object.defineProperty(navigator, 'onLine', { get: () => sessionStorage.getItem('on') === '1' }),
  );
  await openSignedIn(page, platform, 'nurse');
  await expect(page).toHaveURL('/login');
  await expect(page.getByText("You're offline. We'll reconnect")).toBeVisible();

  await page.evaluate(() => {
    sessionStorage.setItem('on', '1');
    dispatchEvent(new Event('online'));
  });
  await expect(page.getByText('Welcome, Ann')).toBeVisible();
});

test('a page whose files are lost on the way opens all the same', async ({ page, platform }) => {
  const nurse = platform.account('nurse');
  await giveUserName(page, nurse);
  let isLost = true;
  await page.route('**/chunk-*.js', (route) => (isLost ? route.abort() : route.continue()));
  page.on('request', (request) => {
    if (request.isNavigationRequest()) isLost = false;
  });
  await passwordField(page).fill(nurse.password);
  await page.keyboard.press('Enter');
  await expect(page.getByText('Welcome, Ann')).toBeVisible();
  expect(isLost).toBe(false);
});

for (const [what, address, mark, opened] of [
  ['its page', '/forgot-password', 'FORGOT_PASSWORD_INTRO', 'User name'],
  ['what a mistyped link opens', '/appless-massage?id=1', 'TITLES.NOT_FOUND', 'Page not found'],
]) {
  test(`a start that lost ${what} on the way can be tried again`, async ({ page }) => {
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

test('a start that lost all files but the first can be tried again', async ({ page }) => {
  let isLost = true;
  await page.route('**/chunk-*.js', (route) => (isLost ? route.abort() : route.continue()));
  page.on('dialog', (question) => {
    isLost = false;
    void question.accept();
  });
  await page.goto('/login');
  await expect(page.getByLabel('User name', { exact: true })).toBeVisible();
});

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
    writeToNurse(platform);
    await expect.poll(() => platform.sockets.refused).toBeGreaterThan(0);
    await expect(page).toHaveURL('/home');
    await expect(messages).toContainText('2 unread');

    restore(platform);
    await expect(messages).toContainText('3 unread');
    await platform.sockets.untilJoined(nurse);
  });
}
