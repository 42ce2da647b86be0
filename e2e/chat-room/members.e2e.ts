/*
 * Checks who belongs to a chat and what each of them gets to read, from inviting and removing to
 * people who change site or lose their account. The helpers at the top drive the invite window and
 * the question that follows it. Tests change membership through the page or write straight into
 * the platform's world, which is how a page comes to show something that no longer holds.
 * Afterwards they compare the room's data with the screens of the people involved, often on two or
 * three pages at once.
 */
import type { Page } from '@playwright/test';
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { type Room, activeMembers } from '../../local-platform/areas/messaging/rooms';
import { demoAccounts } from '../../local-platform/world/people';
import { switchOff } from '../../local-platform/world/settings';
import type { World } from '../../local-platform/world/world';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { headings, inboxPath, openOtherInbox } from '../message-center/inbox-page';
import { expectAccessible } from '../support/accessibility';
import { answerAlert } from '../support/alerts';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';
import { attachFiles, writeMessage } from './composer-box';
import { anotherPage, enterRoom, messageTexts, rowWith, untilRefreshed } from './room-page';

const { caregiver, nurse, patient, scheduler } = demoAccounts;
/**
 * The first is a person's id and the second a role's. They go into memberIds and roleIds and must
 * not be swapped.
 */
const [ruth, pharmacists] = [36, 5];

/**
 * Works the list out anew at each call and keeps its order, which the toEqual checks below depend
 * on.
 */
const memberIds = (world: World, room: Room) =>
  activeMembers(world, room).map(({ userId }) => userId);
const sheet = (page: Page) => page.locator('app-chatroom-users');
const participants = (page: Page) => page.getByRole('button', { name: 'Participants:' });

/**
 * Without a tab the window stays on the one it opens with. The returned locator is limited to the
 * window, so equal names in the room behind it don't match.
 */
async function openInvite(page: Page, tab?: string) {
  await page.getByRole('button', { name: 'Invite' }).click();
  const modal = page.locator('app-invite');
  if (tab) await modal.getByRole('tab', { name: tab }).click();
  return modal;
}

/** The question says who will read what has been written. */
async function agreeTo(page: Page, whom: string): Promise<void> {
  await expect(page.locator('ion-alert')).toContainText(
    `${whom} will join this chat, and can read everything in it from the beginning.`,
  );
  await answerAlert(page, 'Invite');
}

/**
 * For lists with ticks, where Done leads to the question. It waits until the window is gone, so
 * that the next openInvite finds a new one and not the old one closing.
 */
async function confirmInvite(page: Page, whom: string): Promise<void> {
  await page.getByRole('button', { name: 'Done' }).click();
  await agreeTo(page, whom);
  await expect(page.locator('app-invite')).toHaveCount(0);
}

