/*
 * Pins the rules that take a picked form to its recipients: which way it goes, what the chooser
 * lists and offers, which steps precede a send, what the payload holds, how names are written and
 * how ticks are kept. Most tests are tables of input and expected outcome, and the code under test
 * is called or constructed directly, without a TestBed. The selection tests share their people,
 * but each makes its own selection, so no tick carries over.
 */
import { formNameMarkup, formWithPatient } from '../form-name';
import { pickOutcome } from './form-pick';
import { OrderByPipe } from './order-by-pipe';
import { type ChooserRequest, chooserMode } from './recipients/chooser-request';
import { tagEntry, userEntry } from './recipients/recipient-entries';
import { RecipientSelection } from './recipients/recipient-selection';
import { sendFormPayload, sendSteps } from './recipients/send-plan';

// A staff form from the offline tab is downloaded at once when it needs no patient. When it needs
// one, the chooser comes first, and the download follows only with the patient at hand.
it.each([
  // Facing, needs a patient, from the offline tab, patient chosen first
  ['false', 'false', false, false, 'chooserWithPatient'],
  ['true', 'true', true, false, 'chooserWithPatient'],
  ['true', 'false', false, false, 'viewer'],
  ['true', 'false', true, false, 'download'],
  ['practitioner', 'true', false, false, 'chooserWithPatient'],
  ['practitioner', 'false', false, false, 'chooserWithoutPatient'],
  ['practitioner', 'true', false, true, 'viewer'],
  ['true', 'true', true, true, 'download'],
])('a picked form (%s, %s, %s, %s) leads to %s', (...given) => {
  const [stafFacing, patientAssociation, isOffline, hasPatient, outcome] = given;
  expect(pickOutcome({ stafFacing, patientAssociation }, { isOffline, hasPatient })).toBe(outcome);
});

// Among the patient-facing rows, the form with staffFill 'true' offers next where the other one
// offers send.
it.each<[ChooserRequest, boolean, string | undefined]>([
  [{ drivenBy: 'patient' }, true, undefined],
  [{ formFacing: 'staff', formType: 'offline-forms' }, true, 'download'],
  [{ formFacing: 'patient', associatedPatient: true }, false, 'send'],
  [{ formFacing: 'patient', form: { id: 1, name: '', staffFill: 'true' } }, false, 'next'],
  [{ formFacing: 'practitioner', associatedPatient: true }, true, undefined],
  [{ formFacing: 'practitioner', associatedPatient: false }, false, 'next'],
])('the chooser for %j lists patients: %s, and offers %s', (request, listsPatients, action) => {
  expect(chooserMode(request)).toMatchObject({ listsPatients, action });
});

// The lone 'tag-601' takes the same steps as two practitioners, because a group counts as several
// recipients. '151--61' is a contact and a patient joined in one id, and so a single recipient.
// The practitioner row with SFTP on shows that the facing wins over that setting.
it.each([
  // Facing, ids, staff fill, SFTP
  ['patient', ['61'], true, false, 'staffFill'],
  ['patient', ['61'], true, true, 'confirmSingle staffFill'],
  ['patient', ['151--61'], false, false, 'checkIntegration confirmSingle send'],
  ['patient', ['61'], false, true, 'confirmSingle confirmSingle send'],
  ['patient', ['61', '62'], false, false, 'confirmMultiple send'],
  ['patient', ['tag-601'], true, false, 'confirmUnfilled send'],
  ['practitioner', ['42'], true, true, 'staffFill'],
  ['practitioner', ['42'], false, false, 'confirmSingle send'],
  ['practitioner', ['41', '42'], true, false, 'confirmUnfilled send'],
] as const)('a send (%s, %j, %s, %s) takes: %s', (facing, ids, isStaffFill, usesSftp, steps) => {
  expect(sendSteps({ facing, ids, isStaffFill, usesSftp }).join(' ')).toBe(steps);
});

it('keeps groups apart from people in the payload', () => {
  // Only the keys listed in each expectation are compared, so the generated formUniqueId needs no
  // fixed value.
  const payload = (ids: string[]) =>
    sendFormPayload({ formId: 5, facing: 'patient', ids, userSiteIds: [7], sendsLinks: false });
  expect(payload(['tag-1', 'tag-2'])).toMatchObject({
    recipients: [],
    tagRecipients: '1,2',
    formSendingSource: 'Desktop-patient-MultipleUser',
  });
  expect(payload(['151--61'])).toMatchObject({
    recipients: ['151--61'],
    applessMode: '',
    formSendingSource: 'Desktop-patient-SingleUser',
  });
});

