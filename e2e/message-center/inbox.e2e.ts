/*
 * Checks the inbox and the archive: order, unread counts, search and filters, loading page by
 * page, touch gestures and the replies to masked messages. A test fills the platform's rooms,
 * opens a list as one of its users, and then changes the rooms either with an event, through
 * postMessage, or silently, through the builders. The difference matters, because a silent change
 * shows only after a refresh. The lists are compared as a whole and in order, so each test starts
 * without rooms.
 */
import { postMessage } from '../../local-platform/areas/messaging/announcements';
import { addMaskedReply } from '../../local-platform/areas/messaging/builders';
import { addMessage } from '../../local-platform/areas/messaging/messages';
import { memberOf } from '../../local-platform/areas/messaging/rooms';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ChatThreadType, MessagePriority } from '../../src/app/core/constants/chat-enumerations';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import { expectAccessible } from '../support/accessibility';
import { answerAlert } from '../support/alerts';
import { hold, swipe } from '../support/finger';
import { forgetTabSession, openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import { expectToast, filterNotice } from '../support/toasts';
import {
  addThread,
  archivePath,
  entryOf,
  headings,
  inboxPath,
  openInbox,
  openOtherInbox,
  swipeOption,
} from './inbox-page';

/**
 * User ids of the platform's world. The nurse account is Ann, 34, and the patient account is
 * Maria, 61.
 */
const [ann, tom, ruth, maria, george] = [34, 35, 36, 61, 62];

test.beforeEach(({ platform }) => {
  // Has to come before a page is opened, or the first load would bring rooms that the test did not
  // make.
  platform.world.rooms = [];
});

test('a new message moves its thread up, and redraws no other', async ({ page, platform }) => {
  const ofMaria = addThread(platform, maria, 'Good morning');
  const ofTom = addThread(platform, tom, 'Thursday?');
  const pinned = addThread(platform, ruth, 'Stock list');
  // The pin belongs to the member and not to the room, so it holds for Ann alone. It keeps Ruth's
  // thread on top even when another gets news.
  memberOf(platform.world, pinned, ann)!.isPinned = true;
  await openInbox(page, platform, 'nurse', '/message-center');
  await expect(page).toHaveURL(inboxPath);
  await expect(headings(page)).toHaveText(['Ruth Varga', 'Tom Okafor', 'Maria Santos']);
  await expect(page.getByRole('heading', { name: 'Messages (3)' })).toBeVisible();
  // A handle stays with this one element, whereas a locator would find its replacement too. It is
  // taken before the message arrives, so that a redrawn row shows up below as a disconnected
  // element.
  const untouched = await entryOf(page, ofTom).getByText('Thursday?').elementHandle();

  postMessage(platform, ofMaria, {
    fromId: maria,
    text: 'The pump <b>beeps</b>',
    priority: MessagePriority.HIGH,
    mentionedIds: [ann],
  });
  await expect(headings(page)).toHaveText(['Ruth Varga', 'Maria Santos', 'Tom Okafor']);
  // Two are unread, the first line and this one, and the tags around the word are left out of the
  // preview.
  await expect(entryOf(page, ofMaria).getByRole('button').first()).toHaveAccessibleName(
    /Maria Santos 2 Unread .* The pump beeps High priority You are mentioned/,
  );
  await expect(page.getByRole('heading', { name: 'Messages (4)' })).toBeVisible();
  expect(await untouched!.evaluate((preview) => preview.isConnected)).toBe(true);
  await expectAccessible(page);

  // What is written during a gap in the connection comes with the refresh after it.
  platform.goDown();
  addThread(platform, george, 'Are you there?');
  // The text is nothing but the markup of an attachment, and the row should name its kind instead.
  addMessage(platform.world, ofTom, { fromId: tom, text: `<img data-mediaType='pdf' src=''>` });
  platform.comeBack();
  await expect(headings(page)).toHaveCount(4);
  await expect(entryOf(page, ofTom)).toContainText('Pdf');

  await page.locator(`#goto-chat-page-${ofMaria.id}`).click();
  await expect(page).toHaveURL(
    `${inboxPath}/chat/${ofMaria.id}?createdBy=${maria}&displayName=Maria%20Santos`,
  );
  // The list must match in length too, so opening the thread reports it once and no more.
  await expect
    .poll(() => platform.receivedEvents(SocketEvents.confirmReviewPushNotification))
    .toMatchObject([{ args: [{ chatRoomId: ofMaria.id, messageUserId: maria }] }]);
});

test('what a patient writes is counted for her nurse, until she has read it', async ({
  page,
  platform,
  browser,
}) => {
  // Ann writes both first lines herself, so nothing is unread for her at the start and the count
  // of one below comes from the patient's answer alone. The second thread is younger, which means
  // that Maria's has to climb past it.
  const room = addThread(platform, ann, 'How are you today?', { memberIds: [maria] });
  addThread(platform, ann, 'Thursday?', { memberIds: [tom] });
  await openInbox(page, platform, 'nurse');
  const patient = await openOtherInbox(browser, platform, 'patient');
  await expect(patient.locator('app-sites')).toHaveCount(0);
  await patient.getByRole('button', { name: 'How are you today?' }).click();
  await patient.locator('#message-textarea').fill('Much better');
  await patient.getByRole('button', { name: 'Send', exact: true }).click();

  await expect(headings(page)).toHaveText(['Maria Santos', 'Tom Okafor']);
  await expect(page.getByRole('heading', { name: 'Messages (1)' })).toBeVisible();
  await page.getByRole('button', { name: 'Much better' }).click();
  await page.locator('#message-textarea').fill('Glad to hear it');
  await page.getByRole('button', { name: 'Send', exact: true }).click();
  // The patient still has the room open, so the answer has to reach her there without a reload.
  await expect(patient.locator('app-message-list').getByText('Glad to hear it')).toBeVisible();

  await page.goBack();
  await expect(entryOf(page, room)).toContainText(/Me:\s*Glad to hear it/);
  // The exact name leaves no place for a number: having opened the thread, Ann has nothing unread
  // any more.
  await expect(page.getByRole('heading', { name: 'Messages', exact: true })).toBeVisible();
  await expect(page.locator('app-messages app-skeleton-loader')).toHaveCount(0);
  await patient.close();
});

test('the menu button counts what arrives while another page is open', async ({
  page,
  platform,
}) => {
  const room = addThread(platform, maria, 'Good morning');
  // The archive is open, so the inbox itself isn't there to do the counting.
  await openInbox(page, platform, 'nurse', archivePath);
  const badge = page.locator('#header-menu-button .badge');
  await expect(badge).toBeHidden();

  postMessage(platform, room, { fromId: maria, text: 'Are you there?' });
  // Two and not one, because the first line was unread already. The badge was hidden until this
  // event, yet it takes the older message into account.
  await expect(badge).toHaveText('2');
  postMessage(platform, room, { fromId: maria, text: 'Hello?' });
  await expect(badge).toHaveText('3');
});

test('a finger swipes a row for its options, and holds it to select', async ({
  page,
  platform,
}) => {
  const room = addThread(platform, maria, 'Good morning');
  await openInbox(page, platform, 'nurse');
  const row = page.locator(`#goto-chat-page-${room.id}`);
  await hold(row, () => expect(page.getByText('1 selected')).toBeVisible());
  await page.getByRole('button', { name: 'Cancel' }).click();
  // Neither the hold nor its release may count as a tap, which would have opened the chat.
  await expect(page).toHaveURL(inboxPath);

  const archive = entryOf(page, room).getByRole('button', { name: 'Archive' });
  // Ratios leave room for a sliver at the edge: less than a tenth of the button may show before
  // the swipe, and at least nine tenths must show after it.
  await expect(archive).not.toBeInViewport({ ratio: 0.1 });
  await swipe(row);
  await expect(archive).toBeInViewport({ ratio: 0.9 });
  await expect(page.getByText('1 selected')).toBeHidden();
});

test('search, filter and sites narrow the list, and the first two survive a reload', async ({
  page,
  platform,
}) => {
  // Three of the four mention a pump. Ann wrote the one to Ruth herself, so the filter for unread
  // threads drops it later and leaves George's and Maria's.
  addThread(platform, maria, 'My pump beeps');
  addThread(platform, george, 'The pump is quiet');
  addThread(platform, ann, 'A pump for Friday, please', { memberIds: [ruth] });
  addThread(platform, tom, 'Thursday?');
  await openInbox(page, platform, 'nurse');

  await page.getByRole('button', { name: 'Search' }).click();
  await page.getByRole('searchbox').fill('pump');
  await page.keyboard.press('Enter');
  await expect(headings(page)).toHaveText(['Ruth Varga', 'George Whitlock', 'Maria Santos']);
  await page.getByRole('button', { name: 'Filter messages' }).click();
  await page.locator('ion-popover').getByRole('button', { name: 'Unread' }).click();
  await expect(headings(page)).toHaveText(['George Whitlock', 'Maria Santos']);

  await page.reload();
  await expect(filterNotice(page)).toHaveCount(1);
  await expect(page.getByRole('searchbox')).toHaveValue('pump');
  await expect(headings(page)).toHaveText(['George Whitlock', 'Maria Santos']);

  await page.locator('app-sites').getByRole('button').first().click();
  // Not `uncheck`, which looks at once: the mark goes with the next frame.
  await page.getByRole('checkbox', { name: 'Eastgate', checked: true }).click();
  await page.getByRole('button', { name: 'Done' }).click();
  // George's thread goes with Eastgate, though it matches both the search and the filter.
  await expect(headings(page)).toHaveText(['Maria Santos']);

  // The opening tag is part of the search, and the page has to repeat it as plain text.
  await page.getByRole('searchbox').fill('<b>needle');
  await page.keyboard.press('Enter');
  await expect(page.getByText('found for “<b>needle”')).toBeVisible();
  await expect(page.getByText(/looked through chats from \d.* tap the dates/)).toBeVisible();
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Close search' }).click();
  // Closing the search brings back Tom's thread only. The filter still hides Ruth's and the choice
  // of sites George's.
  await expect(headings(page)).toHaveText(['Tom Okafor', 'Maria Santos']);
});

test('a message makes room for "Try again", also when that is scrolled below it', async ({
  page,
  platform,
}) => {
  // More threads than one load brings, so that scrolling down asks the server for others.
  for (let n = 0; n < 45; n++) addThread(platform, tom, `Route ${n}`);
  await openInbox(page, platform, 'nurse');
  await expect(page.getByText('Route 44')).toBeVisible();
  // Set only after the first threads are on the page: the failure then hits a later load, and the
  // message appears over a list that has rows.
  platform.faults.fail(ApiEndpoints.fetchMessages, 500);
  const retry = page.getByRole('button', { name: 'Try again' });
  // The wheel acts on whatever is under the pointer, so the pointer has to be over the list first.
  await page.mouse.move(200, 400);
  // One turn of the wheel may not reach the end of what is loaded, so it is turned until the
  // failed load shows its button.
  await expect(async () => {
    await page.mouse.wheel(0, 300);
    await expect(retry).toBeVisible({ timeout: 500 });
  }).toPass();
  const told = await page.locator('app-common-message').boundingBox();
  // Wherever the message is, "Try again" can be scrolled there.
  await page.addStyleTag({ content: 'app-load-failure { margin-bottom: 100vh }' });
  await retry.evaluate(async (button, top) => {
    // The content of an Ionic page scrolls in an inner element, which only this method hands out.
    const scroller = await button.closest<HTMLIonContentElement>('ion-content')!.getScrollElement();
    // With the button at 700 and the message at 100, it scrolls by 600, and both then begin at the
    // same height.
    scroller.scrollBy(0, button.getBoundingClientRect().top - top);
  }, told!.y);
  const takesTaps = () =>
    retry.evaluate((button) => {
      // The browser is asked which element lies on top, 9 pixels inside the corner of the button.
      // Were the message to cover it, the answer would be another element, though the button would
      // still count as visible.
      const { left, top } = button.getBoundingClientRect();
      return document.elementFromPoint(left + 9, top + 9) === button;
    });
  await expect.poll(takesTaps).toBe(true);
});

test('a list that fails says so, and then comes page by page', async ({ page, platform }) => {
  // The index follows the age: 0 is the oldest and comes last in the list, 44 is the newest and
  // comes first.
  const threads = Array.from({ length: 45 }, (_, n) => addThread(platform, tom, `Route ${n}`));
  const outage = platform.faults.fail(ApiEndpoints.fetchMessages, 500);
  await openInbox(page, platform, 'nurse');
  await expect(page.getByRole('button', { name: 'Try again' })).toBeVisible();
  // A list that failed to load must not pass for an empty one.
  await expect(page.getByText('Your inbox is empty')).toBeHidden();

  outage.end();
  await page.getByRole('button', { name: 'Try again' }).click();
  // The server's later pages then begin one thread further down.
  await swipeOption(page, threads[44], 'Archive');
  await answerAlert(page, 'Archive');
  await expect(entryOf(page, threads[44])).toHaveCount(0);
  // Rows are loaded as the end comes into view, so the last one is scrolled to again and again
  // until the oldest thread is there.
  await expect(async () => {
    await page.getByRole('listitem').last().scrollIntoViewIfNeeded();
    await expect(entryOf(page, threads[0])).toBeAttached({ timeout: 200 });
  }).toPass();
  // All 45 but the archived one. A thread skipped where two pages meet, or shown twice, would
  // change the number.
  await expect(headings(page)).toHaveCount(44);
});

test('a pull fetches what no event has told of', async ({ page, platform }) => {
  addThread(platform, maria, 'Good morning');
  await openInbox(page, platform, 'nurse');
  // The native refresher is set up some time after the page shows, and a pull before that would do
  // nothing.
  await expect(page.locator('ion-refresher')).toHaveClass(/refresher-native/);
  // Written straight into the world, without an event, so only the pull can bring it.
  addThread(platform, tom, 'Thursday?');
  await page.mouse.move(200, 320);
  await page.mouse.down();
  // The way down is split into twelve moves, because a single jump is not much of a drag to a
  // gesture.
  await page.mouse.move(200, 680, { steps: 12 });
  await page.mouse.up();
  await expect(headings(page)).toHaveText(['Tom Okafor', 'Maria Santos']);
  await expect(page.locator('ion-refresher')).not.toHaveClass(/refresher-active/);
});

test('the replies to a masked message unfold under it', async ({ page, platform }) => {
  const masked = addThread(platform, ann, 'Who needs supplies?', {
    kind: ChatThreadType.MASKED,
    subject: 'Supplies',
    memberIds: [maria, george],
  });
  const reply = addMaskedReply(platform.world, masked, maria, [{ fromId: maria, text: 'I do' }]);
  await openInbox(page, platform, 'nurse');
  const replies = page.getByRole('button', { name: 'Replies' });

  const outage = platform.faults.fail(ApiEndpoints.getMaskedReplyMessages, 500);
  await replies.click();
  await expectToast(page, 'with 500');
  // After a failure the replies stay folded, so the next tap asks for them again instead of
  // closing an empty list.
  await expect(replies).toHaveAttribute('aria-expanded', 'false');
  outage.end();
  await replies.click();
  await expect(headings(page)).toHaveText(['Supplies', 'Maria Santos']);

  // The inner call makes George's room without any message, and the outer one then posts to it and
  // tells the app. The replies are unfolded by now and must take in a room they did not know.
  postMessage(platform, addMaskedReply(platform.world, masked, george), {
    fromId: george,
    text: 'Me too',
  });
  await expect(headings(page)).toHaveText(['Supplies', 'George Whitlock', 'Maria Santos']);
  // The rows of the replies lie within that of the masked message, so its badges include theirs:
  // two unread in all, then one for each reply.
  await expect(entryOf(page, masked).locator('.badge')).toHaveText(['2', '1', '1']);
  await expectAccessible(page);
  await page.getByRole('button', { name: 'I do' }).click();
  await expect(page).toHaveURL(new RegExp(`/chat/${reply.id}\\?`));
});

test('the archive takes no active thread, and needs its privilege', async ({ page, platform }) => {
  const active = addThread(platform, maria, 'Good morning');
  const archived = addThread(platform, tom, 'Old news');
  // Archived by Ann for herself; Tom's own membership is left as it was.
  memberOf(platform.world, archived, ann)!.archivedBy = ann;
  await openInbox(page, platform, 'nurse', archivePath);
  await expect(headings(page)).toHaveText(['Tom Okafor']);

  postMessage(platform, active, { fromId: maria, text: 'Hello again' });
  // The acknowledgement shows that the event has reached the app. Without this wait, the unchanged
  // list would be checked before anything could have gone wrong with it.
  await expect.poll(() => platform.receivedEvents(SocketEvents.messagePollingAck)).toHaveLength(1);
  await expect(headings(page)).toHaveText(['Tom Okafor']);
  // News bring a thread back to the inbox.
  postMessage(platform, archived, { fromId: tom, text: 'One more thing' });
  await expect(page.getByText('There are no messages here.')).toBeVisible();

  await forgetTabSession(page);
  await openSignedIn(page, platform, 'patient', archivePath);
  await expect(page).toHaveURL('/access-denied');
  // Nor does she send anything where she can't follow.
  await openInbox(page, platform, 'patient');
  // The row's options are known to be drawn before a missing Archive button is taken as an answer.
  await expect(entryOf(page, active).getByRole('button', { name: 'More' })).toBeAttached();
  await page.getByRole('button', { name: 'Select', exact: true }).click();
  await expect(page.getByRole('button', { name: 'Pin' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Archive' })).toHaveCount(0);
});
