import { expect, type Locator, type Page } from '@playwright/test';

/**
 * Taps the field and waits until its picker has slid in. A click on a day that still moves is tried
 * again after scrolling to it, and that scroll turns the picker to another month.
 */
export async function openDatePicker(field: Locator): Promise<Locator> {
  const modal = field.page().locator('ion-modal.custom-datepicker-modal');
  await field.click();
  // A modal takes the focus when its animation has ended.
  await expect(modal).toBeFocused();
  const picker = modal.locator('ion-datetime.datetime-ready');
  await expect(picker).toBeVisible();
  return picker;
}

export async function closeDatePicker(page: Page, button: 'Done' | 'Cancel'): Promise<void> {
  await page.locator('ion-datetime').getByRole('button', { name: button }).click();
  await expect(page.locator('ion-modal.custom-datepicker-modal')).toHaveCount(0);
}

/** Chooses any date (YYYY-MM-DD) or time (HH:mm), without the way there through months and hours. */
export async function pickValue(field: Locator, value: string): Promise<void> {
  const picker = await openDatePicker(field);
  await picker.evaluate(
    (opened, detail) => opened.dispatchEvent(new CustomEvent('ionChange', { detail })),
    { value },
  );
  await closeDatePicker(field.page(), 'Cancel');
}

/** Chooses days of the month on which the field's picker opens, and confirms them. */
export async function pickDaysOfMonth(field: Locator, ...days: number[]): Promise<void> {
  const month = (await openDatePicker(field)).locator('.calendar-month').nth(1);
  for (const day of days) await month.locator(`[data-day="${day}"]`).click();
  await closeDatePicker(field.page(), 'Done');
}
