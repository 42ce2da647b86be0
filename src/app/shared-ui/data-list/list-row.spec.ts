/*
 * Checks what `listRow` makes of documents, forms, materials and deliveries for viewers who differ
 * in id, role, group, privileges and clinic settings. Cases go through `draw`, which builds the
 * viewer with the real `listViewer` and cuts translation keys down to their last part, so expected
 * texts hold "PATIENT" or "DOB" and no wording of a language. `textsOf` then reduces a row to one
 * string per line, from top to bottom. Records hold little more than the fields a case needs, and
 * no case changes what others share.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import type { UserData } from '../../core/state/user-data';
import { shortDateTime } from '../pipes/short-date-time';
import { RowActionButtons } from '../row-actions/row-action-buttons';
import { listRow } from './list-row';
import { listViewer } from './list-viewer';
import type { RowView } from './row-view';

const nurse = { userId: 34, group: '2', roleId: 2, tenantId: 5, crossTenantId: 5 };
/**
 * User ids are numbers here, while records below give the same person as the text '61', so the
 * cases also cover ids of mixed types.
 */
const patient = {
  ...{ userId: 61, group: '3', roleId: 3, roleName: 'Patient' },
  ...{ tenantId: 5, crossTenantId: 5 },
};
/**
 * Differs from `patient` only in the role name and the two linked users, so a row drawn
 * differently for the two owes it to these fields alone.
 */
const motherOfTwo = { ...patient, roleName: 'Caregiver', associated_user: [{}, {}] };
/**
 * `listViewer` compares settings with `===`, so this has to be the text '1'; a number would leave
 * the setting off.
 */
const sites = { [ConfigKeys.enableMultiSite]: '1' };

interface Scene {
  as?: object;
  config?: Record<string, string>;
  privileges?: string[];
  isOnline?: boolean;
  statusLoading?: boolean;
}

/** `list` is "documents", "materials", "delivery" or the worklist of forms. */
function draw(list: string, row: object, scene: Scene = {}): RowView {
  // A scene names only what differs from an online nurse without privileges. `as` replaces the
  // nurse as a whole and is not merged with her.
  const {
    as = nurse,
    config = {},
    privileges = [],
    isOnline = true,
    statusLoading = false,
  } = scene;
  // "pending-forms" becomes type "forms" with form type "pending-forms"; "documents" stays the
  // type and has no form type.
  const isForm = list.endsWith('-forms');
  // `listRow` draws every type it doesn't know as a delivery, so a mistyped list name gives a
  // wrong row here and no error.
  return listRow(row, {
    type: isForm ? 'forms' : list,
    formType: isForm ? list : undefined,
    viewer: listViewer({ ...as, config } as unknown as UserData, privileges),
    offline: { isOnline, statusLoading },
    // The greedy pattern drops all up to the last dot: "GENERAL.PATIENT" gives "PATIENT".
    translate: (key) => key.replace(/^.*\./, ''),
  });
}

/**
 * Lines made of pieces alone have an empty text and are joined with spaces. Where a line has both,
 * only its text is compared.
 */
const textsOf = (view: RowView) =>
  view.lines.map(({ text, pieces }) => text || (pieces ?? []).join(' '));

