/*
 * Checks when the veil of the app's loader covers the page and when it goes. Chosen calls to the
 * local platform are held back and released one at a time, so that each test fixes the order in
 * which answers come. Thus a veil can be seen to wait for its own work only, neither going with
 * another answer nor staying for a page that was left.
 */
import type { Page } from '@playwright/test';
import { addVisit } from '../../local-platform/areas/visits/visits';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ServerPaths } from '../../src/app/core/constants/server-paths';
import { button } from '../support/controls';
import { Phone } from '../support/phone';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import { entries, openCalendar } from '../visit-editing/visit-page';

const veil = (page: Page) => page.locator('app-loader .veil');

test('a visit that opens keeps the user waiting until it is there', async ({ page, platform }) => {
  platform.world.visits = [];
  const { key } = addVisit(platform.world, { title: 'Infusion' });
  await openCalendar(page, platform, 'scheduler');
  await entries(page, 'Infusion').first().click();
  // Held only after the entry was clicked, so what waits is the loading that Edit starts.
  const slow = platform.faults.hold(`visits/${key}`);
  // Listening begins before the click, as a quick answer could otherwise be missed.
  const other = page.waitForResponse(/visitTypes/);
  await button(page, 'Edit').click();
  // One answer has come and the visit itself has not: the form must not show yet, and the veil
  // must not lift.
  await other;
  await expect(page.getByLabel('Visit title')).toHaveCount(0);
  await expect(veil(page)).toBeVisible();
  slow.end();
  await expect(page.getByLabel('Visit title')).toHaveValue('Infusion');
  await expect(veil(page)).toHaveCount(0);
});

test('a page left in the middle of its work gives way to the next one', async ({
  page,
  platform,
}) => {
  const counting = platform.faults.hold('mySignatureRequestCount');
  await openSignedIn(page, platform, 'nurse');
  await button(page, 'Documents').click();
  await expect(veil(page)).toBeVisible();
  // The call is still open here. The veil has to go because its page was left, not because the
  // work was done.
  await page.goBack();
  await expect(veil(page)).toHaveCount(0);
  // Until the page has gone, its header stands beside the next one's.
  await expect(page.getByRole('heading', { level: 1 })).toHaveText(['Vorabel']);

  const searching = platform.faults.hold('getPatientExternalInfo');
  await button(page, 'Menu').click();
  await button(page, 'Patients').click();
  await expect(veil(page)).toBeVisible();
  // Several calls may share an address, so the right one is known by the text it posts.
  const counted = page.waitForResponse((response) =>
    Boolean(response.request().postData()?.includes('mySignatureRequestCount')),
  );
  counting.end();
  await counted;
  // The answer belongs to the page that was left. If it lifted the veil, the patient list would be
  // uncovered while its own search still runs.
  await expect(veil(page)).toBeVisible();
  searching.end();
  await expect(veil(page)).toHaveCount(0);
  await expect(page.locator('app-patient-listing').getByRole('listitem')).toHaveCount(10);
});

test('a click on the home page counts, whatever arrives before it ends', async ({
  page,
  platform,
}) => {
  await Phone.hold(page, 'ios');
  // Notes how the call display looks in the moment it first enters the document, which is too
  // short to be caught from outside. The result goes into an attribute that the test can read
  // later.
  await page.addInitScript(() => {
    const watch = new MutationObserver(() => {
      const call = document.querySelector('app-video-call');
      if (!call) return;
      watch.disconnect();
      document.documentElement.dataset['callDisplay'] = getComputedStyle(call).display;
    });
    watch.observe(document, { childList: true, subtree: true });
  });
  const counts = platform.faults.hold('mySignatureRequestCount');
  const notices = platform.faults.hold(ApiEndpoints.getAlertMessage);
  const registration = platform.faults.hold(ServerPaths.createAWSPlatformUserEndpoint);
  await openSignedIn(page, platform, 'nurse');
  await expect(page.locator('html')).toHaveAttribute('data-call-display', 'none');
  await registration.hasArrived;
  await expect(veil(page)).toHaveCount(0);

  await button(page, /^Menu/).hover();
  // Press and release are separate steps, so that a veil and a notice can both arrive while the
  // button is held down.
  await page.mouse.down();
  counts.end();
  await expect(veil(page)).toBeVisible();
  registration.end();
  await expect(page.getByText("You'll get notifications")).toBeInViewport({ ratio: 1 });
  // The release has to complete the click on the menu button although the veil came up in between;
  // the menu's "Sign out" proves it.
  await page.mouse.up();
  await expect(button(page, 'Sign out')).toBeInViewport();
  notices.end();
});
