/*
 * Checks that a document can be read and signed on a small screen, with large text, by keyboard
 * and where fields overlap. Each test builds a request whose fields lie where the trouble would
 * show, opens it as the patient, and compares what is in view or in focus before and after a step.
 */
import { textPdf } from '../../local-platform/world/pdf';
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

const { nurse, patient } = demoAccounts;

test.beforeEach(withoutSavedSignatures);

test('on a phone a page opens at its top with legible print, and a text box says when it is full', async ({
  page,
  platform,
}) => {
  await page.setViewportSize({ width: 390, height: 844 });
  // The field lies far down and to the right, so a page that opened at the field instead of at its
  // top would be noticed.
  const request = requestWith(platform, {}, [
    {
      fieldForUser: patient,
      paletteType: 'Text',
      horizontalSpaceLeft: 900,
      verticalSpaceTop: 1900,
      signaturePaletteHeight: 56,
    },
  ]);
  await openRequest(page, platform, 'patient', request);
  const text = page.getByRole('textbox');
  const drawnHeight = async () => (await text.boundingBox())!.height;
  // The page is wider than the 390 pixel screen: it is scrolled sideways rather than shrunk until
  // the print can't be read.
  await expect.poll(async () => (await pageImage(page).boundingBox())!.width).toBeGreaterThan(600);
  await expect(pageImage(page)).toBeInViewport({ ratio: 0.1 });
  await expect(text).not.toBeFocused();
  const before = await drawnHeight();

  await button(page, 'Start').click();
  await expect(text).toBeFocused();
  // Start brings the field closer: it must be drawn at least 1.3 times as high as before, and lie
  // wholly in view.
  await expect.poll(drawnHeight).toBeGreaterThan(before * 1.3);
  await expect(text).toBeInViewport({ ratio: 1 });
  await text.fill('Lisinopril');
  await expect(page.getByText('This box is full.')).toHaveCount(0);
  await text.press('Home');
  // Goes in before the word already there, 164 characters in one piece and without single key
  // presses.
  await page.keyboard.insertText(' 10 mg in the morning, and again at night'.repeat(4));
  await expect(page.getByText('This box is full.')).toBeVisible();
  // The old word must survive at the end, so whatever doesn't fit is cut from the inserted text.
  await expect(text).toHaveValue(/^ 10 mg.*Lisinopril$/);
});

test('with large text every page is read from its top, and then signed by keyboard', async ({
  page,
  platform,
}) => {
  const browser = await page.context().newCDPSession(page);
  // Twice the usual browser default of 16 pixels, set through the DevTools protocol, which needs
  // Chromium.
  await browser.send('Page.setFontSizes', { fontSizes: { standard: 32 } });
  const { world } = platform;
  const content = textPdf([1, 2].map((number) => [{ text: `Page ${number}`, top: 72 }]));
  const file = { fileName: 'a.pdf', contentType: 'application/pdf', content };
  const originalFile = world.files.put({ ...file, ownerId: nurse }).name;
  const request = requestWith(platform, { originalFile, pageCount: 2 }, [
    { fieldForUser: patient, signatureDocumentPageNumber: 2, verticalSpaceTop: 1900 },
  ]);
  await openRequest(page, platform, 'patient', request);
  const spot = button(page, 'Sign here');
  await button(page, 'Next page').click();
  await expect(spot).toBeAttached();
  // Attached but out of view: the second page has been drawn with its field, and is still shown
  // from the top.
  await expect(spot).not.toBeInViewport();

  await button(page, 'Start').press('Enter');
  await expect(spot).toBeFocused();
  await expect(spot).toBeInViewport();
  await spot.press('Enter');
  await expect(button(page, 'Accept')).toBeInViewport({ ratio: 1 });
});

test('fields that lie on top of each other can all be signed', async ({ page, platform }) => {
  const place = { fieldForUser: patient, verticalSpaceTop: 700 };
  // The same place twice, so one field covers the other completely.
  const request = requestWith(platform, {}, [place, place]);
  await openRequest(page, platform, 'patient', request);
  const open = button(page, 'Sign here');
  // Two buttons have this name at first, and a click needs exactly one, so the field marked as
  // next is picked.
  await sign(page, open.and(page.locator('.next button')));
  // The pad is gone a moment before its signature is in the field.
  await expect(open).toHaveCount(1);
  await sign(page, open.and(page.locator('.next button')));
  await confirm(page);
  await closeMessage(page, 'The signed document has been submitted.');
  expect(request.status).toBe('SIGNED');
});