test('all who were ticked are invited, and the room hears of it', async ({
  page,
  browser,
  platform,
}) => {
  const { world } = platform;
  world.tenant.config[ConfigKeys.defaultCategoryOfMessageDisplay] = '0';
  const room = addRoom(world, {}, [{ fromId: patient, text: 'My pump beeps' }]);
  const phone = await anotherPage(browser, platform);
  // Both are in the room before anybody is invited, so the patient's page has to hear of the
  // newcomers while it is open.
  await Promise.all([
    enterRoom(page, platform, 'nurse', room),
    enterRoom(phone, platform, 'patient', room),
  ]);
  await expect(phone.getByRole('button', { name: 'Invite' })).toHaveCount(0);
  // The file waits in the composer during the first invitation and is looked for afterwards, since
  // inviting must not cost the writer her draft.
  await attachFiles(page, 'plan.pdf');

  let modal = await openInvite(page);
  await modal.getByRole('checkbox', { name: 'Tom Okafor' }).check();
  await expectAccessible(page);
  // The search takes the first person out of the list after the tick. The question must still name
  // both, so ticks have to outlast the search.
  await modal.getByRole('searchbox').fill('ruth');
  await modal.getByRole('button', { name: 'Search', exact: true }).click();
  await expect(modal.getByRole('checkbox')).toHaveCount(1);
  await modal.getByRole('checkbox', { name: 'Ruth Varga - Pharmacist' }).check();
  await confirmInvite(page, 'Tom Okafor - Scheduler and Ruth Varga - Pharmacist');

  await expectToast(page, 'Invited: Tom Okafor,Ruth Varga');
  // The patient and the nurse were there from the start, and the newcomers follow in the order in
  // which they were ticked.
  expect(memberIds(platform.world, room)).toEqual([patient, nurse, scheduler, ruth]);
  for (const side of [page, phone]) {
    await expect(rowWith(side, 'Ann Lee invited Tom Okafor, Ruth Varga')).toHaveCount(1);
    // Two members and two newcomers.
    await expect(participants(side)).toHaveText('4');
  }
  // An array in toMatchObject must have the same length, so there is exactly one push request, and
  // it names both newcomers. Their ids are sent as strings.
  await expect
    .poll(() => platform.received(ApiEndpoints.pushNotification).map(({ body }) => body))
    .toMatchObject([
      { chatRoomOrToId: [scheduler, ruth].map((id) => ({ userid: String(id) })), userId: '0' },
    ]);
  await expect(page.getByRole('button', { name: 'Remove plan.pdf' })).toBeVisible();

  modal = await openInvite(page, 'Staff roles');
  await modal.getByRole('button', { name: 'Staff with the role Scheduler' }).click();
  await expect(modal.getByRole('listitem').first()).toHaveText('Tom Okafor');
  await modal.getByRole('checkbox', { name: 'Nurse' }).check();
  await expectAccessible(page);
  await modal.getByRole('searchbox').fill('sched');
  await expect(modal.getByRole('checkbox')).toHaveCount(1);
  // The list has shrunk to one role in the place where others stood. Its box must be empty,
  // because a tick belongs to the role and not to the position in the list.
  await expect(modal.getByRole('checkbox')).not.toBeChecked();
  await modal.getByRole('checkbox').check();
  await confirmInvite(page, 'Everybody with the role Nurse or Scheduler');
  // The question joined both roles, the one ticked before the search and the one after it, and the
  // room holds them in that order.
  expect(room.roleIds).toEqual([nurse, scheduler].map((id) => world.person(id).roleId));

  modal = await openInvite(page, 'Associate contacts');
  await modal.getByRole('checkbox').first().check();
  await confirmInvite(page, '');
  // The newcomer is last in the list, and must be a contact of this very patient.
  expect(world.person(memberIds(platform.world, room).at(-1)!).patientIds).toEqual([patient]);

  modal = await openInvite(page, 'Patient');
  // A patient is chosen with one click and there is no Done, so agreeTo is called directly. This
  // one is in the chat already, which the page says only after the question.
  await modal.getByRole('button', { name: /^Maria Santos/ }).click();
  await agreeTo(page, 'Maria Santos - 03/07/1950 [MRN: MR-1061]');
  await expectToast(page, 'Already in this chat: Maria Santos');
});

test('where newcomers see no history, the question says so', async ({
  page,
  browser,
  platform,
}) => {
  switchOff(platform.world, ConfigKeys.showChatHistoryToNewParticipant);
  const room = addRoom(platform.world, {}, [{ fromId: patient, text: 'My HIV test is positive' }]);
  await enterRoom(page, platform, 'nurse', room);
  const modal = await openInvite(page);
  await modal.getByRole('checkbox', { name: 'Tom Okafor' }).check();
  await page.getByRole('button', { name: 'Done' }).click();
  await expect(page.locator('ion-alert')).toContainText('only what is written from now on');
  await answerAlert(page, 'Invite');
  // The count goes from 2 to 3 once the newcomer is in. The next message has to be written after
  // that, or it would belong to the history that she may not see.
  await expect(participants(page)).toHaveText('3');
  await writeMessage(page, 'Who brings the pump?');

  const colleague = await anotherPage(browser, platform);
  await enterRoom(colleague, platform, 'scheduler', room);
  // A list in toHaveText has to match all rows, so the older message must be missing here. The
  // nurse's page, checked next, still has it.
  await expect(messageTexts(colleague)).toHaveText(['Who brings the pump?']);
  await expect(messageTexts(page)).toContainText(['My HIV test is positive']);
});

