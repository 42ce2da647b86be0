import { demoAccounts } from '../../local-platform/world/people';
import { closeMessage } from '../support/alerts';
import { button } from '../support/controls';
import { expect, test } from '../support/test';
import {
  confirm,
  openRequest,
  pageImage,
  requestWith,
  sign,
  withoutSavedSignatures,
} from './document-page';

const { patient } = demoAccounts;

test.beforeEach(withoutSavedSignatures);

test('on a phone a page opens at its top with legible print, and a text box says when it is full', async ({
  page,
  platform,
}) => {
  await page.setViewportSize({ width: 390, height: 844 });
  const request = requestWith(platform, {}, [
    {
      fieldForUser: patient,
      paletteType: 'Text',
      verticalSpaceTop: 1900,
      signaturePaletteHeight: 56,
    },
  ]);
  await openRequest(page, platform, 'patient', request);
  const text = page.getByRole('textbox');
  const drawnHeight = async () => (await text.boundingBox())!.height;
  await expect.poll(async () => (await pageImage(page).boundingBox())!.width).toBeGreaterThan(600);
  await expect(pageImage(page)).toBeInViewport({ ratio: 0.1 });
  await expect(text).not.toBeFocused();
  const before = await drawnHeight();

  await button(page, 'Start').click();
  await expect(text).toBeFocused();
  expect(await drawnHeight()).toBeGreaterThan(before * 1.3);
  await text.fill('Lisinopril');
  await expect(page.getByText('This box is full.')).toHaveCount(0);
  await text.press('Home');
  await page.keyboard.insertText(' 10 mg in the morning, and again at night'.repeat(4));
  await expect(page.getByText('This box is full.')).toBeVisible();
  await expect(text).toHaveValue(/^ 10 mg.*Lisinopril$/);
});

test('fields that lie on top of each other can all be signed', async ({ page, platform }) => {
  const place = { fieldForUser: patient, verticalSpaceTop: 700 };
  const request = requestWith(platform, {}, [place, place]);
  await openRequest(page, platform, 'patient', request);
  await sign(page, button(page, 'Sign here').and(page.locator('.next button')));
  await sign(page, button(page, 'Sign here').and(page.locator('.next button')));
  await confirm(page);
  await closeMessage(page, 'The signed document has been submitted.');
  expect(request.status).toBe('SIGNED');
});
