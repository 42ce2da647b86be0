/*
 * Checks that the login page holds nothing of the nurse once her session has ended, by expiry or
 * by her own sign-out. Both tests fill a session with the help of the session steps, end it while
 * an inbox request is still held back, and then call expectNothingLeft, which looks at timers,
 * object URLs, web storage, stored files and memory. The first goes on to sign in a second user in
 * the same page. The second runs on an Android phone and also reads the tables of its database.
 */
import type { Page } from '@playwright/test';
import type { RunningPlatform } from '../../local-platform/start';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { attachFiles, messageBox, writeMessage } from '../chat-room/composer-box';
import { rowWith } from '../chat-room/room-page';
import { downloadForm, formRows } from '../form-center/lists';
import { Phone } from '../support/phone';
import { filesIn } from '../support/phone-files';
import { closeMessage } from '../support/alerts';
import { leadTo } from '../support/controls';
import { signIn, signInHere, signOut, userNameField } from '../support/sign-in';
import { expect } from '../support/test';
import { chatOf, liveDevices, startCall, test } from '../video-call/callers';
import { textsInMemory } from './heap';
import {
  lastingListeners,
  stillRunning,
  storedFiles,
  watchWhatRuns,
  webStorage,
} from './leftovers';
import * as steps from './session-steps';

// A trace keeps a copy of all that was on the page, in the page's own memory.
test.use({ trace: 'off' });

/** The device's own, and what the login page writes for itself. */
const keptKeys = /^(deviceID|deviceInfo|organization|routeHistory|historyStamp|touchId\w+)$/;

/** The controls kit adds these once, with its first overlay. */
const kitListeners = /^document (focus|ionBackButton) /;

/** Whatever tells of the clinic's people, of what the nurse typed, or of her session. */
function secretsOf(platform: RunningPlatform): RegExp {
  // Short names are also parts of the app's own words.
  const names = platform.world.people.map(({ lastName }) => lastName).filter((it) => it.length > 5);
  // Password and tokens are read when this is called, so an expression made before a later sign-in
  // would not know the newer token. A six-letter name such as Santos counts, one of five letters
  // does not.
  const { password } = platform.account('nurse');
  return new RegExp([...names, steps.typed, password, ...platform.sessions.tokens].join('|'));
}

/**
 * Gives the promise of a request still to come, so call it before the step that causes the
 * request. Called afterwards, it could miss a quick request and wait until the test times out.
 */
const inboxRequest = (page: Page) =>
  page.waitForRequest((request) => request.url().includes(ApiEndpoints.fetchMessages));

/**
 * Holds for a page that is on its way to the login page. What may take a moment to clear is
 * polled, while web storage and memory are read once, after the page has settled and its timers
 * have stopped.
 */
async function expectNothingLeft(page: Page, platform: RunningPlatform): Promise<void> {
  const secrets = secretsOf(platform);
  await expect(userNameField(page)).toBeVisible();
  await steps.untilSettled(page);
  await expect(page).toHaveTitle('Sign in – Vorabel');
  await expect.poll(() => stillRunning(page)).toEqual({ objectUrls: [], timers: [] });
  const stored = await webStorage(page);
  // A key that is not on the list shows up by its name in the failure: deviceID is filtered out,
  // drafts would remain.
  expect(Object.keys(stored).filter((key) => !keptKeys.test(key))).toEqual([]);
  // This covers the values under the kept keys too, so a patient's name within routeHistory would
  // fail here.
  expect(JSON.stringify(stored)).not.toMatch(secrets);
  await expect.poll(() => storedFiles(page)).toBe(0);
  expect(await textsInMemory(page, secrets)).toEqual([]);
}