test('people and roles are removed and restored, and the other side follows', async ({
  page,
  browser,
  platform,
}) => {
  const room = addRoom(platform.world, {
    ...{ memberIds: [nurse, ruth, scheduler], roleIds: [pharmacists] },
  });
  const phone = await anotherPage(browser, platform);
  // The participant sheet stays open on both sides, so that later checks on the phone show changes
  // arriving without a new visit. With as const each account keeps its literal type.
  for (const [side, account] of [
    [page, 'nurse'],
    [phone, 'patient'],
  ] as const) {
    await enterRoom(side, platform, account, room);
    await participants(side).click();
    await side.getByRole('button', { name: 'Pharmacist', exact: true }).click();
  }
  // The patient sees who takes part, but can neither remove anybody nor open the nurse's entry.
  await expect(phone.getByRole('button', { name: /^Remove/ })).toHaveCount(0);
  await expect(phone.getByRole('button', { name: 'Ann Lee Nurse' })).toBeDisabled();
  await page.getByRole('button', { name: 'Maria Santos', exact: true }).click();
  await expect(sheet(page)).toContainText('03/07/1950');

  await page.getByRole('button', { name: 'Remove Ruth Varga' }).click();
  await answerAlert(page, 'Remove');
  await expectToast(page, 'Ruth Varga was removed');
  await expect(sheet(phone)).toContainText('No longer in this chat');
  await expect(page.getByRole('button', { name: 'Restore Pharmacist' })).toBeVisible();
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Restore Ruth Varga' }).click();
  const lists = () =>
    platform.received(ApiEndpoints.getRoomUsers).filter(({ userId }) => userId === nurse).length;
  // Counted before the answer is given, so that a rise can only come after it.
  const before = lists();
  await answerAlert(page, 'Restore');
  await expect(phone.getByRole('button', { name: 'Ruth Varga' })).toHaveText('Ruth Varga');
  // The page must have fetched its list before the next change is made behind its back. A later
  // fetch would show that change, and the button to click would be gone.
  await expect.poll(lists).toBeGreaterThan(before);

  // Somebody else was quicker, and no event has told of it yet.
  room.members = room.members.filter(({ userId }) => userId !== scheduler);
  await page.getByRole('button', { name: 'Remove Tom Okafor' }).click();
  await answerAlert(page, 'Remove');
  // The page still listed him, so the click reached the server, and its answer corrects the list.
  await expectToast(page, 'Tom Okafor has already been removed');
  await expect(sheet(page)).not.toContainText('Tom Okafor');

  await page.getByRole('button', { name: 'Remove Pharmacist' }).click();
  await answerAlert(page, 'Remove');
  await expect(sheet(phone)).not.toContainText('Pharmacist');
  // Removing the role has also taken out the pharmacist who had been restored by name. The
  // scheduler went earlier, by the direct change.
  expect(memberIds(platform.world, room)).toEqual([patient, nurse]);

  // The handle points to an array that lives in the page and goes on filling. It is read at the
  // end, to show that the way to the inbox was offered once and not twice.
  const alerts = await page.evaluateHandle(() => {
    const texts: string[] = [];
    document.addEventListener('ionAlertWillPresent', ({ target }) =>
      texts.push(String((target as HTMLElement).textContent)),
    );
    return texts;
  });
  // The nurse removes herself, which sends her to the inbox and closes the chat for the patient.
  await page.getByRole('button', { name: 'Remove Ann Lee' }).click();
  await answerAlert(page, 'Remove');
  await answerAlert(page, /inbox/i);
  await expect(page).toHaveURL(/messages\/active$/);
  await expect(sheet(page)).toHaveCount(0);
  // Only attached, not visible, because the participant sheet is still open on this side.
  await expect(phone.getByText('This chat has been closed.')).toBeAttached();
  expect((await alerts.jsonValue()).filter((text) => /inbox/i.test(text))).toHaveLength(1);
});

test('what a patient wrote before she moved stays with her nurse, who hands it on', async ({
  browser,
  page,
  platform,
}) => {
  const { world } = platform;
  // Replaces all the rooms, so that the inbox holds just this one.
  world.rooms = [addRoom(world, {}, [{ fromId: patient, text: 'I have a fever of 39.5' }])];
  // Nurse and patient now have no site in common. Being a member of the room is what still lets
  // her read it.
  world.person(nurse).siteIds = [7];
  world.person(patient).siteIds = [12];
  await openSignedIn(page, platform, 'nurse', inboxPath);
  await headings(page).filter({ hasText: 'Maria Santos' }).click();
  await expect(messageTexts(page)).toHaveText(['I have a fever of 39.5']);

  // The colleague's inbox is open before the invitation, so the chat has to turn up there without
  // a reload.
  const colleague = await openOtherInbox(browser, platform, 'scheduler');
  await (await openInvite(page)).getByRole('checkbox', { name: 'Tom Okafor' }).check();
  await confirmInvite(page, 'Tom Okafor - Scheduler');
  // The heading names the patient and counts the others apart from the reader: here the nurse,
  // hence + 1.
  await headings(colleague).filter({ hasText: 'Maria Santos + 1' }).click();
  await expect(messageTexts(colleague)).toContainText(['I have a fever of 39.5']);
  await colleague.context().close();
});

