/*
 * Checks the rules that a request type sets for its fields: when a checkbox group is complete, who
 * signs on a shared device and in which order, and how a saved template is placed or sent. Each
 * test adds a type with the settings in question, makes or designs a request of that type, and
 * reads the result from the request in the platform or from what the page has drawn.
 */
import type { Locator, Page } from '@playwright/test';
import { addRequestType, savedField } from '../../local-platform/areas/documents/request-types';
import { demoAccounts } from '../../local-platform/world/people';
import { closeMessage } from '../support/alerts';
import { button } from '../support/controls';
import { expect, test } from '../support/test';
import {
  boxes,
  confirm,
  openDesign,
  openRequest,
  pageImage,
  requestWith,
  sign,
  startDesign,
  withoutSavedSignatures,
} from './document-page';

const { nurse, patient, scheduler } = demoAccounts;
const submitted = 'The signed document has been submitted.';

// The last press of each case is the one that completes the group.
const groupRules = [
  { rule: 2, name: 'at least one tick', presses: ['A', 'A', 'B'], values: ['false', 'true'] },
  { rule: 3, name: 'every tick', presses: ['A', 'B'], values: ['true', 'true'] },
  { rule: 4, name: 'only a visit', presses: ['Start', 'Next', 'Next'], values: ['false', 'false'] },
];

/** What the app writes into pictures, in the order in which it does. */
async function recordDrawnTexts(page: Page): Promise<() => Promise<string[]>> {
  // Replaces `fillText` before any script of the page runs, so this has to be called before the
  // page is opened. The real method is still called, and the pictures come out as usual. The list
  // belongs to the loaded document, so a reload starts an empty one.
  await page.addInitScript(() => {
    const pen = CanvasRenderingContext2D.prototype;
    const { fillText } = pen;
    const drawnTexts: string[] = [];
    Object.assign(window, { drawnTexts });
    pen.fillText = function (text, ...place) {
      drawnTexts.push(text);
      fillText.call(this, text, ...place);
    };
  });
  return () => page.evaluate(() => (window as unknown as { drawnTexts: string[] }).drawnTexts);
}

test.beforeEach(withoutSavedSignatures);

for (const { rule, name, presses, values } of groupRules) {
  test(`a group under rule ${rule} needs ${name}`, async ({ page, platform }) => {
    const type = addRequestType(platform.world, {
      checkBoxGroupAllowed: true,
      checkBoxGroupAreMandatory: rule,
    });
    // Both boxes carry the same group name, so the rule counts them together. Under rule 3 each is
    // mandatory by itself as well.
    const request = requestWith(
      platform,
      { typeId: type.id },
      ['A', 'B'].map((checkBoxPaletteLabel) => ({
        fieldForUser: patient,
        paletteType: 'Checkbox',
        mandatory: rule === 3,
        group: true,
        groupName: 'Supplies',
        checkboxLabel: true,
        checkBoxPaletteLabel,
      })),
    );
    // A press is either a tick or a button, whichever has the name, so one list can hold both.
    const press = (name: string) =>
      page.getByRole('checkbox', { name, exact: true }).or(button(page, name)).click();

    await openRequest(page, platform, 'patient', request);
    // Everything but the last press must leave the group open. Under rule 2, A is ticked and
    // unticked again, and then B completes the group, which gives 'false' and 'true'. Under rule
    // 4, Start and two presses of Next are enough, with nothing ticked.
    for (const name of presses.slice(0, -1)) await press(name);
    await expect(button(page, 'Next')).toBeVisible();
    await expect(button(page, 'Finish')).toHaveCount(0);
    await press(presses[presses.length - 1]);
    await confirm(page);
    await closeMessage(page, submitted);
    expect(request.fields.map(({ value }) => value)).toEqual(values);
  });
}

test("staff sign on the sender's device with their name and the date, and the sender approves there", async ({
  page,
  platform,
}) => {
  const type = addRequestType(platform.world, {
    obtainSignature: true,
    allowRecipientRoles: false,
    allowAssociateRoles: true,
    allowPendingApproveSignature: true,
    dateWithSign: { sender: false, recipient: false, patient: false, associate: 4 },
  });
  const request = requestWith(
    platform,
    { typeId: type.id, recipientId: 0, associateId: scheduler },
    [
      { fieldForUser: scheduler, associateUser: true },
      { fieldForUser: nurse, pendingApproveUser: true },
    ],
  );
  // Has to come before the request is opened, as the recorder works only on pages loaded after it.
  const stamps = await recordDrawnTexts(page);
  await openRequest(page, platform, 'nurse', request);
  await sign(page);
  await expect(page.getByAltText('Your signature')).toHaveJSProperty('naturalHeight', 200);
  await confirm(page);
  await closeMessage(page, 'Please hand the device back to the representative.');
  // The staff member's signature alone doesn't allow submitting. The button comes after the
  // sender's own.
  await expect(button(page, 'Submit signed document')).toHaveCount(0);
  await sign(page);
  await button(page, 'Submit signed document').click();
  await closeMessage(page, submitted);
  expect(request.status).toBe('SIGNED');
  const texts = (await stamps()).join(' ');
  // The anchors allow nothing else in the pictures: a name and a date for the staff member, then
  // the same for the sender.
  expect(texts).toMatch(/^Tom Okafor +[\d/]+ Ann Lee +[\d/]+$/);
});

test('a field of a template for a longer page is brought onto the page', async ({
  page,
  platform,
}) => {
  const signaturePalette = [savedField({ id: 1, verticalSpaceTop: 2600 })];
  const type = addRequestType(platform.world, { signaturePalette });
  await openDesign(page, platform, { typeId: type.id });
  const bottomOf = async (part: Locator) => {
    const { y, height } = (await part.boundingBox())!;
    return y + height;
  };
  // Compares the lower edges of field and page. With 0 digits, `toBeCloseTo` accepts a gap of less
  // than half a pixel either way, so the field must end at the foot of the page, neither below it
  // nor well above.
  await expect
    .poll(async () => (await bottomOf(boxes(page))) - (await bottomOf(pageImage(page))))
    .toBeCloseTo(0, 0);
});

test('a type without the design view sends its template by itself', async ({ page, platform }) => {
  const signaturePalette = [savedField({ id: 1 })];
  const type = addRequestType(platform.world, { allowDesignView: false, signaturePalette });
  // No field is added and nothing is sent by hand after this. The saved field arrives in the
  // request with its place unchanged.
  const request = await startDesign(page, platform, { typeId: type.id });
  await expect(page).toHaveURL(/pending-documents/);
  expect(request).toMatchObject({
    status: 'PENDING',
    fields: [{ fieldForUser: patient, horizontalSpaceLeft: 200, verticalSpaceTop: 1690 }],
  });
});
