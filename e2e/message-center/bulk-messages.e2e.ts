/*
 * Sends broadcasts and masked messages through the bulk message page and checks the rooms that
 * come of them on the local platform. A test signs in, chooses recipients in a sheet, fills the
 * form and sends, then compares what the page says with the requests and rooms the platform has
 * recorded. Faults are switched on and off between attempts, so one filled form meets several
 * refusals before it gets through. The helpers at the top serve the site chooser, which narrows
 * who can be reached.
 */
import type { Locator, Page } from '@playwright/test';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { RoutePaths } from '../../src/app/core/constants/route-paths';
import { anotherPage } from '../chat-room/room-page';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage } from '../support/alerts';
import { openMenu } from '../support/controls';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';
import { expectKept } from '../support/unsaved-input';

/**
 * The content is the same for each file and no MIME type is given, so only the name tells tool.exe
 * from plan.pdf.
 */
const file = (name: string) => ({ name, mimeType: '', buffer: Buffer.from('%PDF-1.4') });
const send = (page: Page) => page.getByRole('button', { name: 'Send', exact: true });

/**
 * The caller hands over a locator and not a name, because a change can be a checkbox or the Reset
 * button. Done closes the chooser again, so calls can follow one another.
 */
async function changeSites(page: Page, change: (sites: Locator) => Locator): Promise<void> {
  const sites = page.locator('app-sites');
  await sites.getByRole('button').first().click();
  await change(sites).click();
  await sites.getByRole('button', { name: 'Done' }).click();
}

/**
 * Asking for a checked box makes this work one way only: for a site that is already left out
 * nothing matches, and the click times out instead of ticking it again.
 */
const leaveOutSite = (page: Page, name: string) =>
  changeSites(page, (sites) => sites.getByRole('checkbox', { name, checked: true }));

test('a broadcast reaches the chosen roles and tags at the chosen site, and survives failures', async ({
  page,
  platform,
  browser,
}) => {
  const patientPage = await anotherPage(browser, platform);
  await openSignedIn(patientPage, platform, 'patient');
  platform.account('patient').userTagIds = [602];
  await openSignedIn(page, platform, 'nurse', '/message-center/send-bulk-messages');
  await send(page).click();
  await closeMessage(page, 'at least one recipient');

  await leaveOutSite(page, 'Eastgate');
  await page.locator('#choose-recipient').click();
  await page.getByRole('checkbox', { name: 'Fall risk' }).check();
  await page.getByRole('checkbox', { name: 'Nurse' }).check();
  await expectAccessible(page);
  await page.locator('#submit').click();
  // The less-than sign, the line break and the tags are there to be escaped; the pattern for the
  // stored text below looks for entities in their place.
  await page.getByLabel('Message', { exact: true }).fill('Keep doses < 8 °C\n<b>today</b>');
  await page
    .locator('#attach-file')
    .setInputFiles(['plan.pdf', 'tool.exe', 'stock.xlsx', 'old.pdf'].map(file));
  await closeMessage(page, 'tool.exe files types are not supported');
  await page.getByRole('button', { name: 'Remove old.pdf' }).click();
  await page.getByRole('button', { name: 'Priority' }).click();
  await page.getByRole('button', { name: 'High', exact: true }).click();
  await expect(page.getByRole('button', { name: 'Priority: High' })).toBeVisible();
  await expectAccessible(page);

  // The status is 200 and the refusal sits in the body, with one entry for each file still
  // attached: plan.pdf, then stock.xlsx. The second entry does not name its file, yet the alert
  // has to.
  const refusedFile = platform.faults.fail(ApiEndpoints.messageFileUpload, 200, [
    { success: true, msg: 'plan.pdf', view: 'pdf' },
    { success: false, msg: 'It is damaged.' },
  ]);
  await send(page).click();
  await closeMessage(page, 'stock.xlsx');
  refusedFile.end();

  await changeSites(page, (sites) => sites.getByRole('button', { name: 'Reset' }));
  await send(page).click();
  await closeMessage(page, 'Please choose a site.');
  await changeSites(page, (sites) => sites.getByRole('checkbox', { name: 'Harbour' }));

  // This refused request is recorded like any other, so it counts towards the two that are
  // expected below.
  const refusedSend = platform.faults.fail(ApiEndpoints.broadcastMessage, 200, { success: false });
  await send(page).click();
  await expectToast(page, 'Something went wrong');
  refusedSend.end();

  // Her socket has to be joined before the message goes out, or the event that her app
  // acknowledges at the end could pass her by.
  await platform.sockets.untilJoined(platform.account('patient'));
  // Both clicks run in one go inside the page, with no waiting in between as two Playwright clicks
  // would have. The second must not send again.
  await send(page).evaluate((button: HTMLElement) => [button.click(), button.click()]);
  await closeMessage(page, 'Your broadcast was sent.');
  // One refused attempt and one that succeeded. The tries that ended in an alert, for want of a
  // recipient, a file or a site, sent no broadcast at all.
  expect(platform.received(ApiEndpoints.broadcastMessage)).toHaveLength(2);
  const { members, messages } = platform.world.rooms.at(-1)!;
  // Without a compare function, sort orders numbers as text, which is why 103 stands before 34.
  expect(members.map(({ userId }) => userId).sort()).toEqual([103, 34, 38, 61]);
  expect(messages).toMatchObject([{ priority: 1 }]);
  // The pattern takes named and numeric entities alike. The text could only arrive whole, with
  // both files after it, if the failed attempts left the form as it was.
  expect(messages[0].text).toMatch(/^Keep doses &\S+; 8 °C<br>&\S+;today.*\.pdf.*\.xlsx/s);
  await expect(page.getByLabel('Message', { exact: true })).toHaveValue('');
  await expect(page.locator('#choose-recipient')).toHaveText('Choose recipients');
  await expect(page.getByRole('button', { name: 'Priority: Normal' })).toBeVisible();
  // Her app has heard of it without asking.
  await expect.poll(() => platform.receivedEvents('messagePollingAck')).not.toHaveLength(0);
  await patientPage.context().close();
});