test('a nurse who has lost the patient to a colleague learns it as she writes', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  const room = addRoom(world, { memberIds: [nurse, scheduler] });
  world.person(nurse).siteIds = [7];
  await enterRoom(page, platform, 'nurse', room);
  await untilRefreshed(platform, 'nurse');
  // The patient moves only after the room has loaded, so the page still offers the box, and
  // sending is what brings the news.
  world.person(patient).siteIds = [12];
  await writeMessage(page, 'I come at once');
  // The words did not go out, so the message that says so has to hand them back.
  await expect(page.locator('ion-alert')).toContainText('I come at once');
  await answerAlert(page, /inbox/i);
  expect(room.messages).toEqual([]);
});

test('a patient reads "Not sent" where her nurse left while the chat was open', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  const room = addRoom(world, { memberIds: [nurse, caregiver] });
  await enterRoom(page, platform, 'patient', room);
  await untilRefreshed(platform, 'patient');
  // The caregiver is still a member, but without the nurse the message is refused and the chat is
  // closed.
  world.person(nurse).account = 'disabled';
  await writeMessage(page, 'My line is bleeding');
  await expect(rowWith(page, 'My line is bleeding')).toContainText('Not sent');
  await expect(page.getByText('This chat has been closed.')).toBeVisible();
  expect(room.messages).toEqual([]);
});

test('a patient who has moved writes to the nurses of the new site', async ({
  browser,
  page,
  platform,
}) => {
  const { world } = platform;
  world.rooms = [];
  const lines = [{ fromId: patient, text: 'Thank you' }];
  // No staff member is entered by id, only the nurse's role. Who takes part on the staff side then
  // depends on who has that role at the patient's site.
  const room = addRoom(world, { memberIds: [], roleIds: [world.person(nurse).roleId] }, lines);
  // Ann works in Harbour Street only, and Tom is a nurse in Millbrook.
  world.person(nurse).siteIds = [7];
  // The scheduler's account gets the room's role at the other site, so there is one nurse at each.
  Object.assign(world.person(scheduler), { siteIds: [12], roleId: room.roleIds[0] });
  const former = await openOtherInbox(browser, platform, 'nurse');
  const today = await openOtherInbox(browser, platform, 'scheduler');
  await expect(headings(former)).toHaveText('Maria Santos + 1');
  // Before the move, the nurse of the other site sees nothing of this chat.
  await expect(headings(today)).toHaveCount(0);

  // Only the patient's site changes and the room itself is left alone, yet her inbox now names the
  // other nurse.
  world.person(patient).siteIds = [12];
  await openSignedIn(page, platform, 'patient', inboxPath);
  await expect(headings(page)).toHaveText('Tom Okafor + 2');
  await page.getByRole('button', { name: 'Start a new chat' }).click();
  await page.getByRole('button', { name: 'Nurse', exact: true }).click();
  await writeMessage(page, 'I have a fever');
  // Starting a chat with the same role leads back into the existing room. A second one would split
  // the conversation.
  expect(world.rooms).toEqual([room]);

  await headings(today).filter({ hasText: 'Maria Santos + 2' }).click();
  await expect(messageTexts(today)).toHaveText(['Thank you', 'I have a fever']);
  const invite = await openInvite(today);
  // Waiting for somebody who must be listed shows that the list has loaded. Only then does the
  // missing name below mean anything.
  await expect(invite.getByRole('checkbox', { name: 'Daniel Kim' })).toBeVisible();
  await expect(invite.getByRole('checkbox', { name: 'Ann Lee' })).toHaveCount(0);

  // This inbox still shows the chat from before the move. Opening it tells the former nurse that
  // it is no longer hers, and the entry disappears.
  await headings(former).click();
  await answerAlert(former, /inbox/i);
  await expect(headings(former)).toHaveCount(0);
  await Promise.all([former.context().close(), today.context().close()]);
});