describe('documents', () => {
  // In whichever zone the test runs.
  const morningOf = (day: string) => Date.parse(`${day}T09:00`) / 1000;
  // The two times fall on different days and months, so that a formatted time tells which of them
  // was taken. The signer's id is that of `patient`.
  const consent = {
    displayText: { text: 'Consent' },
    type: { name: 'Form', allowRecipientRoles: true },
    signatureByUsers: { userId: '61', displayName: 'Maria' },
    owner: 'Ann',
    signatureStatus: 'PENDING',
    createdOn: morningOf('2023-11-14'),
    signedOn: morningOf('2020-09-13'),
  };

  it.each<[string, object, Scene, string[]]>([
    ['its signer, to others', consent, {}, ['Consent', 'Form send_to Maria']],
    ['its sender, to the signer', consent, { as: patient }, ['Consent', 'Form from Ann']],
    [
      'nobody, while no signer is chosen',
      { ...consent, signatureByUsers: { userId: 0, displayName: 'x' } },
      {},
      ['Consent', 'Form'],
    ],
    [
      'nobody whose name is unknown',
      { ...consent, signatureByUsers: { userId: 62, displayName: null } },
      {},
      ['Consent', 'Form'],
    ],
    [
      'its type alone, where no recipient signs',
      { ...consent, type: { name: 'Form', allowRecipientRoles: false } },
      {},
      ['Consent', 'Form'],
    ],
    [
      'site, patient and admission',
      {
        ...consent,
        type: null,
        siteName: 'North',
        document: { associatePatient: 'Maria', associatePatientDetails: { id: 61 } },
        admissionName: 'A-1',
      },
      { config: { ...sites, [ConfigKeys.enableMultiAdmissions]: '1' } },
      ['Consent', 'North', 'PATIENT: Maria', 'A-1'],
    ],
    [
      'to relatives the patient, but not the site',
      {
        ...consent,
        type: null,
        siteName: 'North',
        caregiverAssociatePatient: '62',
        document: { associatePatient: 'George' },
      },
      { as: patient, config: sites },
      ['Consent', 'PATIENT: George'],
    ],
    [
      'to staff the patient for whom a caregiver signs',
      {
        ...consent,
        caregiverAssociatePatient: 62,
        document: { associatePatient: 'George' },
      },
      {},
      ['Consent', 'Form send_to Maria', 'PATIENT: George'],
    ],
    [
      'to patients not their own name',
      {
        ...consent,
        type: null,
        caregiverAssociatePatient: '61',
        document: { associatePatient: 'Maria' },
      },
      { as: patient },
      ['Consent'],
    ],
  ])('name %s', (_, row, scene, expected) => {
    // The whole list is compared, so a line too many fails just as a missing one does.
    expect(textsOf(draw('documents', row, scene))).toEqual(expected);
  });

  // Documents that still wait show when they were created, signed ones when they were signed, and
  // archived ones no time at all.
  it.each([
    ['PENDING', '14 Nov'],
    ['SIGN_APPROVAL', '14 Nov'],
    ['SIGNED', '13 Sep'],
    ['ARCHIVE', ''],
  ])('in state %s have the time "%s"', (signatureStatus, time) => {
    expect(shortDateTime(draw('documents', { ...consent, signatureStatus }).time)).toBe(time);
  });

  it('offer the actions that are shown and permitted', () => {
    // A button needs `show`, and its permission if it names one. `cancel` fails on `show` alone,
    // whatever the privileges, while `archive` depends on 'archiveIt' being held.
    const swipeButtons = [
      RowActionButtons.resend,
      { ...RowActionButtons.cancel, show: false },
      { ...RowActionButtons.archive, permission: 'archiveIt' },
    ];
    const actions = (privileges: string[]) =>
      draw('documents', { swipeButtons }, { privileges }).actions.map(({ action }) => action);
    expect(actions([])).toEqual(['resend']);
    expect(actions(['archiveIt'])).toEqual(['resend', 'archive']);
  });
});

