/*
 * Follows forms that are kept on the phone: downloading them, filling them without a network,
 * syncing and deleting them. The tests hold a simulated phone before they sign in, then compare
 * what the page shows with what was written to the phone's database and what reached the platform.
 * Faults are put in place before the tap that should meet them and lifted before the retry. The
 * first test is one long journey in which each stage builds on what the previous one stored.
 */
import { switchOn } from '../../local-platform/world/settings';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage, untilFramesTakeClicks } from '../support/alerts';
import { button, goOnWithout } from '../support/controls';
import { loseNetwork } from '../support/network';
import { Phone } from '../support/phone';
import { realInAppBrowser } from '../support/phone-browser';
import { signIn } from '../support/sign-in';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';
import { openWorklist, sign, submitInApp, tapRow } from './form-page';
import { chooserButton, downloadForm, formRows, rowAction, tapForm } from './lists';

test('a form is downloaded, filled after a start without a network, synced and finished', async ({
  page,
  platform,
}) => {
  test.slow();
  const { InAppBrowser, openedBy } = realInAppBrowser(page);
  const phone = await Phone.hold(page, 'ios', { InAppBrowser });
  // Only a sign-in by password leaves on the phone what one without a network needs.
  await signIn(page, platform.account('nurse'));
  // The offline start below depends on the kept user, so the network may not go before the phone
  // has it.
  await phone.untilUserIsKept();
  await page.getByRole('main').getByText('Forms', { exact: true }).click();
  await page.locator('#offline-forms').click();
  await expect(page.locator('app-forms')).toBeHidden();
  await downloadForm(page, 'Home visit note', 'Maria Santos');
  await expect(page).toHaveURL('/form-center/offline-forms');

  // From here until regainNetwork is called, the app has to live on what the phone holds.
  const regainNetwork = await loseNetwork(page);
  await page.goto('/');
  await expect(page).toHaveURL('/form-center/offline-forms');
  await closeMessage(page, "You're offline.");
  await tapRow(page, 'Home visit note');
  const form = page.frameLocator('#view-form');
  await form.getByLabel('Blood pressure').fill('120/80');
  // The time is typed in three parts and comes out as one answer: 12, 30 and PM are found as
  // '12:30' once the form is completed.
  await form.getByLabel('Hours').fill('12');
  await form.getByLabel('Minutes').fill('30');
  await form.getByLabel('AM or PM').selectOption('PM');
  await untilFramesTakeClicks(page);
  await sign(page, form);
  await button(form, 'Save').click();
  await closeMessage(page, 'Saved on your phone.');
  // An opaque origin reads as 'null'. It keeps the scripts of a stored form away from the app's
  // own storage and document.
  expect(await form.locator('body').evaluate(() => origin)).toBe('null');
  await expectAccessible(page);
  // Another window's values must not reach the store.
  await page.evaluate(() => postMessage({ formData: [] }, '*'));

  // A page may hand its values over only when it is asked.
  await form.locator('body').evaluate(() => Object.assign(window, { setTimeout: () => 0 }));
  // The listener is set up before the typing, and its promise isn't awaited until afterwards; the
  // other way round, the message could pass unheard.
  const isTold = page.evaluate(
    () =>
      new Promise<void>((resolve) => {
        addEventListener('message', ({ data }) => data.hasNewInput && resolve());
      }),
  );
  await form.getByLabel('Notes').pressSequentially('Calm');
  await isTold;
  const timesStored = () => phone.asked('CapacitorSQLite', 'run').length;
  const before = timesStored();
  // Acts as if the app went to the background. The property set on the document itself covers the
  // browser's own one, and deleting it brings the real value back.
  await page.evaluate(() => {
    Object.defineProperty(document, 'hidden', { value: true, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
    Reflect.deleteProperty(document, 'hidden');
  });
  // Comparing with the count from before proves that going to the background wrote to the
  // database, without fixing how many writes it takes.
  await expect.poll(timesStored).toBeGreaterThan(before);
  // These words come after that write, so finding 'Calm and dry' later shows that leaving the form
  // stores as well.
  await form.getByLabel('Notes').pressSequentially(' and dry');
  await page.locator('app-view-offline-form #footer-back').click();
  await tapRow(page, 'Home visit note');
  await expect(form.getByLabel('Blood pressure')).toHaveValue('120/80');
  await expect(form.getByLabel('Notes')).toHaveValue('Calm and dry');
  await expect(form.getByLabel('AM or PM')).toHaveValue('PM');
  // Nothing in this test ticks the box. It shows that an answer the form brought along survives
  // being stored and reopened.
  await expect(form.getByLabel('Identity checked')).toBeChecked();
  await page.locator('app-view-offline-form #footer-back').click();

  await expect(page.locator('app-view-offline-form')).toHaveCount(0);
  await expect(page.getByText('Some answers are on this phone only.')).toBeVisible();
  await expect(button(page, 'Sync')).toHaveCount(0);
  await regainNetwork();
  // A double tap must not sync twice: the list of received requests below has to match in length,
  // so a second one would fail it.
  await button(page, 'Sync').dblclick();
  await answerAlert(page, 'Go to drafts');
  expect(platform.received(ApiEndpoints.syncOfflineForm)).toMatchObject([
    {
      body: {
        draftId: 'null',
        recipientId: '61',
        eSignatureLogs: expect.stringContaining('signed'),
      },
    },
  ]);
  await expect(formRows(page).filter({ hasText: 'Catheter site' })).toBeVisible();
  await expect(button(page, 'Sync')).toHaveCount(0);
  // After the sync the form is an ordinary draft and opens in the in-app browser, no longer in the
  // frame for offline forms.
  const online = await openedBy(() => tapRow(page, 'Home visit note'));
  await expect(online.getByLabel('Blood pressure')).toHaveValue('120/80');
  const photo = { name: 'site.txt', mimeType: 'text/plain', buffer: Buffer.from('No redness') };
  await online.getByLabel('Photo of the site').setInputFiles(photo);
  await submitInApp(online);
  await closeMessage(page, 'Your form has been submitted.');
  const { state, answers } = platform.world.forms.at(-1)!;
  expect([state, answers['element_3']]).toEqual(['completed', '12:30']);

  await page.locator('app-form-types:not(.ion-page-hidden) #footer-back').click();
  await page.locator('#completed-forms').click();
  await tapRow(page, 'Home visit note');
  const link = await page.getByRole('link', { name: photo.name }).getAttribute('href');
  // The file is fetched inside the page, under the app's own session, and its text proves that the
  // upload came through whole.
  expect(await page.evaluate(async (url) => (await fetch(url!)).text(), link)).toBe('No redness');
});

test('a patient who is looked up on the way to a download gets a form on the phone', async ({
  page,
  platform,
}) => {
  await Phone.hold(page, 'android');
  await openWorklist(page, platform, 'nurse', 'offline');
  await button(page, 'Download forms').click();
  await tapForm(page, 'Home visit note');
  await page.locator('#add-patient-btn').click();
  const modal = page.locator('app-add-virtual-patient');
  await modal.locator('app-invite-patient input').first().fill('Kenji');
  await button(modal, 'Search').click();
  // Tapping the patient who was found starts the download at once; there is no chooser button to
  // press and no question to answer.
  await modal.locator('#patient-0').click();
  await closeMessage(page, 'Downloaded.');
  await expect(page).toHaveURL('/form-center/offline-forms');
  await expect(formRows(page)).toContainText(['Patient: Kenji Sato']);
});

test("who doesn't wait until a form is on the phone is told that it isn't", async ({
  page,
  platform,
}) => {
  await Phone.hold(page, 'android');
  await openWorklist(page, platform, 'nurse', 'offline');
  await button(page, 'Download forms').click();
  await tapForm(page, 'Home visit note');
  await page.getByRole('checkbox', { name: /^Maria Santos/ }).click();
  await chooserButton(page, 'Download').click();
  // The script is held back before the download is confirmed, so the download is sure to be still
  // waiting when the user gives up.
  const slow = platform.faults.hold('offline.js');
  await answerAlert(page, 'Download');
  await goOnWithout(page, slow);
  await closeMessage(page, "We couldn't download the whole form.");
  slow.end();
  await chooserButton(page, 'Download').click();
  await answerAlert(page, 'Download');
  await closeMessage(page, 'Downloaded.');
  // One row after two tries: the one that was given up has left nothing behind.
  await expect(formRows(page)).toHaveCount(1);
});

test("a download is kept under its admission's site until it is deleted", async ({
  page,
  platform,
}) => {
  const { world } = platform;
  switchOn(world, ConfigKeys.enableMultiAdmissions);
  // The second of the nurse's own sites. The admission is moved there before the app opens, so
  // that its site differs from her first one.
  const elsewhere = world.sites.find(({ id }) => id === platform.account('nurse').siteIds[1])!;
  world.admissions
    .filter(({ patientId }) => patientId === 61)
    .forEach((admission) => (admission.siteId = elsewhere.id));
  const phone = await Phone.hold(page, 'android');
  await openWorklist(page, platform, 'nurse', 'offline');
  await page.getByRole('button', { name: 'Download forms' }).click();
  await tapForm(page, 'Home visit note');
  await page.getByRole('checkbox', { name: /^Maria Santos/ }).click();
  const admissions = page.locator('ion-modal.common-advanced-select');
  await admissions.locator('ion-content').getByRole('button').first().click();
  await expect(admissions).toHaveCount(0);

  // The endpoint is a template. The fault has to name the path as it's requested, with the
  // placeholder filled in.
  const outage = platform.faults.fail(
    ApiEndpoints.offlineForms.replace('{endpoint}', ApiEndpoints.getHtmlForm),
    500,
  );
  await chooserButton(page, 'Download').click();
  await answerAlert(page, 'Download');
  await expectToast(page, 'Something went wrong');
  outage.end();
  // The script is essential and the stylesheet isn't. With both failing the download is refused;
  // with the script back it succeeds, though the styles fail until after that.
  const noScript = platform.faults.fail('assets/offline.js', 503);
  const noStyles = platform.faults.fail('assets/form.css', 503);
  await chooserButton(page, 'Download').click();
  await answerAlert(page, 'Download');
  await expectToast(page, "We couldn't download the whole form.");
  noScript.end();
  await chooserButton(page, 'Download').click();
  await answerAlert(page, 'Download');
  await closeMessage(page, 'Downloaded.');
  noStyles.end();
  await expect(formRows(page)).toContainText([elsewhere.name]);
  const written = phone.asked<{ values: unknown[] }>('CapacitorSQLite', 'run');
  // The whole list is compared, so it also says that the database was written to once: the two
  // failed tries stored nothing.
  expect(written.map(({ values }) => values.map(String))).toEqual([
    expect.arrayContaining([String(elsewhere.id)]),
  ]);

  await rowAction(formRows(page), 'Delete').click();
  await expect(page.getByRole('alertdialog')).toContainText('Maria Santos – 03/07/1950');
  await answerAlert(page, 'Delete');
  await expect(formRows(page)).toHaveCount(0);
  // A row removed from the screen alone would return now, because the list is built again from
  // what the phone holds.
  await page.reload();
  await expect(page.locator('app-show-message')).toBeVisible();
});
