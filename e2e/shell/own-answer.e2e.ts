/*
 * Checks that a question which comes late can't be answered by a tap that was meant for something
 * else. The platform holds back the reply a question depends on, the user goes back in the
 * meantime, and then the reply is let through. A form with unsaved entries stays open and asks,
 * while a list is really left, and then its question must not come at all. The two forms share one
 * test body and differ only in their row of the pages table.
 */
import type { Page } from '@playwright/test';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { addThread, swipeOption } from '../message-center/inbox-page';
import { answerAlert } from '../support/alerts';
import { button, chooseFromMenu, openTab } from '../support/controls';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import { chooseRole, chooseSites, fill, toggle } from '../user-enrolment/forms';
import { fillNewVisit, pickStaff } from '../visit-editing/visit-page';

const veil = (page: Page) => page.locator('app-loader .veil');
/**
 * Goes back from inside the page and returns at once. While a form holds on to the user there may
 * be no navigation that page.goBack could wait for.
 */
const goBack = (page: Page) => page.evaluate(() => history.back());

/** What a tap hits that comes as a question appears, where its main button is. */
function noteEarlyTaps(): string[] {
  // Runs in the browser and can't use anything from outside itself. The listener goes on filling
  // this array after the function has returned it.
  const hits: string[] = [];
  document.addEventListener('ionAlertWillPresent', ({ target }) => {
    // Looks at the middle of the main button: at x 100 with a width of 80, that is 140. What it
    // finds there is what a finger would hit.
    const look = () => {
      const main = (target as HTMLElement).querySelector('.alert-ok')!;
      const { x, y, width, height } = main.getBoundingClientRect();
      hits.push(document.elementFromPoint(x + width / 2, y + height / 2)!.className);
    };
    // The event comes before the alert is shown, so the look waits a tenth of a second, when the
    // alert is just appearing.
    setTimeout(look, 100);
  });
  return hits;
}

/**
 * check is the call whose reply is held back, question the text that follows it, and deed the call
 * that must not be made unless somebody agrees.
 */
const pages = [
  {
    name: 'an invitation',
    from: '/home',
    fillIn: async (page: Page) => {
      await chooseFromMenu(page, 'People');
      await button(page, 'Invite people').click();
      await openTab(page, 'Staff');
      await chooseSites(page, 'Eastgate');
      await chooseRole(page, 'Nurse');
      await toggle(page, 'Sign in with the email address').check();
      await fill(page, { 'First name': 'Uma', 'Last name': 'Reed', Email: 'uma@larkfield.test' });
    },
    send: 'Submit',
    check: ApiEndpoints.checkPatientForCaregiverDocument,
    question: 'This staff will be invited',
    deed: ApiEndpoints.prescribe,
  },
  {
    name: 'a visit',
    from: '/schedule-center/visits',
    fillIn: async (page: Page) => {
      await fillNewVisit(page, 'Lab draw');
      await pickStaff(page, 'Ann Lee');
    },
    send: 'Send',
    check: 'visits/check-availability',
    question: 'Send this visit to Ann Lee?',
    deed: ApiEndpoints.manageVisit,
  },
];

for (const { name, from, fillIn, send, check, question, deed } of pages) {
  test(`who wants to leave ${name} doesn't agree to send it`, async ({ page, platform }) => {
    await openSignedIn(page, platform, 'scheduler', from);
    await fillIn(page);
    // Set up before the first alert can come. A handle keeps hold of the living array, while
    // evaluate would return a copy that is still empty.
    const hits = await page.evaluateHandle(noteEarlyTaps);
    const slow = platform.faults.hold(check);
    await button(page, send).click();
    // Proves that the check is under way, so the step back falls into the wait and not before it.
    await expect(veil(page)).toBeVisible();
    await goBack(page);
    slow.end();
    const alert = page.locator('ion-alert');
    // The question still comes, so going back during the wait has neither left the page nor
    // answered anything.
    await expect(alert).toContainText(question);
    await answerAlert(page, 'Cancel');
    // With nothing pending, going back now asks about the unsaved entries.
    await goBack(page);
    await answerAlert(page, 'Leave without saving');
    await expect(page).toHaveURL(from);
    await expect(alert).toHaveCount(0);
    // Reading from the same address is allowed, so only calls other than GET count as the deed.
    expect(platform.received(deed).filter(({ method }) => method !== 'GET')).toEqual([]);
    // One entry for the question about sending and one for that about leaving. Both times the
    // shield lay over the button.
    expect(await hits.jsonValue()).toEqual(['tap-shield', 'tap-shield']);
  });
}

test('a question about a chat is not asked once its list was left', async ({ page, platform }) => {
  const [maria, ann, tom] = [61, 34, 35];
  const room = addThread(platform, maria, 'Thank you all', { memberIds: [ann, tom] });
  await openSignedIn(page, platform, 'scheduler');
  await page.locator('app-home #message-center').click();
  // Archiving waits for this count before it asks, so holding it leaves time to go.
  const slow = platform.faults.hold(ApiEndpoints.getChatRoomStaffCount);
  await swipeOption(page, room, 'Archive');
  await expect(veil(page)).toBeVisible();
  await goBack(page);
  // The list must really be left before the reply is let through in the next step.
  await expect(page).toHaveURL('/home');
  slow.end();
  // Opening another page gives a late question time to show up. Checked straight after the reply,
  // its absence would prove little.
  await chooseFromMenu(page, 'My profile');
  await expect(page.getByLabel('Display name')).toBeVisible();
  await expect(page.locator('ion-alert')).toHaveCount(0);
});
