/*
 * Opens the app in two tabs and checks what one does to the other: work in one keeps both signed
 * in, a sign-out in one reaches both, and unsaved text in one is asked about in the other. The
 * tabs are pages of one context, since separate contexts share no storage. The tests look at both
 * ends, the question in the tab that signs out and the message in the one that is signed out with
 * it.
 */
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { enterRoom, roomPath } from '../chat-room/room-page';
import { answerAlert } from '../support/alerts';
import { button } from '../support/controls';
import { openSignedIn } from '../support/session';
import { signOut } from '../support/sign-in';
import { expect, test } from '../support/test';

test('a user who works in one tab stays signed in, and signs out in all', async ({
  context,
  page: idle,
  platform,
}) => {
  platform.world.tenant.config[ConfigKeys.sessionTimeout] = '5';
  // Installed on the context before the app is opened, so that one clock drives both tabs.
  await context.clock.install();
  await openSignedIn(idle, platform, 'nurse');
  await expect(idle.getByRole('button', { name: 'Menu' })).toBeVisible();
  const busy = await context.newPage();
  await busy.goto('/home');
  await expect(busy.getByRole('button', { name: 'Menu' })).toBeVisible();

  // Eight minutes pass, with a mouse move in the busy tab after each and no input in the idle one.
  // The height goes from 100 to 107, so that the pointer really moves each time.
  for (let minute = 0; minute < 8; minute++) {
    await context.clock.runFor('01:00');
    await busy.mouse.move(100, 100 + minute);
  }
  await expect(idle).toHaveURL('/home');
  await expect(idle.getByText('Are you still there?')).toBeHidden();
  expect(platform.received(ApiEndpoints.logout)).toHaveLength(0);

  await signOut(busy);
  await context.clock.runFor(1000);
  for (const tab of [busy, idle]) await expect(tab).toHaveURL('/login');
  await expect(idle.getByRole('alert')).toContainText('You signed out in another tab.');
  // The reason is told only where the sign-out came from elsewhere.
  await expect(busy.getByRole('alert')).toHaveCount(0);
});

test('signing out asks for what another tab holds, and tells there what was lost', async ({
  context,
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'nurse', '/message-center/send-bulk-messages');
  await page.getByLabel('Message', { exact: true }).fill('The office is closed on Monday.');
  // A tab joins once all is there by which it answers the others.
  await platform.sockets.untilJoined(platform.account('nurse'));
  const other = await context.newPage();
  await other.goto(roomPath(addRoom(platform.world)));
  // Both tabs now hold something unsaved, and the question must speak of both.
  await other.locator('#message-textarea').fill('Dear Maria');
  await signOut(other);
  // What was begun may be long, so nothing is told below it.
  await expect(other.locator('ion-alert')).toContainText(/in another tab.*Dear Maria/s);
  await answerAlert(other, 'Sign out');
  await expect(other).toHaveURL('/login');
  await expect(page).toHaveURL('/login');
  await expect(page.getByRole('alert')).toContainText('could not be saved');
});

test('signing out asks once about a message that was begun in another tab', async ({
  context,
  page,
  platform,
}) => {
  await enterRoom(page, platform, 'nurse', addRoom(platform.world));
  await page.locator('#message-textarea').pressSequentially('Dear Maria');
  const other = await context.newPage();
  await other.goto('/home');
  await expect(button(other, /^Menu/)).toBeVisible();
  await signOut(other);
  // Matched from the first character to the last, so the draft may be named only once, although
  // both the stored text and the first tab could report it.
  await expect(other.locator('ion-alert .alert-message')).toHaveText(
    /^You have begun a message\. Signing out deletes it\.\s*Dear Maria$/,
  );
  await answerAlert(other, 'Sign out');
  await expect(page.getByRole('alert')).toContainText('could not be saved');
});
