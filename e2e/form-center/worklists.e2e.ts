/*
 * Checks the lists of the form center: what staff and patients find there, how a list pages,
 * searches and orders its rows, and what its row actions do. Forms that a test needs beyond the
 * usual ones are added to the world before the user signs in. Rows are found with formRows and
 * acted on with rowAction, whose dialog has to be answered before anything happens. The outcome is
 * then read from the list, and for several actions also from the world's records, the mailbox or
 * the requests received.
 */
import { demoForms } from '../../local-platform/areas/forms/demo-forms';
import { addForm } from '../../local-platform/areas/forms/entries';
import { daysAgo } from '../../local-platform/world/clock';
import { linksIn } from '../../local-platform/world/mailbox';
import { switchOn } from '../../local-platform/world/settings';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage } from '../support/alerts';
import { setDeviceTime } from '../support/device-time';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import { expectToast, filterNotice } from '../support/toasts';
import { formRows, rowAction } from './lists';

test('staff see four tiles in a browser, and no offline forms', async ({ page, platform }) => {
  const tiles = page.locator('app-forms a');
  await openSignedIn(page, platform, 'nurse', '/form-center');
  // Given an array, toHaveText asks for exactly as many tiles, in this order, so a fifth tile
  // would fail here. The third must end with its name, which means that it shows no count.
  await expect(tiles).toHaveText([
    /Pending forms\s*1/,
    /Completed forms\s*1/,
    /forms$/,
    /Drafts\s*1/,
  ]);
  await expectAccessible(page);
  await page.goto('/form-center/offline-forms');
  await expect(page).toHaveURL('/not-found');
});

test('patients have no drafts and send nothing', async ({ page, platform }) => {
  const tiles = page.locator('app-forms a');
  await openSignedIn(page, platform, 'patient', '/form-center');
  await expect(tiles).toHaveCount(3);
  await expect(page.getByRole('button', { name: 'Send forms' })).toHaveCount(0);
  await page.locator('#pending-forms').click();
  await expect(formRows(page)).toContainText(['Weekly symptom check']);
  await expect(formRows(page).getByRole('button', { name: /Remind|Cancel/ })).toHaveCount(0);
  // A missing tile alone does not close a page, so the addresses are opened directly. Patients are
  // denied these pages, whereas the offline forms above are not found at all.
  for (const closed of ['draft-forms', 'send-forms']) {
    await page.goto(`/form-center/${closed}`);
    await expect(page).toHaveURL('/access-denied');
  }
});

test('a long worklist pages, survives an outage and remembers its search', async ({
  page,
  platform,
}) => {
  // Days 2 to 25 make 24 forms. With the weekly check that is there already they are 25, and the
  // one of 60 days ago is the 26th. The counts below follow from this: 20 on the first page, 25
  // after scrolling, 26 once the period is lifted.
  for (let day = 2; day < 26; day++) {
    addForm(platform.world, { formId: demoForms.supplyCount, sentAt: daysAgo(day) });
  }
  addForm(platform.world, { formId: demoForms.safetyChecklist, sentAt: daysAgo(60) });
  const outage = platform.faults.fail(ApiEndpoints.getMyFormWorklist, 500);
  await openSignedIn(page, platform, 'nurse', '/form-center/pending-forms');
  const retry = page.locator('app-list-state').getByRole('button');
  await expect(page.locator('app-list-state').getByRole('alert')).toBeVisible();
  outage.end();
  await retry.click();

  await expect(formRows(page)).toHaveCount(20);
  await expect(formRows(page).first()).toContainText('Weekly symptom check');
  await expectAccessible(page);
  await formRows(page).last().scrollIntoViewIfNeeded();
  // The form of two months ago is outside the usual period.
  await expect(formRows(page)).toHaveCount(25);
  await page.getByRole('button', { name: 'Show all' }).click();
  // The list is at its end still, so its second page may come by itself.
  await expect(async () => {
    // The short timeout ends an attempt after a second, so that the scrolling is repeated and not
    // just the counting. A single scroll may come before the list is ready to load more.
    await formRows(page).last().scrollIntoViewIfNeeded();
    await expect(formRows(page)).toHaveCount(26, { timeout: 1000 });
  }).toPass({ timeout: 30_000 });
  await expect(page.getByText('There are more')).toHaveCount(0);
  await formRows(page).last().getByRole('button').first().click();
  await expect(page.locator('app-form-types')).toBeHidden();
  await page.goBack();
  // At the end of the list, the next page is asked for at once.
  const limits = () =>
    platform.received(ApiEndpoints.getMyFormWorklist).map((call) => call.query['limit']);
  // 26 is the number of rows that were on show before the form was opened, so one request can
  // bring them back without paging from the start. Further requests may follow it, hence toContain
  // and not a look at the last call. Query values are strings.
  await expect.poll(limits).toContain('26');

  const bar = page.locator('app-search-bar');
  await bar.getByRole('button', { name: 'Search' }).click();
  await bar.locator('input').fill('weekly');
  await bar.locator('input').press('Enter');
  await expect(formRows(page)).toHaveCount(1);

  // The search belongs to the list it was made in: 'weekly' must not filter the completed forms,
  // yet it has to be there again when the pending ones are loaded anew.
  await page.goto('/form-center/completed-forms');
  await expect(formRows(page)).toContainText(['Home safety checklist']);
  await page.goto('/form-center/pending-forms');
  await expect(formRows(page)).toContainText(['Weekly symptom check']);
  await expect(bar.locator('input')).toHaveValue('weekly');
  const notice = filterNotice(page);
  await expect(notice).toHaveCount(1);
  // A trial click makes all the checks of a click without clicking. It fails if the notice lies
  // over the button.
  await page.getByRole('button', { name: 'Send forms' }).click({ trial: true });
  await formRows(page).getByRole('button').first().click();
  await expect(page.locator('app-form-types')).toBeHidden();
  await expect(notice).toHaveCount(0);
  await page.goBack();
  await expect(notice).toHaveCount(1);
});

