/*
 * Follows phone users whose app is paused or closed long enough for the session to end, and checks
 * what becomes of unsent messages, drafts, files and forms, and who gets to see them. The
 * simulated clock is installed before the app starts, and the phone's plugins are plain objects
 * whose functions the tests swap to decline the finger, delay it or slow the database. Where the
 * finger isn't declined, the app signs the user in again by itself, so a test that needs the login
 * page declines it beforehand.
 */
import type { Page } from '@playwright/test';
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { attachFiles, messageBox, tapSend, writeMessage } from '../chat-room/composer-box';
import { roomPath, rowWith, untilInRoom } from '../chat-room/room-page';
import { tapRow } from '../form-center/form-page';
import { downloadForm } from '../form-center/lists';
import { answerAlert, untilFramesTakeClicks } from '../support/alerts';
import { button } from '../support/controls';
import { Phone } from '../support/phone';
import { realInAppBrowser } from '../support/phone-browser';
import { signIn, signInHere, signOut } from '../support/sign-in';
import { expect, test } from '../support/test';
import { storedFiles, webStorage } from '../whole/leftovers';

/** Longer than a session may idle. */
async function carryInPocket(page: Page, phone: Phone): Promise<void> {
  // Paused first and resumed last, so that the 16 minutes pass in the background. The jump fires
  // due timers at most once, as on a device that slept.
  await phone.pause();
  await page.clock.fastForward('16:00');
  await phone.resume();
}

/** Whose finger it is, the phone can't tell: colleagues decline. */
function holdFinger(phone: Phone, isThere: boolean): void {
  // Only keys that start with "password:" are reported as not saved; for others the answer stays
  // yes.
  phone.plugins['NativeBiometric']['isDataSaved'] = ({ key }: { key: string }) => ({
    isSaved: isThere || !key.startsWith('password:'),
  });
}

/** Without an answer, the login page gives way to the forms on the phone some seconds after the finger. */
async function beforeFinger(phone: Phone, act: () => Promise<unknown>): Promise<void> {
  const keychain = phone.plugins['NativeBiometric'];
  const { getSecureData } = keychain;
  let touch = () => {};
  const touched = new Promise<void>((resolve) => (touch = resolve));
  // Reads of the keychain wait until act has finished. The plain function is put back before the
  // release, so later reads don't wait, and the held ones are answered with their own arguments.
  keychain['getSecureData'] = (...asked) => touched.then(() => getSecureData(...asked));
  await act();
  keychain['getSecureData'] = getSecureData;
  touch();
}

