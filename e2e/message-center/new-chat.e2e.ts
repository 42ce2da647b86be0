/*
 * Starts chats from the menu as a nurse, a patient and a caregiver, and checks which room the
 * platform ends up with. The path is mostly the same: openNewChat goes through the menu, the
 * people, topic or admission are chosen in sheets, and startChat leads to a room. There openedRoom
 * takes the id from the address and reads the room back from the platform's world. Settings of the
 * world are changed before the sign-in, so that the app starts with them.
 */
import type { Page } from '@playwright/test';
import { addMessageGroup, addRoom } from '../../local-platform/areas/messaging/builders';
import { activeMembers } from '../../local-platform/areas/messaging/rooms';
import type { RunningPlatform } from '../../local-platform/start';
import { addStaff } from '../../local-platform/world/builders';
import { switchOn } from '../../local-platform/world/settings';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { messageBox, writeMessage } from '../chat-room/composer-box';
import { expectAccessible } from '../support/accessibility';
import { openMenu } from '../support/controls';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';
import { chooseRow, search } from './new-chat-page';

async function openNewChat(page: Page, tab?: string): Promise<void> {
  const menu = await openMenu(page);
  await menu.getByRole('button', { name: 'Messages', exact: true }).click();
  await menu.getByRole('button', { name: 'New message' }).click();
  // Without a tab the page stays as it opens, which for a nurse is the choice of a patient.
  if (tab) await page.getByRole('tab', { name: tab }).click();
}

async function chooseAdmission(page: Page, platform: RunningPlatform, id: string): Promise<void> {
  // The buttons carry the line of service and not the id, so the name is looked up first. An id
  // the world doesn't have ends the test here.
  const { lineOfService } = platform.world.admissions.find((one) => one.id === id)!;
  await page.locator('app-admission').getByRole('button', { name: lineOfService }).click();
  // A sheet that is still closing would be in the way of the next tap.
  await expect(page.locator('app-admission')).toHaveCount(0);
}

const startChat = (page: Page) => page.getByRole('button', { name: 'Start chat' }).click();

/** The room that the app has opened, as the server keeps it. */
async function openedRoom(page: Page, platform: RunningPlatform) {
  // Waits for the navigation, since the address is read right after it. The end of the pattern
  // also rules out any query behind the id.
  await expect(page).toHaveURL(/\/message-center\/messages\/active\/chat\/\d+$/);
  await expect(page.locator('ion-modal')).toHaveCount(0);
  // The slash belongs to the comparison: without it, room 5 would also match an address that ends
  // in 1005.
  const room = platform.world.rooms.find(({ id }) => page.url().endsWith(`/${id}`))!;
  // A copy with the ids of the active members added, so that a test can compare them as a plain
  // list. Later changes to the room's own fields do not show in it.
  return { ...room, memberIds: activeMembers(platform.world, room).map(({ userId }) => userId) };
}

test("a nurse writes to a patient's alternate contact about one admission", async ({
  page,
  platform,
}) => {
  switchOn(platform.world, ConfigKeys.enableMultiAdmissions);
  await openSignedIn(page, platform, 'nurse');
  await openNewChat(page);
  // Sent off empty first, to see that the page names what is missing and stays open.
  await startChat(page);
  await expectToast(page, 'Please choose: Patient');

  await chooseRow(page, 'santos', 'Maria Santos');
  await expect(page.locator('app-choose-contacts')).toBeVisible();
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Elena' }).click();
  await expect(page.locator('#select-user')).toHaveText(/Maria Santos: Elena .* \(Daughter\)/);
  await page.locator('#select-patient-admission').click();
  await chooseAdmission(page, platform, 'adm-61-2');
  await expectAccessible(page);
  // Two quick clicks, which must make one room: a single request is counted at the end.
  await page.getByRole('button', { name: 'Start chat' }).dblclick();

  // The contact, 151, is the member, while the patient appears only as the one the room is about.
  expect(await openedRoom(page, platform)).toMatchObject({
    kind: 'staff-patient',
    memberIds: [34, 151],
    patientId: 61,
    admissionId: 'adm-61-2',
  });
  expect(platform.received(ApiEndpoints.createChatRoom)).toHaveLength(1);
});

