/*
 * Tests the bar above a chat from the nurse's side: its filters, the title and kind of room, the
 * subject, and forwarding. Rooms are made in the platform's world before the page opens them.
 * Where a change must reach others, a second browser is signed in as the patient, and the test
 * closes it at its end. Results are looked for in up to three places: on the page, on the
 * patient's screen, and in the room or the calls that the platform has kept.
 */
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { memberOf } from '../../local-platform/areas/messaging/rooms';
import { demoAccounts } from '../../local-platform/world/people';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ChatThreadType, MessagePriority } from '../../src/app/core/constants/chat-enumerations';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage } from '../support/alerts';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';
import { choose, enterInOtherBrowser } from './action-steps';
import { enterRoom } from './room-page';

const { nurse, patient } = demoAccounts;

test('each of the five filters narrows the room, and "Everything" clears them', async ({
  page,
  platform,
}) => {
  // Each object adds one trait to the one before, so that each filter in turn drops exactly one
  // more message. The flag is kept per person, here under the id of the nurse who reads.
  const tagged = { fromId: patient, tagIds: [403] };
  const urgent = { ...tagged, priority: MessagePriority.HIGH };
  const flagged = { ...urgent, flags: new Map([[nurse, 3]]) };
  const room = addRoom(platform.world, {}, [
    { fromId: 0, text: 'Ann joined.' },
    { fromId: patient, text: 'Plain' },
    { ...tagged, text: 'Tagged' },
    { ...urgent, text: 'Urgent' },
    { ...flagged, text: 'Flagged' },
    { ...flagged, mentionedIds: [nurse], text: 'For Ann' },
  ]);
  await enterRoom(page, platform, 'nurse', room);
  const rows = page.locator('app-message-row');
  // Matches only the start of the name, since it grows to "Filter messages: a filter is on" once
  // one is set.
  const filterBy = async (name: string) => {
    await page.getByRole('button', { name: /^Filter messages/ }).click();
    await choose(page, name);
  };
  // Six messages but five rows: the notice from sender 0 is left out until it is asked for. The
  // filters then add up: tags leave four, priority three, the flag two and the mention one.
  await expect(rows).toHaveCount(5);

  await filterBy('Tags');
  await page.getByRole('checkbox', { name: 'Pump' }).check();
  await page.getByRole('button', { name: 'Done' }).click();
  await expect(rows).toHaveCount(4);
  await filterBy('Priority');
  await choose(page, 'High');
  await expect(rows).toHaveCount(3);
  await filterBy('Flag');
  await choose(page, 'High');
  await expect(rows).toHaveCount(2);
  await filterBy('My mentions');
  await expect(rows).toHaveText([/For Ann/]);

  await page.getByRole('button', { name: 'Filter messages: a filter is on' }).click();
  // One pressed button for each filter set so far: tags, priority, flag and mentions.
  await expect(page.locator('app-filter-menu').getByRole('button', { pressed: true })).toHaveCount(
    4,
  );
  await expectAccessible(page);
  await choose(page, 'Message type');
  await choose(page, 'Everything');
  await expectToast(page, 'your other filters were cleared');
  // One more than at the start, because "Everything" brings in the notice too.
  await expect(rows).toHaveCount(6);
  await filterBy('Message type');
  await choose(page, 'Notices only');
  await expect(rows).toHaveText([/Ann joined/]);
});

test('a patient’s chat and the staff’s discussion of her can be told apart', async ({
  page,
  platform,
}) => {
  const ofStaff = { kind: ChatThreadType.PDG, createdBy: nurse, patientId: patient };
  const discussion = addRoom(platform.world, { ...ofStaff, memberIds: [36], subject: 'Pump' });
  for (const [room, kind] of [
    [discussion, 'Patient discussion group'],
    [addRoom(platform.world), 'Patient'],
  ] as const) {
    await enterRoom(page, platform, 'nurse', room);
    await expect(page.locator('app-chat-page h1')).toHaveText('Maria Santos');
    // Without exact, "Patient" would also be found within "Patient discussion group", and the
    // second round could pass in the wrong kind of room. The title can't tell them apart, as it is
    // the same for both.
    await expect(page.locator('app-room-bar').getByText(kind, { exact: true })).toBeVisible();
  }
});

