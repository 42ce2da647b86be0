import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import { expectNoToast } from '../support/toasts';

const { fetchMessages, getDeliveryListing, getMyFormWorklist, messageFormCount } = ApiEndpoints;

test('what the app loads again by itself may fail without a word, and leaves the page as it is', async ({
  page,
  platform,
}) => {
  const { sockets, world } = platform;
  const patient = platform.account('patient');
  const gap = () => sockets.drop();
  const formNews = () => sockets.send(patient, SocketEvents.formPolling);
  for (const [url, shown, call, cause] of [
    ['/document-center/pending-documents', 'Consent to home infusion', 'mySignatureRequest', gap],
    ['/form-center/pending-forms', 'Weekly symptom check', getMyFormWorklist, gap],
    ['/delivery-center/pending-delivery', world.deliveries[0].ticket, getDeliveryListing, gap],
    ['/message-center/messages/active', 'AIR IN LINE', fetchMessages, gap],
    ['/home', 'Welcome', messageFormCount, gap],
    // The badges are kept up to date on every page.
    ['/education-center/materials', 'Caring for your PICC line', fetchMessages, gap],
    ['/education-center/materials', 'Caring for your PICC line', messageFormCount, formNews],
  ] as const) {
    // Another line of the table may have had its failure from the same call.
    const before = platform.received(call).length;
    const answers = () =>
      platform
        .received(call)
        .slice(before)
        .map(({ status }) => status);
    await openSignedIn(page, platform, 'patient', url);
    await expect(page.getByText(shown).first()).toBeVisible();
    await sockets.untilJoined(patient);
    // The inbox opens with what the session has fetched already, and tells if its own call fails.
    if (shown === 'AIR IN LINE')
      await expect.poll(() => answers().filter(Boolean).length).toBeGreaterThan(1);
    const outage = platform.faults.fail(call, 500);
    cause();
    await expect.poll(answers).toContain(500);
    outage.end();
    // Once a later try has its answer, the page has heard of the failure.
    const tries = answers().length;
    cause();
    await expect.poll(() => answers().slice(tries)).toContain(200);
    await expectNoToast(page);
    await expect(page.locator('app-load-failure')).toHaveCount(0);
    await expect(page.getByText(shown).first()).toBeVisible();
  }
});
