/*
 * Follows requests from the sender to the signer and on to the filed copy, including the ways in
 * which this can go wrong on the road. The tests act through the page and read the outcome from
 * the platform: the status and values of the request, the files in its folder and the calls it
 * received. Failures are made by a fault that lasts until its `end` is called, so a test can see
 * the message first and then try again on the same page. Where a second person signs, that person
 * gets a separate browser context.
 */
import { demoTypes } from '../../local-platform/areas/documents/demo-documents';
import { demoAccounts } from '../../local-platform/world/people';
import { switchOn } from '../../local-platform/world/settings';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { storageKeys } from '../../src/app/core/constants/storage-keys';
import { anotherPage } from '../chat-room/room-page';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage } from '../support/alerts';
import { button } from '../support/controls';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import {
  boxes,
  confirm,
  openDesign,
  openRequest,
  pageImage,
  requestWith,
  sign,
  signingPath,
  withoutSavedSignatures,
} from './document-page';

const { nurse, patient } = demoAccounts;
const submitted = 'The signed document has been submitted.';

test.beforeEach(withoutSavedSignatures);

test('the sender signs a prefilled template first, then the recipient; a copy is filed', async ({
  page,
  platform,
  browser,
}) => {
  test.slow();
  const request = await openDesign(page, platform, {
    typeId: demoTypes.senderAndRecipient,
    prepopulation: {
      patientMrn: 'NG-61',
      patient: { id: patient, firstName: 'Maria', lastName: 'Lopez', dateOfBirth: '03/07/1950' },
    },
  });
  await expect(boxes(page)).toHaveText([
    'Maria Lopez',
    '03/07/1950',
    'NG-61',
    'Sign here',
    'Sign here',
  ]);
  await button(page, 'Start signing').click();
  // One box fewer than the five before signing began. The sender's own field is still empty, so
  // the first Send is refused.
  await expect(boxes(page)).toHaveCount(4);
  await button(page, 'Send').click();
  await closeMessage(page, 'Please fill in your own fields before sending.');
  await sign(page);
  // The pad is gone a moment before its signature is in the field.
  await expect(page.getByAltText('Your signature')).toBeVisible();

  // The answer has status 200 and carries its error in the body, so the app can't go by the status
  // alone. The angle brackets must show up as plain text and not be taken for markup.
  const outage = platform.faults.fail('completeDocumentSignatureRequest', 200, {
    errors: [{ message: 'Try <later>.' }],
  });
  await button(page, 'Send').click();
  await closeMessage(page, 'Try <later>.');
  outage.end();
  // The signature outlives the failed try: nothing is signed again before this second Send.
  await button(page, 'Send').click();
  await expect(page).toHaveURL(/pending-documents/);

  const signer = await anotherPage(browser, platform);
  await openRequest(signer, platform, 'patient', request);
  await expect(signer.getByRole('textbox', { name: 'Patient' })).toHaveValue('Maria Lopez');
  // What the sender prefilled is shown to the patient but can't be changed.
  await expect(signer.getByRole('textbox', { name: 'Patient' })).toBeDisabled();
  await sign(signer);
  await confirm(signer);
  await closeMessage(signer, submitted);
  expect(request.fields.slice(0, 3).map(({ value }) => value)).toEqual([
    'Maria Lopez',
    '03/07/1950',
    'NG-61',
  ]);
  // Polled, as the copy may be filed after the signer sees the message. The list must hold exactly
  // one outgoing file, and it has to be the request's current one.
  await expect
    .poll(() => platform.world.folderFiles.filter(({ direction }) => direction === 'outgoing'))
    .toMatchObject([{ storedName: request.currentFile }]);
  await signer.context().close();
});

test('a failure covers no button that is needed for the next try', async ({ page, platform }) => {
  const request = requestWith(platform, { typeId: demoTypes.recipient, recipientId: patient }, [
    { fieldForUser: patient },
  ]);
  await openRequest(page, platform, 'patient', request);
  await sign(page);
  const outage = platform.faults.fail('signDocument', 500);
  await confirm(page);
  // The message is read but left open on purpose of this check: the second `confirm` must reach
  // its buttons while the message is still there.
  await expect(page.locator('app-common-message')).toContainText('Something went wrong');
  outage.end();
  await confirm(page);
  await closeMessage(page, submitted);
});

