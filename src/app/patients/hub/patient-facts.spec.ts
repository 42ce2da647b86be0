/*
 * Checks how a patient becomes rows: which e-mail counts, when outside values win over the
 * patient's own, how days are read and which rows the settings switch on. `rowsOf` fills in
 * default settings and keys the values by label, so a case needs only a patient, a label and the
 * expected text.
 */
import { PatientActivityDetails } from '../shared/patient-record';
import { DemographicSettings, cleanEmail, demographicFacts } from './patient-facts';

type Patient = Partial<PatientActivityDetails>;

const texts: Record<string, string> = {
  'GENERAL.VIRTUAL_USER': 'Virtual user',
  'GENERAL.ACTIVE': 'Active',
};

/**
 * Outside demographics are on by default. A row that the settings hide is missing from the result,
 * so it reads as undefined and not as an empty string.
 */
function rowsOf(patient: Patient, settings: Partial<DemographicSettings> = {}) {
  const facts = demographicFacts(patient, {
    isExternal: true,
    isMultiPartMRNEnabled: false,
    // A key without an entry translates to itself, so `texts` holds only what the status rule
    // needs.
    translate: (key) => texts[key] ?? key,
    ...settings,
  });
  return Object.fromEntries(facts.map(({ label, value }) => [label.replace('LABELS.', ''), value]));
}

describe("a patient's demographics", () => {
  const emails = [{ value: 'own@mail.test' }];

  // An outside record decides alone, even an empty one. The search for "unknown" respects case, so
  // a capital U passes.
  it.each<[Patient, string]>([
    [{ emails }, 'own@mail.test'],
    [{ emails, externalInfo: [{ patientEmail: 'outside@mail.test' }] }, 'outside@mail.test'],
    [{ emails, externalInfo: [{}] }, ''],
    [{ externalInfo: [{ patientEmail: 'unknown61@mail.test' }] }, ''],
    [{ emails: [{ value: 'Unknown@mail.test' }] }, 'Unknown@mail.test'],
    [{ emails: [{ value: 'no address' }] }, ''],
    [{ emails: null, externalInfo: null }, ''],
  ])('cleans the e-mail of %j', (patient, email) => {
    expect(cleanEmail(patient)).toBe(email);
  });

  // Midnight on 1 January at +09:00 is still 31 December in UTC, yet the birthday stays. The start
  // of care does move: 22:00 on 1 March at -05:00 is 03:00 UTC on 2 March.
  it.each<[string, Patient, string]>([
    ['CELL_PHONE', { mobile: '1', externalInfo: [{ mobile: '2' }] }, '2'],
    ['CELL_PHONE', { mobile: '1', externalInfo: [{ mobile: '' }] }, '1'],
    ['STATUS', { status: 'Virtual user' }, 'Active'],
    ['STATUS', { status: 'Virtual user', externalInfo: [{}] }, 'Virtual user'],
    ['STATUS', { status: 'Pending', externalInfo: [] }, 'Pending'],
    ['DATE_OF_BIRTH', { dateOfBirth: '1950-01-01T00:00:00+09:00' }, '01/01/1950'],
    ['DATE_OF_BIRTH', { dateOfBirth: null }, ''],
    [
      'START_OF_CARE',
      { externalInfo: [{ patientRefStartDate: '2025-03-01T22:00:00-05:00' }] },
      '03/02/2025',
    ],
    ['START_OF_CARE', { externalInfo: [{ patientRefStartDate: '2025-03-01' }] }, '03/01/2025'],
    ['START_OF_CARE', { externalInfo: [{ patientRefStartDate: 'soon' }] }, ''],
  ])('shows %s of %j', (label, patient, value) => {
    expect(rowsOf(patient)[label]).toBe(value);
  });

  it("shows the rows that the clinic's settings ask for", () => {
    const own = rowsOf({ gender: 'F' }, { isExternal: false, isMultiPartMRNEnabled: true });
    const external = rowsOf({});
    const only = (one: object, other: object) => Object.keys(one).filter((key) => !(key in other));
    expect(only(own, external)).toEqual(['GENDER', 'COMMENTS', 'EXTERNAL_USER_IDENTIFIER']);
    expect(only(external, own).join(' ')).toBe(
      'START_OF_CARE WORK_PHONE HOME_PHONE STREET_ADDRESS CITY SITE_TEAM_COMPANY STATE ZIP',
    );
  });
});