test('staff are ticked across searches, and a refused chat is told', async ({ page, platform }) => {
  // Her first name is written with tags, which have to show as text in the results and in the
  // field.
  const odd = addStaff(platform.world, { firstName: '<i>Zed</i>', lastName: 'Young' });
  await openSignedIn(page, platform, 'nurse');
  await openNewChat(page, 'Staff');
  await page.locator('#select-user').click();
  // The answer is held back until end is called; otherwise the loader could be gone before anyone
  // looks.
  const slowSearch = platform.faults.hold(ApiEndpoints.getUsersByTenantRole);
  await search(page, 'young');
  await expect(page.locator('app-list-loader')).toContainText('Loading');
  slowSearch.end();
  await page.getByRole('checkbox', { name: '<i>Zed</i> Young' }).check();
  await search(page, 'mbeki');
  await page.getByRole('checkbox', { name: 'Grace Mbeki' }).check();
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Done' }).click();
  // The second search no longer shows the first person, yet her tick is kept, and the names stand
  // in the order in which they were ticked.
  await expect(page.locator('#select-user')).toHaveText('<i>Zed</i> Young,Grace Mbeki');

  // A refusal in the body of a 200 answer, so the app can't go by the status alone. Its own words
  // should reach the user.
  const refusal = { success: false, status: { message: 'Not today.' } };
  platform.faults.fail(ApiEndpoints.createChatRoom, 200, refusal);
  await startChat(page);
  await expectToast(page, 'Not today.');
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await expect(page).toHaveURL('/home');
  expect(platform.received(ApiEndpoints.createChatRoom)[0].body).toEqual({
    chatWith: 'staff',
    data: { userIds: [odd.id, 40] },
  });
});

test('a chat with a colleague asks for no taps into its fields', async ({ page, platform }) => {
  await openSignedIn(page, platform, 'nurse');
  await openNewChat(page, 'Staff');
  await page.locator('#select-user').click();
  await expect(page.locator('app-people-search').getByRole('searchbox')).toBeFocused();
  await search(page, 'mbeki');
  await page.getByRole('checkbox', { name: 'Grace Mbeki' }).check();
  await page.getByRole('button', { name: 'Done' }).click();
  await startChat(page);
  // Nothing has tapped the box. The focus has to come by itself, first in the search of the sheet
  // and now here.
  await expect(messageBox(page)).toBeFocused();
});

test.describe('in a group with topics', () => {
  test.beforeEach(async ({ page, platform }) => {
    const { id: groupId } = addMessageGroup(platform.world, {
      name: 'Wound care',
      hasTopics: true,
    });
    // Makes 25 topics, Week 10 to Week 34. The nurse, 34, belongs to none of them, so choosing one
    // means joining it.
    for (let week = 10; week < 35; week++) {
      const room = { kind: 'message-group', groupId, createdBy: 35 } as const;
      addRoom(platform.world, { ...room, memberIds: [38], subject: `Week ${week}` });
    }
    await openSignedIn(page, platform, 'nurse');
    await openNewChat(page, 'Groups');
    await chooseRow(page, 'wound', 'Wound care');
    await page.locator('#select-pdgs').click();
  });

  test('a topic of the second page is joined', async ({ page, platform }) => {
    // Week 29 is the twentieth of the 25. Scrolling to it brings on the rest, with Week 34 among
    // them.
    await page.getByRole('checkbox', { name: 'Week 29' }).scrollIntoViewIfNeeded();
    await page.getByRole('checkbox', { name: 'Week 34' }).check();
    await expectAccessible(page);
    await page.getByRole('button', { name: 'Done' }).click();
    await startChat(page);
    // She is added behind the two who were there, and no request for a new room is made.
    expect(await openedRoom(page, platform)).toMatchObject({
      subject: 'Week 34',
      memberIds: [35, 38, 34],
    });
    expect(platform.received(ApiEndpoints.createChatRoom)).toHaveLength(0);
  });

  test('a name that no topic has makes a new one', async ({ page, platform }) => {
    // The sheet of the group has to be gone first: it has a search of the same kind, and the next
    // step must find only that of the topics.
    await expect(page.locator('app-recipient-sheet')).toHaveCount(0);
    await search(page, 'week 12');
    await expect(page.getByRole('checkbox')).toHaveCount(1);
    await expect(page.getByRole('checkbox')).toHaveAccessibleName('Week 12');
    // The spaces around the name are typed on purpose; neither the offered topic nor the new room
    // may keep them.
    await search(page, ' Dressings ');
    // Typing a name is not enough, the new topic has to be ticked like any other.
    await expect(page.getByRole('button', { name: 'Done' })).toBeDisabled();
    await page.getByRole('checkbox', { name: 'Dressings (New)' }).check();
    await page.getByRole('button', { name: 'Done' }).click();
    await startChat(page);
    // Member 38 was added to the weekly topics only and is not in the new one.
    expect(await openedRoom(page, platform)).toMatchObject({
      subject: 'Dressings',
      memberIds: [34, 35],
    });
  });
});

