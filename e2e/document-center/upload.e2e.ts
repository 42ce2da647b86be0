/*
 * Drives the upload of a document from choosing its type to the request that the platform stores,
 * in a real browser against a local platform. A test first changes the platform's world or plants
 * a fault, then signs in or follows a partner link, since the pages read that world as they load.
 * Results are checked on the page and also in what the platform recorded: its requests, received
 * calls and error reports. Those records outlive a step, so a later check may have to skip entries
 * left by earlier ones in the same test.
 */
import type { Page } from '@playwright/test';
import { demoTypes } from '../../local-platform/areas/documents/demo-documents';
import { addRequestType } from '../../local-platform/areas/documents/request-types';
import type { RunningPlatform } from '../../local-platform/start';
import { switchOff } from '../../local-platform/world/settings';
import { ActivityNames } from '../../src/app/core/constants/activity-names';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage } from '../support/alerts';
import { Phone } from '../support/phone';
import { pickedFile, takenPhoto } from '../support/phone-media';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import {
  designedRequest,
  pdfNamed,
  pickFiles,
  startRequest,
  topModal,
  tapSource,
} from './new-request';

/**
 * Serves both to plant faults and to look up received uploads, so the two concern the same call.
 */
const uploads = ApiEndpoints.proofOfDeliveryMultipleUpload;

/** A type that asks for nobody, at a clinic whose sites play no part. */
async function startMemo(page: Page, platform: RunningPlatform): Promise<void> {
  // The setting and the type must be in the world before startRequest looks for the type by its
  // name.
  switchOff(platform.world, ConfigKeys.enableMultiSite);
  // The format puts the type before the file: 'c%20d.v2.pdf' is suggested as 'Memo c d', and
  // 'Care%20Plan.PDF' as 'Memo care plan'.
  addRequestType(platform.world, {
    name: 'Memo',
    fileNameFormatText: '{tagName} {documentName}',
    allowRecipientRoles: false,
    allowPersonalSignature: true,
  });
  await startRequest(page, platform, 'Memo');
}

test('the home page counts, and leads to the types, which can be searched', async ({
  page,
  platform,
}) => {
  // Has to happen before sign-in, because the counts come from the world. The pattern for archived
  // documents is anchored at both ends, so even a zero after the label would fail.
  platform.world.signatureRequests.pop();
  await openSignedIn(page, platform, 'nurse', '/document-center');
  await expect(page.locator('#pending-documents')).toHaveText(/Pending documents\s*1/);
  await expect(page.locator('#archived-documents')).toHaveText(/^\s*Archived documents\s*$/);
  await expectAccessible(page);

  await page.getByRole('button', { name: 'Request a signature' }).click();
  const types = page.locator('[id^=doc-type-]');
  // Capitals against names in small letters: the search ignores case and matches inside a name.
  await page.getByRole('searchbox').fill('TREATMENT');
  await expect(types).toHaveText(['Consent to treatment', 'Plan of treatment']);
  await expectAccessible(page);
  await page.getByRole('searchbox').fill('passport');
  await expect(page.getByText('Nothing found.')).toBeVisible();

  // Planted before the reload, which fetches the types again, and ended before the retry so that
  // the same request can then succeed.
  const outage = platform.faults.fail('signatureRequestTypesDisplay', 500);
  await page.reload();
  await expect(page.getByText("We couldn't load this list.")).toBeVisible();
  outage.end();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(types.first()).toBeVisible();
});

test('counts that fail do not leave the overlay on the home page', async ({ page, platform }) => {
  // The failure arrives with status 200 and an errors array, so code that looked at the status
  // alone would take it for a success.
  platform.faults.fail('mySignatureRequestCount', 200, { errors: [{ message: 'Not now' }] });
  await openSignedIn(page, platform, 'patient', '/document-center');
  // Without this wait the click could come before the counts have failed. The click is itself the
  // check: Playwright waits until the element can receive it, which an overlay on top would
  // prevent.
  await expect.poll(() => platform.received('mySignatureRequestCount')).not.toEqual([]);
  await page.locator('#pending-documents').click();
  await expect(page).toHaveURL('/document-center/pending-documents');
});

