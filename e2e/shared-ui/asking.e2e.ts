/*
 * Lets a gallery piece ask for a signature, a photo, a file or a reason, and checks what comes
 * back for a real answer, a step back and a failure. The answers are read from what the piece has
 * emitted since it was opened, so the list grows within a test and later checks have to allow for
 * earlier ones. Where a device is needed, a held phone records the plugin calls, and single
 * plugins are replaced to make them fail.
 */
import type { Page } from '@playwright/test';
import { expectAccessible } from '../support/accessibility';
import { emitted, expect, openPiece, test } from '../support/gallery';
import { Phone } from '../support/phone';
import { drawSignature } from '../support/signature';

/**
 * Keeps the second part of each emitted pair, in the order of the events.
 */
const answers = async (page: Page) => (await emitted(page)).map(([, answer]) => answer);

test('the signature pad fits its window and gives only a drawing', async ({ page }) => {
  await page.setViewportSize({ width: 500, height: 800 });
  await openPiece(page, 'device/asking');
  await page.getByRole('button', { name: 'Sign' }).click();
  // The pad is 40 narrower than the window: 460 of 500 here, 700 of 740 in the next test. At 800
  // it stops at 550 and not at 760.
  await expect(page.locator('#sign-pad')).toHaveAttribute('width', '460');
  await expectAccessible(page);

  await drawSignature(page);
  await page.locator('#clear').click();
  // In a hidden tab a message waits for its reader, and does not close by itself.
  await page.evaluate(() => Object.defineProperty(document, 'hidden', { value: true }));
  // The pad was cleared, so this must emit nothing. The poll below expects the later drawing as
  // the only answer.
  await page.locator('#accept').click();
  const message = page.getByText('Please draw your signature first.');
  await expect(message).toBeVisible();

  // The message leaves the pad free.
  await drawSignature(page);
  // The window changes while a drawing is on the pad, and the drawing must still be accepted.
  await page.setViewportSize({ width: 800, height: 800 });
  await page.locator('#accept').click();
  await expect.poll(() => answers(page)).toEqual([expect.stringMatching(/^data:image\/png;/)]);
  await expect(message).toHaveCount(0);

  await page.getByRole('button', { name: 'Sign' }).click();
  await expect(page.locator('#sign-pad')).toHaveAttribute('width', '550');
  await drawSignature(page);
  await page.locator('#cancel').click();
  // Leaves out the drawing of the first round, so that only the null of the cancelled one remains.
  await expect.poll(async () => (await answers(page)).slice(1)).toEqual([null]);
});

test('an iPhone is turned for the signature and back afterwards', async ({ page }) => {
  await page.setViewportSize({ width: 360, height: 740 });
  const phone = await Phone.hold(page, 'ios');
  await openPiece(page, 'device/asking');
  await page.getByRole('button', { name: 'Sign' }).click();
  await expect(page.locator('#sign-pad')).toBeVisible();
  // The test turns the window itself by swapping its sides. Whether the app asked for the turn is
  // read from the phone's record below.
  await page.setViewportSize({ width: 740, height: 360 });
  await expect(page.locator('#sign-pad')).toHaveAttribute('width', '700');
  await page.locator('#cancel').click();
  // Each lock is followed by an unlock, so the phone is not left fixed to either position.
  await expect
    .poll(() => phone.calls.filter(({ plugin }) => plugin === 'ScreenOrientation'))
    .toMatchObject([
      { method: 'lock', options: { orientation: 'landscape-primary' } },
      { method: 'unlock' },
      { method: 'lock', options: { orientation: 'portrait' } },
      { method: 'unlock' },
    ]);
});

test('backing out of the camera or the picker is no failure', async ({ page }) => {
  const phone = await Phone.hold(page, 'android');
  await openPiece(page, 'device/asking');
  // Waits for exactly one answer more than before the click, so an earlier one cannot be taken for
  // the new one.
  const answerTo = async (name: string) => {
    const before = (await answers(page)).length;
    await page.getByRole('button', { name }).click();
    await expect.poll(() => answers(page)).toHaveLength(before + 1);
    return (await answers(page)).at(-1);
  };
  expect(await answerTo('Photo')).toEqual(['png', 'image/png']);
  expect(await answerTo('File')).toEqual(['Care plan.pdf', 'application/pdf', '%PDF-1.4']);

  // From here on both plugins reject. The picker's cancellation must give null, while the camera's
  // other error must give 'failed'.
  phone.plugins['FilePicker']['pickFiles'] = () => Promise.reject(new Error('pickFiles canceled.'));
  phone.plugins['Camera']['takePhoto'] = () => Promise.reject(new Error('No access.'));
  expect(await answerTo('File')).toBeNull();
  expect(await answerTo('Photo')).toBe('failed');
});

test('the cancel question tells an empty reason from a refusal', async ({ page }) => {
  await openPiece(page, 'device/asking');
  const alert = page.locator('#cancel-reason-alert');
  for (const [reason, button] of [
    ['Wrong patient', 'Cancel it'],
    ['', 'Cancel it'],
    ['Typed in vain', 'Keep it'],
  ]) {
    await page.getByRole('button', { name: 'Withdraw' }).click();
    // The '<i>' has to be seen as letters. Had the form's name been taken for markup, the tag
    // would be missing from the text.
    await expect(alert).toContainText('Form <i>Intake will be canceled and taken off the Pending');
    await alert.getByRole('textbox').fill(reason);
    await alert.getByRole('button', { name: button }).click();
    // Otherwise the next round could fill in the alert that is just closing.
    await expect(alert).toHaveCount(0);
  }
  // An empty reason still cancels and gives '', while 'Keep it' gives false and drops what was
  // typed. toEqual tells the two apart.
  await expect.poll(() => answers(page)).toEqual(['Wrong patient', '', false]);
});
