/*
 * Checks that what appears by itself, a toast about the network or a question about an update,
 * takes neither letters nor focus from somebody who is typing. Two helpers do the typing, and the
 * tests hand them different fields: a chat, a visit, a profile and a form inside a frame. They
 * type through page.keyboard, which writes to whatever has the focus, so a stolen focus shows as
 * missing letters. Tests with the update question must install the page's clock before they open a
 * page.
 */
import type { BrowserContext, Locator, Page } from '@playwright/test';
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { demoAccounts } from '../../local-platform/world/people';
import { messageBox } from '../chat-room/composer-box';
import { enterRoom } from '../chat-room/room-page';
import { formFrame, openForm, openWorklist } from '../form-center/form-page';
import { answerAlert, untilMessagesCanShow } from '../support/alerts';
import { button } from '../support/controls';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';
import { openCalendar } from '../visit-editing/visit-page';

const sentence =
  'Give 12.5 mg at 08:00, 14:00 and 20:00, flush with 10 ml, and call 555 0142 if the pump stops.';

/** Types while the network goes and comes back. */
async function typeThroughOutage(context: BrowserContext, page: Page, field: Locator) {
  await untilMessagesCanShow(page);
  await field.click();
  // Selects what the field already holds, such as the name in a profile, so that the first letter
  // replaces it. The tests compare the whole value with the sentence.
  await field.press('ControlOrMeta+a');
  // Rounded up so that no letter is left over: 94 characters give 32, and the parts have 32, 32
  // and 30. Rounded down, three times 31 would drop the full stop.
  const third = Math.ceil(sentence.length / 3);
  const type = (part: number) =>
    page.keyboard.type(sentence.slice(part * third, (part + 1) * third), { delay: 20 });
  await type(0);
  await context.setOffline(true);
  // Both run at once, so the toast comes up between letters. Typing 32 of them with 20 ms in
  // between takes more than half a second.
  await Promise.all([expectToast(page, "You're offline."), type(1)]);
  await context.setOffline(false);
  await Promise.all([expectToast(page, "You're back online."), type(2)]);
  await expect(field).toBeFocused();
}

test('news of the network takes no letter from a chat', async ({ context, page, platform }) => {
  const room = addRoom(platform.world, { memberIds: [demoAccounts.nurse, 36] });
  await enterRoom(page, platform, 'nurse', room);
  await typeThroughOutage(context, page, messageBox(page));
  // The message box is read by its text, while the fields in the next two tests are inputs and are
  // read by their value.
  await expect(messageBox(page)).toHaveText(sentence);
});

test('nor from a visit', async ({ context, page, platform }) => {
  await openCalendar(page, platform, 'scheduler');
  await button(page, 'Create visit').click();
  const title = page.getByLabel('Visit title');
  await typeThroughOutage(context, page, title);
  await expect(title).toHaveValue(sentence);
});

test('nor from a profile', async ({ context, page, platform }) => {
  await openSignedIn(page, platform, 'nurse', '/user/profile');
  const name = page.getByLabel('Display name');
  await typeThroughOutage(context, page, name);
  await expect(name).toHaveValue(sentence);
});

/** Types on while the app offers an update, and answers with the question once it is there. */
async function typeThroughQuestion(page: Page, field: Locator): Promise<Locator> {
  await field.click();
  // Two seconds are a pause. They pass no faster than the machine types.
  await page.clock.pauseAt(Date.now() + 10_000);
  await page.keyboard.type('Half a dose');
  await page.route('**/build-info.json?t=*', (route) =>
    route.fulfill({ json: { hash: 'fffffffff' } }),
  );
  // The app looks for an update whenever it comes to the front.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  const question = page.getByRole('alertdialog');
  // Each round types a dot and then lets only 50 ms pass on the page's clock, far less than a
  // pause. It repeats until the question shows, so the number of dots differs from run to run.
  await expect(async () => {
    await page.keyboard.type('.');
    await page.clock.runFor(50);
    await expect(question).toBeVisible({ timeout: 50 });
  }).toPass({ intervals: [50] });
  // The question is visible by now, but these letters still have to land in the field. The clock
  // stands still meanwhile, so a slow machine can't turn the gaps between them into a pause.
  await page.keyboard.type(' is 6.25 mg', { delay: 20 });
  // Only now can the two seconds pass, after which the question may take the focus.
  await page.clock.resume();
  return question;
}

test('a question about an update waits for a pause', async ({ page, platform }) => {
  // Has to come before the page loads, so that the app's timers run on the clock that the helper
  // stops and moves.
  await page.clock.install();
  const room = addRoom(platform.world, { memberIds: [demoAccounts.nurse, 36] });
  await enterRoom(page, platform, 'nurse', room);
  // The kit hides the page from screen readers as soon as a question lies over it.
  const box = page.getByRole('textbox', { name: 'Your message', includeHidden: true });
  const question = await typeThroughQuestion(page, box);
  // Any number of dots will do, but the words around them must be complete.
  await expect(box).toHaveText(/^Half a dose\.+ is 6\.25 mg$/);

  await expect(question).toBeFocused();
  await answerAlert(page, 'Later');
  // The focus goes back to where it was, and the next key proves it: the exclamation mark lands at
  // the end of the text.
  await expect(box).toBeFocused();
  await page.keyboard.type('!');
  await expect(box).toHaveText(/^Half a dose\.+ is 6\.25 mg!$/);
});

test('also for one in the answers to a form', async ({ page, platform }) => {
  await page.clock.install();
  await openWorklist(page, platform, 'patient', 'pending');
  await openForm(page, 'Weekly symptom check');
  const answer = formFrame(page).getByLabel('How do you feel?');
  const question = await typeThroughQuestion(page, answer);
  await expect(answer).toHaveValue(/^Half a dose\.+ is 6\.25 mg$/);
  // An expectation that asks again and again would pass for a user who is still at work.
  await question.evaluate(
    (box) =>
      new Promise<unknown>((resolve) => {
        // Checking and listening happen in one go inside the page, so the focus can't arrive
        // unnoticed between the two.
        if (document.activeElement === box) resolve(true);
        else box.addEventListener('focus', resolve, { once: true });
      }),
  );
  await answerAlert(page, 'Later');
  await expect(answer).toHaveValue(/mg$/);
});
