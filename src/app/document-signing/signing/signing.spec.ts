/*
 * Checks the rules of signing as plain functions, from the saved request to the buttons that a
 * signer sees. requestOf builds a request, and receivedFields turns it into the fields of one
 * user. These run through validatePalette, afterConfirmation and reSignDocument, and the outcome
 * is read as the names of the shown buttons. Other tables cover who still has to sign, how a
 * signature is stamped, who is notified, and which answers count as a document.
 */
import type { SavedField, SignatureRequest, TypeOfRequest } from '../../document-center';
import { paletteField, type Fields } from '../fields/palette-field';
import { afterCheckboxClick } from '../filling/checkbox-rules';
import { signerStamp } from '../filling/stamp-choice';
import { requestIn } from '../page/stored-request';
import { receivedFields } from './received-fields';
import { signingControls } from './signing-controls';
import {
  afterConfirmation,
  notStarted,
  reSignDocument,
  validatePalette,
  type Progress,
} from './signing-progress';
import { notifiedOfSubmission } from './who-is-notified';
import { standingOf, viewerRole } from './whose-turn';

type Type = Partial<TypeOfRequest>;

const [owner, recipient, staff] = [1, 2, 3];
/**
 * A field's id is its index in the list, so the first one is '0' once it is received. Each entry
 * is spread last and may replace the palette type; the same goes for the type's
 * allowRecipientRoles.
 */
const requestOf = (type: Type, signatureStatus = 'PENDING', fields: Partial<SavedField>[] = []) =>
  ({
    type: { allowRecipientRoles: true, ...type },
    signatureStatus,
    ownerId: owner,
    owner: 'Olga',
    signatureByUsers: { userId: recipient, displayName: 'Rita' },
    associateSignatureByUsers: { userId: staff, displayName: 'Sam' },
    document: {
      signaturePalette: fields.map((field, id) => ({ id, paletteType: 'Sign', ...field })),
    },
  }) as SignatureRequest;
const fieldsFor = (request: SignatureRequest, userId: number): Fields =>
  receivedFields(request, { userId, isPatient: false, hasPartnerDocument: false }, '');
/**
 * Being the owner follows from the user id alone, so one request can be tested from several sides.
 */
const contextOf = ({ type }: SignatureRequest, userId: number) => ({
  type,
  userId,
  isOwner: userId === owner,
  submitsOnly: false,
});
/**
 * The role is fixed to someone who signs and doesn't merely submit, so the names depend on
 * progress alone.
 */
const buttons = (progress: Progress) =>
  Object.entries(signingControls(progress, { signs: true, submitsOnly: false }))
    .filter(([, isShown]) => isShown)
    .map(([name]) => name);
/**
 * Both properties are needed: isOpen keeps a field open until it is viewed, even if it holds a
 * signature. Fields of other signers are returned unchanged.
 */
const filled = (fields: Fields) =>
  fields.map((field) => (field.mySignNeed ? { ...field, signature: 'x', view: true } : field));

describe('group rules', () => {
  // The rows show the difference between the rules: under 1 a second tick replaces the first,
  // under 2 the group is done with one tick but not with none, under 3 both boxes are needed, and
  // under 4 none is.
  it.each([
    { rule: 1, clicks: [0, 1], ticked: [1], isDone: true },
    { rule: 1, clicks: [0, 0], ticked: [], isDone: false },
    { rule: 2, clicks: [0, 1, 1], ticked: [0], isDone: true },
    { rule: 2, clicks: [0, 1, 1, 0], ticked: [], isDone: false },
    { rule: 3, clicks: [0, 1, 1], ticked: [0], isDone: false },
    { rule: 3, clicks: [0, 1], ticked: [0, 1], isDone: true },
    { rule: 4, clicks: [0, 0, 1, 1], ticked: [], isDone: true },
  ])('rule $rule after clicks on $clicks', ({ rule, clicks, ticked, isDone }) => {
    const box = {
      paletteType: 'Checkbox',
      group: true,
      groupName: 'A',
      fieldForUser: recipient,
    } as const;
    const type = {
      checkBoxGroupAllowed: true,
      checkBoxGroupAreMandatory: rule,
      checkBoxAreMandatory: 1,
    };
    // The same box is listed twice, which gives two members of group A with the ids 0 and 1.
    const request = requestOf(type, 'PENDING', [box, box]);
    let fields = fieldsFor(request, recipient);
    // Each click flips the box as it stands at that moment, so clicks on [0, 0] tick the first box
    // and clear it again.
    for (const id of clicks)
      fields = afterCheckboxClick(fields, `${id}`, !fields[id].signature, type);
    expect(fields.filter((one) => one.signature).map(({ id }) => Number(id))).toEqual(ticked);
    const progress = validatePalette(notStarted, fields, contextOf(request, recipient));
    // Finish appears once the check is satisfied, because an unconfirmed document then rests at
    // notConfirmed.
    expect(buttons(progress).includes('finish')).toBe(isDone);
  });

  it("leaves another signer's box of the same group alone", () => {
    const box = { paletteType: 'Checkbox', group: true, groupName: 'A' } as const;
    const fields = [
      paletteField({ ...box, id: 'a', mySignNeed: true }),
      paletteField({ ...box, id: 'b' }),
    ];
    const type = {
      checkBoxGroupAllowed: true,
      checkBoxGroupAreMandatory: 1,
      checkBoxAreMandatory: 1,
    };
    // toBe asks for the same object, so even an equal copy of the other signer's box would fail.
    expect(afterCheckboxClick(fields, 'a', true, type)[1]).toBe(fields[1]);
  });
});

