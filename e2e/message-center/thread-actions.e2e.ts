/*
 * Drives the inbox through what can be done to a thread: pin, flag, tag, archive, restore, mark as
 * read and forward. Each test builds its threads directly in the platform's world, acts in one
 * browser page, and then looks at the result there, in the platform's record of requests or
 * members, and often in the inbox of a second account that stays open alongside. Faults and new
 * messages are injected while a question is on the screen, so the order of those steps matters.
 * Expected headings and unread counts follow from the order in which threads are added and read.
 */
import { postMessage } from '../../local-platform/areas/messaging/announcements';
import { memberOf } from '../../local-platform/areas/messaging/rooms';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ChatThreadType } from '../../src/app/core/constants/chat-enumerations';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage } from '../support/alerts';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';
import {
  addThread,
  archivePath,
  entryOf,
  headings,
  moreOption,
  openInbox,
  openOtherInbox,
  swipeOption,
} from './inbox-page';

const [ann, tom, ruth, maria, george] = [34, 35, 36, 61, 62];

// Headings and counts are compared exactly, so a room left in the world would upset them. Each
// test starts from an inbox that holds only what it adds itself.
test.beforeEach(({ platform }) => {
  platform.world.rooms = [];
});

test('a pin and a flag are one’s own, a tag is everybody’s', async ({
  page,
  platform,
  browser,
}) => {
  // This thread is added before Maria's, and the inbox puts newer threads first. It can therefore
  // stand on top later only because of the pin.
  const room = addThread(platform, ruth, 'Stock list', { memberIds: [ann, tom] });
  addThread(platform, maria, 'Good morning');
  const colleague = await openOtherInbox(browser, platform, 'scheduler');
  await openInbox(page, platform, 'nurse');
  const entry = entryOf(page, room);

  // A mouse has a button where a finger swipes.
  await entry.locator('.more').click();
  await entry.getByRole('button', { name: 'More' }).click();
  const sheet = page.locator('ion-action-sheet');
  await expect(sheet.getByRole('button')).toHaveText(['Pin', 'Flag', 'Forward', 'Tags', 'Cancel']);
  await expectAccessible(page);
  await sheet.getByRole('button', { name: 'Pin' }).click();
  await closeMessage(page, 'Pinned to the top');
  await expect(headings(page)).toHaveText(['Ruth Varga + 1', 'Maria Santos']);

  await moreOption(page, room, 'Flag');
  await sheet.getByRole('button', { name: 'High' }).click();
  await closeMessage(page, 'flagged');
  await expect(entry.getByRole('img', { name: 'Chat flag: High' })).toBeVisible();

  await moreOption(page, room, 'Tags');
  await page.getByRole('checkbox', { name: 'Delivery' }).check();
  await page.getByRole('checkbox', { name: 'Pump' }).check();
  await page.getByRole('button', { name: 'Done' }).click();
  await closeMessage(page, 'The chat was tagged');
  // With two tags the row names the first and folds the other into a number, hence "+1". The
  // colleague's page is not reloaded, so the tags have to arrive there by themselves.
  await expect(entryOf(colleague, room).locator('app-tags')).toHaveText(/Delivery\s*\+1/);
  // The flag is an image in the nurse's row. No image at all in the colleague's row shows that the
  // flag was not shared.
  await expect(entryOf(colleague, room).getByRole('img')).toHaveCount(0);

  await entry.getByRole('button', { name: '+1 more tags' }).click();
  await expect(page.getByRole('heading', { name: 'Chat', exact: true })).toBeVisible();
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Remove tag Pump' }).click();
  await answerAlert(page, 'Remove');
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await expect(entry.locator('app-tags')).toHaveText('Delivery');
  await expect(entryOf(colleague, room).locator('app-tags')).toHaveText('Delivery');

  await moreOption(page, room, 'Tags');
  await page.getByRole('checkbox', { name: 'Delivery' }).check();
  await page.getByRole('button', { name: 'Done' }).click();
  await closeMessage(page, 'Delivery');
  // The count covers the whole test, with both rounds of tagging and the removal. Delivery is
  // still on the thread when it is ticked again, so the second round ends in a message and must
  // not add a request here.
  expect(platform.received(ApiEndpoints.chatSignatureAction)).toHaveLength(1);
  await colleague.close();
});

