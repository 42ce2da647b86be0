/*
 * Double-clicks the opener of one piece after another and checks that a single overlay stands
 * there afterwards, so the second click may not open another.
 */
import { expect, openPiece, test } from '../support/gallery';

const openers = [
  { piece: 'page-frame/page', opener: '#socket-icon', opens: 'ion-popover' },
  { piece: 'pickers/country', opener: 'button', opens: 'ion-popover' },
  { piece: 'pickers/date', opener: '#dob', opens: 'ion-modal' },
  { piece: 'viewer/picture', opener: 'button >> text=Open', opens: 'ion-modal' },
];

test('a double tap opens one chooser, sheet or viewer', async ({ page }) => {
  for (const { piece, opener, opens } of openers) {
    await openPiece(page, piece);
    await page.locator(opener).dblclick();
    // One loop runs through the pieces, so the piece's name goes into the failure text.
    await expect(page.locator(opens), piece).toBeVisible();
    await expect(page.locator(opens), piece).toHaveCount(1);
  }
});