describe("on the sender's device", () => {
  const type = { obtainSignature: true, allowPendingApproveSignature: true };
  const approval = { fieldForUser: owner, pendingApproveUser: true, mandatory: true };

  it('the approver signs after the patient has confirmed', () => {
    // Field 0 is the patient's and field 1 the owner's approval. The approval must wait for the
    // confirmation.
    const request = requestOf(type, 'PENDING', [{ fieldForUser: 0, mandatory: true }, approval]);
    const context = contextOf(request, owner);
    const fields = filled(fieldsFor(request, owner));
    const progress = validatePalette(notStarted, fields, context);
    // All of the signer's fields are filled but unconfirmed, so neither re-signing nor submitting
    // is offered yet.
    expect(buttons(progress)).toEqual(['finish']);
    const handedBack = afterConfirmation({ fields, progress }, context);
    // The confirmation opens the empty approval: the status is confirmed and finishSign is false,
    // which gives next and reSign but holds submit back.
    expect(buttons(handedBack.progress)).toEqual(['next', 'reSign']);
    const approved = validatePalette(handedBack.progress, filled(handedBack.fields), context);
    // Filling the approval turns confirmed into signed and sets finishSign, so submit takes the
    // place of next.
    expect(buttons(approved)).toEqual(['reSign', 'submit']);

    // Only field 0 was confirmed, so it alone is reopened, and the approval is closed again. The
    // patient's value is still there, which leads straight back to finish.
    const again = reSignDocument(handedBack, new Set(['0']), context);
    expect(again.fields.map(({ mySignNeed }) => mySignNeed)).toEqual([true, false]);
    expect(buttons(again.progress)).toEqual(['finish']);
  });

  it("the patient's finished fields don't keep a later approval from finishing", () => {
    const signature = { signatureId: 9, signatureImage: 'a.png' };
    const request = requestOf(type, 'SIGN_APPROVAL', [
      { fieldForUser: 0, signaturePaletteLock: 2, signature },
      approval,
    ]);
    // Just the approval is filled by hand; the patient's field keeps the stored signature that
    // came with the request.
    const fields = fieldsFor(request, owner).map((field) =>
      field.pendingApproveUser ? filled([field])[0] : field,
    );
    expect(buttons(validatePalette(notStarted, fields, contextOf(request, owner)))).toEqual([
      'finish',
    ]);
  });
});