test("a patient confirms on the sender's device, signs anew, and is submitted after a reload", async ({
  page,
  platform,
}) => {
  test.slow();
  // The fields belong to user 0 rather than to an account, and the patient fills them in on the
  // nurse's page.
  const request = requestWith(
    platform,
    { typeId: demoTypes.patientOnDevice, recipientId: 0, patientId: patient },
    [{ fieldForUser: 0 }, { fieldForUser: 0, paletteType: 'Text' }],
  );
  const thanks = 'Please hand the device back to the representative.';
  await openRequest(page, platform, 'nurse', request);
  await sign(page);
  const text = page.getByRole('textbox');
  await text.fill('Sven bags');
  await text.press('Home');
  await text.press('ArrowRight');
  // Typed key by key in the middle of the text: after the S, 'e-' turns 'Sven bags' into 'Se-ven
  // bags'. If the cursor jumped to the end after a key, the hyphen would land there.
  await text.pressSequentially('e-');
  await expect(text).toHaveValue('Se-ven bags');

  // A reply without any error but with no result either. It has to count as a failure, and the
  // filled fields must stay for the next try.
  const outage = platform.faults.fail('signDocument', 200, { data: { signDocument: null } });
  await confirm(page);
  await closeMessage(page, 'Something went wrong');
  outage.end();
  await confirm(page);
  await closeMessage(page, thanks);
  expect(request.status).toBe('SANP_SIGN_APPROVAL');
  await expect(page.getByAltText('Your signature')).toBeVisible();
  // Once confirmed, the field is locked until Re-sign opens it again.
  await expect(text).toBeDisabled();

  await expect(button(page, 'Submit signed document')).toBeFocused();
  await button(page, 'Re-sign').press('Enter');
  // The focus has to follow each change of buttons, or someone at the keyboard would lose their
  // place when the pressed one goes away.
  await expect(button(page, 'Finish')).toBeFocused();
  const long = 'Seven bags, fourteen flushes and two dressing kits';
  await text.fill(long);
  // The signature isn't drawn again; new text is enough to confirm a second time.
  await confirm(page);
  await closeMessage(page, thanks);

  await page.reload();
  // After the reload the confirmed fields come back as pictures. They can still be submitted, but
  // no longer signed anew.
  await expect(page.getByAltText('Filled field').last()).toHaveJSProperty('naturalWidth', 420);
  await expect(button(page, 'Re-sign')).toHaveCount(0);
  await button(page, 'Submit signed document').click();
  await closeMessage(page, submitted);
  expect(request.status).toBe('SIGNED');
  // The long text is stored with a break wherever it wrapped. Taking the breaks out must give back
  // exactly what was typed, so a break is added beside the spaces and doesn't replace one.
  expect(request.fields[1].value?.split('<br/>').length).toBeGreaterThan(1);
  expect(request.fields[1].value?.replaceAll('<br/>', '')).toBe(long);
});

test('a group is made, sized and moved by keyboard, and takes exactly one tick', async ({
  page,
  platform,
  browser,
}) => {
  test.slow();
  const request = await openDesign(page, platform, { typeId: demoTypes.checkboxGroups });
  await button(page, 'Add checkbox').click();
  await button(page, 'Checkbox group').click();
  await page.locator('#save').click();
  // A group without a name isn't saved, and the dialog stays open for the next try.
  await expect(page.getByText('Please give the group a name.')).toBeVisible();
  await page.getByPlaceholder('Group name').fill('field-hide');
  await expectAccessible(page);
  await page.locator('#save').click();
  await expect(boxes(page)).toHaveCount(2);
  await button(page, 'Add checkbox').click();
  await button(page, 'Checkbox without label').click();
  // Puts the single checkbox into the group as well, so three boxes carry its name below.
  await page.getByLabel('Yes').check();
  await page.locator('#save').click();
  await expect(boxes(page).getByText('field-hide')).toHaveCount(3);
  for (let step = 0; step < 15; step++) await boxes(page).last().press('ArrowDown');
  await button(page, 'Send').click();
  // The box that was added by itself has no label, which holds up the sending until one is typed.
  await closeMessage(page, 'A checkbox has no label yet.');
  await page.getByPlaceholder('Label').fill('Yes');

  // Taken before the drag, since the new size is reckoned from this corner: the pointer ends 200
  // pixels to its right, and a width above 190 leaves room for where the handle was held.
  const drawn = (await boxes(page).first().boundingBox())!;
  await page.locator('.resize').hover();
  await page.mouse.down();
  await page.mouse.move(drawn.x + 200, drawn.y + 30, { steps: 5 });
  await page.mouse.up();
  await expect
    .poll(async () => (await boxes(page).first().boundingBox())!.width)
    .toBeGreaterThan(190);
  const share =
    (await boxes(page).first().boundingBox())!.width / (await pageImage(page).boundingBox())!.width;
  await button(page, 'Send').click();
  await expect(page).toHaveURL(/pending-documents/);
  // Widths are stored on a page 1700 units wide, whatever the screen. A box of 200 pixels on a
  // page drawn 850 wide would be stored as 400.
  expect(request.fields[0].signaturePaletteWidth).toBeCloseTo(share * 1700, 0);

  const signer = await anotherPage(browser, platform);
  await openRequest(signer, platform, 'patient', request);
  const [yes, no] = [0, 1].map((index) => signer.getByRole('checkbox').nth(index));
  await no.check();
  await no.uncheck();
  // A tick that was taken back leaves the group open, so the document can't be finished yet.
  await expect(button(signer, 'Finish')).toHaveCount(0);
  await no.check();
  await yes.check();
  // Ticking one box clears the other, and the third was never touched, so one 'true' is stored
  // among three values.
  await expect(no).not.toBeChecked();
  await confirm(signer);
  await closeMessage(signer, submitted);
  expect(request.fields.map(({ value }) => value)).toEqual(['true', 'false', 'false']);
  await signer.context().close();
});

