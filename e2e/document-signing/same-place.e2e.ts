/*
 * Checks that what a signer fills in appears in the finished PDF where the sender dropped the
 * field, though the two use screens of different widths. The sender drops three fields on an
 * upright page and on a turned one, the signer fills them in a separate browser context, and the
 * sender downloads the result. Each page of it is then drawn as a picture and searched for ink
 * around the same spots. Places are kept as parts of the page's width throughout, so they compare
 * across screens and picture sizes.
 */
import { PDFDocument, degrees } from '@cantoo/pdf-lib';
import { createCanvas, loadImage } from '@napi-rs/canvas';
import type { Locator, Page } from '@playwright/test';
import { drawPage } from '../../local-platform/areas/documents/pdf-pages';
import { demoAccounts } from '../../local-platform/world/people';
import { switchOn } from '../../local-platform/world/settings';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { anotherPage } from '../chat-room/room-page';
import { expectAccessible } from '../support/accessibility';
import { closeMessage } from '../support/alerts';
import { button } from '../support/controls';
import { expect, test } from '../support/test';
import { boxes, confirm, openDesign, openRequest, pageImage } from './document-page';

const desk = { width: 1280, height: 800 };
const phone = { width: 390, height: 844 };

/** A place on a page, in parts of its width. */
interface Spot {
  x: number;
  /**
   * Measured by the width too, not the height. The upright page of 612 by 792 ends at about 1.29
   * and the turned one at about 0.77, so a spot used on both has to stay above the lower figure.
   */
  y: number;
}

async function blankPages(): Promise<Buffer> {
  const pdf = await PDFDocument.create();
  pdf.addPage([612, 792]);
  // The same sheet turned by a quarter, so it is shown 792 wide and 612 high.
  pdf.addPage([612, 792]).setRotation(degrees(90));
  return Buffer.from(await pdf.save());
}

/** Fills its picture to the corners, unlike a drawn one. */
function blockSignature(): string {
  const canvas = createCanvas(300, 100);
  // The default fill is opaque black, so the block's top left corner is also that of its ink.
  canvas.getContext('2d').fillRect(0, 0, 300, 100);
  return canvas.toBuffer('image/png').toString('base64');
}

async function dropAt(page: Page, image: Locator, { x, y }: Spot): Promise<void> {
  const field = boxes(page).last();
  await field.hover({ position: { x: 4, y: 6 } });
  // Measured after the hover, which may have scrolled the page.
  const sheet = (await image.boundingBox())!;
  await page.mouse.down();
  // The box is held 4 and 6 pixels inside its corner, and the same is added here, so that the
  // corner and not the pointer lands on the spot. For a page that starts at 100 and is 1000 wide,
  // x of 0.1 moves the pointer to 204 and the corner to 200.
  await page.mouse.move(sheet.x + x * sheet.width + 4, sheet.y + y * sheet.width + 6, { steps: 5 });
  await page.mouse.up();
}

/** The top left of the ink around a spot. */
async function inkNear(picture: Buffer, { x, y }: Spot): Promise<Spot> {
  const image = await loadImage(picture);
  const pen = createCanvas(image.width, image.height).getContext('2d');
  pen.drawImage(image, 0, 0);
  // A square a tenth of the width, with the spot in its middle. In a picture 1000 wide, x of 0.55
  // gives a left edge of 500 and a side of 100.
  const [left, top, side] = [x - 0.05, y - 0.05, 0.1].map((part) => Math.round(part * image.width));
  const { data } = pen.getImageData(left, top, side, side);
  // Without any ink these stay infinite, and the comparison with the spot fails.
  const ink = { x: Infinity, y: Infinity };
  for (let pixel = 0; pixel < side * side; pixel++) {
    // Only red is read, which is enough to tell dark marks from light paper. The picture must be
    // opaque, as an empty pixel would count as ink.
    if (data[pixel * 4] > 128) continue;
    // With a side of 100, pixel 250 is column 50 of row 2. The smallest x and y are found
    // separately and may come from different pixels.
    ink.x = Math.min(ink.x, (left + (pixel % side)) / image.width);
    ink.y = Math.min(ink.y, (top + Math.floor(pixel / side)) / image.width);
  }
  return ink;
}

