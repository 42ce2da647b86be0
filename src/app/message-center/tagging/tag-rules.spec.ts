/*
 * Checks the pure tag rules with plain objects, without Angular or a server. Tables of cases cover
 * the audience filter, the first missing choice and the result handed back by the modal; single
 * tests cover broken meta data and duplicate ids.
 */
import type { MessageTag } from './tag-records';
import {
  TagDraft,
  duplicateTagNames,
  missingChoice,
  someTagHas,
  tagsForAudience,
  toTagChoice,
} from './tag-rules';

/**
 * Patient-facing through its meta text and without metaData, so the last test can see meta being
 * copied.
 */
const pump: MessageTag = { id: 3, name: 'Pump', meta: '{"patientFacing":true}' };
const maria = { userId: 61, displayname: 'Maria Santos' };
/**
 * The changes are spread last and win; an empty change leaves a patient-facing tag without a
 * patient.
 */
const draft = (changes: Partial<TagDraft>): TagDraft => ({
  tags: [pump],
  patientLabel: '',
  needsPatient: true,
  isPatientPreset: false,
  isMultiAdmissionsEnabled: false,
  ...changes,
});

it.each([
  ['staff', false, ['staff', 'both', 'untyped']],
  ['a patient', true, ['patients', 'both']],
])('offers %s the tags of their audience', (_who, isPatient, expected) => {
  // The tag without a type shows the asymmetry: staff are offered it, a patient isn't.
  const tags = [
    { id: 1, name: 'staff', userType: '1' },
    { id: 2, name: 'patients', userType: '2' },
    { id: 3, name: 'both', userType: '3' },
    { id: 4, name: 'untyped', userType: null },
  ];
  expect(tagsForAudience(tags, isPatient).map(({ name }) => name)).toEqual(expected);
});

it('takes a tag with missing or broken meta data for a plain one', () => {
  // The text 'null' is valid JSON but holds no object to read a flag from.
  const plain = [undefined, '', 'null', '{broken'].map((meta) => ({ ...pump, meta }));
  expect(someTagHas(plain, 'patientFacing')).toBe(false);
  expect(someTagHas([...plain, pump], 'patientFacing')).toBe(true);
});

it('names a tag that is there already once, however its id is written', () => {
  const chosen = [pump, { id: 4, name: 'Refill' }];
  // Both '3' and 3 become the number 3, so Pump matches and is named once; 9 matches no chosen
  // tag.
  expect(duplicateTagNames(chosen, [{ id: '3' }, { id: 9 }, { id: 3 }])).toEqual(['Pump']);
});

// The rows follow the order of the checks: tags first, then the patient, then the admission, which
// counts only with multi-admissions on.
it.each<[Partial<TagDraft>, string | undefined]>([
  [{ tags: [] }, 'SELECT_ONE_OR_MORE_TAGS'],
  [{}, 'SEARCH_AND_SELECT_A_USER'],
  [{ patient: maria, isMultiAdmissionsEnabled: true }, 'MANDATORY_ADMISSION'],
  [{ patient: { ...maria, admissionId: 'a1' }, isMultiAdmissionsEnabled: true }, undefined],
  [{ patient: maria }, undefined],
  [{ needsPatient: false, isMultiAdmissionsEnabled: true }, undefined],
])('finds what is missing in %j', (changes, missing) => {
  expect(missingChoice(draft(changes))?.replace('VALIDATION_MESSAGES.', '')).toBe(missing);
});

// The last two rows differ in isPatientPreset: a patient no tag needs is dropped, unless preset.
it.each<[Partial<TagDraft>, object]>([
  [{}, { id: '0', admissionId: '' }],
  [{ patient: { ...maria, admissionId: 'a1' } }, { id: 61, admissionId: '' }],
  [
    { patient: { ...maria, admissionId: 'a1' }, isMultiAdmissionsEnabled: true },
    { id: 61, admissionId: 'a1' },
  ],
  [
    { patient: maria, patientLabel: 'Maria', needsPatient: false },
    { id: '0', displayName: '' },
  ],
  [{ patient: maria, needsPatient: false, isPatientPreset: true }, { id: 61 }],
])('answers with patient and admission for %j', (changes, selectedUser) => {
  // toMatchObject compares only the listed fields, so a row may name just the part it is about.
  expect(toTagChoice(draft(changes))).toMatchObject({
    selectedUser,
    selectedTags: [{ metaData: pump.meta }],
  });
});
