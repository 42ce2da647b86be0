/*
 * Checks the rules of the design step as plain functions, with no component rendered: who signs,
 * how a field is made, placed and turned into its sent form, which template fields are kept, and
 * what a press of Send leads to. The design helper builds the state from a partial type, and
 * paletteField completes partial fields, so a case names only the settings it depends on. Most
 * expectations use toMatchObject, which ignores properties that a case leaves out.
 */
import type { SavedField, SignatureRequestType } from '../../document-center';
import type { Box } from '../fields/geometry';
import { paletteField, type SignaturePaletteField } from '../fields/palette-field';
import { freePlace } from './free-place';
import { createPaletteButton, type WantedField } from './new-field';
import { paletteInput } from './palette-input';
import { removeSides } from './remove-sides';
import { checkSend } from './send-check';
import { designOf, signerChooserForm, signersOf } from './signers';
import { bindPaletteDetailsFromTag } from './template-fields';

type Type = Partial<SignatureRequestType>;
type Field = Partial<SignaturePaletteField>;

/**
 * These ids tie the cases together: the design helper gives them to the sender, the recipient and
 * the associate. The patient has no constant and appears as 0 in the expected results.
 */
const [sender, recipient, staff] = [1, 2, 3];
/**
 * Shown at half its natural size both ways (850 of 1700 and 1100 of 2200), so a mix-up of screen
 * and natural measures changes the expected numbers.
 */
const image = {
  naturalWidth: 1700,
  naturalHeight: 2200,
  width: 850,
  height: 1100,
  windowWidth: 1280,
};
/**
 * The second parameter follows the type's own flag unless a case passes it, which lets the
 * template test allow personal signatures in the type but switch them off in the design. Because
 * the type is spread last, a case can also override allowRecipientRoles.
 */
const design = (type: Type, allowPersonalSignature = Boolean(type.allowPersonalSignature)) =>
  designOf({ allowRecipientRoles: true, ...type } as SignatureRequestType, sender, {
    allowPersonalSignature,
    documentName: '',
    recipient: { id: recipient, displayName: 'Rita', displayText: 'Rita Ames-Lee - 03/07/1950' },
    associate: { id: staff, displayName: 'Sam' },
  });

it('lists the signers in order, and offers four of them on a phone too', () => {
  const type = {
    allowPersonalSignature: true,
    obtainSignature: true,
    allowPendingApproveSignature: true,
  };
  // The sender appears twice with id 1, as a signer and as approver, so the id alone can't tell
  // the entries apart; the identifier adds the name. The translate callback returns its key, which
  // is why keys stand where texts would be.
  expect(signersOf(design(type), (key) => key).map(({ identifier }) => identifier)).toEqual([
    '1:LABELS.ME',
    '0:LABELS.FOR_PATIENT',
    '2:Rita Ames-Lee ',
    '1:LABELS.ME_APPROVER',
  ]);
  expect(signerChooserForm(4, true, false)).toBe('select');
});

// The hyphen inside "Ames-Lee" must not count as a separator. In the second row the relation
// "Niece" is dropped but the closing bracket stays, while the first row keeps the space before the
// dash.
it.each([
  ['Rita Ames-Lee - 03/07/1950 [MRN: 1] (Enrolled)', 'Rita Ames-Lee '],
  ['Rita Ames (Eve Ames-Lee - Niece) - 03/07/1950 [MRN: 1] (Virtual)', 'Rita Ames (Eve Ames-Lee)'],
])('keeps the birth date of "%s" apart from the name', (displayText, name) => {
  const contact = { id: recipient, isAlternate: true, altPatientid: 9, displayText };
  // The contact is put in after designOf has run, so signersOf has to take this display text
  // apart. Matching against an array also checks its length, so the recipient must be the only
  // signer.
  const ofContact = { ...design({}), recipient: contact };
  expect(signersOf(ofContact, (key) => key)).toMatchObject([{ name, born: '03/07/1950' }]);
});

