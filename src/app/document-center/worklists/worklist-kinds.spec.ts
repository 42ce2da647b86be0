/*
 * Checks the rows built for the three worklists: the label of an untitled document, and which
 * buttons show for which viewer. A base request and a base viewer are varied by a few fields in
 * each case.
 */
import type { SignatureRequest } from '../records';
import { type WorklistViewer, worklistKinds, worklistRow } from './worklist-kinds';

/**
 * Relies on the order in which the kinds are declared.
 */
const [pending, completed, archived] = worklistKinds;
/**
 * The id 0 stands for no signer.
 */
const nobody = { userId: 0, displayName: '' };
const request = {
  displayText: { text: 'Consent' },
  signatureStatus: 'PENDING',
  ownerId: '34',
  signatureByUsers: { userId: 61 },
  associateSignatureByUsers: nobody,
} as SignatureRequest;
/**
 * The request has this id as the string '34', so the cases also cover ids of different types.
 */
const owner: WorklistViewer = { userId: 34, isPatient: false, has: () => true };
const staffOnly = {
  signatureByUsers: nobody,
  associateSignatureByUsers: { ...nobody, userId: 40 },
};

it('lists a document without a title', () => {
  const untitled = { ...request, displayText: null } as unknown as SignatureRequest;
  expect(worklistRow(untitled, pending, owner).displayLabel).toBe('');
});

// Each case names the viewer, the kind, the changed request fields, the changed viewer fields and
// the actions expected to show.
it.each([
  ['the sender', pending, {}, {}, ['resend', 'cancel']],
  ['the sender, when only staff sign', pending, staffOnly, {}, ['resend', 'cancel']],
  ['the sender, without a signer', pending, { signatureByUsers: nobody }, {}, ['cancel']],
  ['the approver', pending, { signatureStatus: 'SIGN_APPROVAL' }, {}, ['cancel']],
  ['a colleague', pending, {}, { userId: 40 }, ['cancel']],
  ['a patient with every privilege', pending, {}, { userId: 61, isPatient: true }, []],
  ['a sender without privileges', pending, {}, { has: () => false }, []],
  ['the sender, at the end', completed, {}, {}, ['archive']],
  ['one who may not archive', completed, {}, { has: () => false }, []],
  ['one who archived it', archived, {}, {}, ['restore']],
  ['anybody, once the clinic archived it', archived, { accountLevelArchived: true }, {}, []],
])('the buttons of a row for %s', (_who, kind, fields, viewer, actions) => {
  // Spread last, the fields of a case win over the base ones.
  const { swipeButtons } = worklistRow({ ...request, ...fields }, kind, { ...owner, ...viewer });
  expect(swipeButtons.filter(({ show }) => show).map(({ action }) => action)).toEqual(actions);
});
