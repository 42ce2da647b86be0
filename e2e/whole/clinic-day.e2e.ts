/*
 * Plays one clinic day from end to end on three devices: a signed-in scheduler, a signed-in nurse,
 * and a mailbox page through which a patient without an account gets her links. The steps build on
 * one another and can't be reordered: the visit that the scheduler plans is later accepted,
 * confirmed, started and completed, and the form and consent that the nurse sends are filled,
 * signed and read. Each link from the mailbox opens in a tab of its own, which its step closes
 * again. After the last step the test also looks at the errors and failed requests gathered along
 * the way.
 */
import type { Page } from '@playwright/test';
import { dateOf, wallAt } from '../../local-platform/areas/visits/series';
import type { AccountName } from '../../local-platform/platform';
import { switchOn } from '../../local-platform/world/settings';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { writeMessage } from '../chat-room/composer-box';
import { rowWith } from '../chat-room/room-page';
import { chooseFirstSite, pickFiles, search, topModal } from '../document-center/new-request';
import * as documents from '../document-signing/document-page';
import * as forms from '../form-center/form-page';
import { chooserButton, formRows, tapForm, tickRecipient } from '../form-center/lists';
import { chooseRow } from '../message-center/new-chat-page';
import { calendarPath, viewVisit } from '../schedule-center/calendar-page';
import { answerAlert, closeMessage } from '../support/alerts';
import { button } from '../support/controls';
import { setDeviceTime } from '../support/device-time';
import { signIn } from '../support/sign-in';
import { expect } from '../support/test';
import { chooseSite, fillPatient, submit } from '../user-enrolment/forms';
import { expectIdle, expectPicture, test } from '../video-call/callers';
import * as visits from '../visit-editing/visit-page';
import { Inbox, giveBirthDate, openFromMenu } from './clinic-day-steps';

/**
 * The birth date is saved with the new patient and typed again behind several of her links, and
 * the address picks her mails out of the mailbox, so all steps have to use this one record.
 */
const ada = { name: 'Ada Abbott', born: '03/07/1950', email: 'ada.abbott@mail.test' };
/**
 * Later steps find the visit again by this text, in the nurse's calendar and in the scheduler's.
 */
const visitTitle = 'First infusion';

