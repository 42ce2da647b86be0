/*
 * Opens lists in the gallery and checks how their rows are reached, drawn, searched and synced.
 * Actions are tried by finger and by keyboard, and the emitted events tell which action was chosen
 * for which row. Redrawing and gaps cannot be seen in the final state, so one test watches the
 * document for changes and another measures each frame while it scrolls. The last test holds back
 * an answer of the platform, to see the list before and after it.
 */
import type { Page } from '@playwright/test';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { now, sentForms } from '../gallery/records/forms';
import { swipe } from '../support/finger';
import { emitted, expect, openPiece, setInputs, test } from '../support/gallery';

test.describe('on a phone', () => {
  test.use({ hasTouch: true, isMobile: true });

  test('a swipe reveals what can be done with a row', async ({ page }) => {
    await openPiece(page, 'data-list/documents');
    const row = page.locator('#document-1');
    const archive = row.getByRole('button', { name: 'Archive' });
    // The button is in the row from the start, only out of sight, so the viewport is what counts.
    // After the swipe a ratio of 1 asks for all of it.
    await expect(archive).not.toBeInViewport();
    await swipe(page.locator('#document-1'));
    await expect(archive).toBeInViewport({ ratio: 1 });
    await expect(row.getByRole('button', { name: 'Cancel' })).toHaveCount(0);

    await archive.tap();
    // The row has closed again before its text is tapped, so the second tap counts as a click on
    // the row.
    await expect(archive).not.toBeInViewport();
    await row.getByText('Plan of treatment').tap();
    // The browser makes the click after the touch.
    await expect
      .poll(() => emitted(page))
      .toEqual([
        ['itemBtnClick', expect.objectContaining({ action: 'archive', index: 1 })],
        ['itemBtnClick', expect.objectContaining({ action: 'click', index: 1 })],
      ]);
  });
});

test('a changed row is drawn alone, and the keyboard reaches all that a row offers', async ({
  page,
}) => {
  // Else the page's rows have times of their own: a minute may have begun since the test was loaded.
  await page.clock.setFixedTime(now * 1000);
  await openPiece(page, 'data-list/forms');
  await page.evaluate(() => {
    // Gathers the id of the row around each change. What changes outside a row goes in as 'the
    // list', so a redrawn list would show up too.
    const changed = new Set<string>();
    Object.assign(globalThis, { changed });
    new MutationObserver((records) =>
      records.forEach(({ target }) => {
        // Changed text is reported with the text node as its target. That has no closest(), so its
        // parent is taken.
        const element = target instanceof Element ? target : target.parentElement;
        changed.add(element?.closest('li')?.id ?? 'the list');
      }),
    ).observe(document.querySelector('app-data-list')!, {
      subtree: true,
      childList: true,
      characterData: true,
      attributes: true,
    });
  });
  // Only the row with id 2 gets other content. It is drawn as '#form-1', since the rows on the
  // page count from 0, and this must be the one id in the set.
  const listData = sentForms.map((row) => (row.id === 2 ? { ...row, message: 'Thank you.' } : row));
  await setInputs(page, { listData });
  await expect(page.locator('#form-1')).toContainText('Thank you.');
  expect(await page.evaluate(() => [...(globalThis as never)['changed']])).toEqual(['form-1']);

  const body = page.locator('#form-1 button').first();
  const archive = page.locator('#form-1').getByRole('button', { name: 'Archive' });
  await body.focus();
  await page.keyboard.press('Tab');
  await expect(archive).toBeInViewport({ ratio: 1 });
  await page.keyboard.press('Shift+Tab');
  await expect(body).toBeInViewport({ ratio: 1 });
  // The first Tab brings the actions into view and the second reaches 'Archive', as the emitted
  // action shows.
  await page.keyboard.press('Tab');
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  // A dialog that the page opens now gives the focus back to the row, not to what is out of sight.
  await expect(body).toBeFocused();
  await expect(archive).not.toBeInViewport();
  expect(await emitted(page)).toEqual([
    ['itemBtnClick', expect.objectContaining({ action: 'archive', index: 1 })],
  ]);
});

/** Scrolls on in each frame until the row is drawn, and counts the frames that show the list's end. */
function framesWithGap(page: Page, row: string): Promise<number> {
  return page.locator('#form-0').evaluate(async (first, last) => {
    const scroller = await first.closest('ion-content')!.getScrollElement();
    let gaps = 0;
    // Ends only when the row turns up. If it is not drawn, the loop runs on until the test's time
    // is over.
    while (!document.querySelector(last)) {
      scroller.scrollBy(0, 200);
      await new Promise(requestAnimationFrame);
      // Measured one frame after the scrolling. In a window 720 high, a last row that ends at 700
      // leaves a gap, and one that ends at 900 does not.
      const end = [...document.querySelectorAll('li')].at(-1)!;
      if (end.getBoundingClientRect().bottom < innerHeight) gaps++;
    }
    return gaps;
  }, row);
}

test('thousands of rows follow each other without a gap, and a search shows its first hit', async ({
  page,
}) => {
  await openPiece(page, 'data-list/5000-rows');
  const rows = page.getByRole('listitem');
  // Only a part of the rows is in the document at a time, so row 100 has to be scrolled to before
  // it exists.
  expect(await rows.count()).toBeLessThan(100);
  expect(await framesWithGap(page, '#form-100')).toBe(0);

  await page.getByLabel('Search').fill('count 4998');
  await expect(page.getByText('Supply count 4998')).toBeInViewport();
  // Typed while the list is far down, so it has to come back up to its first hit. The match is
  // exact because 'Supply count 20' begins in the same way.
  await page.getByLabel('Search').fill('count');
  await expect(page.getByText('Supply count 2', { exact: true })).toBeInViewport();
  expect(await rows.count()).toBeLessThan(100);
});

test('forms on the phone can be synced when the servers did not tell their state', async ({
  context,
  page,
  platform,
}) => {
  const { getOfflineDraftStatus } = ApiEndpoints;
  const slow = platform.faults.hold(getOfflineDraftStatus);
  // The answer is both held back and set to fail, so the list can be looked at while it waits and
  // after the failure.
  platform.faults.fail(getOfflineDraftStatus, 500);
  await openPiece(page, 'data-list/offline');
  const sync = page.getByRole('button', { name: 'Sync' });
  await expect.poll(() => platform.received(getOfflineDraftStatus)).toHaveLength(1);
  // Three rows offer 'Sync' in the end, yet the platform is asked about one draft only.
  expect(platform.received(getOfflineDraftStatus)[0].query['draftIds']).toBe('2002');
  await expect(sync).toHaveCount(0);

  slow.end();
  // A failed answer is not taken for a refusal: with the state unknown, the rows can still be
  // synced.
  await expect(sync).toHaveCount(3);
  await sync.first().click();
  expect(await emitted(page)).toEqual([
    ['itemBtnClick', expect.objectContaining({ action: 'sync', index: 0 })],
  ]);
  // Without a network there is nothing to sync with, so the buttons go again.
  await context.setOffline(true);
  await expect(sync).toHaveCount(0);
});