test('answers that have just come in are the first, however old the form is', async ({
  page,
  platform,
}) => {
  const now = '2026-05-20T15:00:00Z';
  // Date.parse gives milliseconds, the records count in seconds. The answers came one minute
  // before the device's time, and the form was sent 45 days earlier, on April 5. The first row
  // must therefore follow the day of submission, and its details show May 20.
  const submittedAt = Date.parse(now) / 1000 - 60;
  await setDeviceTime(page, { timeZone: 'America/New_York', now });
  addForm(platform.world, {
    state: 'completed',
    submissionId: 7,
    sentAt: submittedAt - 45 * 86_400,
    submittedAt,
  });
  await openSignedIn(page, platform, 'nurse', '/form-center/completed-forms');
  await expect(formRows(page)).toContainText(['Weekly symptom check']);
  await formRows(page).first().getByRole('button').first().click();
  await expect(page.locator('app-form-details')).toContainText('May 20, 2026');
});

test("drafts for one father's children name the child, also before one is deleted", async ({
  page,
  platform,
}) => {
  // Both drafts go to the same recipient and differ in the patient, so the recipient's name could
  // not tell them apart. The records are kept because toContain compares by identity: it shows
  // which of the two was removed.
  const [lily, max] = [105, 106].map((patientId) =>
    addForm(platform.world, {
      formId: demoForms.consent,
      state: 'draft',
      recipientId: 72,
      patientId,
    }),
  );
  await openSignedIn(page, platform, 'nurse', '/form-center/draft-forms');
  const rows = formRows(page).filter({ hasText: 'Consent' });
  await expect(rows).toContainText([/Max Chen.*02\/29\/2020/, /Lily Chen.*05\/14\/2016/]);
  // On a draft, the row action named Cancel leads to a deletion, as the button of the dialog says.
  await rowAction(rows.first(), 'Cancel').click();
  await expect(page.getByRole('alertdialog')).toContainText('Max Chen (Wei Chen) – 02/29/2020');
  await answerAlert(page, 'Delete');
  await expect(rows).toHaveCount(1);
  expect(platform.world.forms).toContain(lily);
  expect(platform.world.forms).not.toContain(max);
});

