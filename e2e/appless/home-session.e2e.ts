/*
 * Checks that a patient's link session lives beside another person's login in the same browser and
 * that Back keeps its meaning. Two tests sign a nurse in on the first tab and open the link in a
 * second tab of the same context, so both share local storage and cookies. The nurse's name in the
 * menu is the proof that her login was left alone. The remaining test follows the browser history
 * from the home through a form and a chat.
 */
import { linkPatientId } from '../../local-platform/areas/links/demo-links';
import { itemLink } from '../../local-platform/areas/links/mail-link';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { RoutePaths } from '../../src/app/core/constants/route-paths';
import { rowWith } from '../chat-room/room-page';
import { pageImage } from '../document-signing/document-page';
import { formFrame } from '../form-center/form-page';
import { addThread } from '../message-center/inbox-page';
import { answerAlert, untilFramesTakeClicks } from '../support/alerts';
import { button } from '../support/controls';
import { openSignedIn } from '../support/session';
import { expectKept } from '../support/unsaved-input';
import {
  codesSent,
  dateField,
  expect,
  linkTo,
  openFromMailbox,
  passCheck,
  test,
} from './link-steps';

test('a home link leaves the browser to its owner, and Back leads where it was', async ({
  page: owners,
  platform,
}) => {
  test.slow();
  await openSignedIn(owners, platform, 'nurse', '/home');
  const page = await owners.context().newPage();
  const toDo = page.getByRole('region', { name: 'To do', exact: true });
  const mailbox = platform.world.links.to('mail');
  await page.goto(mailbox);
  await page.goto(linkTo(platform, RoutePaths.appLess));
  await passCheck(page, platform);
  // The two items, a form and a document, are the demo links' own; the same count after Back shows
  // that the home has loaded again.
  await expect(toDo.getByRole('listitem')).toHaveCount(2);

  await owners.reload();
  await expect(owners.locator('ion-menu .name')).toHaveText('Ann Lee');

  await page.reload();
  await toDo.getByRole('button', { name: 'Consent' }).click();
  await expect(pageImage(page)).toBeVisible();
  await page.goBack();
  await expect(toDo.getByRole('listitem')).toHaveCount(2);
  await page.goBack();
  await expect(page).toHaveURL(mailbox);
  // One code has served the whole round: neither the reload nor the return from the document led
  // to a new check.
  expect(codesSent(platform)).toHaveLength(1);

  await page.goto(linkTo(platform, RoutePaths.appLess));
  await button(page, 'Sign out').click();
  const wayBack = page.getByText('please open the link in your email or text message again');
  await expect(wayBack).toBeVisible();
  // Signing out ends what the device remembered, so the same link asks for the check again and
  // passCheck types the newest code.
  await page.goto(linkTo(platform, RoutePaths.appLess));
  await expect(dateField(page)).toBeVisible();
  await passCheck(page, platform);
  await expect(toDo.getByRole('listitem')).toHaveCount(2);

  // Before the click, any call of the page's own would end the session.
  const late = platform.faults.hold(ApiEndpoints.getMyFormWorklist);
  await button(page, 'Refresh: To do').click();
  // The worklist call is still held when the session expires, so the page learns of the end from
  // the answer to its own refresh.
  platform.sessions.expire(platform.world.person(linkPatientId));
  late.end();
  await expect(wayBack).toBeVisible();
  await owners.reload();
  await expect(owners.locator('ion-menu .name')).toHaveText('Ann Lee');
});

test('a form that is not left after all leaves the way back as it was', async ({
  page,
  platform,
}) => {
  const card = (name: string) => page.getByRole('region', { name, exact: true });
  await openFromMailbox(page, platform, RoutePaths.appLess);
  await passCheck(page, platform);
  await card('To do').getByRole('button', { name: 'Weekly' }).click();
  await expect(formFrame(page).getByLabel('How do you feel?')).toBeVisible();
  // The field sits in a frame, and the keyboard types into whatever has the focus, so a click that
  // came too early would lose the text.
  await untilFramesTakeClicks(page);
  await formFrame(page).getByLabel('How do you feel?').click();
  await page.keyboard.type('Dizzy');
  await expectKept(page, ['arrow', 'back']);
  await page.evaluate(() => history.back());
  await answerAlert(page, 'Leave without saving');
  await card('Messages').getByRole('button', { name: 'Ann Lee' }).click();
  await expect(rowWith(page, 'How did you sleep')).toBeVisible();
  // One step back from the chat must reach the home, so leaving the form may not have left an
  // extra entry in the history.
  await page.evaluate(() => history.back());
  await expect(card('To do')).toBeVisible();
});

test('a message link of a patient with an account leaves the browser to the nurse', async ({
  page: nurses,
  platform,
}) => {
  const room = addThread(platform, 34, 'How is your arm?', { memberIds: [61] });
  await openSignedIn(nurses, platform, 'nurse', '/home');
  await expect(nurses.locator('ion-menu .name')).toHaveText('Ann Lee');
  const page = await nurses.context().newPage();
  const patient = platform.account('patient');
  // This patient is not the one of the demo links, hence a birth date other than the default of
  // passCheck.
  await page.goto(itemLink(platform.world, patient, { flow: 'message', itemId: room.id }));
  await passCheck(page, platform, '03071950');
  await expect(rowWith(page, 'How is your arm?')).toBeVisible();

  const next = await nurses.context().newPage();
  // A new tab starts without session storage of its own, so it shows whose login the browser as a
  // whole keeps.
  await next.goto('/');
  await expect(next.locator('ion-menu .name')).toHaveText('Ann Lee');
  await page.reload();
  await expect(rowWith(page, 'How is your arm?')).toBeVisible();
});