test('a broadcast from a nurse with one site waits for that site, too', async ({
  page,
  platform,
}) => {
  // Set before the sign-in, so that the app starts with a single site.
  platform.account('nurse').siteIds = [7];
  await openSignedIn(page, platform, 'nurse', RoutePaths.broadCastMessage);
  await page.locator('#choose-recipient').click();
  await page.getByRole('checkbox', { name: 'Fall risk' }).check();
  await page.locator('#submit').click();
  await page.getByLabel('Message', { exact: true }).fill('Mind the ice');
  await changeSites(page, (sites) => sites.getByRole('button', { name: 'Reset' }));
  await send(page).click();
  await closeMessage(page, 'Please choose a site.');
  expect(platform.received(ApiEndpoints.broadcastMessage)).toHaveLength(0);
});

test('a masked message goes to the people who were ticked, after a confirmation', async ({
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'nurse', RoutePaths.maskedMessage);
  await page.locator('#choose-recipient').click();
  // This finds both Whitaker and White. Two of the patients are then ticked but not all, which
  // leaves the box of their group indeterminate.
  await page.getByRole('searchbox').fill('whit');
  await page.getByRole('checkbox', { name: 'Nora Whitaker' }).check();
  await page.getByRole('checkbox', { name: 'Edith White' }).check();
  await expect(page.getByRole('checkbox', { name: 'Patient' })).toBeChecked({
    indeterminate: true,
  });
  await page.getByRole('searchbox').fill('kenji');
  // While the search shows Kenji alone, ticking the whole group adds only him, and the two who are
  // out of sight stay ticked. The field then names three people.
  await page.getByRole('checkbox', { name: 'Patient' }).check();
  await expectAccessible(page);
  await page.locator('#submit').click();
  await expect(page.locator('#choose-recipient')).toHaveText(
    'Edith White, Kenji Sato, Nora Whitaker',
  );

  // The sheet has to be gone from the page before the field behind it can be tapped again.
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await page.locator('#choose-recipient').click();
  // Leaving out the site takes Edith White off the selection, while the other two keep their
  // ticks.
  await leaveOutSite(page, 'Eastgate');
  await page.getByRole('button', { name: 'Patient', exact: true }).click();
  await expect(page.getByRole('checkbox', { name: 'Kenji Sato' })).toBeChecked();
  await page.locator('#submit').click();
  await expect(page.locator('#choose-recipient')).toHaveText('Kenji Sato, Nora Whitaker');

  await page.getByLabel('Subject').fill('Snow');
  await page.getByLabel('Message', { exact: true }).fill('Do you have enough supplies?');
  await send(page).click();
  // Cancel must send nothing and keep the form, so that the next try needs no new input and just
  // one request is recorded.
  await answerAlert(page, 'Cancel');
  await send(page).click();
  await answerAlert(page, 'Send');
  await closeMessage(page, 'Your masked message was sent.');
  expect(platform.received(ApiEndpoints.maskedMessage)).toHaveLength(1);
  // Arrays have to match in length and order here: the sender, 34, and the two people who were
  // left after the change of sites.
  expect(platform.world.rooms.at(-1)).toMatchObject({
    kind: 'masked',
    subject: 'Snow',
    messages: [{ text: 'Do you have enough supplies?' }],
    members: [{ userId: 34 }, { userId: 114 }, { userId: 103 }],
  });
});

test('the page is closed to patients, and has two kinds only', async ({ page, platform }) => {
  await openSignedIn(page, platform, 'patient', RoutePaths.maskedMessage);
  await expect(page).toHaveURL(RoutePaths.accessDenied);
  await page.goto('/message-center/send-bulk-messages/active');
  await expect(page).toHaveURL(RoutePaths.accessDenied);
});

test('what was written as a broadcast is not left unasked, and comes along to the masked message', async ({
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'nurse', RoutePaths.broadCastMessage);
  await page.getByLabel('Message', { exact: true }).fill('Do you have enough supplies?');
  await expectKept(page, ['back', 'arrow', 'menu']);
  const menu = await openMenu(page);
  await menu.getByRole('button', { name: 'Messages', exact: true }).click();
  await menu.getByRole('button', { name: 'Masked message' }).click();
  await expect(page.getByLabel('Subject')).toBeVisible();
  // Ionic can keep the page that was left in the DOM, so the last text area is that of the page on
  // top.
  await expect(page.locator('textarea').last()).toHaveValue('Do you have enough supplies?');
});