test('a reminder goes out by link and push, and a refused one by neither', async ({
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'nurse', '/form-center/pending-forms');
  // As when the patient has sent it off in the same moment.
  const refusal = platform.faults.fail(ApiEndpoints.resendFormToRecipients, 200, { status: 0 });
  await rowAction(formRows(page), 'Remind').click();
  await expect(page.getByRole('alertdialog')).toContainText('Weekly symptom check – Maria Santos');
  await answerAlert(page, 'Remind');
  await closeMessage(page, 'Weekly symptom check may have been filled in');
  refusal.end();
  const patient = platform.account('patient');
  patient.optedOutOf = ['email', 'sms'];
  await rowAction(formRows(page), 'Remind').click();
  await answerAlert(page, 'Remind');
  await expectToast(page, 'Maria Santos gets no e-mails or text messages from us');

  patient.optedOutOf = [];
  await rowAction(formRows(page), 'Remind').click();
  await answerAlert(page, 'Remind');
  await closeMessage(page, 'The link went to maria.santos@mail.test and +1 2125550161');
  const [mail] = platform.world.mailbox.of(platform.account('patient'));
  expect(linksIn(mail).map((link) => new URL(link).pathname)).toEqual([
    '/form-appless-signview',
    '/appless',
    '/unsubscribe',
  ]);
  const sentId = String(platform.world.formReminders[0].id);
  // Remind is confirmed three times in this test, but one push message is expected in all: neither
  // the refused attempt nor the one for a patient who had opted out may add another. The sentId
  // ties the message to the reminder that the world has recorded.
  await expect
    .poll(() => platform.received(ApiEndpoints.pushNotification).map(({ body }) => body))
    .toMatchObject([
      {
        chatRoomOrToId: [{ userid: '61', reminderforForm: 1, formSendMode: 'appless', sentId }],
        pushDeepLink: { state: 'forms-center', applessMode: 'both', sentId },
      },
    ]);
});

test('forms are archived, restored and cancelled', async ({ page, platform }) => {
  const rows = formRows(page);
  await openSignedIn(page, platform, 'nurse', '/form-center/completed-forms');
  await rowAction(rows, 'Archive').click();
  await answerAlert(page, 'Archive');
  await closeMessage(page, 'Archived - Home safety checklist');
  await expect(page.locator('app-show-message')).toBeVisible();

  await page.goto('/form-center/pending-forms');
  await rowAction(rows, 'Cancel').click();
  await expect(page.locator('ion-alert')).toContainText(
    'symptom check – Maria Santos – 03/07/1950',
  );
  await page.locator('ion-alert input').fill('Sent twice');
  await page.locator('#reason-confirm').click();
  await closeMessage(page, 'Weekly symptom check has been canceled.');
  await expect(rows).toHaveCount(0);
  expect(platform.world.forms[0].cancellation).toMatchObject({ reason: 'Sent twice' });

  await page.goto('/form-center/archived-forms');
  // The archive now holds both forms, one cancelled and one archived. A second cancellation is
  // refused, but its dialog must close all the same. Restoring takes out the checklist, which
  // leaves one row.
  const cancelled = rows.filter({ hasText: 'Weekly symptom check' });
  await rowAction(cancelled, 'Cancel').click();
  await page.locator('#reason-confirm').click();
  await expectToast(page, 'has been canceled already');
  await expect(page.locator('ion-alert')).toHaveCount(0);
  await rowAction(rows.filter({ hasText: 'Home safety' }), 'Restore').click();
  await answerAlert(page, 'Restore');
  await expect(rows).toContainText(['Weekly symptom check']);
  await expect(rows).toHaveCount(1);
});

test('shared drafts are listed, and a draft is deleted', async ({ page, platform }) => {
  switchOn(platform.world, ConfigKeys.enableCollaborateEdit);
  const shared = { senderId: 38, recipientId: 38, patientId: 61 };
  addForm(platform.world, { ...shared, state: 'draft', formId: demoForms.visitNote });
  await openSignedIn(page, platform, 'nurse', '/form-center/draft-forms');
  // The s flag lets the dot match line breaks, as the form's name and the person's may stand on
  // different lines of the row. The order matters too: the shared draft comes first, so the last
  // row, deleted below, is the nurse's own draft 2002.
  await expect(formRows(page)).toContainText([/Home visit note.*Priya Nair/s, 'George Whitlock']);
  await expectAccessible(page);

  await rowAction(formRows(page).last(), 'Cancel').click();
  await answerAlert(page, 'Delete');
  await expect(formRows(page)).toHaveCount(1);
  expect(platform.world.forms.map(({ id }) => id)).not.toContain(2002);
});
