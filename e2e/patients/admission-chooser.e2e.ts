/*
 * Checks the list of admissions as a chooser and as a plain list, each opened as a single piece in
 * the gallery. Inputs are set from outside, and the results are read from the emitted events and
 * from the bodies of the requests that the platform received. Those requests add up over a test,
 * so their positions and counts depend on the order of the steps.
 */
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ChatThreadType } from '../../src/app/core/constants/chat-enumerations';
import { expectAccessible } from '../support/accessibility';
import { emitted, expect, openPiece, setInputs, test } from '../support/gallery';

const { getAdmissionNamesList, getAdmissionSearchList } = ApiEndpoints;

test('the chooser pages, survives a failed page, searches and filters by site', async ({
  page,
  platform,
}) => {
  const rows = page.locator('app-admission ion-content > button');
  const asked = () => platform.received(getAdmissionNamesList).map(({ body }) => body);
  await openPiece(page, 'admissions/chooser');
  await page.getByText('Choose', { exact: true }).click();
  await expect(rows).toHaveCount(20);
  await expect(rows.nth(1)).toHaveAttribute('aria-current', 'true');
  await expectAccessible(page);

  const outage = platform.faults.fail(getAdmissionNamesList, 500);
  await rows.last().scrollIntoViewIfNeeded();
  await expect(page.getByText("We couldn't load this list.")).toBeVisible();
  // A failed page must not cost the rows that are already there. The retry then adds 8 to the 20,
  // which makes 28.
  await expect(rows).toHaveCount(20);
  outage.end();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(rows).toHaveCount(28);
  await expect(page.getByText("That's the end of the list.")).toBeAttached();

  await page.getByRole('searchbox').fill('nursing');
  await page.getByRole('button', { name: 'Search', exact: true }).click();
  await expect(rows).toHaveCount(7);
  // The failed request is recorded too, so page 1 appears twice: once for the failure and once for
  // the retry. The search starts again at page 0, with its text between percent signs and with
  // site ids filled in.
  expect(asked()).toMatchObject([
    { currentPage: 0, patientIds: [104], searchKey: '', siteIds: [] },
    { currentPage: 1, siteIds: [] },
    { currentPage: 1, siteIds: [] },
    { currentPage: 0, searchKey: '%nursing%', siteIds: ['7', '9'] },
  ]);

  await page.locator('app-sites').getByRole('button').first().click();
  await page.getByRole('checkbox', { name: 'Eastgate' }).click();
  await page.getByRole('button', { name: 'Done' }).click();
  await expect(page.getByText('Nothing found.')).toBeVisible();
  await page.getByRole('button', { name: 'Back' }).click();
  // Going back without a choice still emits the event, with false as its value.
  await expect.poll(() => emitted(page)).toEqual([['chosen', false]]);
});

test('each caller gets the fields that it needs', async ({ page, platform }) => {
  const room = addRoom(platform.world, { kind: ChatThreadType.PDG, admissionId: 'adm-61-2' });
  // Returns the value of the latest event. The modal has to be gone first, or an earlier choice
  // could be read instead.
  const choose = async (text: string) => {
    await page.getByText('Choose', { exact: true }).click();
    await page.getByRole('button', { name: text }).click();
    await expect(page.locator('ion-modal')).toHaveCount(0);
    return (await emitted(page)).at(-1)?.[1];
  };
  await openPiece(page, 'admissions/new-chat');
  expect(await choose('Line of business: Specialty pharmacy Site: Harbour Street')).toMatchObject({
    admissionId: 'adm-61-2',
    status: 'Active',
  });
  expect(platform.received(getAdmissionNamesList)[0].body).not.toHaveProperty('siteIds');

  await setInputs(page, { request: { userId: 61, from: 'patientGroup', siteIds: [7] } });
  expect(await choose('Specialty pharmacy')).toMatchObject({
    chatRoomId: room.id,
    topic: room.subject,
    isParticipant: 1,
  });
  // The site id goes in as the number 7 and is sent as the text '7'.
  expect(platform.received(getAdmissionNamesList)[1].body).toMatchObject({ siteIds: ['7'] });

  const admissions = [{ admissionId: 'at-hand', admissionName: 'At hand' }];
  await setInputs(page, { request: { userId: 61, admissions } });
  expect(await choose('At hand')).toEqual(admissions[0]);
  // Admissions that the caller hands over are used as they are, so the count stays at the two
  // requests made before.
  expect(platform.received(getAdmissionNamesList)).toHaveLength(2);
});

test("a caregiver's list opens nothing, and never shows the last patient's rows", async ({
  page,
  platform,
}) => {
  const list = page.locator('app-admission-list');
  platform.account('caregiver').patientIds = [61, 62];
  await openPiece(page, 'admissions/list?as=caregiver');
  await expect(list.getByRole('listitem')).toHaveCount(2);
  await expect(list.getByRole('list').getByRole('button')).toHaveCount(0);

  // Holding the answer makes the time between two patients visible: the first one's two rows must
  // vanish at once, not when the new row arrives.
  const delay = platform.faults.hold(getAdmissionSearchList);
  await setInputs(page, { patientID: 62 });
  await expect(list.getByText('Loading admissions')).toBeVisible();
  await expect(list.getByRole('listitem')).toHaveCount(0);
  delay.end();
  await expect(list.getByRole('listitem')).toHaveCount(1);
});
