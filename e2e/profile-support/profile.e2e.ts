import { expectAccessible } from '../support/accessibility';
import { openSignedIn } from '../support/session';
import { drawSignature } from '../support/signature';
import { expect, test } from '../support/test';

test('a nurse keeps her name, picture and absence, but gets no taken address', async ({
  page,
  platform,
}) => {
  const nurse = platform.account('nurse');
  const update = page.getByRole('button', { name: 'Update' });
  const picture = page.locator('app-profile-picture .picture > img').first();
  await openSignedIn(page, platform, 'nurse', '/user/profile');
  await page.getByLabel('Display name').fill('Ann, your nurse');
  await expectAccessible(page);
  await page.locator('input[type=file]').setInputFiles('src/assets/pwa/icon-72x72.png');
  await expect(picture).toHaveJSProperty('naturalWidth', 72);

  await page.locator('ion-segment-button', { hasText: 'Settings' }).click();
  await page.getByLabel('Status message').fill('Back on Monday');
  await page.getByRole('button', { name: /draw your signature/i }).click();
  await drawSignature(page);
  await page.locator('#accept').click();
  await expect(page.locator('app-signature')).toHaveCount(0);
  await update.click();
  await expect(page.getByText('Your profile is saved.')).toBeVisible();
  expect(nurse.outOfOffice?.message).toBe('Back on Monday');
  expect(nurse.savedSignature).toMatch(/^iVBOR/);

  await page.reload();
  await expect(page.getByLabel('Display name')).toHaveValue('Ann, your nurse');
  await expect(picture).toHaveJSProperty('naturalWidth', 72);
  const { username } = platform.account('scheduler');
  await page.locator('input[type=email]').fill(username);
  await update.click();
  await expect(page.getByText('Somebody else has this e-mail address.')).toBeVisible();
  expect(nurse.username).not.toBe(username);
});

for (const account of ['patient', 'caregiver'] as const) {
  test(`a ${account} saves a new cell number`, async ({ page, platform }) => {
    await openSignedIn(page, platform, account, '/user/profile');
    await expect(page.getByLabel('First name', { exact: true })).not.toBeEditable();
    await page.getByRole('textbox', { name: 'Cell number' }).fill('6175550199');
    await page.getByRole('button', { name: 'Update' }).click();
    await expect(page.getByText('Your profile is saved.')).toBeVisible();
    expect(platform.account(account).mobile).toBe('+16175550199');
  });
}
