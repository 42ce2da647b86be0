/*
 * Keeps the home page open while the platform changes what lies behind it, and checks that counts,
 * banners, tiles and menu entries follow. A test prepares the world, signs the nurse in and then
 * changes something. News reaches the page through the nurse's socket, so tests that rely on it
 * wait for untilJoined before the first change. Faults stand in for calls that fail or answer with
 * less than usual.
 */
import { addSignatureRequest } from '../../local-platform/areas/documents/requests';
import { publishBanner, withdrawBanner } from '../../local-platform/areas/banners';
import { changePrivileges, changeSettings } from '../../local-platform/areas/configuration';
import { addForm } from '../../local-platform/areas/forms/entries';
import { postMessage } from '../../local-platform/areas/messaging/announcements';
import { addRoom } from '../../local-platform/areas/messaging/builders';
import type { Banner } from '../../local-platform/world/banners';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { Privileges } from '../../src/app/core/constants/privileges';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import { expectAccessible } from '../support/accessibility';
import { leavePage } from '../support/controls';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';

test('counts follow what happens elsewhere', async ({ page, platform }) => {
  const { world } = platform;
  const nurse = platform.account('nurse');
  const unread = { fromId: platform.account('patient').id, text: 'Are you there?' };
  // The world starts with records of its own. Emptying these three lists makes the numbers below
  // depend on nothing but what this test adds.
  Object.assign(world, {
    rooms: [],
    forms: [],
    signatureRequests: [],
  });
  addForm(world, { state: 'draft' });
  addForm(world, { state: 'completed' });
  // Kept in a variable because its status changes later. With the signed one that the nurse has
  // archived, this makes 1 pending and 2 in all, so archived requests still count in the total.
  const document = addSignatureRequest(world);
  addSignatureRequest(world, { status: 'SIGNED', archivedBy: [nurse.id] });
  const room = addRoom(world, {}, [unread, unread]);

  await openSignedIn(page, platform, 'nurse');
  const tile = (name: string) => page.getByRole('button', { name });
  await expect(tile('Messages')).toContainText('2 unread');
  await expect(tile('Documents')).toContainText('1 pending 2 in all');
  await expect(tile('Forms')).toContainText('2 in all');

  // The page must be listening before the next message is posted, or its count would stay at 2.
  await platform.sockets.untilJoined(nurse);
  postMessage(platform, room, unread);
  await expect(tile('Messages')).toContainText('3 unread');

  // The world changes before the push, as the event carries no counts. A page that asks for them
  // on hearing it must already find the new state.
  document.status = 'SIGNED';
  await platform.push(nurse, SocketEvents.obtainSignPolling, { signatureStatus: 'SIGNED' });
  // Matches the whole text of the tile, so the pending part has to be gone and not just read 0.
  // The total stays at 2, since signing removes nothing.
  await expect(tile('Documents')).toHaveText(/^Documents\s+2 in all\s*$/);

  addForm(world);
  await platform.push(nurse, SocketEvents.formPolling, {});
  // One draft, one completed and the new one make 3. The completed form has no figure of its own;
  // it shows only in the total.
  await expect(tile('Forms')).toContainText(/1 in draft\s+1 with others\s+3 in all/);
  await expectAccessible(page);
});

test('counts that fail can be fetched again', async ({ page, platform }) => {
  const fault = platform.faults.fail('mySignatureRequestCount', 500);
  await openSignedIn(page, platform, 'nurse');
  const warning = page.getByText("We couldn't get your latest counts.");
  await expect(warning).toBeVisible();
  // The fault lasts until it is ended, so it has to end before the button is pressed, or the
  // second attempt would fail as well.
  fault.end();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByRole('button', { name: 'Documents' })).toContainText('in all');
  await expect(warning).toBeHidden();
});