test('a session that touched every area expires in a call, and leaves nothing', async ({
  newDevice,
  platform,
}) => {
  test.slow();
  const [nurse, scheduler] = [platform.account('nurse'), platform.account('scheduler')];
  // One session has to open the pages of both roles. The Set drops the privileges that both
  // accounts have, and the change comes before the sign-in so that the session starts with it.
  nurse.privileges = [...new Set([...nurse.privileges, ...scheduler.privileges])];
  const chat = chatOf(platform, 'nurse', 'patient');
  const page = await newDevice();
  // An init script runs before the page's own scripts, so it is in place when the app starts its
  // first timer.
  await page.addInitScript(watchWhatRuns);
  await signIn(page, nurse);
  await expect(page.getByText('Welcome, Ann')).toBeVisible();
  await platform.sockets.untilJoined(nurse);
  // What shows messages comes in an idle moment or with the first one, and listens from then on.
  await page.evaluate(() => dispatchEvent(new Event('online')));
  await closeMessage(page, 'back online');
  // So do the drafts, with the first chat.
  await steps.goTo(page, chat, 'app-message-text');
  await steps.goTo(page, '/home', 'app-home');
  // The baseline for the comparison at the end. Taken any earlier, it would lack the listeners of
  // the parts that load late, and those would then count as left over.
  const listenersAtHome = await lastingListeners(page);

  await steps.giveUpInput(page);
  await steps.writeMessages(page);
  await steps.openFormAndDocument(page);
  await steps.planVisit(page);
  await steps.addAvailability(page);
  // The key of the history entry with the nurse's open availability form. The next user goes back
  // to this very entry at the end of the test.
  const herForm = await page.evaluate(() => navigation.currentEntry!.key);
  await steps.invitePatient(page);
  await steps.askSupport(page);
  await steps.readPatientsDocument(page);
  await expect(page.locator('app-advanced-viewer canvas')).toBeVisible();
  await page.keyboard.press('Escape');
  await steps.goTo(page, chat, 'app-message-text');
  // The failed upload leaves a message marked as not sent, with one stored file. That makes the
  // later count of 0 mean that a file was removed, not that there never was one.
  const outage = platform.faults.fail(ApiEndpoints.messageFileUpload, 500);
  await attachFiles(page, `${steps.typed}.png`);
  await writeMessage(page, steps.typed);
  await expect(rowWith(page, steps.typed)).toContainText('Not sent');
  await expect.poll(() => storedFiles(page)).toBe(1);
  outage.end();
  await messageBox(page).fill(steps.typed);
  await attachFiles(page, `${steps.typed}.png`);
  await startCall(page);
  await expect.poll(() => liveDevices(page)).not.toEqual([]);
  // Shows that object URLs are in use now. Without this, the empty list at the end could pass on a
  // session that never had one.
  expect((await stillRunning(page)).objectUrls).not.toEqual([]);

  // The request is on its way before the session expires, and gets its answer only after that. The
  // call must still be running in between, so that it is the expiry that ends it.
  const refusal = platform.faults.hold(ApiEndpoints.fetchMessages);
  const asked = inboxRequest(page);
  await leadTo(page, '/message-center/messages/archived');
  await asked;
  expect(await liveDevices(page)).not.toEqual([]);
  platform.sessions.expire(nurse);
  refusal.end();
  await expectNothingLeft(page, platform);
  expect(await liveDevices(page)).toEqual([]);
  const isNew = (one: string) => !listenersAtHome.includes(one) && !kitListeners.test(one);
  expect((await lastingListeners(page)).filter(isNew)).toEqual([]);

  await signInHere(page, scheduler);
  await expect(page.getByText('Welcome, Tom')).toBeVisible();
  // The scheduler steps back into the history that the nurse left, and must end on the manage
  // page. The void keeps evaluate from returning the navigation's result, which is made of
  // promises.
  await page.evaluate((key) => void navigation.traverseTo(key), herForm);
  await expect(page).toHaveURL('/schedule-center/manage');
});

test('a phone keeps forms and unsent words encrypted, and nothing of a late answer', async ({
  page,
  platform,
}) => {
  test.slow();
  // Biometry is off, since it would sign the nurse in again at once.
  const phone = await Phone.hold(page, 'android', {
    NativeBiometric: { isDataSaved: () => ({ isSaved: false }) },
  });
  // Asks the phone's plugin directly, past the page, and gives the answer as text so that one
  // expression can search all of it.
  const ask = (plugin: string, method: string, options: object) =>
    JSON.stringify(phone.plugins[plugin][method](options as never, phone));
  const viewedFiles = () => filesIn(phone, 'CACHE').join();
  await page.addInitScript(watchWhatRuns);
  await signIn(page, platform.account('nurse'));
  await expect(page.getByText('Welcome, Ann')).toBeVisible();

  await steps.readPatientsDocument(page);
  await expect.poll(viewedFiles).toContain('.pdf');
  await steps.goTo(page, '/form-center/offline-forms', 'app-form-types');
  await downloadForm(page, 'Home visit note', 'Maria Santos');
  await expect(formRows(page)).toContainText(['Santos']);
  await steps.findPatient(page);
  // Or a search that finds nothing anywhere would pass.
  expect(await textsInMemory(page, /Whitehead/)).not.toEqual([]);

  // While the server has not heard of the sign-out, it still answers with the nurse's chats.
  const slow = [ApiEndpoints.fetchMessages, ApiEndpoints.logout].map((one) =>
    platform.faults.hold(one),
  );
  // Dropping the sockets makes the app ask for its inbox again. That answer is held until the
  // login page shows, then let through and awaited while the logout is still held, so it reaches a
  // page that has already signed out.
  const asked = inboxRequest(page);
  platform.sockets.drop();
  const lateRequest = await asked;
  await steps.untilSettled(page);
  await signOut(page);
  await expect(page).toHaveURL('/login');
  slow[0].end();
  await lateRequest.response();
  slow[1].end();

  await expectNothingLeft(page, platform);
  await expect.poll(viewedFiles).not.toContain('.pdf');

  // She would have lost these by her own sign-out.
  await signInHere(page, platform.account('nurse'));
  await expect(page.getByText('Welcome, Ann')).toBeVisible();
  await steps.goTo(page, chatOf(platform, 'nurse', 'patient'), 'app-message-text');
  await messageBox(page).fill(steps.typed);
  platform.sessions.expire(platform.account('nurse'));
  platform.sockets.disconnect();
  // Polled here because expectNothingLeft reads web storage only once, and drafts is not among the
  // kept keys.
  await expect.poll(async () => Object.keys(await webStorage(page))).not.toContain('drafts');
  await expectNothingLeft(page, platform);

  const [{ database }] = phone.asked<{ database: string }>('CapacitorSQLite', 'run');
  // Tables joined by commas give rows only if each of them has at least one. A column name in the
  // answer therefore shows that none of the three is empty, and that the search for secrets has
  // something to look at.
  const statement = 'SELECT * FROM offline_forms, offline_user_data, unsent_words';
  const rows = ask('CapacitorSQLite', 'query', { database, statement, values: [] });
  expect(rows).toContain('form_template_data');
  expect(rows).not.toMatch(secretsOf(platform));
});
