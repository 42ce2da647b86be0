/*
 * Tests the tagging of chat messages by the nurse: one message tied to a patient and an admission,
 * a choice of tags that changes before saving, and several messages at once. The rooms are made by
 * the scheduler in the platform's world, and the message objects taken from them are the
 * platform's own, so after a save they show what was stored. These plain checks don't retry and
 * therefore come after the toast that reports success. pickTag works on the tagging form, which
 * has to be opened from a message's menu first.
 */
import type { Page } from '@playwright/test';
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { demoAccounts } from '../../local-platform/world/people';
import { switchOn } from '../../local-platform/world/settings';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage } from '../support/alerts';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';
import { chooseFromMenu, enterInOtherBrowser, rowOf } from './action-steps';
import { enterRoom } from './room-page';

const { nurse, patient, scheduler } = demoAccounts;
/**
 * The ids must belong to the names that the tests pick, since the page is worked by name and the
 * stored message is checked by id.
 */
const [pump, progressNote, orderChange] = [403, 406, 407];
const betweenStaff = { createdBy: scheduler };

/** Or gives it up, if it was picked before. */
async function pickTag(page: Page, name: string): Promise<void> {
  await page.locator('#select-tags').click();
  // A click and not check(), which would leave a ticked box as it is.
  await page.getByRole('checkbox', { name }).click();
  await page.getByRole('button', { name: 'Done' }).click();
  // The list has to be gone before the next step, which works on the form beneath it.
  await expect(page.locator('app-advanced-select')).toHaveCount(0);
}

test('a tag ties a message to a patient and an admission, after a warning', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  switchOn(world, ConfigKeys.enableMultiAdmissions);
  world.person(patient).mrn = '';
  const room = addRoom(world, betweenStaff, [{ fromId: scheduler, text: 'Her line was flushed.' }]);
  const [message] = room.messages;
  await enterRoom(page, platform, 'nurse', room);
  const save = page.getByRole('button', { name: 'Save' });

  await chooseFromMenu(rowOf(page, message), 'Tag message');
  await pickTag(page, 'Progress note');
  // Save is pressed after each step and stopped for the next reason in line: no patient, then no
  // admission, then the missing record number. Only the last is a mere warning that can be passed
  // over.
  await save.click();
  await closeMessage(page, 'search for a patient');

  await page.locator('#select-user').click();
  await page.getByRole('searchbox', { name: 'Search patients' }).fill('Santos');
  await page.getByRole('button', { name: 'Search', exact: true }).click();
  const found = page.getByRole('button', { name: /^Maria Santos/ });
  await expect(found).toBeVisible();
  await expectAccessible(page);
  await found.click();
  await save.click();
  await closeMessage(page, 'choose an admission');

  // Taken from the world, so the test depends on the patient having an admission but not on what
  // it is called.
  const admission = world.admissions.find(({ patientId }) => patientId === patient)!;
  await page.locator('#select-patient-admission').click();
  await page.locator('app-admission').getByText(admission.name).click();
  await expect(page.locator('app-admission')).toHaveCount(0);
  await expectAccessible(page);
  await save.click();
  await expect(page.locator('ion-alert')).toContainText('Maria Santos has no record number.');
  await answerAlert(page, 'Continue anyway');
  await expectToast(page, 'Your tags were added.');
  await expect(rowOf(page, message)).toContainText('Progress note');
  expect(message).toMatchObject({
    tagIds: [progressNote],
    patientId: patient,
    admissionId: admission.id,
  });

  // The next tag finds both, and can't change them.
  await chooseFromMenu(rowOf(page, message), 'Tag message');
  await pickTag(page, 'Order change');
  await expect(page.locator('#select-user')).toBeDisabled();
  await expect(page.locator('#select-patient-admission')).toHaveText(admission.name);
  await expect(page.locator('#select-patient-admission')).toBeDisabled();
  await save.click();
  await expectToast(page, 'sent for approval');
  // The new tag joins the first one and doesn't replace it.
  expect(message.tagIds).toEqual([progressNote, orderChange]);
  // Counted over the whole test: one such call for the two tags that were saved.
  expect(platform.received(ApiEndpoints.checkMessageTagIntegration)).toHaveLength(1);
  // Polled, as the push may follow the toast. The list must hold this one entry and no more, so
  // the first tag asked nobody for approval.
  await expect
    .poll(() => platform.received(ApiEndpoints.pushNotification))
    .toMatchObject([{ body: { privilegeKey: 'formApprover' } }]);
});