describe('forms that went out', () => {
  const { patient: toPatient, partner: toPartner } = AppConstants.roleId;
  // Ids decide who is looking: 34 is the nurse who sent the form, '61' the patient who received
  // it. The names all differ, so the expected text tells which field was read.
  const people = {
    fromId: 34,
    recipient_id: '61',
    fromName: 'Ann',
    patientDisplayName: 'Maria S.',
    patientFirstname: 'Maria',
    patientLastname: 'Santos',
    patientName: 'Santos, Maria',
    caregiver_displayname: 'Joan',
  };
  // Matches neither `fromId` nor `recipient_id`, and so stands for staff who only look on.
  const other = { ...nurse, userId: 35 };

  it.each<[string, object, object, string]>([
    ['the sender sees the patient', nurse, {}, 'Maria S.'],
    ['the recipient sees the sender', patient, {}, 'Ann'],
    ['others see the patient', other, {}, 'Santos, Maria'],
    ['others see who fills a staff form', other, { facing_new: 1 }, 'Ann'],
    ['a practitioner form has first and last name', nurse, { facing_new: '2' }, 'Maria Santos'],
    ['partners have their patient with them', nurse, { fgrp: toPartner }, 'Joan (Santos, Maria)'],
    ['the partner sees the sender', patient, { fgrp: toPartner }, 'Ann'],
  ])('are known by their people: %s', (_, as, own, expected) => {
    // Only the first line counts here, as it holds the people; later lines may change without
    // failing these cases.
    expect(textsOf(draw('pending-forms', { ...people, ...own }, { as }))[0]).toBe(expected);
  });

  // Patient and caregiver have different dates and numbers, so a mix-up shows. Both spellings of
  // the patient's birth date hold the same day, which keeps the cases independent of the one that
  // is read.
  const identity = {
    ...people,
    fgrp: toPatient,
    patientDob: '1950-03-07',
    patientDOB: '1950-03-07',
    IdentityValue: '44',
    caregiver_dob: '1960-01-02',
    caregiverIdentityValue: '55',
  };
  const workflow = { [ConfigKeys.defaultPatientsWorkflow]: 'alternateContact' };

  // In the "null" case the text 'null' counts as missing, so the caregiver's 55 takes the place of
  // 44, and the zero date removes the second DOB.
  it.each<[string, object, Scene, string]>([
    ['all', {}, {}, 'DOB: 03/07/1950 [MRN: 44] DOB: 01/02/1960'],
    ['without alternate contacts', {}, { config: workflow }, 'DOB: 03/07/1950 [MRN: 44]'],
    [
      '"null" is no number',
      { IdentityValue: 'null', caregiver_dob: '0000-00-00' },
      {},
      'DOB: 03/07/1950 [MRN: 55]',
    ],
    ['of partners the number only', { fgrp: toPartner }, {}, '[MRN: 44]'],
    ['nothing for patients', {}, { as: patient }, ''],
    ['nothing for others in staff forms', { staff_facing: 1 }, { as: other }, ''],
  ])('tell birth and number: %s', (_, own, scene, expected) => {
    const { lines } = draw('pending-forms', { ...identity, ...own }, scene);
    // A row without such a line gives an empty text, which is what the "nothing" cases expect.
    expect((lines.find(({ pieces }) => pieces)?.pieces ?? []).join(' ')).toBe(expected);
  });

  // With `recipient_id` 34 the nurse is on both sides of the form. The recipient's role is then
  // told, unless `staff_facing` is 2, which brings back the patient's.
  it.each<[string, object, object, string]>([
    ['sender', nurse, {}, 'patient role'],
    ['sender to self', nurse, { recipient_id: 34 }, 'recipient role'],
    [
      'sender to self, for a practitioner',
      nurse,
      { recipient_id: 34, staff_facing: 2 },
      'patient role',
    ],
    ['recipient', patient, {}, 'sender role'],
    ['others', other, {}, 'recipient role'],
    ['others, of a staff form', other, { staff_facing: 1 }, 'sender role'],
  ])('tell the role of the other side to the %s', (_, as, own, expected) => {
    const roles = {
      patienUser_role_name: 'patient role',
      recipient_role_name: 'recipient role',
      from_role_name: 'sender role',
    };
    const texts = textsOf(draw('pending-forms', { ...people, ...roles, ...own }, { as }));
    // All three role names end in "role", so this finds them among the other lines and also proves
    // that no second one is shown.
    expect(texts.filter((text) => text.endsWith('role'))).toEqual([expected]);
  });

  it('show entities of a name as characters, and nothing that runs', () => {
    const formName = 'R&amp;D <img src=x onerror=alert(1)>';
    const line = draw('pending-forms', { formName }).lines.at(-1);
    // The handler is gone but "&amp;" stays an entity, because a line with `isMarkup` is still to
    // be rendered as markup.
    expect(line).toMatchObject({ isMarkup: true, text: 'R&amp;D <img src="x">' });
  });

  it('of another organisation name it', () => {
    const row = { formName: 'Check', tenantId: 9, tenantName: 'Elm' };
    expect(textsOf(draw('pending-forms', row))).toEqual(['Check(Elm)']);
    // The nurse's tenant is the number 5, so the text '5' has to count as her own organisation.
    expect(textsOf(draw('pending-forms', { ...row, tenantId: '5' }))).toEqual(['Check']);
  });

  // The text '0' is truthy in JavaScript, so a bare truth test on the count would mark read forms
  // as unread.
  it.each([
    [1, true],
    ['1', true],
    [0, false],
    ['0', false],
    [undefined, false],
  ])('with the unread count %o are unread: %s', (unreadCount, expected) => {
    expect(draw('pending-forms', { unreadCount }).isUnread).toBe(expected);
  });

  // `staff_facing` 1 turns the sides round: the sender may then edit, and the recipient may not.
  it.each<[string, object, object, boolean]>([
    ['recipient', patient, {}, true],
    ['sender', nurse, {}, false],
    ['recipient of a staff form', patient, { staff_facing: 1 }, false],
    ['sender of a staff form', nurse, { staff_facing: 1 }, true],
  ])('can be edited by the %s', (_, as, own, expected) => {
    const row = { ...people, allowEdit: '1', ...own };
    expect(draw('pending-forms', row, { as }).isEditable).toBe(expected);
    // Without `allowEdit` neither side may edit, whatever the case above expects.
    expect(draw('pending-forms', { ...row, allowEdit: 0 }, { as }).isEditable).toBe(false);
  });
});