test('picked files are listed, named, kept through a failure and sent once', async ({
  page,
  platform,
}) => {
  await startMemo(page, platform);
  await pickFiles(page, ['gone.pdf']);
  await page.getByRole('button', { name: 'Remove the document' }).click();
  await page.getByRole('button', { name: 'Choose a document' }).click();
  await pickFiles(page, ['virus.exe']);
  await closeMessage(page, "This kind of file can't be sent.");
  // One file was removed and the other refused, so nothing may be left to send.
  await page.locator('#next').click();
  await closeMessage(page, 'Please choose a document');

  await page.getByRole('button', { name: 'Choose a document' }).click();
  await pickFiles(page, ['a.pdf', 'b.pdf']);
  await page.getByRole('button', { name: 'Add files' }).click();
  await pickFiles(page, ['c%20d.v2.pdf', 'e.pdf']);
  await page.getByRole('button', { name: 'Remove e.pdf' }).click();
  // Later picks stand above earlier ones, which is why b.pdf precedes a.pdf. The list shows the
  // encoded space decoded but keeps the full ending.
  await expect(page.locator('.document li')).toHaveText(['c d.v2.pdf', 'b.pdf', 'a.pdf']);
  const name = page.getByLabel('Document name');
  await expect(name).toHaveValue('Memo c d');
  await expectAccessible(page);

  await name.fill('<b>Memo</b>');
  // The tags are reported once the field loses focus, and the refused text is cleared instead of
  // staying in the form.
  await name.blur();
  await closeMessage(page, "can't contain tags");
  await expect(name).toHaveValue('');
  await name.fill('Night shift');
  await page.getByText('Sign it myself').click();

  // A failure inside a 200 answer. The text is expected with its tags, so rendering it as HTML
  // would break the match.
  const outage = platform.faults.fail(uploads, 200, { gqlError: 'No room for <i>it</i>' });
  await page.locator('#next').click();
  await closeMessage(page, 'No room for <i>it</i>');
  // A function, so that each poll reads the reports afresh. Matching against an array also fixes
  // its length, hence one report for each failed upload.
  const reports = () => platform.reported(ActivityNames.sendDocument);
  const about = (text: string) => ({ activityDescription: expect.stringContaining(text) });
  // Before the next one, which could overtake it.
  await expect.poll(reports).toMatchObject([about('No room')]);
  await expect(name).toHaveValue('Night shift');
  outage.end();
  const refusal = { data: { errors: [{ message: 'The disk is full.' }] } };
  // This time the HTTP status itself fails and the message lies deeper, under data.errors. The
  // user sees the message, while the report carries the status.
  const secondOutage = platform.faults.fail(uploads, 507, refusal);
  await page.locator('#next').click();
  await expect(page.locator('app-common-message')).toHaveText('The disk is full.');
  await expect.poll(reports).toMatchObject([about('No room'), about('507')]);
  secondOutage.end();

  // Both clicks run in one go inside the page, before it can render in between. Two Playwright
  // clicks would leave time for the button to be disabled or to vanish.
  await page.locator('#next').evaluate((next: HTMLElement) => [next.click(), next.click()]);
  expect(await designedRequest(page, platform)).toMatchObject({
    name: 'Night shift',
    status: 'DRAFT',
    pageCount: 3,
  });
  // The first two uploads are the ones that failed above. The third is the real one, and a fourth
  // would mean that the double click had sent the document twice.
  const [, , sent, ...further] = platform.received(uploads);
  // The platform gets the original, still encoded names, in the order of the list on the page.
  expect(sent.files.map((file) => file.name)).toEqual(['c%20d.v2.pdf', 'b.pdf', 'a.pdf']);
  expect(further).toEqual([]);
  const { folder } = await page.evaluate(() => history.state);
  // The type itself allows a personal signature, so false can only stem from the tap on 'Sign it
  // myself'.
  expect(folder.data.allowPersonalSignature).toBe(false);
});

