/*
 * Tests the lists of signature requests: their order, paging, filters, row actions and live
 * updates. Pages load a list from the local platform and afterwards follow socket announcements,
 * so a test waits until an account has joined before it triggers one; an earlier announcement
 * could be missed. Where a change comes from elsewhere, the test edits the world's record first
 * and then announces it. Failures are planted by call name and ended by hand, which lets one test
 * see both the failure and the recovery.
 */
import type { Page } from '@playwright/test';
import { announceRequest } from '../../local-platform/areas/document-worklists';
import { addSignatureRequest } from '../../local-platform/areas/documents/requests';
import { addPatient } from '../../local-platform/world/builders';
import { daysAgo } from '../../local-platform/world/clock';
import { anotherPage } from '../chat-room/room-page';
import { expectAccessible } from '../support/accessibility';
import { answerAlert } from '../support/alerts';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import { expectNoToast, expectToast, filterNotice } from '../support/toasts';

const pending = '/document-center/pending-documents';
/**
 * Rows that are in the DOM but not on screen are left out, so counts and positions match what the
 * user sees.
 */
const rows = (page: Page) => page.locator('app-data-list li:visible');

/**
 * The name is matched as part of the row's text and must therefore fit one row only. The action is
 * matched exactly, since by default a button whose name merely contains it would match too.
 */
async function act(page: Page, name: string, action: string): Promise<void> {
  const row = rows(page).filter({ hasText: name });
  await row.locator('button.more').click();
  await row.getByRole('button', { name: action, exact: true }).click();
}

test("a resent request moves to the top of the patient's open list", async ({
  browser,
  page,
  platform,
}) => {
  // Five days old, so it starts below the consent request and a move to the top can be seen.
  const request = addSignatureRequest(platform.world, { name: 'Pump loan', createdOn: daysAgo(5) });
  const patientPage = await anotherPage(browser, platform);
  await openSignedIn(patientPage, platform, 'patient', pending);
  await expect(rows(patientPage)).toContainText(['Consent to home infusion', 'Pump loan']);
  // The patient's page must be listening before the nurse resends, as it gets the new order
  // without a reload.
  await platform.sockets.untilJoined(platform.account('patient'));

  await openSignedIn(page, platform, 'nurse', pending);
  await expect(rows(page)).toHaveCount(2);
  await expectAccessible(page);
  await platform.sockets.untilJoined(platform.account('nurse'));
  await act(page, 'Pump loan', 'Resend');
  await answerAlert(page, 'Resend');
  await expectToast(page, 'The document was sent again.');

  // The changed order shows the move, and the count shows that the row was moved and not added a
  // second time.
  await expect(rows(patientPage)).toContainText(['Pump loan', 'Consent to home infusion']);
  await expect(rows(patientPage)).toHaveCount(2);
  expect(platform.receivedEvents('obtainSignResendPollingToServer')[0].args[0]).toMatchObject({
    documentId: request.id,
    createdOn: request.createdOn,
    notifyUsers: [{ userId: 61 }, { userId: 34 }, { userId: 0 }],
  });
  await rows(patientPage).first().locator('button.body').click();
  await expect(patientPage.locator('app-document-types')).toBeHidden();
  await expect(patientPage).toHaveURL(pending);
  // The record is signed before it is announced, so that whoever reacts finds the final state. The
  // nurse's open list then drops the row by itself.
  Object.assign(request, { status: 'SIGNED', signedOn: request.createdOn });
  announceRequest(platform, request);
  await expect(rows(page)).toHaveText([/Consent to home infusion/]);
  // This page came from anotherPage and not from the test's own page, so the test closes its
  // context.
  await patientPage.context().close();
});

test('the page after a cancel skips no request', async ({ page, platform }) => {
  platform.world.signatureRequests = [];
  // A second patient of the same name, which makes the date of birth in the alert the part that
  // tells them apart.
  addPatient(platform.world, { firstName: 'Maria', lastName: 'Santos', dateOfBirth: '10/03/1981' });
  // Order 0 is the newest and Order 11 the oldest. The full stop keeps 'Order 1.' from also
  // matching 'Order 10.' and 'Order 11.'.
  const requests = Array.from({ length: 12 }, (_, age) =>
    addSignatureRequest(platform.world, { name: `Order ${age}.`, createdOn: daysAgo(age) }),
  );
  // A low window keeps the end of the list out of view, so more rows are not fetched before the
  // test scrolls.
  await page.setViewportSize({ width: 390, height: 600 });
  await openSignedIn(page, platform, 'nurse', pending);
  await act(page, 'Order 0.', 'Cancel');
  await expect(page.locator('ion-alert')).toContainText('Order 0. – Maria Santos (03/07/1950)');
  await page.locator('ion-alert input').fill('Wrong patient');
  await page.locator('#reason-confirm').click();
  await expectToast(page, 'The signature request was canceled.');
  expect(requests[0].cancellation?.reason).toBe('Wrong patient');

  // Cancels Order 1 in the world without announcing it. The page still offers Resend and learns of
  // the cancellation only from the answer.
  requests[1].cancellation = requests[0].cancellation;
  await act(page, 'Order 1.', 'Resend');
  await answerAlert(page, 'Resend');
  await expectToast(page, 'This request was canceled');
  await expect(rows(page).filter({ hasText: 'Order 1.' })).toHaveCount(0);

  // Ten rows were loaded and two have left. The platform now has ten open orders, 2 to 11, so
  // asking for those after the tenth would return nothing and lose Orders 10 and 11.
  await expect(rows(page)).toHaveCount(8);
  await rows(page).last().scrollIntoViewIfNeeded();
  // The ten remaining orders must appear from newest to oldest.
  await expect(rows(page)).toContainText(requests.slice(2).map(({ name }) => name));
});