describe('drafts and forms on the phone', () => {
  const form = {
    formname: 'Vital signs',
    patientName: 'George',
    patientDOB: '1943-11-21',
    IdentityValue: 33,
    isFormDataExist: true,
    createdUser: 'Ann Lee',
    modified_firstname: 'Tom',
    modified_lastname: 'Okafor',
  };

  it('are known by their name, then by patient and authors', () => {
    // The setting is on for both lists, so the authors missing from offline forms are due to the
    // list and not to the setting.
    const config = { [ConfigKeys.enableCollaborateEdit]: '1' };
    const people = ['Vital signs', 'PATIENT: George', 'DOB: 11/21/1943 [MRN: 33]'];
    const authors = ['CREATED: Ann Lee', 'LAST_MODIFIED: Tom Okafor'];
    expect(textsOf(draw('draft-forms', form, { config }))).toEqual([...people, ...authors]);
    expect(textsOf(draw('offline-forms', form, { config }))).toEqual(people);
  });

  // The Sync button needs answers, a network and a known state. Losing the network takes away the
  // button but not the editing, whereas uploaded answers (`sync: 1`) turn it to "done" and lock
  // the form.
  it.each<[string, object, Scene, Partial<RowView>]>([
    ['filled', {}, {}, { sync: 'due', isEditable: true, hasChevron: false, isDisabled: false }],
    ['uploaded', { sync: 1 }, {}, { sync: 'done', isEditable: false, isDisabled: true }],
    ['submitted', { status: 'Submitted' }, {}, { sync: 'due', isDisabled: true }],
    [
      'empty',
      { isFormDataExist: false },
      {},
      { sync: undefined, isEditable: false, hasChevron: true },
    ],
    [
      'without a network',
      {},
      { isOnline: false },
      { sync: undefined, isEditable: true, hasChevron: true },
    ],
    [
      'while their state is asked',
      {},
      { statusLoading: true },
      { sync: undefined, isEditable: false },
    ],
  ])('can be synced, edited and opened: %s', (_, own, scene, expected) => {
    // Compares just the fields that a case names; the others are left open.
    expect(draw('offline-forms', { ...form, ...own }, scene)).toMatchObject(expected);
  });
});

it('tells who wrote a material and when it changed last', () => {
  const row = { materialName: 'Catheter care', fromName: 'Ann', createdOn: '2020-04-30' };
  // The zero date counts as unknown, so the day of creation is shown; below, a real `updatedOn`
  // goes before it.
  expect(textsOf(draw('materials', { ...row, updatedOn: '0000-00-00 00:00:00' }))).toEqual([
    'Catheter care',
    'BY\u00a0Ann',
    'ON\u00a030 Apr',
  ]);
  expect(textsOf(draw('materials', { ...row, updatedOn: '2020-11-02' })).at(-1)).toBe(
    'ON\u00a002 Nov',
  );
});

it('names no author as the patient of a form', () => {
  // Patient and author bear the same name here, which is what keeps the patient line out.
  const log = { formname: 'Mileage log', patientName: 'Nadia Rahman', createdUser: 'Nadia Rahman' };
  expect(textsOf(draw('draft-forms', log)).join()).not.toContain('PATIENT');
});

it('names the patient of a delivery to all but the patient', () => {
  const own = { courierTicketNumber: 'LF-1', courierStatus: 'Sent', messageText: 'Your bags' };
  const row = { ...own, firstname: 'Maria', mrn: 44 };
  // `branch` is not set and leaves no line, and the number 44 is drawn as text.
  expect(textsOf(draw('delivery', row))).toEqual(['LF-1', 'Sent', 'Your bags', 'Maria', '44']);
  expect(textsOf(draw('delivery', row, { as: patient }))).toEqual(['LF-1', 'Sent', 'Your bags']);
  // She is in the patient group too and gets no staff lines, but as she acts for several people
  // she is told whose delivery it is.
  expect(textsOf(draw('delivery', row, { as: motherOfTwo })).at(-1)).toBe('PATIENT: Maria');
});