test('an iPhone gathers scans, photos and a picked file into one document', async ({
  page,
  platform,
}) => {
  // Triples the time limit, as the test walks through four sources and many dialogs.
  test.slow();
  // The phone and its plugin answers are in place before startMemo opens the app.
  const phone = await Phone.hold(page, 'ios');
  // Keeps what follows the comma, as in a data URL, where the bare data comes after the prefix.
  const scan = takenPhoto().webPath.split(',')[1];
  const { name, mimeType, buffer } = pdfNamed('Care%20Plan.PDF');
  phone.plugins['FilePicker']['pickFiles'] = () => pickedFile(name, mimeType, buffer);
  phone.plugins['DocumentScanner']['scanDocument'] = () => ({
    status: 'success',
    scannedImages: Array(4).fill(scan),
  });
  await startMemo(page, platform);

  const modal = topModal(page);
  const rows = modal.getByRole('listitem');
  await tapSource(page, '#action-scan');
  // A scan yields four images. The count is awaited before more are added, so the rounds go 4, 8
  // and then 12 without overlapping.
  for (const count of [4, 8]) {
    await expect(rows).toHaveCount(count);
    await modal.getByRole('button', { name: 'Add files' }).click();
  }
  await expect(modal.getByRole('status')).toContainText('12 selected');
  // The browser's way back and the button in the dialog must both ask first, and neither may lose
  // the scans.
  await page.goBack();
  await answerAlert(page, 'Keep editing');
  await modal.getByRole('button', { name: 'Back' }).click();
  await answerAlert(page, 'Keep editing');
  await expect(rows.nth(3)).toContainText(/03\.jpeg\s*Type: Image/);
  await expectAccessible(page);
  await modal.getByRole('button', { name: 'Finish' }).click();
  // Twelve are selected and two must go, so ten is the most that one document takes.
  await closeMessage(page, 'Please remove 2.');
  // Runs for 12, 11, 10, 9 and 8, which removes five scans and leaves seven: room for exactly one
  // file from each of the three sources below.
  for (let left = 12; left > 7; left--) {
    await rows.last().getByRole('button').click();
    await answerAlert(page, 'Remove');
  }
  await modal.getByRole('button', { name: 'Finish' }).click();

  for (const source of ['camera', 'gallery', 'icloud']) {
    // The previous dialog must be gone first, or its rows could be counted as those of the next
    // one.
    await expect(page.locator('ion-modal')).toHaveCount(0);
    await page.locator('#choose-options').click();
    await page.locator(`#action-${source}`).click();
    await expect(rows).toHaveCount(1);
    await modal.getByRole('button', { name: 'Finish' }).click();
  }
  await expect(page.getByLabel('Document name')).toHaveValue('Memo care plan');
  expect(phone.asked('Camera', 'chooseFromGallery')).toMatchObject([{ targetWidth: 800 }]);
  await page.locator('#next').click();
  // Seven scans, one photo, one gallery picture and one picked file of a single page make ten.
  expect(await designedRequest(page, platform)).toMatchObject({ pageCount: 10 });
});

test("a partner's file that is gone ends its session after an alert", async ({
  page,
  platform,
}) => {
  const { world } = platform;
  // Only the contents go. The folder still lists its files, so the loss shows when one is fetched.
  world.folderFiles.forEach(({ storedName }) => world.files.delete(storedName));
  await page.goto(world.links.to('partner'));
  await page.getByRole('link', { name: 'Send a physician order' }).click();
  await page.getByRole('link', { name: 'Continue as Ann Lee' }).click();
  await expect(page.getByText('The file is no longer in its folder.')).toBeVisible();
  await page.getByRole('button', { name: 'Close' }).click();
  await expect(page).toHaveURL(world.links.to('partner'));
});

test("a partner's document that needs no signature is filed, and leads back", async ({
  page,
  platform,
}) => {
  const { world } = platform;
  const type = world.requestTypes.find(({ id }) => id === demoTypes.partner)!;
  // Changes the world's own type object, so it must precede the visit to the partner's page.
  type.sendDocumentWithoutSignature = true;
  await page.goto(world.links.to('partner'));
  await page.getByRole('link', { name: 'Send a physician order' }).click();
  await page.getByRole('link', { name: 'Continue as Ann Lee' }).click();
  await expect(page).toHaveURL(world.links.to('partner'));
  // Read once without retrying, hence after the wait for the address. The newest request is last,
  // and it counts as signed though nobody signed it.
  expect(world.signatureRequests.at(-1)).toMatchObject({ typeId: type.id, status: 'SIGNED' });
});
