/*
 * Plays a phone that starts without a network or passes to another person, and checks that forms,
 * messages and sessions stay with the one they belong to. Ann signs in by password first, and the
 * tests wait until the phone has kept her, since a start without a network rests on that. Then the
 * network, the socket or the session is taken away, and the order of these steps decides when the
 * app can notice. The helpers hold the steps that several tests share; the one that loses the
 * network hands back the function that restores it.
 */
import type { Page } from '@playwright/test';
import { addRoom } from '../../local-platform/areas/messaging/builders';
import type { Person } from '../../local-platform/world/people';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { storageKeys } from '../../src/app/core/constants/storage-keys';
import { writeMessage } from '../chat-room/composer-box';
import { roomPath, rowWith, untilInRoom } from '../chat-room/room-page';
import { closeMessage, untilFramesTakeClicks } from '../support/alerts';
import { button, chooseFromMenu, leavePage } from '../support/controls';
import { loseNetwork } from '../support/network';
import { Phone } from '../support/phone';
import { forgetTabSession, openSignedIn } from '../support/session';
import { signIn, signInHere } from '../support/sign-in';
import { expect, test } from '../support/test';
import { tapRow } from '../form-center/form-page';
import { downloadForm } from '../form-center/lists';

/**
 * Needs the home page to be open. The search is kept to the main region, so the same word
 * elsewhere on the page is not clicked.
 */
async function openOfflineForms(page: Page): Promise<void> {
  await page.getByRole('main').getByText('Forms', { exact: true }).click();
  await page.locator('#offline-forms').click();
}

/** By password, which leaves on the phone what a start without a network needs. */
async function signInAndDownload(page: Page, phone: Phone, person: Person): Promise<void> {
  await signIn(page, person);
  // The phone may still be storing the user when signIn returns. A network lost before that is
  // done would leave the next start with nobody to show.
  await phone.untilUserIsKept();
  await expect(page).toHaveURL('/home');
  await openOfflineForms(page);
  // Waits until the former page is gone, so that downloadForm acts on the list for the phone.
  await expect(page.locator('app-forms')).toBeHidden();
  await downloadForm(page, 'Home visit note', 'Maria Santos');
  await expect(page).toHaveURL('/form-center/offline-forms');
}

/** Returns what gives the network back. */
async function startWithoutNetwork(page: Page): Promise<() => Promise<void>> {
  // The network goes before the page is loaded, so the start itself has to cope without it and
  // lands on the forms on the phone, not on '/home'.
  const regainNetwork = await loseNetwork(page);
  await page.goto('/');
  await expect(page).toHaveURL('/form-center/offline-forms');
  return regainNetwork;
}

/**
 * Polls until the app has removed its token. The address would be no sign, since a user over a
 * form on the phone may stay where they are. The key is passed as an argument because the inner
 * function runs in the page, where storageKeys is not defined.
 */
async function untilSessionEnded(page: Page): Promise<void> {
  const token = () => page.evaluate((key) => localStorage.getItem(key), storageKeys.authToken);
  await expect.poll(token).toBeNull();
}

/**
 * Replaces the plugin's method from here on, so that each later try fails like one the user has
 * cancelled. Call it before the app needs the finger, or the user may be signed in again and the
 * login page does not show.
 */
function refuseFinger(phone: Phone): void {
  phone.plugins['NativeBiometric']['getSecureData'] = () => Promise.reject(new Error('Cancelled'));
}

/**
 * Needs a form open in the '#view-form' frame and ends outside it. The message is closed before
 * the way back is taken.
 */
async function saveOnPhone(page: Page): Promise<void> {
  await untilFramesTakeClicks(page);
  await button(page.frameLocator('#view-form'), 'Save').click();
  await closeMessage(page, 'Saved on your phone.');
  await leavePage(page, () => page.locator('app-view-offline-form #footer-back').click());
}

// Nobody signs out before the phone is handed on: the app was closed, or has lost the network.

test('what is filled in without a network goes out as from who filled it in', async ({
  page,
  platform,
}) => {
  // Triples the time limit, as two sign-ins, a download and a sync follow each other here.
  test.slow();
  const [ann, tom] = [platform.account('nurse'), platform.account('scheduler')];
  const phone = await Phone.hold(page, 'ios');
  await signInAndDownload(page, phone, ann);
  // He has not signed in by password, so the phone still waits for her finger.
  await forgetTabSession(page);
  await openSignedIn(page, platform, 'scheduler');
  await platform.sockets.untilJoined(tom);

  // At this point the online session is Tom's, while the user kept on the phone is Ann. What is
  // filled in from here on must count as hers.
  const regainNetwork = await startWithoutNetwork(page);
  await tapRow(page, 'Home visit note');
  const form = page.frameLocator('#view-form');
  await form.getByLabel('Blood pressure').fill('120/80');
  await saveOnPhone(page);
  await regainNetwork();
  await button(page, 'Sync').click();

  // Only now can the server know her, which is no failure. After her finger the sync goes on.
  await platform.sockets.untilJoined(ann);
  // Ann's join alone is not enough: a connection left over from Tom would still tie this phone to
  // him.
  expect(platform.sockets.devicesOf(tom)).toEqual([]);
  await expect(page.getByRole('button', { name: 'Go to drafts' })).toBeVisible();
  await expect(page.getByText('Something went wrong')).toHaveCount(0);
  // The sender is Ann although Tom was the last to be online. The single request below shows that
  // nothing was tried under his name first, and that nothing was sent twice.
  expect(platform.world.forms.at(-1)).toMatchObject({ senderId: ann.id, state: 'draft' });
  expect(platform.received(ApiEndpoints.syncOfflineForm)).toHaveLength(1);
});

