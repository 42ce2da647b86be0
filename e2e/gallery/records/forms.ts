/*
 * Builds sample rows of forms: sent ones, drafts, forms kept on the phone and a list of 5000.
 * `sentForm` supplies a full row and lays the caller's fields over it, so a record names only what
 * differs; the forms on the phone have a smaller base of their own. Times are reckoned back from
 * `now`, which is read once when the module loads.
 */
import { RowActionButtons } from '../../../src/app/shared-ui/row-actions/row-action-buttons';

/** In seconds. All times of the records count from it. */
export const now = Math.floor(Date.now() / 1000);
/**
 * In seconds like `now`, so `now - day` is this time yesterday.
 */
const day = 86_400;

/** A form that Ann Lee (34) sent to a patient, as the pages hand it to their lists. */
function sentForm(own: object) {
  // `own` is spread last so that its fields win. Keys match by case: the drafts bring `formname`,
  // which stands beside `formName` and does not replace it. Each row gets copies of its buttons,
  // so changing one leaves the other rows and RowActionButtons alone.
  return {
    id: 1,
    formId: 501,
    formName: 'Weekly symptom check',
    displayLabel: 'Weekly symptom check',
    fromId: 34,
    fromName: 'Ann Lee',
    recipient_id: 61,
    fgrp: 3,
    facing_new: 0,
    staff_facing: 0,
    unreadCount: 0,
    isRead: true,
    patientDisplayName: 'Maria Santos',
    patientName: 'Maria Santos',
    patientDOB: '1950-03-07',
    patientDob: '1950-03-07',
    IdentityValue: '4410-22',
    patienUser_role_name: 'Patient',
    from_role_name: 'Nurse',
    recipient_role_name: 'Patient',
    siteName: 'Northgate Infusion Center',
    time: now - day,
    swipeButtons: [{ ...RowActionButtons.reminder }, { ...RowActionButtons.archive }],
    ...own,
  };
}

/**
 * `formName` and `displayLabel` are separate fields, so a record that renames its form must give
 * both. The second name holds the entity `&amp;`, which shows as written wherever it is printed as
 * plain text. `show: false` in the last record touches only that row's copy of the button.
 */
export const sentForms = [
  sentForm({ id: 1, unreadCount: 1, isRead: false, time: now - 60 }),
  sentForm({
    id: 2,
    formName: 'Consent &amp; release',
    displayLabel: 'Consent &amp; release',
    fromId: 36,
    fromName: 'Ruth Varga',
    recipient_id: 34,
    staff_facing: 0,
    allowEdit: 1,
    message: 'Please look at question 4 before Friday.',
  }),
  sentForm({
    id: 3,
    formName:
      'Assessment of the catheter site, the surrounding skin and the dressing after a change',
    displayLabel: 'Assessment of the catheter site and the dressing',
    patientDisplayName: 'Maximiliana Wolfeschlegelsteinhausenbergerdorff-Featherstonehaugh',
    unreadCount: 1,
    isRead: false,
    siteName: 'Center for Outpatient Parenteral Antimicrobial Therapy at Eastgate',
  }),
  sentForm({
    id: 4,
    formName: 'Supply count',
    displayLabel: 'Supply count',
    fgrp: 20,
    recipient_id: 81,
    caregiver_displayname: 'Nadia Rahman',
    swipeButtons: [{ ...RowActionButtons.archive, show: false }],
  }),
];

/** Begun and not yet sent, by one or by several people. */
export const drafts = [
  { id: 1, formname: 'Home safety checklist', modified_firstname: 'Ann', modified_lastname: 'Lee' },
  {
    id: 2,
    formname: 'Intake &amp; history',
    modified_firstname: 'Ruth',
    modified_lastname: 'Varga',
  },
].map((own) =>
  sentForm({
    createdUser: 'Ann Lee',
    allowEdit: 1,
    recipient_id: 34,
    swipeButtons: [{ ...RowActionButtons.cancelDraft }],
    ...own,
  }),
);

/** Forms on the phone: not uploaded, uploaded, submitted, and one that is still empty. */
export const offlineForms = [
  { id: 1, sync: false, isFormDataExist: true, status: 'Draft', formname: 'Home safety checklist' },
  { id: 2, sync: true, isFormDataExist: true, status: 'Synced', draftuniqueID: 2002 },
  { id: 3, sync: true, isFormDataExist: true, status: 'Submitted', draftuniqueID: 2004 },
  { id: 4, sync: false, isFormDataExist: false, status: 'ACTIVE', formname: 'Supply count' },
].map((own) => ({
  formId: 600 + own.id,
  offlineFormId: own.id,
  tenantId: 5,
  formname: 'Vital signs',
  patientName: 'George Whitlock',
  patientDOB: '1943-11-21',
  IdentityValue: '3307-18',
  siteName: 'Eastgate',
  time: now - day * own.id,
  swipeButtons: [{ ...RowActionButtons.delete }],
  ...own,
}));

/**
 * Five names against four forms: since 5 and 4 share no factor, a pair of name and form comes back
 * only after 20 rows.
 */
const names = ['Maria Santos', 'George Whitlock', 'Ines Moreau', 'Walter Hale', 'Joan Whitlock'];
const forms = ['Weekly symptom check', 'Supply count', 'Home safety checklist', 'Vital signs'];

/**
 * The row at index 4 has id 5 and formId 10004, is called "Weekly symptom check 5" and lies four
 * hours back; as 4 % 3 is 1, it is read. `unreadCount` and `isRead` use the same test and must
 * stay in step, which makes every third row unread, beginning with the first. Times fall by an
 * hour from row to row, so the list runs from newest to oldest, over some 208 days.
 */
export const manyForms = Array.from({ length: 5000 }, (_, index) =>
  sentForm({
    id: index + 1,
    formId: 10_000 + index,
    formName: `${forms[index % forms.length]} ${index + 1}`,
    displayLabel: `${forms[index % forms.length]} ${index + 1}`,
    patientDisplayName: names[index % names.length],
    unreadCount: index % 3 === 0 ? 1 : 0,
    isRead: index % 3 !== 0,
    time: now - index * 3600,
  }),
);
