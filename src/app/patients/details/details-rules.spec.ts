/*
 * Checks the rules of the patient details page on plain records. One table runs `detailsButtons`
 * and `getDisplayMessage` on the same person and viewer, so what is offered and what is explained
 * are tested together; a second table follows `inviteTarget`, and the last block checks the labels
 * and texts from `detailsRows`. The cases spread a few base records and vary tenant, caregiver or
 * flags on top, so a case shows just the fact that matters.
 */
import type { PatientRecord } from '../search/patient-search.records';
import { detailsRows } from './details-rows';
import { ContactDetails, detailsButtons, getDisplayMessage, inviteTarget } from './details-rules';

/**
 * The tenant is the string '5' while the viewer below has the number 5, so these cases hold only
 * if ids are compared as text.
 */
const nora = {
  userid: '103',
  tenantid: '5',
  firstname: 'Nora',
  lastname: 'W',
  displayname: 'Nora W',
};
const enrolled: PatientRecord = { ...nora, user: 'Real' };
const virtual: PatientRecord = { ...nora, user: 'Virtual' };
const elsewhere = { tenantid: '6' };
/**
 * The status comes as a number or a string: for editing, 1 and '1' both count as active, 2
 * doesn't.
 */
const cared = (status: number | string) => ({ caregiver: [{ caregiver_status: status }] });
/**
 * It has `patientId` but no lower-case `userid`, which is what makes `isContact` take it for a
 * contact.
 */
const contact = {
  userId: 9,
  patientId: 103,
  firstname: 'Ben',
  lastname: 'W',
  status: '1',
} as ContactDetails;

const [contacts, caregivers] = ['alternateContact', 'caregiver'];

// A row holds who it is, the page, the workflow, the person, the expected button ids in order, and
// the message key without `MESSAGES.`, '' standing for no message.
it.each<[string, string, string, PatientRecord | ContactDetails, string[], string]>([
  ['a virtual patient', 'invite', contacts, virtual, ['invite-patient', 'invite-alternate'], ''],
  ['a virtual patient', 'invite', caregivers, virtual, ['invite-patient', 'invite-caregiver'], ''],
  ['an enrolled patient', 'invite', contacts, enrolled, ['invite-alternate'], ''],
  ['a relative', 'invite', contacts, { ...enrolled, isRelative: '1' }, [], ''],
  ['a caregiver', 'invite', caregivers, { ...enrolled, isCaregiver: true }, [], ''],
  [
    'one with a caregiver',
    'invite',
    caregivers,
    { ...virtual, ...cared(2) },
    [],
    'INVITE_PATIENT_CAREGIVER',
  ],
  [
    'one enrolled elsewhere',
    'invite',
    contacts,
    { ...enrolled, ...elsewhere },
    ['invite-patient'],
    '',
  ],
  [
    'a caregiver elsewhere',
    'invite',
    contacts,
    { ...enrolled, ...elsewhere, isCaregiver: 1 },
    [],
    '',
  ],
  [
    'a virtual one elsewhere',
    'invite',
    caregivers,
    { ...virtual, ...elsewhere, ...cared(1) },
    [],
    'INVITE_OTHER_BRANCH_PATIENT',
  ],
  ['a virtual patient', 'add', caregivers, virtual, ['edit'], ''],
  ['an enrolled patient', 'add', caregivers, enrolled, [], ''],
  ['an enrolled patient', 'add', contacts, enrolled, ['edit'], ''],
  ['a related one', 'add', caregivers, { ...virtual, relation_type_id: 1 }, [], ''],
  ['a caregiver', 'add', caregivers, { ...virtual, isCaregiver: true }, [], 'EDIT_CAREGIVER'],
  [
    'one with a caregiver',
    'add',
    caregivers,
    { ...virtual, ...cared('1') },
    [],
    'EDIT_PATIENT_ASSOCIATED_WITH_CAREGIVER',
  ],
  ['one with a former caregiver', 'add', caregivers, { ...virtual, ...cared(2) }, [], ''],
  [
    'one enrolled elsewhere',
    'add',
    contacts,
    { ...enrolled, ...elsewhere },
    [],
    'EDIT_OTHER_BRANCH_PATIENT',
  ],
  [
    'a virtual one elsewhere',
    'add',
    contacts,
    { ...virtual, ...elsewhere, ...cared(1) },
    [],
    'EDIT_OTHER_BRANCH_VIRTUAL_PATIENT',
  ],
  ['a contact', 'Alternate Contact', contacts, contact, ['edit-alternate'], ''],
])(
  'decides what %s is offered on the page "%s" in the workflow "%s"',
  (_, userPage, workflow, person, ids, message) => {
    const viewer = { userPage, workflow, tenantId: 5 };
    expect(detailsButtons(person, viewer).map(({ id }) => id)).toEqual(ids);
    expect(getDisplayMessage(person, viewer)).toBe(message && `MESSAGES.${message}`);
  },
);