for (const system of ['ios', 'android'] as const) {
  test(`${system}: a session that ends in the pocket loses no word, and shows none to others`, async ({
    page,
    platform,
  }) => {
    test.slow();
    const [ann, tom] = [platform.account('nurse'), platform.account('scheduler')];
    const room = addRoom(platform.world);
    await page.clock.install();
    const phone = await Phone.hold(page, system);
    await signIn(page, ann);
    await phone.untilUserIsKept();
    await page.goto(roomPath(room));
    await untilInRoom(platform, 'nurse', room);
    // Refused connections keep the message at Sending, so that the pocket finds a file, an unsent
    // message and a begun one at once.
    platform.sockets.refuse(true);
    platform.sockets.disconnect();
    await attachFiles(page, 'Wound.png');
    await writeMessage(page, 'Zebrafinch sent');
    await expect(rowWith(page, 'Zebrafinch sent')).toContainText('Sending');
    await messageBox(page).fill('Zebrafinch begun');

    holdFinger(phone, false);
    await carryInPocket(page, phone);
    await expect(page).toHaveURL('/login');
    await expect(page.getByRole('alert')).toHaveText(/wasn't used for a while\.$/);
    await signInHere(page, tom);
    await expect(page).toHaveURL('/home');
    // The colleague is signed in on the same phone now. Neither the words nor the file's name may
    // be left in web storage, nor a file in the store.
    expect(JSON.stringify(await webStorage(page))).not.toMatch(/Zebrafinch|Wound/);
    expect(await storedFiles(page)).toBe(0);
    await signOut(page);
    await expect(page).toHaveURL('/login');

    platform.sockets.refuse(false);
    await signInHere(page, ann);
    await expect(page).toHaveURL('/home');
    // One message is expected, with the file before the text, so a resend that doubled or split
    // them would fail. The s flag lets the dots span line breaks.
    await expect
      .poll(() => room.messages.map(({ text }) => text))
      .toEqual([expect.stringMatching(/Wound\.png.*Zebrafinch sent/s)]);
    await page.goto(roomPath(room));
    await expect(messageBox(page)).toHaveText('Zebrafinch begun');
  });
}

test('words that a slow phone brings back after the sign-in are in the open chat, and sent', async ({
  page,
  platform,
}) => {
  const ann = platform.account('nurse');
  const room = addRoom(platform.world);
  await page.clock.install();
  const phone = await Phone.hold(page, 'android');
  await signIn(page, ann);
  await phone.untilUserIsKept();
  await page.goto(roomPath(room));
  await untilInRoom(platform, 'nurse', room);
  platform.sockets.refuse(true);
  platform.sockets.disconnect();
  await writeMessage(page, 'Sent');
  await messageBox(page).fill('Begun');
  holdFinger(phone, false);
  await carryInPocket(page, phone);
  await expect(page).toHaveURL('/login');
  await expect.poll(() => webStorage(page).then(JSON.stringify)).not.toMatch(/Begun/);

  const database = phone.plugins['CapacitorSQLite'];
  const { query } = database;
  let answer = () => {};
  const answered = new Promise<void>((resolve) => (answer = resolve));
  // Database answers are held from here until answer() is called, so the sign-in and the chat come
  // first and the kept words arrive late.
  database['query'] = (...asked) => answered.then(() => query(...asked));
  platform.sockets.refuse(false);
  const chat = { state: 'group-chat', stateParams: { targetID: String(room.id) } };
  // Tapped before the sign-in, so that the sign-in leads into the room while the database still
  // hangs.
  await phone.tapNotification({ 'user-data': { pushDeepLink: chat } });
  await signInHere(page, ann);
  await untilInRoom(platform, 'nurse', room);
  await expect(messageBox(page)).toHaveText('');
  const connections = platform.sockets.rooms.clientsIn(room.id).map(({ id }) => id);
  answer();
  await expect(messageBox(page)).toHaveText('Begun');
  await tapSend(page);
  await expect.poll(() => room.messages.map(({ text }) => text)).toEqual(['Sent', 'Begun']);
  // On a new one, an open form would never hear that it was submitted.
  expect(platform.sockets.rooms.clientsIn(room.id).map(({ id }) => id)).toEqual(connections);
});

test('a form in the pocket is a draft when its page runs again, which is told', async ({
  page,
  platform,
}) => {
  const { InAppBrowser, openedBy } = realInAppBrowser(page);
  await page.clock.install();
  const phone = await Phone.hold(page, 'android', { InAppBrowser });
  await signIn(page, platform.account('nurse'));
  await phone.untilUserIsKept();
  await page.goto('/form-center/draft-forms');
  const form = await openedBy(() => tapRow(page, 'Catheter site assessment'));
  await form.getByLabel('Notes').fill('Dry');
  await expect.poll(() => form.evaluate(() => localStorage.getItem('sessionClear'))).toBe('false');

  await carryInPocket(page, phone);
  const draft = platform.world.forms.find(({ id }) => id === 2002)!;
  // The answer is read from the platform's own record, which shows that the draft reached the
  // server and not just the page.
  await expect.poll(() => draft.answers['element_2']).toBe('Dry');
  // Her finger has covered the login page.
  await expect(page).toHaveURL('/home');
  await expect(page.getByRole('alertdialog')).toContainText('Your form is saved as a draft.');
  await answerAlert(page, 'Close');
});

test('a cellar that passes for a network opens the forms on the phone', async ({
  page,
  platform,
}) => {
  test.slow();
  const ann = platform.account('nurse');
  await page.clock.install();
  const phone = await Phone.hold(page, 'ios');
  await signIn(page, ann);
  await phone.untilUserIsKept();
  await page.getByRole('main').getByText('Forms', { exact: true }).click();
  await page.locator('#offline-forms').click();
  await downloadForm(page, 'Home visit note', 'Maria Santos');

  // Nothing refuses the app's calls. They just hang.
  const own = new URL(page.url()).host;
  const isServer = (url: URL) => url.host !== own;
  // The handler neither continues, fulfils nor aborts, which leaves a request pending. Calls to
  // the app's own host still pass, so its pages load.
  await page.route(isServer, () => undefined);
  await beforeFinger(phone, async () => {
    await page.goto('/');
    // Six seconds without an answer bring the button. The finger is held back that long, or the
    // page could already have moved on.
    await page.clock.runFor('00:06');
    await expect(page.getByRole('button', { name: 'Try again' })).toBeVisible();
  });
  await page.clock.runFor('00:05');
  await tapRow(page, 'Home visit note');
  const notes = page.frameLocator('#view-form').getByLabel('Notes');
  await untilFramesTakeClicks(page);
  await notes.pressSequentially('Calm');
  await beforeFinger(phone, async () => {
    await carryInPocket(page, phone);
    await expect(page).toHaveURL('/login');
  });
  await page.clock.runFor('00:05');
  await tapRow(page, 'Home visit note');
  // The words typed before the pocket survived it, though no server could take them.
  await expect(notes).toHaveValue('Calm');

  // A sync needs a sign-in, which ends here again, once.
  await page.locator('app-view-offline-form #footer-back').click();
  await beforeFinger(phone, async () => {
    await button(page, 'Sync').click();
    await expect(page).toHaveURL('/login');
  });
  await page.clock.runFor('00:05');
  await tapRow(page, 'Home visit note');
  await expect(notes).toHaveValue('Calm');

  await page.unrouteAll({ behavior: 'ignoreErrors' });
  // Nothing hangs now, so after this pocket the finger leads to a full sign-in and the sync begun
  // before can finish.
  await carryInPocket(page, phone);
  // With a server, the sign-in ends where the sync was, which goes on.
  await expect(page.getByRole('alertdialog')).toContainText('Form synced');
  await platform.sockets.untilJoined(ann);
});

test('an app that was closed for a day asks for the finger', async ({ page, platform }) => {
  await page.clock.install();
  const phone = await Phone.hold(page, 'android');
  await signIn(page, platform.account('nurse'));
  await phone.untilUserIsKept();
  await page.goto('about:blank');
  // Sets the clock 26 hours ahead without firing timers, while no page of the app is open to
  // notice.
  await page.clock.setSystemTime(Date.now() + 26 * 60 * 60 * 1000);
  // With the finger declined, the start stays on the login page instead of signing her in.
  holdFinger(phone, false);
  await page.goto('/');
  await expect(page).toHaveURL('/login');
  await expect(page.getByRole('alert')).toHaveText(/wasn't used for a while\.$/);
});
