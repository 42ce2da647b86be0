import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { expectAccessible } from '../support/accessibility';
import { answerAlert } from '../support/alerts';
import { Phone } from '../support/phone';
import { realInAppBrowser } from '../support/phone-browser';
import { expect, test } from '../support/test';
import { button, openWorklist, readMessage, sign, submitInApp, tapRow } from './form-page';
import { chooserButton, formRows, tapForm } from './lists';

test('a form is downloaded, filled without its servers, synced and finished', async ({
  page,
  platform,
}) => {
  const { InAppBrowser, openedBy } = realInAppBrowser(page);
  await Phone.hold(page, 'ios', { InAppBrowser });
  await openWorklist(page, platform, 'nurse', 'offline');
  await page.getByRole('button', { name: 'Download forms' }).click();
  await tapForm(page, 'Home visit note');
  await page
    .getByRole('checkbox', { name: /^Maria Santos/ })
    .first()
    .click();
  await chooserButton(page, 'Download').click();
  await answerAlert(page, 'OK');
  await readMessage(page, 'Downloaded.');
  await expect(page).toHaveURL('/form-center/offline-forms');

  await page.route(/forms\.localhost/, (route) => route.abort('internetdisconnected'));
  await page.reload();
  await tapRow(page, 'Home visit note');
  const form = page.frameLocator('#view-form');
  await form.getByLabel('Blood pressure').fill('120/80');
  await form.getByLabel('Hours').fill('12');
  await form.getByLabel('Minutes').fill('30');
  await form.getByLabel('AM or PM').selectOption('PM');
  await sign(page, form);
  await button(form, 'Save').click();
  await readMessage(page, 'Saved on your phone.');
  expect(await form.locator('body').evaluate(() => origin)).toBe('null');
  await expectAccessible(page);
  // Another window's values must not reach the store.
  await page.evaluate(() => postMessage({ formData: [] }, '*'));

  await page.locator('app-view-offline-form #footer-back').click();
  await tapRow(page, 'Home visit note');
  await expect(form.getByLabel('Blood pressure')).toHaveValue('120/80');
  await expect(form.getByLabel('AM or PM')).toHaveValue('PM');
  await expect(form.getByLabel('Identity checked')).toBeChecked();
  await page.locator('app-view-offline-form #footer-back').click();

  await page.unrouteAll();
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
  const online = await openedBy(() => tapRow(page, 'Home visit note'));
  await expect(online.getByLabel('Blood pressure')).toHaveValue('120/80');
  await submitInApp(online);
  await readMessage(page, 'Your form has been submitted.');
  expect(platform.world.forms.at(-1)).toMatchObject({
    state: 'completed',
    answers: { element_3: '12:30' },
  });
});
