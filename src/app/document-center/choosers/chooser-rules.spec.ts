/*
 * Pins down the rules by which the choosers decide where files are looked up and how people are
 * listed. The filing rules are checked as tables of input and expected result: how to ask for a
 * folder, whose site it belongs to and what a mapping refers to. The line tests feed a small list
 * of people through `personLines` and compare text, contact index and state.
 */
import type { ListedPerson } from './chooser.records';
import { filingMode, isPatientRow, mappingReference, siteOfChoice } from './filing-rules';
import { filingRecipientText, personLines } from './person-lines';

/**
 * Strips the `GENERAL.` prefix, so the expected lines can hold bare keys such as `ENROLLED`; a
 * missing key gives an empty text.
 */
const texts = { translate: (key?: string | null) => key?.replace('GENERAL.', '') ?? '' };

// The first column is searched for words that switch the flags on. The first row sets two, and the
// patient wins; without multi-site even a patient type asks as `tenant`.
it.each([
  ['patient recipient', true, 2, 'patient'],
  ['recipient staff', true, 1, 'recipient'],
  ['staff', true, 2, 'associate'],
  ['', true, 1, 'ownSite'],
  ['', true, 2, 'site'],
  ['patient', false, 2, 'tenant'],
])('a type with "%s", multi-site %s and %i sites asks as "%s"', (people, isMulti, sites, mode) => {
  const type = {
    allowAssociatePatient: people.includes('patient'),
    allowRecipientRoles: people.includes('recipient'),
    allowAssociateRoles: people.includes('staff'),
  };
  expect(filingMode(type, isMulti, sites)).toBe(mode);
});

// The rows fix an order of precedence: a user's only site beats the person's, and so does the
// admission's. Of `7,12` the first counts, and a site of `0` is no site, so the chosen 9 is taken.
it.each([
  ["the user's only site", { mySites: [12], person: { siteId: 7 } }, 12],
  ["the person's site", { person: { site_id: '7' } }, 7],
  ["a new patient's site", { person: { createdPatientDetails: { siteIds: '7' } } }, 7],
  ["a found patient's site", { person: { siteIds: '7,12' } }, 7],
  ["the admission's site", { person: { siteId: 7 }, admissionSite: '12' }, 12],
  ['the chosen site for a person without one', { person: { siteId: '0' } }, 9],
  ['all sites without either', { selectedSites: [] }, 0],
])('the folder is that of %s', (_what, choice, site) => {
  // The row is spread last, so it replaces these defaults where it names the same field.
  expect(siteOfChoice({ mySites: [7, 9, 12], selectedSites: [9], ...choice })).toBe(site);
});

// The tag type is referred to only in mode `WH` and when it isn't 0; otherwise the reference is
// the item's own id, 31.
it.each([
  ['WH', 5, { docRefType: 2, docRefTypeId: 5 }],
  ['WH', 0, { docRefType: 1, docRefTypeId: 31 }],
  ['FC', 5, { docRefType: 1, docRefTypeId: 31 }],
])('exchange mode %s with the tag type %i maps by %o', (mode, tagTypeId, reference) => {
  expect(mappingReference({ id: 31, tagTypeId }, mode)).toEqual(reference);
});

it('knows a patient by the role of either list', () => {
  const roles = [3, '3', 'Patient', 2, 'Nurse', undefined];
  expect(roles.filter((role) => isPatientRow({ role }))).toEqual([3, '3', 'Patient']);
});

describe('the lines of a chooser', () => {
  const contact = {
    id: 1,
    patientDisplayName: 'Maria',
    patientDob: '1950-03-07',
    patientMrn: 'M1',
  };
  const people: ListedPerson[] = [
    {
      displayName: 'Maria',
      patientClick: true,
      alternateContacts: [
        { ...contact, displayName: 'Elena', relation: 'Daughter', password: '1' },
        { ...contact, displayName: 'Paulo', password: '0', isContactable: false },
        { ...contact, displayName: 'Rui', password: '0', isContactable: true },
        // Of a clinic that sends no links.
        { ...contact, displayName: 'Ana', password: '0' },
      ],
    },
    { displayName: 'Lost', isContactable: false },
    { displayName: 'Of a clinic that sends no links' },
  ];
  const lines = (checksContact: boolean) =>
    personLines(texts, people, {
      textOf: ({ displayName = '' }) => displayName,
      checksContact,
      showsContacts: true,
    });

  // A missing `isContactable` is read in two ways: Ana, a contact with password `0`, is then
  // unreachable, while a person's own row stays open. Elena needs no such flag, as her password is
  // `1`.
  it('put contacts under their patient, and refuse only recipients who are out of reach', () => {
    expect(lines(true).map((line) => [line.text, line.alternateIndex, line.state])).toEqual([
      ['Maria', -1, 'heading'],
      ['Maria (Elena - Daughter) - 03/07/1950 [MRN: M1] (ENROLLED)', 0, 'open'],
      ['Maria (Paulo) - 03/07/1950 [MRN: M1] (VIRTUAL)', 1, 'unreachable'],
      ['Maria (Rui) - 03/07/1950 [MRN: M1] (VIRTUAL)', 2, 'open'],
      ['Maria (Ana) - 03/07/1950 [MRN: M1] (VIRTUAL)', 3, 'unreachable'],
      ['Lost', -1, 'unreachable'],
      ['Of a clinic that sends no links', -1, 'open'],
    ]);
    expect(lines(false).map(({ state }) => state)).not.toContain('unreachable');
  });

  // The name in `careGiver` leads, and the row's own name follows in brackets.
  it("name the patient first on a caregiver's line", () => {
    const caregiver = { displayName: 'Tom', careGiver: { displayName: 'Ben' }, isVirtual: true };
    expect(filingRecipientText(texts, caregiver)).toBe('Ben (Tom) (VIRTUAL)');
  });
});