test('a thread is archived for all staff, and restored by who did it', async ({
  page,
  platform,
  browser,
}) => {
  // Both staff accounts are members, which is why the question below speaks of 2 staff members and
  // the nurse's inbox has to change too.
  const room = addThread(platform, maria, 'Thank you all', { memberIds: [ann, tom] });
  const nurse = await openOtherInbox(browser, platform, 'nurse');
  await openInbox(page, platform, 'scheduler');
  await expect(page.getByRole('heading', { name: 'Messages (1)' })).toBeVisible();

  // The request succeeds as HTTP 200 and only its body says that it failed. A page that looked at
  // the HTTP status alone would take the thread away.
  const refusal = platform.faults.fail(ApiEndpoints.deleteChatroomMessage, 200, { status: 0 });
  await swipeOption(page, room, 'Archive');
  await expect(
    page.getByText(
      'Maria Santos + 1 (Patient) is in the inbox of 2 staff members. Some of them may not have read it',
    ),
  ).toBeVisible();
  await expect(page.getByText("Messages you haven't read yet: 1")).toBeVisible();
  await answerAlert(page, 'Archive for me');
  await expectToast(page, "We couldn't archive");
  refusal.end();

  await swipeOption(page, room, 'Archive');
  await expect(page.locator('ion-alert')).toBeVisible();
  postMessage(platform, room, { fromId: maria, text: 'Wait, it is bleeding!' });
  // Waits until the message has reached the page. Were the question answered sooner, the archiving
  // could start before the page knows of the new message, and there would be nothing to stop it.
  await expect(page.getByText('Wait, it is bleeding!')).toBeAttached();
  await answerAlert(page, 'Archive for all staff');
  await closeMessage(page, 'A new message has just come in.');
  // The number counts unread messages and not threads: one thread, with its first message and the
  // new one, gives 2. It also shows that the stopped archiving left the thread in place.
  await expect(page.getByRole('heading', { name: 'Messages (2)' })).toBeVisible();

  await swipeOption(page, room, 'Archive');
  await answerAlert(page, 'Archive for all staff');
  await expect(page.getByText('Your inbox is empty')).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Messages', exact: true })).toBeVisible();
  await expect(nurse.getByText('Your inbox is empty')).toBeVisible();
  // "All staff" leaves the patient out: her own membership must carry no mark of the archiving.
  expect(memberOf(platform.world, room, maria)?.archivedBy).toBeUndefined();

  await openInbox(page, platform, 'scheduler', archivePath);
  await swipeOption(page, room, 'Restore');
  await answerAlert(page, 'Restore');
  await expect(page.getByText('There are no messages here.')).toBeVisible();
  await expect(headings(nurse)).toHaveText(['Maria Santos + 1']);
  await nurse.close();
});

test('a masked message is archived and restored by its own requests', async ({
  page,
  platform,
}) => {
  const fields = { kind: ChatThreadType.MASKED, memberIds: [tom] };
  const masked = addThread(platform, ruth, 'Who is on call?', fields);
  await openInbox(page, platform, 'scheduler');
  await swipeOption(page, masked, 'Archive');
  await answerAlert(page, 'Archive');
  await expect(page.getByText('Your inbox is empty')).toBeVisible();

  await openInbox(page, platform, 'scheduler', archivePath);
  await swipeOption(page, masked, 'Restore');
  await answerAlert(page, 'Restore');
  await expect(page.getByText('There are no messages here.')).toBeVisible();
  expect(platform.received(ApiEndpoints.archiveMaskedMessage)).toHaveLength(1);
  expect(platform.received(ApiEndpoints.restoreMaskedMessage)).toHaveLength(1);
  // The socket events may arrive after the screen has changed, so they are polled. The list has to
  // match in length and order: one notice for archiving, then one for restoring, both with insert
  // set to false.
  await expect
    .poll(() =>
      platform.receivedEvents(SocketEvents.userMessagetoServer).map(({ args }) => args[0]),
    )
    .toMatchObject([
      { chatRoomId: masked.id, insert: false, data: expect.stringContaining('has archived') },
      { chatRoomId: masked.id, insert: false, data: 'Tom Okafor has restored this chat.' },
    ]);
});

