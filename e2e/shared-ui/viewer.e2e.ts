/*
 * Opens PDFs and pictures in the viewer and checks waiting, failing, drawing and zooming. With
 * openPdf the browser claims to show PDFs itself and the document goes into a frame; the phone
 * tests leave that claim out and get pages drawn by the app. Routes and init scripts are set up
 * before the piece opens, since they have to be there when the page asks for something or starts
 * its scripts.
 */
import type { Locator, Page } from '@playwright/test';
import { answerAlert } from '../support/alerts';
import { expect, openPiece, setInputs, test } from '../support/gallery';

/** The test browser saves PDFs; the address bar's browsers of most people show them. */
async function openPdf(page: Page, url: string): Promise<void> {
  // Init scripts run before the page's own, so this has to come before openPiece. The property on
  // the object itself hides the one that navigator inherits.
  await page.addInitScript(() =>
    Object.defineProperty(navigator, 'pdfViewerEnabled', { get: () => true }),
  );
  await openPiece(page, 'viewer/pdf');
  await setInputs(page, { url });
  await page.getByRole('button', { name: 'Open' }).click();
}

/** As a busy browser does: what left the screen and came back is reported in one go. */
function reportComingWithLeaving(): void {
  // The class to extend is looked up before the assignment takes place, so the new class still
  // builds on the browser's own.
  globalThis.IntersectionObserver = class extends IntersectionObserver {
    constructor(report: IntersectionObserverCallback, options?: IntersectionObserverInit) {
      const changes: IntersectionObserverEntry[] = [];
      super((latest, observer) => {
        changes.push(...latest);
        // Entries pile up until the latest one says that something is on screen. Then splice
        // empties the list and hands all of them on in their order. An element that leaves is thus
        // reported only together with a later arrival.
        if (changes.at(-1)!.isIntersecting) report(changes.splice(0), observer);
      }, options);
    }
  };
}

/** Brings a page from far away onto the screen, and tells which one is drawn first. */
function jumpTo(pages: Locator, number: number): Promise<number> {
  return pages.evaluate(async ({ children }, place) => {
    // The promise's function runs at once, so the pages are being watched before the scrolling
    // starts and the first drawing cannot be missed.
    const isDrawn = new Promise<MutationRecord[]>((resolve) => {
      const observer = new MutationObserver(resolve);
      // The place counts from 0, so page 8 has place 7 and pages 6 to 10 are watched. The number
      // has to be 3 or more, because slice would take a negative start as counted from the end.
      const around = [...children].slice(place - 2, place + 3);
      for (const page of around) observer.observe(page, { childList: true, subtree: true });
    });
    children[place]!.scrollIntoView();
    // One observer serves all five pages and gets its records in order of time, so the first
    // record belongs to the page drawn first.
    const [drawn] = await isDrawn;
    return 1 + [...children].findIndex((page) => page.contains(drawn!.target));
  }, number - 1);
}

const overlay = (page: Page) => page.locator('app-loader .veil');
const loadingSign = (page: Page) => page.locator('app-pdf-frame app-list-loader');

test('a PDF that does not come can be closed at any time', async ({ page }) => {
  // The handler neither answers nor passes the request on, so it stays open for the whole test.
  await page.route('**/plan.pdf', () => undefined);
  await openPdf(page, 'plan.pdf');
  await expect(loadingSign(page)).toBeVisible();
  await expect(page.locator('ion-modal')).toBeFocused();
  await page.getByRole('button', { name: 'Close' }).click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  // The modal has gone with its request still open, and no overlay for waiting may be left behind.
  await expect(overlay(page)).toHaveCount(0);
});

test('a PDF that is slow and then missing can be asked for again', async ({ page }) => {
  let asked = 0;
  let answer = () => {};
  // The function that settles the promise is handed out, so the test decides when the first answer
  // comes. Later requests find the promise settled and are answered at once.
  const isDue = new Promise<void>((resolve) => (answer = resolve));
  await page.route('**/plan.pdf', async (route) => {
    await isDue;
    await route.fulfill({ status: 404, contentType: 'text/html', body: `Missing ${++asked}` });
  });
  await openPdf(page, 'plan.pdf');
  await expect(loadingSign(page)).toBeVisible();
  answer();
  await answerAlert(page, 'Try again');
  // The counter goes up with each answer, so this text proves that "Try again" has sent a new
  // request.
  await expect(page.frameLocator('iframe').getByText('Missing 2')).toBeVisible();
  await answerAlert(page, 'Cancel');
  await expect(loadingSign(page)).toHaveCount(0);
});

test('an address that is a script gives an empty page', async ({ page }) => {
  // Were the script run, it would change the title of the page around the frame. So the title is
  // checked along with the frame's address.
  await openPdf(page, 'javascript:parent.document.title = "mine"');
  await expect(page.locator('iframe')).toHaveAttribute('src', 'about:blank');
  await expect(page).toHaveTitle('Vorabel');
  await expect(loadingSign(page)).toHaveCount(0);
});

