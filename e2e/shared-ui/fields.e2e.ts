/*
 * Fills in the form of one piece as a user would and reads the outcome from the field's accessible
 * description, the alerts and the output element that prints the form's values. One test follows
 * errors from their coming to their going, the other a date that is typed and then partly deleted.
 */
import { expectAccessible } from '../support/accessibility';
import { expect, openPiece, test } from '../support/gallery';

test('errors show once a field was left or the form was sent, and go when mended', async ({
  page,
}) => {
  await openPiece(page, 'fields/all');
  const mrn = page.getByRole('textbox', { name: 'MRN' });
  await expect(mrn).toHaveAccessibleDescription('As on the chart');
  // Blanks alone count as empty, so the error takes the place of the hint.
  await mrn.fill('   ');
  await mrn.blur();
  await expect(mrn).toHaveAccessibleDescription('Please fill in: MRN');
  await mrn.fill(' A 12 ');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.locator('output')).toContainText('"mrn": "A 12"');
  await expect(page.getByRole('alert')).toHaveText('Choose a site.');
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Site' }).click();
  await expect(page.getByRole('button', { name: 'Site North' })).toBeVisible();
  await expect(page.getByRole('alert')).toHaveCount(0);

  await page.getByRole('button', { name: 'Country: Canada' }).click();
  await page.getByRole('searchbox').fill('irel');
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Ireland' }).click();
  await expect(page.locator('output')).toContainText('+353');
});

test('a date of birth gets its slashes while it is typed', async ({ page }) => {
  await openPiece(page, 'fields/all');
  const dob = page.getByLabel('Date of birth');
  // The x is dropped, slashes come after 12 and 25, and the last 1 finds no room after eight
  // digits.
  await dob.pressSequentially('12x2520201');
  await expect(dob).toHaveValue('12/25/2020');
  await expect(page.locator('output')).toContainText('"dob": "12/25/2020"');

  // Four steps to the left select 2020, which one Backspace then removes.
  for (let i = 0; i < 4; i++) await dob.press('Shift+ArrowLeft');
  await dob.press('Backspace');
  await expect(dob).toHaveValue('12/25/');
  // At a slash, Backspace takes the digit before it too: 12/25/ becomes 12/2.
  await dob.press('Backspace');
  await expect(dob).toHaveValue('12/2');
  await dob.blur();
  await expect(page.getByRole('alert')).toHaveText('This is no date.');
});