test('several threads are read, pinned and archived at once', async ({ page, platform }) => {
  const ofMaria = addThread(platform, maria, 'Good morning');
  addThread(platform, ruth, 'Who is on call?', { kind: ChatThreadType.MASKED });
  addThread(platform, george, 'Good evening');
  await openInbox(page, platform, 'nurse');
  const boxOf = (name: string) => page.getByRole('checkbox', { name });
  const button = (name: string) => page.getByRole('button', { name, exact: true });

  // The button stays down until the box is checked, so it is the long press that starts the
  // selection and not the release. Three threads with one unread message each then go from 3 to 2
  // once Maria's is read.
  await page.locator(`#goto-chat-page-${ofMaria.id}`).hover();
  await page.mouse.down();
  await expect(boxOf('Maria')).toBeChecked();
  await page.mouse.up();
  await expectAccessible(page);
  await button('Read').click();
  await expect(page.getByRole('heading', { name: 'Messages (2)' })).toBeVisible();
  await expect(entryOf(page, ofMaria).locator('.badge')).toHaveCount(0);

  // From here to the pin only the keyboard is used. That works only if the focus returns to Select
  // when a selection ends, and moves to "Select all" when one begins.
  await expect(button('Select')).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(boxOf('Select all')).toBeFocused();
  await boxOf('Maria').press('Space');
  await button('Read').press('Enter');
  await expectToast(page, 'There is nothing unread');
  // Pin is pressed without selecting again, so a Read that found nothing to do must have kept the
  // selection.
  await button('Pin').press('Enter');
  await closeMessage(page, 'Pinned to the top');
  // The pinned thread comes first although it is the oldest. The others follow with the newest on
  // top, and George's was added after Ruth's.
  await expect(headings(page)).toHaveText(['Maria Santos', 'George Whitlock', 'Ruth Varga']);

  await button('Select').press('Enter');
  await boxOf('Select all').press('Space');
  await expect(button('Unpin')).toBeVisible();
  await boxOf('George').uncheck();
  const archive = page.locator('app-selection-head').getByRole('button', { name: 'Archive' });
  // A double click must open one question only, because the text expected next may match just one
  // element. The count is 1 as Maria's thread has been read and Ruth's has not.
  await archive.dblclick();
  await expect(page.getByText("Messages you haven't read yet: 1")).toBeVisible();
  postMessage(platform, ofMaria, { fromId: maria, text: 'I have a fever of 39.5' });
  await expect(page.getByText('I have a fever')).toBeAttached();
  await answerAlert(page, 'Archive');
  await closeMessage(page, 'A new message has just come in.');
  // The message came in while the question was open, so the answer was given to an outdated count.
  // No request may have left.
  expect(platform.received(ApiEndpoints.archiveInboxItems)).toEqual([]);
  await archive.click();
  // Ruth's unread message and the new one from Maria make 2. The selection is still in place, so
  // Archive can be clicked again at once.
  await expect(page.getByText("Messages you haven't read yet: 2")).toBeVisible();
  await answerAlert(page, 'Archive');
  await expect(headings(page)).toHaveText(['George Whitlock']);
  await expect(page.locator('app-header h1')).toHaveText('Messages (1)');
  // The masked thread and the ordinary one go together: two threads, one request.
  expect(platform.received(ApiEndpoints.archiveInboxItems)).toHaveLength(1);

  // Nothing is lost with what has been read.
  await button('Select').click();
  await button('Read all').click();
  await button('Select').click();
  await boxOf('George').check();
  // No alert is answered this time. With everything read, the click alone has to empty the inbox.
  await archive.click();
  await expect(page.getByText('Your inbox is empty')).toBeVisible();
});

test('a thread is forwarded, and the forwarder stays or leaves', async ({
  page,
  platform,
  browser,
}) => {
  const kept = addThread(platform, maria, 'Can my visit move?');
  const left = addThread(platform, ruth, 'Who plans Friday?');
  const scheduler = await openOtherInbox(browser, platform, 'scheduler');
  await openInbox(page, platform, 'nurse');
  const picker = page.locator('app-forward');
  // Goes as far as confirming the forward. Whether the forwarder stays is left to the caller,
  // since that question comes up only under some settings.
  const forward = async (room: typeof kept, name: string) => {
    await moreOption(page, room, 'Forward');
    await picker.getByRole('button', { name }).click();
    await answerAlert(page, 'Forward');
  };

  // A patient's chat stays at the patient's site.
  await moreOption(page, kept, 'Forward');
  await expect(picker.getByRole('button', { name: 'Harbour Street' })).toBeDisabled();
  await expect(picker.getByRole('button', { name: 'Aldermoor' }).first()).toBeVisible();
  await expect(picker.getByRole('button', { name: 'Leo Fischer' })).toHaveCount(0);
  await expectAccessible(page);
  await picker.getByRole('button', { name: 'Tom Okafor' }).click();
  await answerAlert(page, 'Forward');
  await page.getByRole('button', { name: 'Keep me in the chat' }).click();
  await expect(entryOf(page, kept)).toContainText('(Forwarded to Tom Okafor)');
  await expect(headings(scheduler)).toHaveText(['Maria Santos + 1']);

  await forward(left, 'Ruth Varga');
  await page.getByRole('button', { name: 'Remove me from the chat' }).click();
  // Ruth is already in this thread, so the forward fails. Both headings must remain, which means
  // that the wish to leave was not carried out either.
  await expectToast(page, 'Ruth Varga is already part of this chat.');
  await expect(headings(page)).toHaveCount(2);

  // The setting is changed on the platform, and the reload lets the page start with it. The
  // forwarder is now removed without being asked, so no button is clicked after the forward.
  platform.world.tenant.config[ConfigKeys.messageForwardingBehaviour] = 'removeForwarder';
  await page.reload();
  await forward(left, 'Tom Okafor');
  await expect(headings(page)).toHaveText(['Maria Santos + 1']);
  await expect(page.getByRole('heading', { name: 'Messages (1)' })).toBeVisible();
  await expect(headings(scheduler)).toHaveText(['Ruth Varga', 'Maria Santos + 1']);
  await scheduler.close();
});