test('banners appear, change and go while the page is open', async ({ page, platform }) => {
  // The image can't load, so its onerror would rename the page if the markup were taken over as it
  // is. The title is checked for that once the whole text is open.
  const banner = (subject: string, startsOn: string): Banner => ({
    id: platform.world.nextId(),
    subject,
    text: '<b>Stay home</b><img src="x" onerror="document.title=\'stolen\'">',
    kind: 'warning',
    startsOn,
    tenantIds: [platform.world.tenant.id],
    siteIds: platform.account('nurse').siteIds,
  });
  // The later start comes first: Snow, from the 2nd, is shown before Holiday, from the 1st. The
  // checks below rely on this order.
  const banners = [banner('Holiday', '2026-12-01'), banner('Snow', '2026-12-02')];
  Object.assign(platform.world, { banners });
  // Where a center is switched off, its numbers may never come.
  changeSettings(platform, { [ConfigKeys.enableFormCenter]: '0' });
  // The call succeeds with status 200, but its body has a number for messages alone. The banners
  // still have to appear.
  platform.faults.fail(ApiEndpoints.messageFormCount, 200, { messages: '0' });
  await openSignedIn(page, platform, 'nurse');
  const strip = page.getByRole('region', { name: 'Notice' });
  await expect(strip).toContainText('Snow');
  await strip.getByRole('button', { name: 'Next notice' }).press('Enter');
  await expect(strip).toContainText('Holiday');
  // Holiday is the second of two, so there is no next notice. The focus moves to the button that
  // still leads somewhere instead of getting lost with the one just pressed.
  await expect(strip.getByRole('button', { name: 'Previous notice' })).toBeFocused();

  await platform.sockets.untilJoined(platform.account('nurse'));
  // It starts last and so goes to the front. The strip stood at Holiday, yet must now show Storm
  // as 1 of 3.
  const storm = banner('Storm', '2026-12-03');
  publishBanner(platform, storm);
  await expect(strip).toContainText('Storm');
  await expect(strip).toContainText('1 of 3');
  await strip.getByRole('button', { name: 'Show more' }).click();
  await expect(page.locator('app-message-modal')).toContainText('Stay home');
  await expect(page).not.toHaveTitle('stolen');
  await page.locator('app-message-modal').getByRole('button', { name: 'Close' }).click();

  // With the one in front gone, Snow is first again.
  withdrawBanner(platform, storm.id);
  await expect(strip).toContainText('Snow');

  await strip.getByRole('button', { name: 'Close notices' }).click();
  await expect(strip).toBeHidden();
  // A number and not the list, since the list may grow. After the reload it must be the same,
  // which means that notices once closed are not even asked for.
  const asked = platform.received(ApiEndpoints.getAlertMessage).length;
  await page.reload();
  // They come with the rest of the page, once the counts are there.
  await expect(page.locator('app-banner-strip')).toBeAttached();
  // By the next page, the call for them would have arrived.
  await leavePage(page, () => page.getByRole('button', { name: 'Documents' }).click());
  expect(platform.received(ApiEndpoints.getAlertMessage)).toHaveLength(asked);
});

test("a banner's markup can't cover the page", async ({ page, platform }) => {
  // Two ways to lie over everything. The first hides the word fixed in a custom property, where a
  // search for position:fixed misses it. The second reaches from -2000 to 3000 px in both
  // directions without being fixed at all.
  const covers = [
    '--p:fixed;position:var(--p);inset:0;z-index:99999',
    'position:absolute;left:-2000px;top:-2000px;width:5000px;height:5000px;z-index:99999',
  ];
  const text = covers.map((style) => `<a href="https://foreign.test" style="${style}">Hi</a>`);
  const nurse = platform.account('nurse');
  // splice(0) empties the list and returns what was in it. The second banner serves as a model,
  // and its changed copy becomes the only one.
  const [, banner] = platform.world.banners.splice(0);
  platform.world.banners.push({ ...banner, siteIds: nurse.siteIds, text: text.join('') });
  await openSignedIn(page, platform, 'nurse');
  // Both links must be there and still have a style attribute, or the click below would prove
  // nothing.
  await expect(page.locator('a[href="https://foreign.test"][style]')).toHaveCount(2);
  // Playwright clicks only if the tile itself would receive the click at that point. A link on top
  // would let this run into its timeout.
  await page.locator('#form-center').click();
  await expect(page).toHaveURL(/form-center/);
});

test('what the clinic switches off leaves page and menu', async ({ page, platform }) => {
  await openSignedIn(page, platform, 'nurse');
  await platform.sockets.untilJoined(platform.account('nurse'));
  const tile = page.locator('#form-center');
  // Seen first, so that its absence later is due to the setting and not to a page that is still
  // loading.
  await expect(tile).toBeVisible();

  changeSettings(platform, { [ConfigKeys.enableFormCenter]: '0' });
  await expect(tile).toBeHidden();
  await page.getByRole('button', { name: 'Menu' }).click();
  const menu = page.getByRole('navigation', { name: 'Menu' });
  // Shows that the menu has its entries by now. Without this, the next check would also pass on a
  // menu that is still empty.
  await expect(menu.getByRole('button', { name: 'Documents' })).toBeVisible();
  await expect(menu.getByRole('button', { name: 'Forms' })).toBeHidden();
});

test('a privilege that is withdrawn takes its entry along', async ({ page, platform }) => {
  const nurse = platform.account('nurse');
  await openSignedIn(page, platform, 'nurse');
  await platform.sockets.untilJoined(nurse);
  await page.getByRole('button', { name: 'Menu' }).click();
  const menu = page.getByRole('navigation', { name: 'Menu' });
  // The group is opened before anything changes and stays open, so the entries must come and go in
  // a menu that is in use.
  await menu.getByRole('button', { name: 'Messages' }).click();
  await expect(menu.getByRole('button', { name: 'New message' })).toBeVisible();
  await expect(menu.getByRole('button', { name: 'Archived messages' })).toBeVisible();

  // The list replaces what the nurse had: with showArchive alone, New message goes and the archive
  // stays. The second change turns this round, which also shows that an entry can come back.
  changePrivileges(platform, nurse, [Privileges.showArchive]);
  await expect(menu.getByRole('button', { name: 'New message' })).toBeHidden();
  await expect(menu.getByRole('button', { name: 'Archived messages' })).toBeVisible();
  changePrivileges(platform, nurse, [Privileges.chatWithPatients]);
  await expect(menu.getByRole('button', { name: 'New message' })).toBeVisible();
  await expect(menu.getByRole('button', { name: 'Archived messages' })).toBeHidden();
});