// The expected markup is escaped exactly once: an entity that is already there stays as it is, a
// bare ampersand becomes one, and tags drop out while their text remains.
it.each([
  ['Care &amp; rest', 'Care &amp; rest'],
  ['Patient&#39;s <b>log</b>', 'Patient&#39;s log'],
  ['Q & A', 'Q &amp; A'],
])('names the form "%s" in a message as %s', (name, markup) => {
  expect(formNameMarkup(name)).toBe(markup);
});

// A patient's name is not repeated when the display name already contains it, and the text 'null'
// counts as no name.
it.each([
  ['Maria Santos', 'Maria Santos', 'Review – Maria Santos'],
  ['Wei Chen', 'Max Chen (Wei Chen)', 'Review – Max Chen (Wei Chen)'],
  ['Helen Strand', 'Maria Santos', 'Review – Helen Strand – Maria Santos'],
  ['Helen Strand', '', 'Review – Helen Strand'],
  ['null', '', 'Review'],
])('asks about the form of %s for "%s" as %s', (patientName, patientDisplayName, name) => {
  expect(formWithPatient({ formName: 'Review', patientName, patientDisplayName })).toBe(name);
});

// A sort by character code would give 'A,C,b', with capitals first. The empty order has to return
// the rows as they came, 'b,C,A'.
it('sorts forms whatever their case, and not at all without an order', () => {
  const forms = [{ name: 'b' }, { name: 'C' }, { name: 'A' }];
  const names = (order: 'asc' | 'desc' | '') =>
    new OrderByPipe().transform(forms, order, 'name').map(({ name }) => name);
  expect([names('asc'), names('desc'), names('')].map(String)).toEqual(['A,b,C', 'C,b,A', 'b,C,A']);
});

describe('the selection', () => {
  // String stands in for the translation and returns the key itself, so no texts have to be
  // loaded.
  const context = { texts: { translate: String }, canGetForm: () => true, showsSite: false };
  const contact = { userId: 151, contactId: 151, patientId: 61, displayName: 'Elena' };
  const person = (id: number, fields = {}) =>
    userEntry({ userId: id, userid: id, displayname: `P${id}`, roleId: 3, ...fields }, context);
  const maria = person(61, { alternateContacts: [contact] });
  const [elena] = maria.contacts;
  // The caregiver's id joins both numbers, giving '71--62'.
  const caregiver = person(71, { role: 'Caregiver', caregiver_userid: 62 });

  it('lists the ticked rows in their order, then those that a search has hidden', () => {
    const selection = new RecipientSelection();
    const group = tagEntry({ id: 601 }, context);
    selection.toggle(caregiver);
    selection.toggle(maria, elena);
    selection.toggle(maria);
    selection.toggle(group);
    // Rows passed in lead the list in their own order, here the group and patient 61. The others
    // follow in the order of ticking: '71--62' was ticked before '151--61'. A contact belongs to
    // these others even when the patient's row is passed in.
    const ids = () => selection.sendList([group, maria]).map(({ id }) => id);
    expect(ids()).toEqual(['tag-601', '61', '71--62', '151--61']);

    // Toggling the contact again removes '151--61' alone; the tick of patient 61 stays.
    selection.toggle(maria, elena);
    expect(ids()).toEqual(['tag-601', '61', '71--62']);
    selection.clearAll();
    expect([ids(), selection.chips()]).toEqual([[], []]);
  });

  // Both rows have user id 71 and differ only in the patient, so a tick kept by user id alone
  // would mark the two of them.
  it('ticks a caregiver for one patient alone, and not the patient', () => {
    const [forMaria, forGeorge] = [61, 62].map((id) =>
      person(71, { role: 'Caregiver', caregiver_userid: id }),
    );
    const selection = new RecipientSelection();
    selection.toggle(forGeorge);
    const rows = [maria, forMaria, person(62), forGeorge];
    expect(rows.filter(({ id }) => selection.isTicked(id))).toEqual([forGeorge]);
  });

  // Admissions are kept under the full id, so '151--61' and '61' hold different ones although both
  // concern patient 61.
  it('keeps the admission of a contact and that of the patient apart', () => {
    const selection = new RecipientSelection();
    selection.toggle(maria, elena);
    selection.toggle(maria);
    selection.setAdmission('151--61', { admissionId: 'a' });
    selection.setAdmission('61', { admissionId: 'b' });
    expect(selection.sendList([])).toMatchObject([
      { id: '151--61', contact: elena, admission: { admissionId: 'a' } },
      { id: '61', admission: { admissionId: 'b' } },
    ]);
  });
});