describe('a new field', () => {
  const box = { left: 100, top: 100, width: 150, height: 30 };
  const create = (wanted: WantedField, type: Type, placed: Field[] = []) =>
    createPaletteButton(
      wanted,
      { type: design(type).type, page: 1, box, image },
      placed.map(paletteField),
    );
  const grouped = { paletteType: 'Checkbox', groupName: 'A' } as const;

  // The grouped rows set the single-checkbox rule to a value that would give a different result,
  // which proves that the group rule wins where groups are allowed. The row with an empty type
  // shows that a missing rule means mandatory, without asking the sender.
  it.each<[WantedField, Type, boolean, boolean]>([
    [{ paletteType: 'Text' }, { textBoxAreMandatory: 3 }, false, false],
    [{ paletteType: 'Sign' }, { signatureAreMandatory: 2 }, true, true],
    [{ paletteType: 'Sign' }, {}, true, false],
    [
      grouped,
      { checkBoxGroupAllowed: true, checkBoxGroupAreMandatory: 1, checkBoxAreMandatory: 2 },
      false,
      false,
    ],
    [
      grouped,
      { checkBoxGroupAllowed: true, checkBoxGroupAreMandatory: 3, checkBoxAreMandatory: 3 },
      true,
      false,
    ],
  ])('%o in %o: mandatory %s, asked %s', (wanted, type, mandatory, isSenderChoice) => {
    expect(create(wanted, type)).toMatchObject({ field: { mandatory }, isSenderChoice });
  });

  // The checkbox already placed is on page 2 and the new one is for page 1, so the limit holds for
  // the whole document and not per page.
  it('is no second checkbox where the type allows one', () => {
    expect(
      create({ paletteType: 'Checkbox' }, {}, [{ paletteType: 'Checkbox', page: 2 }]),
    ).toBeUndefined();
  });

  it('is sent as drawn, a bare checkbox as its fixed square', () => {
    const sent = (checkboxLabel: boolean) =>
      paletteInput(create({ paletteType: 'Checkbox', checkboxLabel }, {})!.field, sender, image);
    // No signer was given, so userId is null and goes out as an empty fieldForUser.
    expect(sent(true)).toMatchObject({
      horizontalSpaceLeft: 225,
      signaturePaletteHeight: 90,
      fieldForUser: '',
    });
    expect(sent(false)).toMatchObject({
      signaturePaletteWidth: 72.7,
      signaturePaletteHeight: 72.7,
    });
  });
});

it('finds each new field a place of its own', () => {
  const page = { width: 480, height: 620 };
  const wanted = { left: 100, top: 400, width: 150, height: 30 };
  const placed: Box[] = [];
  // Each place found joins the list that the next search must avoid.
  for (let count = 0; count < 20; count++) placed.push(freePlace(wanted, placed, page));
  // The first field gets exactly the place it asked for. The second moves down by its height plus
  // the gap: 400 + 30 + 16 = 446. A column has 13 tops, from 32 to 584, so twenty fields also need
  // the second column at left 266.
  expect(placed.slice(0, 2)).toEqual([wanted, { ...wanted, top: 446 }]);
  // Comparing with one box's size is enough because all boxes here are equally large; touching
  // edges count as apart.
  const isApart = (one: Box, other: Box) =>
    Math.abs(one.left - other.left) >= one.width || Math.abs(one.top - other.top) >= one.height;
  const pairs = placed.flatMap((one, row) => placed.slice(row + 1).map((other) => [one, other]));
  expect(pairs.every(([one, other]) => isApart(one, other))).toBe(true);
  expect(placed.every((one) => one.left >= 0 && one.left + one.width <= page.width)).toBe(true);
});