test('a day in the clinic', async ({ newDevice, platform }) => {
  // Ten minutes for the whole day, since all steps run within a single test.
  test.setTimeout(600_000);
  const { world } = platform;
  const { timeZone } = world.tenant;
  // As `npm start` does.
  switchOn(world, ConfigKeys.enableApplessMessaging);
  // The staff's clocks show tomorrow morning, so that the visit never runs over midnight.
  const morning = Date.parse(`${dateOf(wallAt(Date.now() + 86_400_000, timeZone))}T14:00Z`);
  // The demo's visits lie around today, and would overlap with it on some days only.
  world.visits = [];

  // Filled by each device during the whole run and compared with an empty list at the very end, so
  // an error in an early step doesn't stop the later ones.
  const pageErrors: Error[] = [];
  const device = async (): Promise<Page> => {
    const page = await newDevice();
    // Listening on the context instead of the page also covers the tabs that the mailbox opens
    // from links, as they belong to the same context.
    page.context().on('weberror', (error) => pageErrors.push(error.error()));
    return page;
  };
  const startShift = async (account: AccountName): Promise<Page> => {
    const page = await device();
    // The clock is set before the sign-in, so the app already works with the shifted day when the
    // session starts. 14:00 UTC is 9 or 10 in the morning in a zone such as New York's.
    await setDeviceTime(page, { timeZone, now: new Date(morning) });
    await signIn(page, platform.account(account));
    await expect(page).toHaveURL('/home');
    return page;
  };
  const [scheduler, nurse] = await Promise.all([startShift('scheduler'), startShift('nurse')]);
  // The mailbox is a bare device: nobody signs in on it, and its clock stays at the real time.
  const mailbox = await device();
  await mailbox.goto(world.links.to('mail'));
  const inbox = new Inbox(mailbox, ada.email);

  await test.step('the scheduler adds a patient without an account', async () => {
    await openFromMenu(scheduler, 'Add people', 'People');
    await button(scheduler, 'Add patient').click();
    await fillPatient(scheduler, ada.name, ada.born, {
      MRN: 'MR-2001',
      "Patient's email": ada.email,
    });
    await chooseSite(scheduler, 'Harbour Street');
    await submit(scheduler, 'will be added', 'Save patient details');
    await closeMessage(scheduler, 'The patient was added.');
    await expect(scheduler.locator('app-invite app-header')).toContainText('alternate contact');
  });

  await test.step('he plans her visit', async () => {
    await openFromMenu(scheduler, 'Calendar', 'Visits');
    await visits.fillNewVisit(scheduler, visitTitle, ada.name);
    await scheduler.getByLabel('Visit type').selectOption('Home');
    await scheduler.getByLabel('Address').fill('4 Mill Road, Larkfield, NY');
    await visits.pickStaff(scheduler, 'Ann Lee');
    await scheduler.getByText('Files and notifications').click();
    await scheduler.getByLabel('Notify the patient').check();
    // A later step follows a mail that is waiting for her confirmation, so this box belongs to the
    // story and not just to the form.
    await scheduler.getByLabel('Ask the patient to confirm').check();
    await button(scheduler, 'Send').click();
    await answerAlert(scheduler, 'Send');
    await closeMessage(scheduler, 'The visit is created.');
    // Exactly one: a notice that was mailed twice would fail here as well as one that never came.
    await expect(inbox.mails('is scheduled')).toHaveCount(1);
  });

  await test.step('the nurse sends her a form and a consent', async () => {
    await openFromMenu(nurse, 'Forms');
    await nurse.getByRole('button', { name: 'Send forms' }).click();
    await tapForm(nurse, 'Weekly symptom check');
    await tickRecipient(nurse, ada.name);
    await chooserButton(nurse, 'Send').click();
    await answerAlert(nurse, 'Send');
    await closeMessage(nurse, 'has been sent');
    await expect(nurse).toHaveURL(/pending-forms/);

    await openFromMenu(nurse, 'Documents');
    await nurse.getByRole('button', { name: 'Request a signature' }).click();
    await button(nurse, 'Consent to treatment').click();
    // The callback makes the choices that go with the file: first the site, then the patient, who
    // is found by her surname and tapped in the topmost dialog.
    await pickFiles(nurse, ['Infusion consent.pdf'], async () => {
      await chooseFirstSite(nurse);
      await search(nurse, 'Abbott');
      await topModal(nurse).getByText(ada.name).click();
    });
    await nurse.locator('#next').click();
    await expect(documents.pageImage(nurse)).toBeVisible();
    await button(nurse, 'Add signature').click();
    await button(nurse, 'Send').click();
    await expect(nurse).toHaveURL(/pending-documents/);
  });

  await test.step('she shows who she is, and fills the form', async () => {
    const tab = await inbox.follow('asks you to fill in a form');
    // The form's link asks for a mailed code and then the birth date, while the consent's link
    // below asks for the birth date alone. The code is read from the one mail that says "Your
    // code"; a second such mail would make that locator ambiguous and fail the step.
    await inbox.copyCodeTo(tab);
    await giveBirthDate(tab, ada.born);
    await forms.fillWeeklyCheck(tab, 'A little nervous');
    await expect(tab.getByText('Your form has been submitted.').first()).toBeVisible();
    await tab.close();
  });

  // A locator is looked up anew at each use, so it can be declared before the row exists and serve
  // two steps. `:visible` passes over lists that are in the document but hidden.
  const herDocument = nurse.locator('app-data-list li:visible', { hasText: 'Infusion consent' });

  await test.step('she signs the consent, which comes into the open list of the nurse', async () => {
    await openFromMenu(nurse, 'Documents');
    // The nurse has the completed list open before the patient signs. The row that is expected
    // further down must therefore appear without any navigation or reload on her side.
    await nurse.locator('#completed-documents:visible').click();
    await expect(nurse.getByRole('heading', { name: 'Completed documents' })).toBeVisible();
    const tab = await inbox.follow('has sent you a document');
    await giveBirthDate(tab, ada.born);
    await expect(documents.pageImage(tab)).toBeVisible();
    await documents.sign(tab);
    await documents.confirm(tab);
    await expect(tab.getByText('The document has been submitted.').first()).toBeVisible();
    await expect(herDocument).toBeVisible();
    await tab.close();
  });

  await test.step('the nurse reads both', async () => {
    await herDocument.locator('button.body').click();
    await expect(documents.pageImage(nurse)).toBeVisible();
    // Looked for within the signing header, so that a Back button elsewhere in the document can't
    // match.
    await button(nurse.locator('app-signing-header'), 'Back').click();
    await expect(nurse).toHaveURL(/completed-documents/);

    await openFromMenu(nurse, 'Forms');
    await nurse.locator('#completed-forms:visible').click();
    await formRows(nurse).filter({ hasText: ada.name }).getByText('Weekly symptom check').click();
    await expect(nurse.locator('app-form-details')).toContainText('A little nervous');
  });

  await test.step('the nurse accepts the visit, and the patient confirms it', async () => {
    await openFromMenu(nurse, 'Calendar', 'Visits');
    await viewVisit(nurse, visitTitle);
    // The nurse's page and the page behind the patient's link use the same id for their button.
    // The nurse goes first, and the patient's link then leads to the button without a code or a
    // birth date.
    await nurse.locator('#patient-submit').click();
    await closeMessage(nurse, 'You have confirmed the visit.');
    await expect(nurse).toHaveURL(calendarPath);

    const tab = await inbox.follow('waiting for your confirmation');
    await tab.locator('#patient-submit').click();
    await expect(tab.locator('#patient-confirmation')).toHaveText('Confirmed');
    await tab.close();
  });

  await test.step('the nurse writes to her, and she answers', async () => {
    await openFromMenu(nurse, 'New message', 'Messages');
    await chooseRow(nurse, 'Abbott', ada.name);
    await button(nurse, 'Start chat').click();
    await writeMessage(nurse, 'May I call you before I come?');

    const tab = await inbox.follow('You have a new message');
    await giveBirthDate(tab, ada.born);
    await expect(rowWith(tab, 'May I call you')).toBeVisible();
    await writeMessage(tab, 'Yes, please');
    await expect(rowWith(nurse, 'Yes, please')).toBeVisible();
    await tab.close();
    // The tab was closed just after she wrote, so the nurse's page has to drop the typing notice
    // before the next step goes on in the same chat.
    await expect(nurse.getByText('Typing')).toHaveCount(0);
  });

  await test.step('they talk by video', async () => {
    await button(nurse, 'Start a video call').click();
    await answerAlert(nurse, /^By link/);
    // The call must exist on the server before the patient's link is followed, and there must be
    // just one.
    await expect.poll(() => world.videoCalls.size).toBe(1);
    const tab = await inbox.follow('is calling you');
    await expectPicture(tab, 'Ann Lee');
    await expectPicture(nurse, ada.name);
    await button(nurse, 'Hang up').click();
    await expect(tab.getByText('Your care team has ended the call')).toBeVisible();
    // Both sides are checked before the tab is closed, since a closed tab could no longer show
    // whether it had let go of the call.
    await Promise.all([expectIdle(tab), expectIdle(nurse)]);
    await tab.close();
  });

  await test.step('the nurse starts and completes the visit', async () => {
    // Granted and set before the visit is started, so that a request for the position gets an
    // answer instead of a browser prompt that nobody would press.
    await nurse.context().grantPermissions(['geolocation']);
    await nurse.context().setGeolocation({ latitude: 40.7118, longitude: -74.006 });
    await openFromMenu(nurse, 'Calendar', 'Visits');
    await visits.edit(nurse, visitTitle);
    await button(nurse, 'Start visit').click();
    await expect(button(nurse, 'Stop visit')).toBeEnabled();
    // Moves the clock two minutes on, so that the visit has a length without the test waiting for
    // it. The start is read from the page because its clock is a day ahead; the test's own
    // `Date.now()` would set it back.
    await nurse.clock.setSystemTime((await nurse.evaluate(() => Date.now())) + 120_000);
    await button(nurse, 'Stop visit').click();
    await expect(button(nurse, 'Stop visit')).toHaveCount(0);
    await nurse.getByLabel('Total mileage').fill('12');
    await button(nurse, 'Complete').click();
    await closeMessage(nurse, 'The visit is completed.');
  });

  await test.step('the scheduler sees that it is done', async () => {
    // Her calendar is still as it was when she planned the visit.
    await scheduler.reload();
    // The reload also resets which visits the calendar shows, so all visits have to be chosen
    // again.
    await scheduler.locator('#all-visits-button').click();
    await visits.entries(scheduler, visitTitle).click();
    await expect(scheduler.locator('app-view-modify-event')).toContainText('Completed');
  });

  expect(pageErrors).toEqual([]);
  // A signal between the browsers may still be on its way when its sender has left the call.
  const calls = platform.requests.filter(({ endpoint }) => endpoint !== 'signal');
  // A request without a status counts as 0 and passes. 403 and 500 are failures, while 400 or 404
  // are let through.
  const failed = calls.filter(({ status = 0 }) => status === 403 || status >= 500);
  // Comparing paths instead of a count makes a failing run name the requests concerned.
  expect(failed.map(({ path }) => path)).toEqual([]);
});