test('a document is archived and restored, and a refusal leaves it in place', async ({
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'nurse', '/document-center/completed-documents');
  const refusal = platform.faults.fail('archiveSignatureDocument', 200, {
    errors: [{ message: 'The archive is <b>closed</b>.' }],
  });
  // The refused archiving and the lookup of the request fail together. The refusal is what the
  // user is told, and the failed lookup must not add a toast.
  const outage = platform.faults.fail('mySignatureRequestById', 500);
  await act(page, 'Plan of treatment', 'Archive');
  await answerAlert(page, 'Archive');
  // Waits for the failed lookup, since a toast that it caused could otherwise appear after the
  // check.
  await expect.poll(() => platform.received('mySignatureRequestById').at(-1)?.status).toBe(500);
  await expectToast(page, 'The archive is <b>closed</b>.');
  await expectNoToast(page);
  refusal.end();
  outage.end();
  // Works on the same row again, which proves that the refusal left it in the list.
  await act(page, 'Plan of treatment', 'Archive');
  await answerAlert(page, 'Archive');
  await expect(page.locator('app-show-message')).toBeVisible();

  // A full load, so the archive is read from the platform and not from what the page remembers.
  await page.goto('/document-center/archived-documents');
  await expect(rows(page)).toContainText(['Plan of treatment', 'Delivery receipt']);
  await act(page, 'Delivery receipt', 'Restore');
  await answerAlert(page, 'Restore');
  await expect(rows(page)).toHaveCount(1);
  await page.locator('#select-grid-view').click();
  await expect(page.getByRole('img', { name: 'Plan of treatment' })).toBeVisible();
});

test('a list no longer speaks of older requests once they are signed', async ({
  page,
  platform,
}) => {
  // Old enough to fall outside the period shown at first, so the list can only hint at it.
  const older = addSignatureRequest(platform.world, { createdOn: daysAgo(45) });
  await openSignedIn(page, platform, 'nurse', pending);
  await platform.sockets.untilJoined(platform.account('nurse'));
  await expect(page.getByText('There are more')).toHaveCount(1);
  // The signed request was never a row here, so the hint has to be worked out again although no
  // visible row changes.
  Object.assign(older, { status: 'SIGNED', signedOn: daysAgo(0) });
  announceRequest(platform, older);
  await expect(page.getByText('There are more')).toHaveCount(0);
});

test('filters narrow the list and come back, and a failure is not an empty list', async ({
  page,
  platform,
}) => {
  // With the consent request there are three, but the one from 400 days ago lies outside the first
  // period, which leaves two rows until the period is widened.
  addSignatureRequest(platform.world, { name: 'Pump loan' });
  addSignatureRequest(platform.world, { name: 'Pump return', createdOn: daysAgo(400) });
  // Planted before sign-in so that the very first load fails, which must show as an error with a
  // retry and not as an empty list.
  const outage = platform.faults.fail('mySignatureRequest', 200, { errors: [{ message: 'Down' }] });
  await openSignedIn(page, platform, 'nurse', pending);
  await expect(page.locator('app-list-state').getByRole('alert')).toBeVisible();
  outage.end();
  await page.locator('app-list-state').getByRole('button').click();
  await expect(rows(page)).toHaveCount(2);
  expect(platform.received('mySignatureRequest')[0].body).toMatchObject({
    variables: { site_id: '7,9' },
  });
  await expect(page.getByText('There are more, from other days.')).toBeVisible();
  await expect(filterNotice(page)).toHaveCount(1);

  await page.getByRole('button', { name: /^Period/ }).click();
  await page.getByRole('radio', { name: 'All' }).click();
  await page.locator('ion-popover').getByRole('button', { name: 'Apply' }).click();
  await expect(rows(page)).toHaveCount(3);
  await expect(page.getByText('There are more')).toHaveCount(0);
  await expect(filterNotice(page)).toHaveCount(0);
  await expectToast(page, 'This is a long period');
  // Opening and closing the search must not load anything. Only the submitted search may, hence
  // exactly one more call further down.
  const loads = platform.received('mySignatureRequest').length;
  await page.getByRole('button', { name: 'Search', exact: true }).click();
  await page.getByRole('button', { name: 'Close search' }).click();
  await page.getByRole('button', { name: 'Search', exact: true }).click();
  await page.getByRole('searchbox').fill('pump');
  await page.keyboard.press('Enter');
  await expect(rows(page)).toHaveCount(2);
  await expectToast(page, 'This is a long period');
  expect(platform.received('mySignatureRequest')).toHaveLength(loads + 1);
  await platform.sockets.untilJoined(platform.account('nurse'));
  // The update after the first announcement fails unseen. The next one must bring the list up to
  // date without an error ever being shown.
  const lost = platform.faults.fail('mySignatureRequest', 500);
  // Does not contain 'pump', so the search must keep it out when the list recovers.
  announceRequest(platform, addSignatureRequest(platform.world, { name: 'Plan of care' }));
  await expect.poll(() => platform.received('mySignatureRequest').at(-1)?.status).toBe(500);
  lost.end();
  announceRequest(platform, addSignatureRequest(platform.world, { name: 'Pump manual' }));
  const found = ['Pump manual', 'Pump loan', 'Pump return'];
  await expect(rows(page)).toContainText(found);
  await expect(rows(page)).toHaveCount(3);
  await expectNoToast(page);

  // The search text survives the reload, and so does the wide period, or 'Pump return' would be
  // missing.
  await page.reload();
  await expect(page.getByRole('searchbox')).toHaveValue('pump');
  await expect(rows(page)).toContainText(found);
  await expect(filterNotice(page)).toHaveCount(1);

  await page.goto('/document-center/lost-documents');
  await expect(page.locator('app-not-found')).toBeVisible();
});