test('a signature is saved to the profile and offered after the next sign-in', async ({
  page,
  platform,
}) => {
  switchOn(platform.world, ConfigKeys.enableSaveSignatureToProfile);
  const request = requestWith(platform, {}, [{ fieldForUser: patient }]);
  await openRequest(page, platform, 'patient', request);
  await sign(page);
  await answerAlert(page, 'Yes');
  await expect.poll(() => platform.account('patient').savedSignature).toBeTruthy();
  // Kept to prove after the reload that the same drawing comes back from the profile.
  const drawing = await page.getByAltText('Your signature').getAttribute('src');

  // The signature was saved to the profile but the document wasn't submitted, so its field is
  // empty again.
  await page.reload();
  await button(page, 'Sign here').click();
  const question = page.getByRole('alertdialog');
  await expect(question).toBeVisible();
  // As a ring or a sign-out does, after which no pad may open.
  await page.locator('ion-alert').evaluate((alert: HTMLIonAlertElement) => alert.dismiss());
  // Closing the question without an answer must leave the field unsigned, and the next press has
  // to ask again.
  await expect(question).toHaveCount(0);
  await button(page, 'Sign here').click();
  await answerAlert(page, 'Yes');
  await expect(page.getByAltText('Your signature')).toHaveAttribute('src', drawing!);
  await button(page, 'Back').click();
  // A signature taken from the profile counts as unsaved work too, so Back asks.
  await answerAlert(page, 'Leave without saving');
  await expect(page).toHaveURL(/document-center$/);
});

test("a link's session ends after the copy is filed, and a canceled request says so", async ({
  page,
  platform,
}) => {
  test.slow();
  const [canceled, open] = [0, 1].map(() => requestWith(platform, {}, [{ fieldForUser: patient }]));
  // Runs before the app's scripts on every load, so the mark is also there for the second request,
  // opened further down.
  await page.addInitScript(
    (key) => sessionStorage.setItem(key, 'true'),
    storageKeys.applessDocTokenVerified,
  );
  await openRequest(page, platform, 'patient', canceled);
  await expect(button(page, 'Back')).toHaveCount(0);
  await sign(page);
  // Canceled after the page was opened and signed, so the signer can learn of it only on
  // confirming.
  canceled.cancellation = { userId: nurse, on: 1, reason: '' };
  await confirm(page);
  await expect(page.locator('p.message')).toContainText('was canceled by its sender');

  await page.goto(signingPath(open));
  await sign(page);
  // Holds back the filing of the copy, which opens a gap in which the order of the calls can be
  // seen.
  const slowCopy = platform.faults.hold('copyToFilingCenterAfterSignature');
  await confirm(page);
  await expect(page.getByRole('status')).toContainText('The document has been submitted.');
  await expect.poll(() => platform.received('copyToFilingCenterAfterSignature')).toHaveLength(1);
  // The signer already has the good news and the copy is under way, but the session must last
  // until the copy is done. Were it ended sooner, the filing could lose the session it runs in.
  expect(platform.received('expireToken')).toEqual([]);
  slowCopy.end();
  await expect.poll(() => platform.received('expireToken')).toHaveLength(1);
});

test('a request or a page image that does not load says so', async ({ page, platform }) => {
  const request = requestWith(platform, {}, [{ fieldForUser: patient }]);
  await openSignedIn(page, platform, 'patient', '/document-center/view-document/999999/0');
  await expect(page.getByText("We couldn't open this document.")).toBeVisible();

  // Fails one image request and lets the next through, so Try again can succeed. It has to be set
  // before the page is opened.
  await page.route('**/signatureRequest/images/**', (route) => route.abort(), { times: 1 });
  await page.goto(signingPath(request));
  await button(page, 'Try again').click();
  await expect(button(page, 'Sign here')).toBeVisible();
});

test("a partner's launch runs from the order to the patient's signature and back", async ({
  page,
  platform,
}) => {
  test.slow();
  const partner = platform.world.links.to('partner');
  await page.goto(partner);
  await page.getByText('Send a physician order').click();
  await page.getByRole('link', { name: 'Continue as Ann Lee' }).click();
  await expect(page.locator('#send-document')).toBeVisible();
  await button(page, 'Add signature').click();
  await button(page, 'Save').click();
  // Saving the design leads straight on to signing, in the same page and without another sign-in.
  await expect(button(page, 'Start')).toBeVisible();
  await sign(page);
  await confirm(page);
  await button(page, 'Submit signed document').click();
  // The way ends at the partner's address, where it began, and the newest file in the folder is
  // the signed order going out.
  await expect(page).toHaveURL(new RegExp(`^${partner}`));
  expect(platform.world.folderFiles.at(-1)).toMatchObject({ direction: 'outgoing' });
});
