/*
 * Opens single pieces of the app in a gallery and checks how documents are viewed and kept in a
 * browser, on Android and on an iPhone, and how the captcha passes and resets. The phone tests
 * hold a simulated phone, whose recorded plugin calls show what the app asked for and whose
 * plugins can be replaced to make them fail.
 */
import { expect, openPiece, test } from '../support/gallery';
import { Phone } from '../support/phone';
import { expectToast } from '../support/toasts';

test('a browser shows documents and keeps them under their names', async ({ page }) => {
  await openPiece(page, 'core-services/documents');
  await page.getByText('View 3001').click();
  await expect(page.locator('output')).toHaveText(/^pdf blob:/);

  // Waiting starts before the click, so that a quick download is not missed.
  const download = page.waitForEvent('download');
  await page.getByText('Keep 3001').click();
  expect((await download).suggestedFilename()).toBe('Consent to home infusion.pdf');

  await page.getByText('View 9999').click();
  await expect(page.getByText('You have no such document.')).toBeVisible();
});

test('an Android phone opens documents elsewhere, and no kept one replaces another', async ({
  page,
}) => {
  const phone = await Phone.hold(page, 'android');
  await openPiece(page, 'core-services/documents');
  await page.getByText('View 3002').click();
  await expect
    .poll(() => phone.asked('FileOpener', 'open'))
    .toEqual([
      {
        filePath: 'file:///CACHE/Download/Plan%20of%20treatment.pdf',
        contentType: 'application/pdf',
      },
    ]);

  // Only writes to external storage count here, so a file written to the cache for viewing is not
  // taken for a kept one.
  const kept = () =>
    phone
      .asked<{ path: string; directory: string }>('Filesystem', 'writeFile')
      .filter(({ directory }) => directory === 'EXTERNAL_STORAGE')
      .map(({ path }) => path);
  await page.getByText('Keep 3002').click();
  await expectToast(page, 'The file is in your Downloads folder.');
  await page.getByText('Keep 3002').click();
  // The second copy gets " (1)" before its ending, where the same path would overwrite the first.
  await expect
    .poll(kept)
    .toEqual(['Download/Plan of treatment.pdf', 'Download/Plan of treatment (1).pdf']);

  // The app that the phone has for PDF files was removed.
  phone.plugins['FileOpener']['open'] = () => Promise.reject(new Error('Activity not found'));
  await page.getByText('View 3002').click();
  // When no app can open the file, its address goes to the system browser instead.
  await expect
    .poll(() => phone.asked('InAppBrowser', 'open'))
    .toMatchObject([{ target: '_system', url: expect.stringContaining('/api/cmis/3002.json') }]);
});

test('an iPhone shows documents over the app and shares them', async ({ page }) => {
  const phone = await Phone.hold(page, 'ios');
  await openPiece(page, 'core-services/documents');
  await page.getByText('View 3002').click();
  const shown = { target: '_blank', url: expect.stringMatching(/^data:application\/pdf;/) };
  await expect.poll(() => phone.asked('InAppBrowser', 'open')).toMatchObject([shown]);

  phone.plugins['Share']['share'] = () => Promise.reject(new Error('Share canceled'));
  await page.getByText('Keep 3002').click();
  await expect.poll(() => phone.asked('Share', 'share')).toHaveLength(1);
  // Nothing else has opened in place of what was not shared.
  await page.getByText('View 3002').click();
  // Two calls for two taps on View: a third would mean that the canceled share had opened the
  // document as well.
  await expect.poll(() => phone.asked('InAppBrowser', 'open')).toMatchObject([shown, shown]);
});

test('people without an account show that they are no robots', async ({ page }) => {
  await openPiece(page, 'core-services/captcha');
  const box = page.getByLabel("I'm not a robot");
  await box.check();
  await expect(page.locator('output')).toHaveText(/^passed-/);
  // A reset has to take back the check mark too, so that the box can be ticked again.
  await page.getByText('Reset').click();
  await expect(box).not.toBeChecked();
});