test('each tag is checked, and a patient who is no longer shown is not tied', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  world.person(patient).mrn = '';
  const room = addRoom(world, betweenStaff, [{ fromId: scheduler, text: 'Her line was flushed.' }]);
  const [message] = room.messages;
  await enterRoom(page, platform, 'nurse', room);
  await chooseFromMenu(rowOf(page, message), 'Tag message');
  await pickTag(page, 'Progress note');
  await page.locator('#select-user').click();
  await page.getByRole('searchbox', { name: 'Search patients' }).fill('Santos');
  await page.getByRole('button', { name: 'Search', exact: true }).click();
  await page.getByRole('button', { name: /^Maria Santos/ }).click();
  // The list has it before the other one.
  await pickTag(page, 'Pump');
  await page.getByRole('button', { name: 'Save' }).click();
  // "Pump" now comes first and needs no patient, yet the warning still appears. A check of the
  // first tag alone would have missed it.
  await expect(page.locator('ion-alert')).toContainText('Maria Santos has no record number.');
  await answerAlert(page, 'Go back');

  // This second pick takes the tag off again. With "Pump" alone the patient field disappears, and
  // the patient chosen in it must not be saved unseen.
  await pickTag(page, 'Progress note');
  await expect(page.locator('#select-user')).toHaveCount(0);
  await page.getByRole('button', { name: 'Save' }).click();
  await expectToast(page, 'Your tags were added.');
  expect(message.tagIds).toEqual([pump]);
  expect(message.patientId).toBeUndefined();
});

test('several messages are tagged at once, and the other side sees tags come and go', async ({
  browser,
  page,
  platform,
}) => {
  const { world } = platform;
  const room = addRoom(world, betweenStaff, [
    { fromId: scheduler, text: 'The pump is on its way.' },
    { fromId: nurse, text: 'Which model?' },
    { fromId: scheduler, text: 'The small one.', tagIds: [pump] },
  ]);
  const [first, second, tagged] = room.messages;
  const other = await enterInOtherBrowser(browser, platform, 'scheduler', room);
  await enterRoom(page, platform, 'nurse', room);
  const tick = (message: { id: number }) => rowOf(page, message).getByRole('checkbox');
  // Saves with whatever tag was picked before; the tag is chosen once and carried through all
  // three attempts.
  const tagTicked = async () => {
    await page.getByRole('button', { name: 'Tag messages' }).click();
    await page.getByRole('button', { name: 'Save' }).click();
  };

  const draft = page.locator('#message-textarea');
  // An unsent text must survive the selection, which hides the box it was typed in.
  await draft.fill('Half a thought');
  await chooseFromMenu(rowOf(page, first), 'Tag message');
  await pickTag(page, 'Pump');
  // Switching from one message to several keeps the picked tag, and the message it began with is
  // already ticked.
  await page.getByRole('button', { name: 'Tag several messages' }).click();
  await expect(page.locator('app-selection-head')).toHaveText('1 selected');
  await expect(draft).toBeHidden();

  await tick(first).uncheck();
  await tagTicked();
  await closeMessage(page, 'Please select the messages');
  await tick(first).check();
  await tick(tagged).check();
  await expectAccessible(page);
  await tagTicked();
  await closeMessage(page, 'Already tagged with: Pump');
  // One message that has the tag already stops the whole batch: nothing was sent for the other one
  // either.
  expect(platform.received(ApiEndpoints.chatSignatureAction)).toEqual([]);

  await tick(tagged).uncheck();
  await tick(second).check();
  await tagTicked();
  await expectToast(page, 'Your tags were added.');
  await expect(page.getByRole('checkbox')).toHaveCount(0);
  await expect(draft).toHaveText('Half a thought');
  await expect(other.locator('app-message-row app-tags')).toHaveText(['Pump', 'Pump', 'Pump']);
  // Tags on messages are not tags of the room.
  expect(room.tagIds).toEqual([]);

  // Now the other side acts and the nurse's page watches. Only the first message loses its tag,
  // though the second got it in the same save.
  await rowOf(other, first)
    .getByRole('button', { name: /Remove.*Pump/ })
    .click();
  await answerAlert(other, 'Remove');
  await expect(rowOf(page, first)).not.toContainText('Pump');
  await expect(rowOf(page, second)).toContainText('Pump');
  await other.context().close();
});
