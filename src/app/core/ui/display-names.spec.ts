/*
 * Checks the exact lines, blanks included, by which patients, recipients and contacts are named.
 * The functions get their translations as a parameter, so plain calls with a small stub are enough
 * and no TestBed is needed.
 */
import {
  getAlternateContactDisplayName,
  generateLabel,
  getAssociateContactDisplayname,
  getPatientDisplayName,
} from './display-names';

/**
 * Gives the key back without its group: 'GENERAL.MRN' becomes 'MRN'.
 */
const texts = { translate: (key?: string | null) => `${key}`.replace('GENERAL.', '') };
const caregiver = { displayname: 'A', caregiver_displayname: 'B' };

// The two blanks at the end of the first rows are the separators of a missing date and number.
// Caregiver dates and numbers count in a patient row only with a `caregiver_userid`. The role
// comes as 3 or '3', and role 2 shows no date of birth.
it.each([
  ['patient', caregiver, undefined, 'B (A)  '],
  ['patient', caregiver, 'Patient(Caregiver)', 'A (B)  '],
  [
    'patient',
    { displayname: 'A', dob: '1980-03-09', IdentityValue: '7' },
    undefined,
    'A - 03/09/1980 [MRN: 7]',
  ],
  [
    'patient',
    {
      ...caregiver,
      dob: '2015-01-02',
      IdentityValue: '7',
      caregiver_userid: 4,
      caregiver_dob: '1980-03-09',
      caregiverIdentityValue: '8',
    },
    undefined,
    'B (A) - 03/09/1980 [MRN: 8]',
  ],
  [
    'recipient',
    { displayName: 'A', dateOfBirth: '1980-03-09', role: 3 },
    undefined,
    'A - 03/09/1980',
  ],
  ['recipient', { displayName: 'A', dateOfBirth: '1980-03-09', role: 2 }, undefined, 'A'],
  [
    'recipient',
    {
      displayName: 'A',
      role: '3',
      careGiver: { displayName: 'B', dob: '1980-03-09' },
      patientIdentity: { IdentityValue: 7 },
    },
    undefined,
    'B (A) - 03/09/1980 [MRN: 7]',
  ],
  ['staff', { displayName: 'A' }, undefined, undefined],
])('names a %s row %j in the format %s', (kind, row, format, expected) => {
  expect(getPatientDisplayName(texts, row, kind, format)).toBe(expected);
});

const contact = { roleName: 'Alternate Contact', patientDisplayName: 'Pat', displayName: 'Al' };

it.each([
  [{ ...contact, relation: 'Son' }, true, 'Pat (Al, Son)'],
  [contact, true, 'Pat (Al)'],
  [{ roleName: 'Patient', firstName: 'Pat', lastName: 'Lee' }, false, 'Pat Lee (Patient)'],
  [{ roleName: 'Nurse', displayName: 'Nan' }, true, undefined],
])('names the contact %j', (row, hasDisplayName, expected) => {
  expect(getAssociateContactDisplayname(row, hasDisplayName)).toBe(expected);
});

it('leaves out what an alternate contact lacks', () => {
  // Without a relation or date of birth no double blank is left.
  expect(getAlternateContactDisplayName(texts, { ...contact, patientMrn: 7 })).toBe(
    'Pat (Al) [MRN: 7]',
  );
  expect(getAlternateContactDisplayName(texts, { displayName: 'Al', relation: 'Son' })).toBe(
    '(Al - Son)',
  );
});

it('labels a patient of the chat room', () => {
  // A name that looks like a placeholder must stay as it is. The text '0' means not enrolled,
  // though a non-empty string is truthy.
  expect(generateLabel(texts, { displayname: 'Pat {dob}', passwordStatus: '0' })).toBe(
    'Pat {dob}   (VIRTUAL) ',
  );
  const known = { displayname: 'Pat', dob: '1950-03-09', IdentityValue: 7, sitename: 'North' };
  expect(generateLabel(texts, { ...known, passwordStatus: 'true' })).toBe(
    'Pat 03/09/1950 MRN: [7] (ENROLLED) - North',
  );
});
