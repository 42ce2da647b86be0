/*
 * Checks that pages can still be read and used with text at twice its size, on a narrow phone
 * screen. Most tests call doubleText before the first page loads, while one enlarges the root font
 * by a style once the chat is open. Then findMisfits or findBrokenWords lists the texts that don't
 * fit, and comparing that list with an empty one makes a failure name them. Both look only once,
 * so a test first waits until the content it means to measure is there.
 */
import type { Page } from '@playwright/test';
import { postMessage } from '../../local-platform/areas/messaging/announcements';
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { MessagePriority } from '../../src/app/core/constants/chat-enumerations';
import { attachFiles } from '../chat-room/composer-box';
import { leaveRoom } from '../chat-room/room-page';
import { startRequest } from '../document-center/new-request';
import { button, chooseFromMenu } from '../support/controls';
import { openDatePicker, pickValue } from '../support/date-picker';
import { doubleText, findBrokenWords } from '../support/large-text';
import { forgetTabSession, openSignedIn } from '../support/session';
import { expect, test } from '../support/test';

// Holds for all tests below until one sets another size, as the date picker's does when it turns
// the phone.
test.use({ viewport: { width: 360, height: 640 } });

/** Texts that stay small or reach beyond what is around them. */
function findMisfits(page: Page): Promise<string[]> {
  // Elements without an offsetParent, such as those under display: none, and those without text
  // are left out, since they have nothing to read. What remains is listed by its text.
  return page.locator('main, header, ion-content nav').evaluateAll((roots) =>
    roots
      .flatMap((root) => [...root.querySelectorAll<HTMLElement>('h1, h2, p, label, button, span')])
      .filter((element) => element.offsetParent && element.innerText.trim())
      .filter((element) => {
        // Text that grows along passes from 10.5 px upwards: 11 px becomes 22. Text fixed at 16 px
        // stays below 21 and is listed.
        const isSmall = parseFloat(getComputedStyle(element).fontSize) < 21;
        // Both values count from the left edge of the window, 360 px wide here: a text that ends
        // at 360 passes, one that ends at 361 is listed.
        return isSmall || element.getBoundingClientRect().right > innerWidth;
      })
      .map((element) => element.innerText),
  );
}

test('text is as large as the browser is set to, and finds room', async ({ page, platform }) => {
  await doubleText(page);
  for (const [path, shown] of [
    ['/login', 'No account yet?'],
    ['/forgot-password', 'Reset password'],
  ]) {
    await page.goto(path);
    await expect(page.getByText(shown)).toBeVisible();
    expect(await findMisfits(page)).toEqual([]);
  }
  await openSignedIn(page, platform, 'patient');
  // The tile has this text once its counts have arrived. Measured earlier, it would be shorter
  // than what a patient gets to see.
  await expect(page.getByRole('button', { name: 'Documents' })).toContainText('in all');
  expect(await findMisfits(page)).toEqual([]);

  // The same page goes on as another user, so what the tab keeps of the patient's session has to
  // go before the nurse signs in.
  await forgetTabSession(page);
  await openSignedIn(page, platform, 'nurse');
  // Unlike in the list above, the second value is a selector and not a text. Several rows can
  // match it, hence the first() below.
  for (const [path, shown] of [
    ['/message-center/messages/active', 'app-thread-row .heading'],
    ['/message-center/messages/active/chat/1001', 'app-message-row .name'],
    ['/document-center', 'app-documents li'],
    ['/document-center/pending-documents', 'app-data-list li'],
    ['/form-center/send-forms', '#form-0'],
  ]) {
    await page.goto(path);
    await expect(page.locator(shown).first()).toBeVisible();
    // The path is passed as the message, so a failure tells which of the five pages it was.
    expect(await findBrokenWords(page), path).toEqual([]);
  }
  await startRequest(page, platform, 'Consent to treatment');
  await expect(page.locator('ion-action-sheet')).toBeVisible();
  expect(await findBrokenWords(page)).toEqual([]);
});

