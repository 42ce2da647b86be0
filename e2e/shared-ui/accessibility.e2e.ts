/*
 * Opens pieces of the gallery, clicks through to what is hidden at first, and runs the
 * accessibility check on that state.
 */
import { expectAccessible } from '../support/accessibility';
import { expect, openPiece, test } from '../support/gallery';

for (const [piece, taps, sign] of [
  ['messages/all', ['Warning'], 'Careful'],
  ['messages/all', ['Three choices'], 'Save and leave'],
  ['messages/all', ['Long question'], 'will be deleted'],
  ['messages/all', ['Long message'], 'will be deleted'],
  ['search-bar/inbox', ['Filter messages', 'Message type'], 'Masked'],
  ['search-bar/forms', ['Period'], 'Last month'],
  ['viewer/pdf', ['Open'], 'Care plan, page 1'],
] as const) {
  test(`${piece} is accessible after ${taps.join(', ')}`, async ({ page }) => {
    await openPiece(page, piece);
    // One after the other, as a later button may be there only once an earlier one was clicked.
    for (const name of taps) await page.getByRole('button', { name }).click();
    // Without this wait the check could judge the state before the last click.
    await expect(page.getByText(sign).first()).toBeVisible();
    await expectAccessible(page);
  });
}