// One active contact is enough: '2' and 1 lead to the list, '2' and '0' to the form. The kinds
// `virtualpatient` and `patient` skip the list even with an active contact.
it.each([
  ['virtualpatient', ['1'], { path: '/user/add', type: 'patient' }],
  ['patient', ['1'], { path: '/user/invite', type: 'patient' }],
  ['caregiver', ['2', 1], 'contacts'],
  ['caregiver', ['2', '0'], { path: '/user/invite', type: 'caregiver' }],
])('leads "%s" with contacts in the states %j to %j', (kind, statuses, target) => {
  const alternateContacts = statuses.map((status) => ({ status }));
  expect(inviteTarget({ ...virtual, alternateContacts }, kind)).toEqual(target);
});

describe('the rows', () => {
  const rowsOf = (person: PatientRecord | ContactDetails) =>
    Object.fromEntries(
      detailsRows(person, true, (key) => key).map(({ label, value }) => [
        label.replace('LABELS.', ''),
        value,
      ]),
    );

  it('show a birth date as it is written, and times in the zone of the device', () => {
    // Built from local parts, month 2 being March, so 2:05 PM is right in whatever zone the test
    // runs. The birth date is midnight UTC: converted to a zone west of it, it would read Dec 31,
    // 1959.
    const signedIn = new Date(2026, 2, 7, 14, 5).getTime() / 1000;
    const times = { dob: '1960-01-01T00:00:00Z', last_login: String(signedIn) };
    expect(rowsOf({ ...enrolled, ...times, status: 1 })).toMatchObject({
      DOB: 'Jan 1, 1960',
      LAST_LOGIN: 'Mar 7, 2026 2:05 PM',
      STATUS: 'Active',
    });
  });

  it('stay empty for what is missing', () => {
    expect(rowsOf({ ...enrolled, dob: null, country_code: '+1' })).toMatchObject({
      DOB: '',
      MOBILE: '',
      CREATED_ON: '',
      STATUS: '',
      LAST_LOGIN: 'LABELS.NOT_LOGGED_IN',
    });
    // A contact gets an empty text here, not the `NOT_LOGGED_IN` one of a patient.
    expect(rowsOf(contact)).toMatchObject({ CREATED_ON: '', LAST_LOGIN: '', STATUS: 'Active' });
  });

  it.each([
    ['a virtual patient', virtual, ['EMAIL']],
    ['a caregiver', { ...enrolled, isCaregiver: true }, ['DOB', 'MRN']],
    ['a relative', { ...enrolled, isRelative: true }, ['DOB']],
    ['a contact', contact, ['EMAIL', 'DOB', 'MRN', 'SOURCE', 'SITE']],
  ])('leave out what %s has not', (_, person, labels) => {
    // Starts from the enrolled patient's labels in row order, so the expected labels have to be
    // listed in that order.
    expect(Object.keys(rowsOf(enrolled)).filter((label) => !(label in rowsOf(person)))).toEqual(
      labels,
    );
  });
});