for (const [designed, signed] of [
  [desk, phone],
  [phone, desk],
]) {
  test(`marks land where they were dropped: designed at ${designed.width}, signed at ${signed.width}`, async ({
    page,
    platform,
    browser,
  }) => {
    test.slow();
    const { world } = platform;
    switchOn(world, ConfigKeys.enableSaveSignatureToProfile);
    platform.account('patient').savedSignature = blockSignature();
    const content = await blankPages();
    const file = { fileName: 'a.pdf', contentType: 'application/pdf', content };
    const originalFile = world.files.put({ ...file, ownerId: demoAccounts.nurse }).name;
    const spots = {
      sign: { x: 0.1, y: 0.12 },
      text: { x: 0.55, y: 0.4 },
      tick: { x: 0.8, y: 0.55 },
    };

    await page.setViewportSize(designed);
    const request = await openDesign(page, platform, { originalFile, pageCount: 2 });
    for (const number of [1, 2]) {
      const image = pageImage(page, number);
      await button(page, 'Add signature').click();
      // The new box has to be there before the drop, which takes hold of the last one.
      await expect(boxes(page)).toHaveCount(1);
      await dropAt(page, image, spots.sign);
      await button(page, 'Add text').click();
      await expect(boxes(page)).toHaveCount(2);
      await dropAt(page, image, spots.text);
      await button(page, 'Add checkbox').click();
      await button(page, 'Checkbox without label').click();
      await expect(boxes(page)).toHaveCount(3);
      await dropAt(page, image, spots.tick);
      if (number === 2) break;
      await expectAccessible(page);
      await button(page, 'Next page').click();
      // Boxes are counted on the page in view, so the second round starts again from none.
      await expect(boxes(page)).toHaveCount(0);
    }
    await button(page, 'Send').click();
    await expect(page).toHaveURL(/pending-documents/);
    await expect.poll(() => world.documentReminders).toMatchObject([{ requestId: request.id }]);

    const signer = await anotherPage(browser, platform, { viewport: signed });
    await openRequest(signer, platform, 'patient', request);
    for (const number of [1, 2]) {
      await expect(signer.getByRole('checkbox')).not.toBeChecked();
      await button(signer, 'Sign here').click();
      // The saved signature is offered once. On the second page it goes in without a question.
      if (number === 1) await button(signer, 'Yes').click();
      await expect(signer.getByAltText('Your signature')).toBeVisible();
      await signer.getByRole('textbox').fill('Łukasz');
      await signer.getByRole('checkbox').check();
      if (number === 1) await button(signer, 'Next').click();
    }
    await expectAccessible(signer);
    await confirm(signer);
    await closeMessage(signer, 'The signed document has been submitted.');
    await signer.context().close();

    await openRequest(page, platform, 'nurse', request);
    const url = await page.getByRole('link', { name: 'Download' }).getAttribute('href');
    // Fetched inside the page, where the link belongs. The bytes come back as a plain list of
    // numbers, from which a buffer is made again.
    const pdf = await page.evaluate(
      async (from) => [...new Uint8Array(await (await fetch(from)).arrayBuffer())],
      url!,
    );
    for (const number of [1, 2]) {
      const picture = await drawPage(Buffer.from(pdf), number);
      for (const [kind, spot] of Object.entries(spots)) {
        const ink = await inkNear(picture, spot);
        // Half a hundredth of the width is about 3 points on the upright page and 4 on the turned
        // one.
        expect(Math.abs(ink.x - spot.x), `${kind} on page ${number}`).toBeLessThan(0.005);
        expect(Math.abs(ink.y - spot.y), `${kind} on page ${number}`).toBeLessThan(0.005);
      }
    }
  });
}