test('a new subject shows at once, and reaches the others as plain text', async ({
  browser,
  page,
  platform,
}) => {
  platform.world.tenant.config[ConfigKeys.defaultCategoryOfMessageDisplay] = '0';
  const room = addRoom(platform.world, { subject: 'Pump' }, [{ fromId: patient, text: 'Hello' }]);
  const other = await enterInOtherBrowser(browser, platform, 'patient', room);
  await enterRoom(page, platform, 'nurse', room);
  // The tag and the ampersand must come out as typed everywhere, neither turned into bold type nor
  // shown as escapes.
  const subject = 'Dose <b>halved</b> & more';
  // The call succeeds as far as HTTP goes, and only the status in its body says no. The app has to
  // look there, keep the old subject in view, and tell the user.
  const refusal = platform.faults.fail(ApiEndpoints.updateChatSubject, 200, { status: 0 });
  await page.getByRole('button', { name: 'Update subject' }).click();
  await page.getByRole('textbox', { name: 'Subject' }).fill(subject);
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Update', exact: true }).click();
  await closeMessage(page, "We couldn't update the subject.");
  await expect(page.locator('app-subject-line')).toHaveText('Pump');
  refusal.end();

  await page.getByRole('button', { name: 'Update subject' }).click();
  // What was typed outlives the refusal, so it needn't be written again.
  await expect(page.getByRole('textbox', { name: 'Subject' })).toHaveValue(subject);
  await page.getByRole('button', { name: 'Update', exact: true }).click();
  await expectToast(page, 'The subject was updated.');
  await expect(page.locator('app-subject-line')).toHaveText(subject);
  await expect(other.getByText(`Ann Lee changed the subject to “${subject}”.`)).toBeVisible();
  expect(room.subject).toBe(subject);

  // Once without a change, of which nobody hears.
  const update = page.getByRole('button', { name: 'Update', exact: true });
  await page.getByRole('button', { name: 'Update subject' }).click();
  await update.click();
  await expect(update).toHaveCount(0);
  await page.getByRole('button', { name: 'Update subject' }).click();
  await page.getByRole('textbox', { name: 'Subject' }).fill('Dose');
  await update.click();
  // Exactly two notices. The update without a change came between them, so a notice of it would
  // stand here as a third.
  await expect(other.getByText('changed the subject to')).toHaveText([/halved/, /“Dose”/]);
  await other.context().close();
});

test('a chat is forwarded, and whoever steps out with it is led to the inbox', async ({
  browser,
  page,
  platform,
}) => {
  const room = addRoom(platform.world, {}, [{ fromId: patient, text: 'Hello' }]);
  const other = await enterInOtherBrowser(browser, platform, 'patient', room);
  const title = other.locator('app-chat-page h1');
  await expect(title).toHaveText('Ann Lee');
  await enterRoom(page, platform, 'nurse', room);
  // Goes through the whole dialogue: pick the person, confirm, and then say whether to stay. The
  // button for that last choice is given by its label.
  const forward = async (name: string, behaviour: string) => {
    await page.getByRole('button', { name: 'Forward' }).click();
    await page.locator('app-forward').getByRole('button', { name }).click();
    await answerAlert(page, 'Forward');
    await page.getByRole('button', { name: behaviour }).click();
  };
  // Other pushes may go to the same endpoint, so the text picks out those about forwarding. The
  // list covers all calls since the start, which is why the second round expects both ids.
  const pushedTo = () =>
    platform
      .received(ApiEndpoints.pushNotification)
      .map(({ body }) => body as { message: string; chatRoomOrToId: unknown })
      .filter(({ message }) => message.includes('forwarded to you'))
      .map(({ chatRoomOrToId }) => Number(chatRoomOrToId));

  await forward('Ruth Varga', 'Keep me in the chat');
  await expect.poll(pushedTo).toEqual([36]);
  await expect(page.locator('app-participants-button')).toContainText('3');
  // The patient's title names one of the others and counts the rest. With the nurse and one more
  // it ends in "+ 1"; after she steps out and another joins, the count is the same but the name
  // has changed.
  await expect(title).toHaveText('Ann Lee + 1');

  await forward('Tom', 'Remove me from the chat');
  await expect.poll(pushedTo).toEqual([36, 35]);
  await answerAlert(page, /inbox/i);
  await expect(page).toHaveURL('/message-center/messages/active');
  // Another chat in view shows that the inbox has loaded. Only then does it mean something that
  // this one is absent.
  await expect(page.locator('#goto-chat-page-1001')).toBeVisible();
  await expect(page.locator(`#goto-chat-page-${room.id}`)).toHaveCount(0);
  expect(memberOf(platform.world, room, nurse)).toBeUndefined();
  await expect(title).toHaveText('Ruth Varga + 1');
  await other.context().close();
});
