/*
 * Tests forms that open over the app in the phone's in-app browser, which here is a second page
 * beside the app's own. One helper prepares the phone, opens a draft and hands back the means to
 * open it again. The tests then leave the form in various ways (its own buttons, Android's Back, a
 * notification, an expired session) and watch both pages: what is asked or saved in the form, and
 * where the app ends up.
 */
import type { Page } from '@playwright/test';
import type { RunningPlatform } from '../../local-platform/start';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { closeMessage } from '../support/alerts';
import { button } from '../support/controls';
import { Phone } from '../support/phone';
import { realInAppBrowser } from '../support/phone-browser';
import { expect, test } from '../support/test';
import { openWorklist, submitInApp, tapRow } from './form-page';

async function openDraft(page: Page, platform: RunningPlatform) {
  const { InAppBrowser, openedBy, pressBack } = realInAppBrowser(page);
  const phone = await Phone.hold(page, 'android', { InAppBrowser });
  await openWorklist(page, platform, 'nurse', 'draft');
  // A form that was closed is gone for good, so reopening yields a new page, and locators made on
  // the old one can't be reused.
  const reopen = async () => {
    const form = await openedBy(() => tapRow(page, 'Catheter site assessment'));
    await expect(form.locator('#form-header')).toContainText('Catheter site assessment');
    // While it slides away, it would still take the next tap.
    await expect(page.locator('app-form-types')).toBeHidden();
    return form;
  };
  return { form: await reopen(), reopen, phone, pressBack };
}

test('a form in the in-app browser is cleared, left, and submitted', async ({ page, platform }) => {
  const { form, reopen } = await openDraft(page, platform);
  await expect(form.locator('#message-bar')).toContainText('George Whitlock – 11/21/1943');
  await button(form, 'Clear Form').click();
  await button(form, 'Ok').click();
  await expect(form.getByLabel('Notes')).toHaveValue('');
  // With its header, the new page begins to see what is typed.
  await expect(form.locator('#form-header')).toBeVisible();
  await form.getByLabel('Notes').fill('Dry');
  await button(form, 'Back').click();
  await button(form, 'Ok').click();
  await expect(page).toHaveURL('/form-center/draft-forms');

  const again = await reopen();
  await again.getByLabel('Skin').selectOption('Red');
  await button(again, 'Save As Draft').click();
  await expect(again.locator('#popup-div')).toContainText('has been saved as a draft');
  // The popup has to be gone before the next tap, or it could be in the way of Submit.
  await expect(again.locator('#popup-div')).toBeHidden();
  await submitInApp(again);
  await closeMessage(page, 'Your form has been submitted.');
  await expect(page).toHaveURL('/form-center/draft-forms');
  await expect.poll(() => again.isClosed()).toBe(true);
});

test("Android's Back and a notification ask before they drop answers", async ({
  page,
  platform,
}) => {
  const { form: untouched, reopen, phone, pressBack } = await openDraft(page, platform);
  // Nothing has been typed yet, so Back closes the form without a question.
  await pressBack();
  await expect.poll(() => untouched.isClosed()).toBe(true);
  await expect(page).toHaveURL('/form-center/draft-forms');

  const form = await reopen();
  const notes = form.getByLabel('Notes');
  await notes.fill('Dry');
  const pushDeepLink = { state: 'delivery-center', stateParams: {} };
  // Back appears twice on purpose: cancelling once must not use up the question, or the second
  // press would drop the answers.
  const ways = [
    pressBack,
    pressBack,
    () => phone.tapNotification({ 'user-data': { pushDeepLink } }),
  ];
  for (const way of ways) {
    await way();
    await button(form, 'Cancel').click();
    await expect(form.getByRole('dialog')).toHaveCount(0);
  }
  await expect(notes).toHaveValue('Dry');
  await button(form, 'Save As Draft').click();
  await expect(form.locator('#popup-div')).toContainText('has been saved as a draft');
  // The same notification that was held up before now goes through, since the answers have been
  // saved.
  await phone.tapNotification({ 'user-data': { pushDeepLink } });
  await expect(page).toHaveURL(/delivery-center/);
  await expect.poll(() => form.isClosed()).toBe(true);
});

test('a session that expires over a form saves it as a draft', async ({ page, platform }) => {
  // The clock has to be replaced before the app loads, or timers already started would run on real
  // time.
  await page.clock.install();
  const { form } = await openDraft(page, platform);
  await form.getByLabel('Notes').fill('Unsaved thoughts');
  // Time may jump only when the form's page holds this value; going ahead earlier could end the
  // session before the typing was noticed.
  await expect.poll(() => form.evaluate(() => localStorage.getItem('sessionClear'))).toBe('false');
  // Minutes and seconds: sixteen minutes pass at once, and timers that fall due on the way fire.
  await page.clock.fastForward('16:00');
  await expect(page).toHaveURL('/login');
  const draft = platform.world.forms.find(({ id }) => id === 2002);
  expect(draft?.answers['element_2']).toBe('Unsaved thoughts');
});

test('a page load does not keep an expired session alive', async ({ page, platform }) => {
  await page.clock.install();
  const { form } = await openDraft(page, platform);
  // This fault lasts to the end of the test. With it, the form is still open after the sixteen
  // minutes, so there is a page left to reload.
  platform.faults.fail(ApiEndpoints.embed, 500);
  await page.clock.fastForward('16:00');
  await expect(form.locator('#popup-div')).toBeVisible();
  await form.reload();
  await expect(page).toHaveURL('/login');
});