test.describe('on a phone', () => {
  test.use({ hasTouch: true });

  test("a PDF shows page by page, with the app's own reader", async ({ page, baseURL }) => {
    // Gathers the hosts of web requests that go elsewhere than localhost. Addresses such as blob:
    // or data: leave the machine alone and are passed over.
    const foreign: string[] = [];
    page.on('request', (request) => {
      const { hostname, protocol } = new URL(request.url());
      if (protocol.startsWith('http') && !hostname.endsWith('localhost')) foreign.push(hostname);
    });
    await page.addInitScript(reportComingWithLeaving);
    await openPiece(page, 'viewer/pdf');
    await page.getByRole('button', { name: 'Open' }).click();
    // Without an exact match, "page 1" would also fit pages 10, 11 and 12.
    await expect(page.getByText('Care plan, page 1', { exact: true })).toBeVisible();
    // The last page is drawn only once it comes near the screen, which the scrolling below brings
    // about.
    await expect(page.getByText('Care plan, page 12')).toHaveCount(0);
    await page.locator('app-pdf-page').last().scrollIntoViewIfNeeded();
    await expect(page.getByText('Care plan, page 12')).toBeVisible();
    expect(foreign, `Requests beside those to ${baseURL}`).toEqual([]);
  });

  test('a PDF whose reader is lost on the way is not waited for', async ({ page }) => {
    // The script of the reader's worker is missing here, so the viewer has to tell of the failure
    // instead of waiting on.
    await page.route('**/worker-*.js', (route) => route.fulfill({ status: 404 }));
    await openPiece(page, 'viewer/pdf');
    await page.getByRole('button', { name: 'Open' }).click();
    await expect(page.getByText("We couldn't load this document.")).toBeVisible();
  });

  test('a PDF draws where it was scrolled to, and keeps its length', async ({ page }) => {
    await openPiece(page, 'viewer/pdf');
    await page.getByRole('button', { name: 'Open' }).click();
    await expect(page.getByText('Care plan, page 1', { exact: true })).toBeVisible();
    const pages = page.locator('app-pdf-pages .pages');
    const length = () => pages.evaluate((element) => element.scrollHeight);
    // Pages not drawn yet must already take up their room. Otherwise the length would change with
    // each drawing and the place scrolled to would slip away.
    const lengthBefore = await length();
    expect(await jumpTo(pages, 8)).toBe(8);
    expect(await length()).toBe(lengthBefore);
    // Nothing else is left to draw, so the first page to come back would be next.
    await expect(page.getByText('Care plan, page 11')).toBeVisible();
    expect(await jumpTo(pages, 3)).toBe(3);
  });

  for (const [what, piece, shown] of [
    ['a picture', 'viewer/picture', 'app-zoom-picture img:not(.awaited)'],
    ['a PDF', 'viewer/pdf', 'app-pdf-page:first-child'],
  ]) {
    test(`${what} grows under two fingers and stays below them`, async ({ page }) => {
      await openPiece(page, piece);
      await page.getByRole('button', { name: 'Open' }).click();
      const picture = page.locator(shown);
      await expect(picture).toBeVisible();
      // The viewer takes the focus once it has come to rest.
      await expect(page.locator('ion-modal')).toBeFocused();
      const { x, y, width, height } = (await picture.boundingBox())!;
      // Each number is a finger's distance to the right of the picture's middle. With no numbers
      // the list is empty, which is what the end of a touch calls for.
      const fingers = (sides: number[]) =>
        sides.map((side) => ({ x: x + width / 2 + side, y: y + height / 2 }));
      const phone = await page.context().newCDPSession(page);
      const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...sides: number[]) =>
        phone.send('Input.dispatchTouchEvent', { type, touchPoints: fingers(sides) });
      // The fingers start 60 apart and end 180 apart, which makes the picture three times as wide.
      // In between they stand at -90 and 60, so their middle lies 15 to the left until the second
      // finger has caught up.
      await touch('touchStart', -30, 30);
      await touch('touchMove', -60, 60);
      // One finger is ahead of the other.
      await touch('touchMove', -90, 60);
      await touch('touchMove', -90, 90);
      await touch('touchEnd');

      const shownWidth = async () => (await picture.boundingBox())?.width;
      await expect.poll(shownWidth).toBeCloseTo(width * 3, 0);
      const grown = (await picture.boundingBox())!;
      // The middle of the fingers is back where it began, so the middle of the picture has to be
      // there too, to within half a pixel.
      expect(grown.x + grown.width / 2).toBeCloseTo(x + width / 2, 0);
      expect(grown.y + grown.height / 2).toBeCloseTo(y + height / 2, 0);
    });
  }
});
