/*
 * Pins down the page's rules with tables of worked cases: document names, sources on offer, the
 * step before a source, what is still lacking, whose chart is meant, and how people are described.
 * The functions are called directly with plain values, without Angular's test bed. Where a rule
 * depends on the request type, typeWith turns a few letters into the three people flags.
 */
import { fillNameFormat } from '../../core/documents/name-format';
import { checkDisplayText } from './display-name';
import { checkHarbrookValidations } from './partner-request';
import { chartOwner, validationForRecipients } from './person-rules';
import { contactText, createdPatientText, foundPatientText } from './person-texts';
import { sourceOptions, stepBeforeSource, type PeopleFlags } from './source-rules';

/** R: a recipient, A: delegated staff, P: an associated patient. */
function typeWith(letters: string): PeopleFlags {
  return {
    allowRecipientRoles: letters.includes('R'),
    allowAssociateRoles: letters.includes('A'),
    allowAssociatePatient: letters.includes('P'),
  };
}

describe('the name of a document', () => {
  // Everything up to and including the first "Create & Send" goes, but a second one stays. "Snap &
  // Send" is cut out alone, which leaves two spaces, and stacked extensions both go.
  it.each([
    ['Create & Send a, Create & Send b', ' a, Create & Send b'],
    ['Estimate Create & Send visit', ' visit'],
    ['Pre-signed Snap & Send visit', 'Pre-signed  visit'],
    ['Presigned order.docx.pdf', ' order'],
  ])('"%s" is shown as "%s"', (name, shown) => {
    expect(checkDisplayText(name, ['doc', 'pdf', 'docx'])).toBe(shown);
  });

  it('takes values as plain text, each once', () => {
    // In a string replacement "$&" would insert the match itself. The "{date}" inside the document
    // name must survive as well, which is why the second placeholder is the one filled.
    const values = { documentName: '$& {date}', date: 'today' };
    expect(fillNameFormat('{documentName}/{date}/{date}/{x}', values)).toBe(
      '$& {date}/today/{date}/{x}',
    );
  });
});

it.each([
  ['web', false, 'camera gallery filing'],
  ['android', true, 'camera scan gallery document-folder'],
  ['ios', false, 'camera scan gallery icloud filing'],
] as const)('offers the sources of %s (document management: %s)', (device, isManaged, ids) => {
  const offered = sourceOptions(device, isManaged).map(({ id }) => id.replace('action-', ''));
  expect(offered.join(' ')).toBe(ids);
});

// The number of sites matters only to a type that asks for nobody: one site needs no step, two ask
// for a recipient.
it.each([
  ['RA', true, 2, { chooser: 'recipient' }],
  ['R', true, 1, { chooser: 'recipient' }],
  ['A', true, 2, { chooser: 'associate' }],
  ['RP', true, 2, { locksRecipient: true }],
  ['P', true, 2, {}],
  ['', true, 1, {}],
  ['', true, 2, { chooser: 'recipient' }],
  ['R', false, 2, {}],
])('before the source of a type "%s" (multi-site: %s, %i sites)', (letters, multi, sites, step) => {
  expect(stepBeforeSource(typeWith(letters), multi, sites)).toEqual(step);
});

/**
 * The role makes the difference below: as recipient, role 3 needs an admission and owns a chart,
 * role 2 does neither.
 */
const patient = { id: 61, role: 3 };
const doctor = { id: 42, role: 2 };

// The rows fix the order in which gaps are reported: name, delegated staff, patient, admission,
// recipient.
it.each([
  ['RPA', {}, '', 'DOCUMENT'],
  ['RPA', {}, 'Consent', 'DELEGATED_USER'],
  ['RP', {}, 'Consent', 'PATIENTS'],
  ['RP', { patient }, 'Consent', 'ADMISSION'],
  ['RP', { patient, patientAdmissionId: 'a' }, 'Consent', 'RECIPIENTS'],
  ['R', { recipient: patient }, 'Consent', 'ADMISSION'],
  ['R', { recipient: doctor }, 'Consent', undefined],
])('a type "%s" with %j and the name "%s" lacks: %s', (letters, people, name, lack) => {
  expect(validationForRecipients(typeWith(letters), people, name, true)).toBe(
    lack && `VALIDATION_MESSAGES.MANDATORY_${lack}`,
  );
});

// An associated patient outranks the recipient, and a careGiver's id outranks that of the
// recipient who carries it.
it.each([
  [{ recipient: doctor }, undefined],
  [{ recipient: patient }, 61],
  [{ recipient: { ...patient, careGiver: { id: 71 } } }, 71],
  [{ recipient: patient, patient: { userid: 62 } }, 62],
])('with %j the chart is that of %s', (people, id) => {
  expect(chartOwner(people)?.userid).toBe(id);
});

// A missing status counts as virtual, the string 'true' as enrolled, and a missing record number
// drops the whole bracket.
it('tells chosen people apart by birth date, number and status', () => {
  const born = '1950-03-07';
  const contact = { id: 1, displayName: 'Ana', relation: 'Daughter', password: false };
  expect(
    contactText(
      { ...contact, patientDisplayName: 'Maria', patientDob: born, patientMrn: '7' },
      'MRN',
    ),
  ).toBe('Maria (Ana - Daughter) - 03/07/1950 [MRN: 7] (Virtual)');
  expect(createdPatientText('Maria', { dob: born, mrn: '7' }, 'MRN', 'Eastgate')).toBe(
    'Maria - 03/07/1950 [MRN: 7] (Virtual) - Eastgate',
  );
  expect(foundPatientText({ displayname: 'Maria', dob: born, passwordStatus: 'true' }, 'MRN')).toBe(
    'Maria - 03/07/1950 (Enrolled)',
  );
});

const fileDetails = { name: 'Order.pdf' };

// An id of 0 counts as given. An empty text is still a problem, as only undefined lets the launch
// through.
it.each([
  ['RA', { recipients: { id: 0 }, associate: { id: 0 }, fileDetails }, undefined],
  ['R', { patientMrn: 'NG-1', fileDetails }, 'Recipient details not Given'],
  ['P', { recipients: { id: 0 }, fileDetails }, 'Associate Pateint details not Given'],
  ['', { fileDetails }, ''],
  ['P', { patientGuid: 'g' }, 'File details are missing'],
])("a partner's launch of a type '%s' with %j", (letters, launch, problem) => {
  expect(checkHarbrookValidations(typeWith(letters), launch)).toBe(problem);
});
