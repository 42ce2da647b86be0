/*
 * Opens toasts and messages from the buttons of one piece and checks how they live beside the rest
 * of the page: who has the focus, what closes them, how long they stay and where they stand. The
 * tests use both pointer and keyboard, and the last one puts a frame over most of the window to
 * see the message move.
 */
import { expectAccessible } from '../support/accessibility';
import { answerAlert } from '../support/alerts';
import { expect, openPiece, test } from '../support/gallery';

test('a toast that stays can be closed without a mouse', async ({ page }) => {
  await openPiece(page, 'messages/all');
  await page.getByRole('button', { name: 'Filter toast' }).press('Enter');
  const close = page.getByRole('button', { name: 'Close' });
  await expect(close).toBeVisible();
  await page.keyboard.press('Tab');
  await expect(close).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(close).toHaveCount(0);
});

test('a message lets the page be used, stays after a failure, and closes at a tap or by key', async ({
  page,
}) => {
  await openPiece(page, 'messages/all');
  const message = page.getByRole('alert').filter({ hasText: 'Your file was not saved.' });
  const opener = page.getByRole('button', { name: 'Message', exact: true });
  await opener.click();
  await expect(message).toBeVisible();
  // A message that took the focus would interrupt whoever is typing.
  await expect(opener).toBeFocused();
  // It may be about a question, which must stay in sight: a click waits until nothing else gets it.
  await page.locator('legend').click({ trial: true });
  await page.getByRole('button', { name: 'Good news' }).click();
  const news = page.getByRole('alert').filter({ hasText: 'Your form was sent.' });
  await expect(news).toBeVisible();
  await expectAccessible(page);
  // Good news goes by itself, while the failure told before it has to stay.
  await expect(news).toHaveCount(0);
  // Something else has worked.
  await expect(message).toBeVisible();
  // Both ways of closing are tried while a question is open. Escape may close the message only:
  // answerAlert still has to find the question afterwards.
  for (const close of [() => message.click(), () => page.keyboard.press('Escape')]) {
    await page.getByRole('button', { name: 'Question', exact: true }).click();
    await expect(page.getByRole('alertdialog')).toBeVisible();
    await expect(message).toBeVisible();
    await close();
    await expect(message).toHaveCount(0);
    await answerAlert(page, 'Cancel');
    await opener.click();
  }

  await page.getByRole('button', { name: 'Long message' }).click();
  // A list with one entry asks for exactly one element, so the long message must have replaced the
  // one that the loop opened last.
  await expect(page.locator('app-common-message')).toHaveText([/will be deleted/]);
  await expectAccessible(page);
});

test('a message makes room for a frame, in which people may fill in a form', async ({ page }) => {
  await openPiece(page, 'messages/all');
  await page.getByRole('button', { name: 'Message', exact: true }).click();
  const message = page.locator('app-common-message');
  const frame = page.locator('iframe');
  for (const edge of ['top', 'bottom']) {
    await page.evaluate((side) => {
      // The frame of the round before has to go, or the locator would match two.
      document.querySelector('iframe')?.remove();
      const style = `position: fixed; left: 0; ${side}: 0; width: 100%; height: 75%; z-index: 9`;
      document.body.append(Object.assign(document.createElement('iframe'), { style }));
    }, edge);
    const isFree = async () => {
      const [form, told] = await Promise.all([frame.boundingBox(), message.boundingBox()]);
      // The message must end above the frame or begin below it. In a window 800 high, a frame at
      // the top reaches down to 600, so the message has to start at 600 or lower.
      return told!.y + told!.height <= form!.y || told!.y >= form!.y + form!.height;
    };
    // The message moves only after the frame has come, so its place is asked for repeatedly.
    await expect.poll(isFree).toBe(true);
  }
});