test('who wrote a message is whole, and the unread ones leave the title in sight', async ({
  page,
  platform,
}) => {
  const { id: fromId } = platform.account('caregiver');
  const room = addRoom(platform.world, {}, [{ fromId, text: 'Her pump beeps.' }]);
  await doubleText(page);
  await openSignedIn(page, platform, 'nurse', `/message-center/messages/active/chat/${room.id}`);
  await page.getByRole('button', { name: 'Message info' }).click();
  await expect(page.getByText('Joan Whitlock', { exact: true })).toBeVisible();
  expect(await findBrokenWords(page)).toEqual([]);
  await page.getByRole('button', { name: 'Close' }).click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  // Typed as a key press, since the list of people to mention answers to typing. The check that
  // follows also demands that there is just one option, as it accepts no more than one match.
  await page.getByLabel('Your message').pressSequentially('@');
  await expect(page.getByRole('option')).toContainText('Patient');
  expect(await findBrokenWords(page)).toEqual([]);
  await attachFiles(page, 'What to do when the pump beeps.pdf');
  // The long file name must not push its remove button off the screen, not even in part.
  await expect(page.getByRole('button', { name: /^Remove What/ })).toBeInViewport({ ratio: 1 });

  // Messages that arrive in an open room would not add to the unread ones, so the nurse leaves
  // both the room and the inbox first.
  await leaveRoom(page);
  await chooseFromMenu(page, 'Documents');
  // What comes while the inbox is open counts as seen.
  await expect(page.getByRole('heading', { level: 1 })).toHaveText(['Documents']);
  // Messages posted before the nurse's socket has joined would not reach the open page, and the
  // badge would not grow.
  await platform.sockets.untilJoined(platform.account('nurse'));
  // Twelve messages are enough for two digits, whatever was unread before. The pattern below
  // leaves the exact number open but waits for the second digit, because the width is measured
  // only once.
  for (let count = 0; count < 12; count++) postMessage(platform, room, { fromId, text: 'Hello?' });
  const badge = page.locator('#header-menu-button .badge').filter({ visible: true });
  await expect(badge).toHaveText(/^\d\d$/);
  const [number, title] = await Promise.all(
    [badge, page.getByRole('heading', { level: 1 })].map((element) => element.boundingBox()),
  );
  // The badge has to end before the title begins: one at 40 that is 24 wide ends at 64, so a title
  // at 64 passes and one at 60 fails. The boxes can't be null, as both elements were seen on the
  // page above.
  expect(number!.x + number!.width).toBeLessThanOrEqual(title!.x);
});

test('a date picker shows its buttons and the chosen day whole, also on a phone held sideways', async ({
  page,
}) => {
  await doubleText(page);
  await page.goto('/forgot-username');
  await page.getByLabel('Tell us who you are').selectOption('Patient');
  const born = page.getByLabel('Date of birth');
  await pickValue(born, '1953-12-28');
  // The picker is opened again so that the chosen day is marked, which can take more room than a
  // plain one.
  const day = (await openDatePicker(born)).locator('.calendar-day-active', { hasText: '28' });
  // A cell whose content is wider than itself has a larger scrollWidth: 46 in a cell of 40 gives
  // 6, and a digit is cut off.
  expect(await day.evaluate((each) => each.scrollWidth - each.clientWidth)).toBe(0);
  expect(await findBrokenWords(page)).toEqual([]);
  // The picker is still open while the phone turns, and now has only 390 px of height.
  await page.setViewportSize({ width: 844, height: 390 });
  // As a finger scrolls: a click would also find what nobody can reach.
  await page.mouse.move(422, 195);
  // The mouse stands in the middle of 844 by 390, so the wheel scrolls what lies there, as far as
  // it can go.
  await page.mouse.wheel(0, 400);
  await expect(button(page, 'Done')).toBeInViewport({ ratio: 1 });
});

test('no tab is out of sight', async ({ page, platform }) => {
  await doubleText(page);
  await openSignedIn(page, platform, 'nurse');
  await page.getByRole('button', { name: 'Start a new chat' }).click();
  const tabs = page.getByRole('tab');
  // Waits for exactly these five in this order. The loop below needs that, since all() takes the
  // tabs there are at that moment and doesn't wait for more.
  await expect(tabs).toHaveText(['PDGs', 'Groups', 'Staff', 'Partners', 'Patients']);
  // A tab may lose a tenth of its area at the edge: of one 100 px wide, 90 must show.
  for (const tab of await tabs.all()) await expect(tab).toBeInViewport({ ratio: 0.9 });
});

test("a sender's name is whole where a phone enlarges the text alone", async ({
  page,
  platform,
}) => {
  const { id: fromId } = platform.account('caregiver');
  const text = 'Her pump beeps.';
  const room = addRoom(platform.world, {}, [{ fromId, text, priority: MessagePriority.HIGH }]);
  await openSignedIn(page, platform, 'nurse', `/message-center/messages/active/chat/${room.id}`);
  // Added after the page has opened, because a new document would lose the style. Only sizes that
  // depend on the root font grow; those given in pixels stay, which is the mix this test is about.
  await page.addStyleTag({ content: 'html { font-size: 200% !important }' });
  await expect(page.getByText('Joan Whitlock:')).toBeVisible();
  expect(await findBrokenWords(page)).toEqual([]);
});

test('a whole phone number has room beside or below its country', async ({ page, platform }) => {
  await doubleText(page);
  await openSignedIn(page, platform, 'scheduler', '/schedule-center/visits/create-visit');
  const phone = page.getByRole('textbox', { name: 'Phone' });
  await phone.fill('2125550161');
  // An input doesn't wrap, so a number that is too long scrolls inside it and makes scrollWidth
  // exceed clientWidth. Zero means that all ten digits show.
  const hiddenPx = phone.evaluate(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth);
  expect(await hiddenPx).toBe(0);
  expect(await findBrokenWords(page)).toEqual([]);
  // The button's name goes on with the country that is chosen, so only its beginning is matched.
  await button(page, /^Country: /).click();
  await page.getByRole('searchbox', { name: 'Search countries' }).fill('Liechtenstein');
  await expect(page.getByText('+423')).toBeInViewport({ ratio: 1 });
});
