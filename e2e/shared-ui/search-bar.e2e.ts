/*
 * Drives the filters of the search bar and compares what it hands on, either as printed in a
 * status element or as shown on the badge of the period. The first test goes through several
 * filters in a row, so each step also checks that earlier choices are still there or that dropped
 * ones are gone. The others choose a period by keys, by a tap on a day and by a last day alone.
 */
import type { Page } from '@playwright/test';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { expect, openPiece, test } from '../support/gallery';
import { expectToast } from '../support/toasts';

/**
 * Opens the filter menu and picks an entry. The name matches as part of a button's label, whatever
 * the case.
 */
async function filterBy(page: Page, name: string): Promise<void> {
  await page.getByRole('button', { name: 'Filter messages' }).click();
  await page.getByRole('button', { name }).click();
}

test('messages are filtered by what the user chose, and by nothing that was left', async ({
  page,
  platform,
}) => {
  await openPiece(page, 'search-bar/inbox');
  const told = page.getByRole('status').last();

  await filterBy(page, 'Tags');
  await page.getByRole('checkbox', { name: 'Pump' }).check();
  // The search ignores case and hides Pump, which was checked before. It must stay chosen all the
  // same, so two tags are handed on below.
  await page.getByRole('searchbox').fill('DEL');
  await expect(page.getByRole('checkbox')).toHaveCount(1);
  await page.getByRole('checkbox', { name: 'Delivery' }).check();
  await page.getByRole('button', { name: 'Done' }).click();
  await expect(told).toContainText('"tags":"401,403"');

  await filterBy(page, 'Message type');
  await page.getByRole('button', { name: 'Masked' }).click();
  // A backdrop lets taps through until it has faded in; a click on the element waits for that.
  await page.locator('.thread-type-menu ion-backdrop').click({ position: { x: 380, y: 830 } });
  await expect(page.getByRole('button', { name: 'Masked' })).toBeHidden();
  // The menu was left by its backdrop and not by Done, so the tap on Masked changes nothing.
  await expect(told).toContainText('"chatThreadTypes":[]');
  // Small phones must reach the buttons of the long menu too.
  await page.setViewportSize({ width: 320, height: 568 });
  await page.getByRole('button', { name: 'Message type' }).click();
  // The dropped choice may not show as pressed when the menu opens again.
  await expect(page.getByRole('button', { name: 'Masked', pressed: false })).toBeVisible();
  await page.getByRole('button', { name: 'Staff To Staff' }).click();
  await page.getByRole('button', { name: 'PDG' }).click();
  await page.getByRole('button', { name: 'Done' }).click();
  await expect(told).toContainText('"tags":"401,403","chatThreadTypes":[3,7]');

  // From here on the list of tags cannot be fetched. A toast has to tell so, and no empty chooser
  // may open.
  platform.faults.fail(ApiEndpoints.getAlltags, 500);
  await filterBy(page, 'Tags');
  await expectToast(page, 'answer this call with 500');
  await expect(page.locator('app-advanced-select')).toHaveCount(0);
  await filterBy(page, 'Flag');
  await page.getByRole('button', { name: 'High' }).click();
  // The failed attempt to change the tags leaves the earlier ones in force.
  await expect(told).toContainText('"flagValue":3,"unread":false,"tags":"401,403"');
});

test('a range of days is chosen with the keyboard alone', async ({ page }) => {
  // Months count from 0, so 11 is December. With the clock fixed at December 26, the period of one
  // month begins on November 26.
  await page.clock.setFixedTime(new Date(2026, 11, 26, 12));
  await openPiece(page, 'search-bar/forms');
  const badge = page.getByRole('button', { name: 'Period' });
  await expect(badge).toContainText('11/26/2026 - 12/26/2026');
  await badge.focus();
  await page.keyboard.press('Enter');
  await page.getByRole('radio', { name: 'Last month' }).focus();
  // The arrow key moves the choice to the next radio button, and the Tabs lead on to the button
  // that opens the modal.
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Tab');
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');

  // Once it has come in, the modal takes the focus from whatever has it.
  await expect(page.locator('ion-modal')).toBeFocused();
  await page.getByLabel('From').focus();
  // February 30 does not exist, so the field is emptied when it is left.
  await page.keyboard.type('2/30/2026');
  await page.keyboard.press('Tab');
  await expect(page.getByLabel('From')).toHaveValue('');
  // The focus has moved on from the first field, so these digits give the last day, 03/01/2026,
  // and the calendar turns to March.
  await page.keyboard.type('03012026');
  await page.keyboard.press('Tab');
  await expect(page.getByRole('heading', { name: 'March 2026' })).toBeVisible();

  await page.keyboard.press('Tab');
  await page.keyboard.press('Tab');
  await expect(page.getByRole('button', { name: 'Sunday, March 1, 2026' })).toBeFocused();
  await page.keyboard.press('Enter');
  // One day back from March 1 crosses into the month before, so the calendar has to turn its page
  // and take the focus along.
  await page.keyboard.press('ArrowLeft');
  await expect(page.getByRole('button', { name: 'Saturday, February 28, 2026' })).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(page.getByLabel('From')).toHaveValue('02/28/2026');
  await page.getByRole('button', { name: 'Done' }).press('Enter');
  await expect(badge).toContainText('02/28/2026 - 03/01/2026');
  // Closing the modal gives the focus back to the badge that opened it, so a keyboard user goes on
  // from there.
  await expect(badge).toBeFocused();
});

// A typed first day must not count as the start of a range that the tap completes: 12/01 and a tap
// on the 25th give 12/25 to 12/25.
test('one tap chooses one day, also after something was typed', async ({ page }) => {
  await page.clock.setFixedTime(new Date(2026, 11, 26, 12));
  await openPiece(page, 'search-bar/forms');
  const badge = page.getByRole('button', { name: 'Period' });
  await badge.click();
  await page.getByRole('radio', { name: 'Choose dates' }).check();
  await page.getByRole('button', { name: 'Apply' }).click();
  await page.getByLabel('From').fill('12/01/2026');
  await page.getByRole('button', { name: 'Friday, December 25, 2026' }).click();
  await page.getByRole('button', { name: 'Done' }).click();
  await expect(badge).toContainText('12/25/2026 - 12/25/2026');
});

// With no first day the range is open at its start, and the badge says so in words instead of
// showing a gap before the dash.
test('a last day alone is shown without a first one', async ({ page }) => {
  await openPiece(page, 'search-bar/forms');
  const badge = page.getByRole('button', { name: 'Period' });
  await badge.click();
  await page.getByRole('radio', { name: 'Choose dates' }).check();
  await page.getByRole('button', { name: 'Apply' }).click();
  await page.getByLabel('To').fill('12/31/2026');
  await page.getByRole('button', { name: 'Done' }).click();
  await expect(badge).toHaveText('Period:12/31/2026 or earlier');
});
