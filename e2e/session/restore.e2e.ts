/*
 * Signs a user in against the local platform, then starts the app again or ends its session, and
 * looks at where the user lands. The tests check both sides: the address and controls on the page,
 * and the requests that the platform has received. Most of the trouble is made on the platform, by
 * an expired session, a failed status or an answer held back. When such a step is taken decides
 * what is tested: before the sign-in it meets the first start, after it a later one.
 */
import { askToLookAfter } from '../../local-platform/areas/enrolment/contacts';
import type { RunningPlatform } from '../../local-platform/start';
import { linksIn } from '../../local-platform/world/mailbox';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import { Phone } from '../support/phone';
import { openSignedIn } from '../support/session';
import { giveUserNameHere, passwordField, signIn, userNameField } from '../support/sign-in';
import { expect, test } from '../support/test';

/**
 * Reads the platform's record anew at each call, so a count from before a step can be compared
 * with one from after it.
 */
const sessionCalls = (platform: RunningPlatform) =>
  platform.received(ApiEndpoints.getUserSessionDataByToken);

test('a reload and a new tab bring the user back to the page', async ({ page, platform }) => {
  await signIn(page, platform.account('nurse'));
  await page.getByRole('button', { name: 'Documents' }).click();
  await expect(page).toHaveURL('/document-center');

  // A reload keeps the tab's own sessionStorage, while a new page of the same context shares only
  // cookies and localStorage with it. So these are two different ways back.
  await page.reload();
  const tab = await page.context().newPage();
  await tab.goto('/form-center');
  for (const [place, address] of [
    [page, '/document-center'],
    [tab, '/form-center'],
  ] as const) {
    await expect(place.getByRole('button', { name: 'Menu' })).toBeVisible();
    await expect(place).toHaveURL(address);
  }
  // The password went out once, at signIn. Neither the reload nor the new tab may send it again.
  expect(platform.received(ApiEndpoints.loginApi)).toHaveLength(1);
});

/** One that nobody has ended keeps its address, for the next try. */
const lostSessions: [string, string, (platform: RunningPlatform) => unknown][] = [
  ['ran out', '/login', (platform) => platform.sessions.expire(platform.account('nurse'))],
  [
    'is refused by status',
    '/login',
    ({ faults }) => faults.fail(ApiEndpoints.getUserSessionDataByToken, 401),
  ],
  [
    'cannot be read',
    '/home',
    ({ faults }) => faults.fail(ApiEndpoints.getUserSessionDataByToken, 500),
  ],
  [
    'comes empty',
    '/home',
    ({ faults }) => faults.fail(ApiEndpoints.getUserSessionDataByToken, 200, ''),
  ],
];
// For a 500 or an empty 200 the form shows while the address stays '/home', so each entry brings
// the address to compare with.
for (const [what, address, lose] of lostSessions) {
  test(`a session that ${what} ends at the login page`, async ({ page, platform }) => {
    await openSignedIn(page, platform, 'nurse');
    await expect(page.getByRole('button', { name: 'Menu' })).toBeVisible();
    // Taken once the menu is there, so that the calls of the first start are already in it.
    const before = sessionCalls(platform).length;

    // A new tab has no history that could tell it where the user was.
    const tab = await page.context().newPage();
    // Closed before the session is lost, so this page can neither add to the count nor react to
    // the loss.
    await page.close();
    lose(platform);
    await tab.goto('/home');
    // Page and guard must not send the user to and fro, so the form can be used.
    await giveUserNameHere(tab, platform.account('nurse'));
    await expect(passwordField(tab)).toBeVisible();
    await expect(tab).toHaveURL(address);
    // With 2 calls before, 3 are expected now. A page and guard that kept sending the user round
    // would ask more often.
    expect(sessionCalls(platform)).toHaveLength(before + 1);
  });
}

test('a phone on a slow line is back in its session at the second try', async ({
  page,
  platform,
}) => {
  // Installed before the app is opened, so that its timers follow this clock and the seconds below
  // pass at once.
  await page.clock.install();
  await Phone.hold(page, 'ios');
  const slow = platform.faults.hold(ApiEndpoints.getUserSessionDataByToken);
  await openSignedIn(page, platform, 'nurse');
  // Without this wait the six seconds could be over before the request was even made.
  await slow.hasArrived;
  await page.clock.runFor('00:06');
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect.poll(() => sessionCalls(platform)).toHaveLength(2);
  await page.clock.runFor('00:15');
  slow.end();
  await expect(page.getByRole('button', { name: 'Menu' })).toBeVisible();
});

test('a session that ends while the app is open signs the user out', async ({ page, platform }) => {
  const nurse = platform.account('nurse');
  await openSignedIn(page, platform, 'nurse');
  // The event below goes over the socket, so the nurse has to be joined before it is sent.
  await platform.sockets.untilJoined(nurse);
  platform.sessions.expire(nurse);
  platform.sockets.send(nurse, SocketEvents.formPolling, {});
  await expect(page).toHaveURL('/login');
  await expect(page.getByRole('alert')).toContainText('Your session has ended');
  // The address alone does not prove the sign-out, as a token left in storage would be found by
  // the next start.
  expect(await page.evaluate(() => localStorage.getItem('authToken'))).toBeNull();
});

test("the app's own address leads out of a link that opens nothing else", async ({
  page,
  platform,
}) => {
  const { world } = platform;
  const [nurse, contact] = [platform.account('nurse'), platform.account('caregiver')];
  askToLookAfter(world, nurse, platform.account('patient'), contact);
  // Takes the newest mail, which the request above has caused, and the first link in it.
  const [link] = linksIn(world.mailbox.sent.at(-1)!);
  const request = page.getByText('you are asked to be a contact');
  await page.goto(link);
  await expect(request).toBeVisible();
  await page.goto('/home');
  await expect(page).toHaveURL('/login');
  await expect(userNameField(page)).toBeVisible();
  await expect(page.getByRole('button', { name: 'Try again' })).toHaveCount(0);

  // The same way once more, now with a session: '/home' must lead to the nurse's own menu and not
  // to the form.
  await openSignedIn(page, platform, 'nurse');
  await page.goto(link);
  await expect(request).toBeVisible();
  await page.goto('/home');
  await expect(page.locator('ion-menu .name')).toHaveText('Ann Lee');
});