describe('who has something left to do', () => {
  const signed = {
    signature: { signatureId: 9, signatureImage: 'a.png' },
    signaturePaletteLock: 2,
  };
  const ofPatient = { fieldForUser: 0 };
  const ofRecipient = { fieldForUser: recipient };
  const ofStaff = { fieldForUser: staff, associateUser: true };
  const ofApprover = { fieldForUser: owner, pendingApproveUser: true };
  const onDevice = { obtainSignature: true };
  const withStaff = { allowAssociateRoles: true };

  // Each row gives a name, the type, the status, the saved fields, the users who still have
  // something to do, and the expected message with its names.
  it.each<[string, Type, string, Partial<SavedField>[], number[], string]>([
    ['both are open', withStaff, 'PENDING', [ofStaff, ofRecipient], [2, 3], 'SIGN Sam and Rita'],
    [
      'the recipient has signed',
      withStaff,
      'PENDING',
      [ofStaff, { ...ofRecipient, ...signed }],
      [staff],
      'SIGN Sam',
    ],
    [
      'only the approval is left',
      {},
      'SIGN_APPROVAL',
      [{ ...ofRecipient, ...signed }, ofApprover],
      [owner],
      'APPROVE Olga',
    ],
    [
      'the patient signs on the device',
      onDevice,
      'PENDING',
      [ofPatient, ofRecipient],
      [owner, recipient],
      'SIGN Olga and Rita',
    ],
    [
      'the device has been submitted',
      onDevice,
      'PENDING',
      [{ ...ofPatient, ...signed }, ofRecipient, ofApprover],
      [recipient],
      'SIGN Rita',
    ],
    [
      'the device has yet to be submitted',
      onDevice,
      'SANP_SIGN_APPROVAL',
      [
        { ...ofPatient, ...signed },
        { ...ofRecipient, ...signed },
      ],
      [owner],
      'SUBMIT Olga',
    ],
    [
      'an older app has kept what the recipient confirmed',
      onDevice,
      'SANP_SIGN_APPROVAL',
      [ofPatient, { ...ofRecipient, ...signed }],
      [owner, recipient],
      'SIGN Olga',
    ],
  ])('%s', (_name, type, status, saved, signers, told) => {
    const request = requestOf(type, status, saved);
    const roleOf = (userId: number) => viewerRole(request, fieldsFor(request, userId));
    // Each of the three users gets fields of his own from the same request, so a row also proves
    // who must not be asked to sign.
    expect([owner, recipient, staff].filter((userId) => roleOf(userId).signs)).toEqual(signers);
    const { key, names } = standingOf(request)!;
    // The common prefix is cut from the key, which leaves for instance 'SIGN Sam and Rita'.
    expect(`${key.replace('MESSAGES.WAITING_TO_', '')} ${names}`).toBe(told);

    // Cancelling overrides each of the cases above: the recipient has no field to sign any more,
    // and the message says so.
    const canceled = { ...request, cancelledOn: 1 };
    expect(fieldsFor(canceled, recipient).some((field) => field.mySignNeed)).toBe(false);
    expect(standingOf(canceled)?.key).toContain('CANCELED');
  });

  it('the sender approves at once only where nobody else has yet to sign', () => {
    const type = { ...onDevice, allowPendingApproveSignature: true };
    const request = requestOf(type, 'PENDING', [ofPatient, ofRecipient, ofApprover]);
    const context = contextOf(request, owner);
    const fields = filled(fieldsFor(request, owner));
    const progress = validatePalette(notStarted, fields, context);
    // The recipient's field is still empty, so afterConfirmation opens no approval and the owner
    // goes on to submit at once.
    expect(buttons(afterConfirmation({ fields, progress }, context).progress)).toEqual([
      'reSign',
      'submit',
    ]);
  });
});

// Each row holds a rule, the user who signs, the user the field is for and the expected stamp.
// User 99 is neither the owner nor one of the signers in the request, and gets an empty stamp.
it.each([
  [{ recipient: true }, recipient, recipient, { date: true }],
  [{ recipient: true }, 99, 99, {}],
  [{ associate: 3 }, owner, staff, { name: 'Sam' }],
  [{ associate: 3 }, owner, owner, { name: 'Olga' }],
  [{ associate: 4 }, owner, 0, { date: true }],
  [{ associate: 4 }, staff, staff, { name: 'Sam', date: true }],
  [{ patient: true }, owner, 0, { date: true }],
])('the rule %o: when user %i signs for %i, the stamp is %o', (rule, userId, fieldFor, stamp) => {
  // The rule is spread over defaults that switch everything off, so each row tests one setting by
  // itself.
  const dateWithSign = { sender: false, recipient: false, patient: false, associate: 0, ...rule };
  const field = { userId: fieldFor, associate: false };
  expect(signerStamp(requestOf({ dateWithSign }), userId, field)).toEqual(stamp);
});

// Each row holds a type, the status before and after a submission, and who is told. That may be
// one user, a list of users, or undefined for nobody.
it.each<[Type, string, string, unknown]>([
  [{}, 'PENDING', 'SIGN_APPROVAL', owner],
  [{}, 'SIGN_APPROVAL', 'SIGNED', recipient],
  [{ allowAssociateRoles: true }, 'PENDING', 'PENDING', staff],
  [{ obtainSignature: true }, 'PENDING', 'PENDING', recipient],
  [{ obtainSignature: true, allowAssociateRoles: true }, 'PENDING', 'SIGNED', [owner, staff]],
  [{ obtainSignature: true, allowRecipientRoles: false }, 'PENDING', 'SIGNED', undefined],
])('%o going from %s to %s notifies %o', (type, before, after, user) => {
  expect(notifiedOfSubmission(requestOf(type, before), requestOf(type, after))).toEqual(user);
});

it('opens no document whose type was deleted, and one without a title', () => {
  // Wraps a partial request in the form that requestIn expects, a list under signatureRequest.
  const answer = (fields: object) => ({ signatureRequest: [fields as SignatureRequest] });
  expect(requestIn(answer({ id: 1, type: null }))).toBeUndefined();
  // A null title becomes an object with an empty text, so callers can read displayText.text
  // without a check.
  const untitled = requestIn(answer({ id: 1, type: {}, displayText: null }));
  expect(untitled?.displayText.text).toBe('');
});