test('what was written before and without a network outlasts the stored session', async ({
  page,
  platform,
}) => {
  test.slow();
  const ann = platform.account('nurse');
  const room = addRoom(platform.world);
  const phone = await Phone.hold(page, 'ios');
  await signInAndDownload(page, phone, ann);
  await page.goto(roomPath(room));
  await untilInRoom(platform, 'nurse', room);
  // New connections are refused before the present one is cut. The other way round, the app could
  // connect again in between and send the message after all.
  platform.sockets.refuse(true);
  platform.sockets.disconnect();
  await writeMessage(page, 'Hello');
  await expect(rowWith(page, 'Hello')).toContainText('Sending');

  const regainNetwork = await startWithoutNetwork(page);
  await tapRow(page, 'Home visit note');
  const form = page.frameLocator('#view-form');
  await form.getByLabel('Blood pressure').fill('120/80');
  // The session ends while the phone has no network, so the app can learn of it only afterwards.
  // Sockets are allowed again before the network returns, so that they are not what stops it.
  platform.sessions.expire(ann);
  platform.sockets.refuse(false);
  await regainNetwork();
  await untilSessionEnded(page);
  // Saved only after the token is gone, which shows that keeping a form on the phone needs no
  // session.
  await saveOnPhone(page);

  // Her finger signs her in on the way, and what is not sent comes first.
  await chooseFromMenu(page, 'Home');
  await expect(page.getByText('Some answers are on this phone only.')).toBeVisible();
  // Looks into the platform's room and not at the page. A message sent twice would give two
  // entries and fail.
  await expect.poll(() => room.messages.map(({ text }) => text)).toEqual(['Hello']);
  await button(page, 'Sync').click();
  await expect(page.getByRole('button', { name: 'Go to drafts' })).toBeVisible();
});

test('a session that ends over a form takes nothing that was typed', async ({ page, platform }) => {
  const ann = platform.account('nurse');
  const phone = await Phone.hold(page, 'ios');
  await signInAndDownload(page, phone, ann);
  await tapRow(page, 'Home visit note');
  const notes = page.frameLocator('#view-form').getByLabel('Notes');
  // A page may hand its values over only when it is asked.
  await notes.evaluate(() => Object.assign(window, { setTimeout: () => 0 }));
  // Timers set in the form's window do nothing now, so a delayed hand-over cannot save the text.
  // It survives only if the app asks for it in time.
  await notes.pressSequentially('Calm');
  platform.sessions.expire(ann);
  // Cut after the expiry, so that the app comes back to a session that is no longer good.
  platform.sockets.disconnect();

  await expect(page.getByText('Some answers are on this phone only.')).toBeVisible();
  // The locator is looked up again at each use, so the check below reads the field of the newly
  // opened form.
  await tapRow(page, 'Home visit note');
  await expect(notes).toHaveValue('Calm');
});

test('who went online after a start without a network is told when the session ends', async ({
  page,
  platform,
}) => {
  const ann = platform.account('nurse');
  const phone = await Phone.hold(page, 'ios');
  await signIn(page, ann);
  await phone.untilUserIsKept();
  const regainNetwork = await startWithoutNetwork(page);
  await regainNetwork();
  await chooseFromMenu(page, 'Home');
  await expect(page).toHaveURL('/home');
  // Ann has to be fully online before the session ends. In the next test it ends while she is
  // still over the forms on the phone.
  await platform.sockets.untilJoined(ann);

  refuseFinger(phone);
  platform.sessions.expire(ann);
  platform.sockets.disconnect();
  await expect(page).toHaveURL('/login');
  await expect(page.getByText('Your session has ended. Please sign in again.')).toBeVisible();
});

test('a session that ended over the forms on the phone is told after a new start too', async ({
  page,
  platform,
}) => {
  const ann = platform.account('nurse');
  const phone = await Phone.hold(page, 'ios');
  await signIn(page, ann);
  await phone.untilUserIsKept();
  const regainNetwork = await startWithoutNetwork(page);
  refuseFinger(phone);
  platform.sessions.expire(ann);
  await regainNetwork();
  platform.sockets.disconnect();
  // The reload has to wait for this, or the new start would itself be the one to find the session
  // ended, and nothing would have to be remembered.
  await untilSessionEnded(page);

  // Phones close apps that wait in the background, and load their page again.
  await page.reload();
  await expect(page).toHaveURL('/login');
  await expect(page.getByText('Your session has ended. Please sign in again.')).toBeVisible();
});

test('who signs in after a day without a network has a connection of their own', async ({
  page,
  platform,
}) => {
  const [ann, tom] = [platform.account('nurse'), platform.account('scheduler')];
  const phone = await Phone.hold(page, 'ios');
  await signIn(page, ann);
  await phone.untilUserIsKept();
  const regainNetwork = await startWithoutNetwork(page);
  refuseFinger(phone);
  // The home page needs a session. With no network and the finger refused, the way there ends at
  // the login page.
  await chooseFromMenu(page, 'Home');
  await expect(page).toHaveURL('/login');
  await regainNetwork();
  // Once the network is back, Ann's connection joins although the login page is showing. This is
  // the one that must not outlive Tom's sign-in.
  await platform.sockets.untilJoined(ann);

  await signInHere(page, tom);
  await expect(page).toHaveURL('/home');
  await platform.sockets.untilJoined(tom);
  // Polled, since the platform may notice the end of Ann's connection later than Tom's join.
  await expect.poll(() => platform.sockets.devicesOf(ann)).toEqual([]);
});