it('places only the template fields that have a signer and a page', () => {
  // Only the last two entries survive, as the recipient and the patient. Personal signatures are
  // off in the design, the type enables neither an approver nor associates, and page 5 lies beyond
  // the 3 passed in.
  const signaturePalette = [
    { fieldForUser: 'self' },
    { fieldForUser: 'approver' },
    { fieldForUser: 'other', associate: true },
    { fieldForUser: 'other', signatureDocumentPageNumber: 5 },
    { fieldForUser: 'other' },
    { fieldForUser: 'patient' },
  ].map(
    (field) => ({ paletteType: 'Sign', signatureDocumentPageNumber: 1, ...field }) as SavedField,
  );
  const placed = bindPaletteDetailsFromTag(
    design({ signaturePalette, allowPersonalSignature: true }, false),
    3,
    {},
  );
  expect(placed.map(({ userId }) => userId)).toEqual([recipient, 0]);
});

it.each([
  ['far apart', 100, 40, ['right', 'right', 'right']],
  ['closely stacked', 100, 16, ['right', 'left', 'right']],
  ["stacked at the page's left edge", 10, 16, ['right', 'right', 'right']],
])('finds room for the remove buttons of fields %s', (_, left, step, sides) => {
  // With a height of 15 and a step of 16, neighbours are one pixel apart, so the middle button
  // switches to the left. At left 10 there is no room for that, and all stay on the right.
  const boxes = [0, 1, 2].map((row) => ({ left, top: row * step, width: 140, height: 15 }));
  expect(removeSides(boxes)).toEqual(sides);
});

describe('a press of Send', () => {
  const theirs = { userId: recipient };
  const own = { userId: sender, page: 2 };
  // The box itself is optional, so only the group rule in oneOf can hold back the sending; the
  // last two rows show that one ticked member satisfies it.
  const ownBox = { ...own, paletteType: 'Checkbox', group: true, mandatory: false } as const;
  const signsToo = { allowPersonalSignature: true };
  const oneOf = { ...signsToo, checkBoxGroupAreMandatory: 1 };

  // The two optional rows differ only in selfSignButtonClicked: an optional field of the sender's
  // leads to the own step until that is true. An empty mandatory field leads there even
  // afterwards.
  it.each<[string, Type, Field[], boolean, object]>([
    ['no field', {}, [], false, { key: 'ERROR_MESSAGES.N0_FIELDS' }],
    [
      'no label',
      signsToo,
      [{ checkboxLabel: true }],
      false,
      { key: 'ERROR_MESSAGES.REQUIRED_CHECKBOX_LABEL' },
    ],
    ['none for the sender', signsToo, [theirs], false, { userName: 'Nina' }],
    ['none for the staff', { allowAssociateRoles: true }, [theirs], false, { userName: 'Sam' }],
    ['none for the patient', { obtainSignature: true }, [theirs], false, { userName: 'patient' }],
    ['none for the recipient', signsToo, [own], false, { userName: 'Rita' }],
    [
      'none for the approver',
      { allowPendingApproveSignature: true },
      [theirs],
      false,
      { key: 'ERROR_MESSAGES.NO_FIELDS_FOR_APPROVER' },
    ],
    ['all there', {}, [theirs], false, { next: 'send' }],
    ['own field empty', signsToo, [theirs, own], true, { next: 'ownStep', field: own }],
    [
      'optional, not seen',
      signsToo,
      [theirs, { ...own, mandatory: false }],
      false,
      { next: 'ownStep' },
    ],
    ['optional, seen', signsToo, [theirs, { ...own, mandatory: false }], true, { next: 'send' }],
    ['own group open', oneOf, [theirs, ownBox], true, { next: 'ownStep' }],
    [
      'own group ticked',
      oneOf,
      [theirs, ownBox, { ...ownBox, signature: true }],
      true,
      { next: 'send' },
    ],
  ])('%s', (_name, type, fields, selfSignButtonClicked, outcome) => {
    const press = { senderName: 'Nina', selfSignButtonClicked, isPartlyPrefilled: false };
    expect(checkSend(fields.map(paletteField), design(type), press)).toMatchObject(outcome);
  });
});
