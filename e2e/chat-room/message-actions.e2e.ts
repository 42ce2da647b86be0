/*
 * Has a nurse sign, delete, restore, copy and flag messages in a browser, against a local platform
 * whose world the tests can reach into. Rooms are built in that world before the page enters them,
 * and the message objects taken from there serve both to find rows and to read what was stored.
 * Two of the tests open the same room for a patient in a second browser, to see each change on
 * both sides, and close that browser's context themselves.
 */
import { tellDeleteStatus } from '../../local-platform/areas/messaging/announcements';
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { demoAccounts } from '../../local-platform/world/people';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { expectAccessible } from '../support/accessibility';
import { answerAlert } from '../support/alerts';
import { Phone } from '../support/phone';
import { drawSignature } from '../support/signature';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';
import { choose, chooseFromMenu, enterInOtherBrowser, rowOf } from './action-steps';
import { enterRoom } from './room-page';

const { nurse, patient } = demoAccounts;
const advice = { fromId: nurse, text: 'Please restart the pump.' };

test('a signature shows on both sides until its removal is stored', async ({
  browser,
  page,
  platform,
}) => {
  const room = addRoom(platform.world, {}, [advice]);
  const [message] = room.messages;
  const other = await enterInOtherBrowser(browser, platform, 'patient', room);
  await enterRoom(page, platform, 'nurse', room);
  // Locators search anew at each use, so these can be made before there is a signature. Index 0 is
  // the nurse's side, 1 the patient's.
  const signatures = [page, other].map((side) =>
    rowOf(side, message).getByRole('img', { name: 'Signature' }),
  );

  await rowOf(page, message).getByRole('button', { name: 'Sign message' }).click();
  await drawSignature(page);
  await page.getByRole('button', { name: 'Accept' }).click();
  for (const signature of signatures) {
    // An image can stand in its row although its source never loaded; only a decoded picture has a
    // width above 0.
    await expect
      .poll(() => signature.evaluate((picture: HTMLImageElement) => picture.naturalWidth))
      .toBeGreaterThan(0);
  }
  await expect(other.getByRole('button', { name: 'Remove the signature' })).toHaveCount(0);
  await expectAccessible(page);

  // The refusal comes with HTTP 200 and says no only in its body, so a client that looked at the
  // status alone would take the signature away.
  const refusal = platform.faults.fail(ApiEndpoints.chatSignatureAction, 200, { success: false });
  await page.getByRole('button', { name: 'Remove the signature' }).click();
  await expectToast(page, 'Something went wrong');
  await expect(signatures[0]).toBeVisible();
  refusal.end();

  await page.getByRole('button', { name: 'Remove the signature' }).click();
  for (const signature of signatures) await expect(signature).toHaveCount(0);
  expect(message.signature).toBeUndefined();
  await other.context().close();
});

test('a message is deleted and restored for everybody, and its info tells so', async ({
  browser,
  page,
  platform,
}) => {
  const room = addRoom(platform.world, {}, [
    advice,
    { fromId: nurse, text: 'Noted.', tagIds: [403] },
  ]);
  const [message, tagged] = room.messages;
  const other = await enterInOtherBrowser(browser, platform, 'patient', room);
  await enterRoom(page, platform, 'nurse', room);
  const [own, seen] = [rowOf(page, message), rowOf(other, message)];

  await chooseFromMenu(rowOf(page, tagged), 'Delete message');
  await expectToast(page, "can't be deleted");

  await chooseFromMenu(own, 'Delete message');
  await expect(page.locator('ion-alert')).toBeVisible();
  // While the nurse's question is still open, the message is deleted from elsewhere. Her
  // confirmation then meets a message that is already deleted, and must leave no
  // app-common-message on the page.
  message.deletedAt = message.sent;
  tellDeleteStatus(platform, room, message);
  await expect(own).toContainText('This message was deleted on');
  // Waiting begins before the click, or a quick answer could be missed. The checks for zero
  // elements below would pass at once if nothing had happened yet, so they need this answer first.
  const answer = page.waitForResponse(`**/${ApiEndpoints.messageStatusEndpoint}*`);
  await answerAlert(page, 'Delete');
  // Its `finished()` would never end if the browser still calls the request cancelled.
  await answer;
  await expect(page.locator('app-loader .veil')).toHaveCount(0);
  message.deletedAt = undefined;
  tellDeleteStatus(platform, room, message);
  await expect(own).toContainText(advice.text);
  await expect(page.locator('app-common-message')).toHaveCount(0);

  await chooseFromMenu(own, 'Delete message');
  await answerAlert(page, 'Delete');
  await expect(seen).toContainText('This message was deleted on');
  await expect(seen.getByRole('button')).toHaveCount(1);
  await own.getByRole('button', { name: 'Undo the deletion' }).click();
  await answerAlert(page, 'Restore message');
  await expect(seen).toContainText(advice.text);
  await expect(own).toContainText(advice.text);
  // Three calls: the confirmation that came too late, the real deletion and its undoing. The
  // tagged message was refused without one.
  expect(platform.received(ApiEndpoints.messageStatusEndpoint)).toHaveLength(3);

  await own.getByRole('button', { name: 'Message info' }).click();
  await expect(page.getByRole('region', { name: 'Read by 1' })).toContainText('Maria Santos');
  await expect(page.getByRole('region', { name: 'Delivered to 1' })).toContainText('Maria Santos');
  // Newest first; a list given to toHaveText has to match in number and order too. The late
  // confirmation has left no entry.
  await expect(page.getByRole('region', { name: 'History' }).getByRole('listitem')).toHaveText([
    /2\. Restored on \d\d\//,
    /1\. Deleted on \d\d\//,
  ]);
  await expectAccessible(page);

  await seen.getByRole('button', { name: 'Message info' }).click();
  await expect(other.getByRole('region', { name: 'Sent by' })).toContainText('Ann Lee');
  await other.context().close();
});

test('on a phone a long press copies a message, and a flag stays on it', async ({
  page,
  platform,
}) => {
  const phone = await Phone.hold(page, 'android');
  // A new phone is greeted by a toast, which would fade while contrast is being measured.
  platform.world.devices.set('test-phone', { userId: nurse, token: 'token-1' });
  // The copy has to be plain text: the break becomes a newline, the bold tags go and the entity
  // turns into an ampersand.
  const room = addRoom(platform.world, {}, [
    { fromId: patient, text: 'It says<br><b>AIR &amp; LINE</b>' },
  ]);
  const row = rowOf(page, room.messages[0]);
  await enterRoom(page, platform, 'nurse', room);

  // The button stays down until the sheet is there, so the app decides how long a long press is.
  await row.getByText('It says').hover();
  await page.mouse.down();
  await expect(page.locator('ion-action-sheet').getByRole('button')).toHaveText([
    'Reply',
    'Tag message',
    'Copy message',
    'Cancel',
  ]);
  await page.mouse.up();
  await expectAccessible(page);
  await choose(page, 'Copy message');
  await expect
    .poll(() => phone.asked('Clipboard', 'write'))
    .toEqual([{ string: 'It says\nAIR & LINE' }]);

  await page.getByRole('button', { name: 'Flag', exact: true }).press('Enter');
  await choose(page, 'High');
  await expectToast(page, 'The message is flagged.');
  await expect(row.getByRole('img', { name: 'Flagged message' })).toHaveClass(/red/);
  // Flags are kept per user, and High is stored as 3.
  expect(room.messages[0].flags.get(nurse)).toBe(3);
});