test("a second admission gets a discussion group of its own, not the first one's", async ({
  page,
  platform,
}) => {
  switchOn(platform.world, ConfigKeys.enableMultiAdmissions);
  await openSignedIn(page, platform, 'nurse');
  await openNewChat(page, 'PDGs');
  await chooseRow(page, 'santos', 'Maria Santos');
  // The first admission is chosen and then replaced, so the room must be made for the second and
  // nothing may be left over from the first.
  for (const id of ['adm-61-1', 'adm-61-2']) {
    await page.locator('#select-patient-admission').click();
    await chooseAdmission(page, platform, id);
  }
  await startChat(page);
  const room = await openedRoom(page, platform);
  expect(room).toMatchObject({ kind: 'pdg', patientId: 61, admissionId: 'adm-61-2' });
  expect(room.subject).toContain('Maria Santos 03/07/1950');
});

test('a discussion group that was archived for all takes messages from who starts it anew', async ({
  page,
  platform,
}) => {
  const [ann, tom, maria] = [34, 35, 61];
  const group = { kind: 'pdg', createdBy: tom, patientId: maria } as const;
  platform.world.rooms = [];
  const room = addRoom(platform.world, { ...group, memberIds: [ann], siteIds: [7] }, [
    { fromId: tom, text: 'She moves on Friday.' },
  ]);
  // Archiving is noted for each member, so setting it on all of them archives the room for
  // everyone, Ann included.
  room.members.forEach((member) => (member.archivedBy = tom));
  await openSignedIn(page, platform, 'nurse');
  await openNewChat(page, 'PDGs');
  await chooseRow(page, 'santos', 'Maria Santos');
  await startChat(page);
  await writeMessage(page, 'To her son?');
  // Counted on the room made above: the message joins the old one in it instead of going to a new
  // room. It arrives some time after the tap, hence the poll.
  await expect.poll(() => room.messages).toHaveLength(2);
});

test('a patient chooses an admission and writes to a role', async ({ page, platform }) => {
  switchOn(platform.world, ConfigKeys.enableMultiAdmissions);
  await openSignedIn(page, platform, 'patient');
  await openNewChat(page);
  // The choice of admission comes up by itself here, with no field to tap first.
  await chooseAdmission(page, platform, 'adm-61-2');
  // Tapping the role is the last step; the room opens without a button to start the chat.
  await page.getByRole('button', { name: 'Pharmacist' }).click();
  expect(await openedRoom(page, platform)).toMatchObject({
    kind: 'patient-staff',
    roleIds: [5],
    memberIds: [61, 36, 41],
    admissionId: 'adm-61-2',
  });
});

test('a caregiver of two writes to staff about the patient she chose', async ({
  page,
  platform,
}) => {
  // With two patients the app has to ask which one is meant.
  platform.account('caregiver').patientIds = [105, 106];
  platform.world.patientsChoose = 'staff';
  await openSignedIn(page, platform, 'caregiver');
  await openNewChat(page);
  await page.getByRole('button', { name: 'Max Chen' }).click();
  await page.locator('#select-user').click();
  await search(page, 'nurse');
  await page.getByRole('checkbox', { name: 'Ann Lee' }).check();
  await page.getByRole('button', { name: 'Done' }).click();
  await startChat(page);
  // The caregiver, 71, and the chosen colleague are the members. The patient is noted on the room
  // but does not take part.
  expect(await openedRoom(page, platform)).toMatchObject({ patientId: 106, memberIds: [71, 34] });
});

test('a caregiver of one goes straight into the room, once the patient has an admission', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  switchOn(world, ConfigKeys.enableMultiAdmissions);
  world.patientsChoose = 'nothing';
  // Empties the list in place and keeps what was in it, so that the same admissions can be put
  // back below.
  const admissions = world.admissions.splice(0);
  await openSignedIn(page, platform, 'caregiver');
  await openNewChat(page);
  // With no admission the way into a room stops here, although nothing is left to choose.
  await expect(page.getByText('There is no admission')).toBeVisible();

  world.admissions = admissions;
  // The admissions were put back without an event, so the app starts afresh to ask for them.
  await page.reload();
  await openNewChat(page);
  // Opening the page was enough this time: the only patient and the admission were filled in
  // without a tap.
  expect(await openedRoom(page, platform)).toMatchObject({
    patientId: 62,
    admissionId: 'adm-62-1',
  });
});
