/*
 * Checks how a patient is derived from tagged rows and shaped for the tag modal, from finding the
 * one patient of several rows to naming a caregiver's record.
 */
import { toChatMessage } from '../chat-message';
import type { PatientTagInfo, RoomPatient } from '../chat-records';
import { patientOfRows, taggedPatient, toTagPatient } from './tag-patient';

/**
 * The same patient, once as a number and once as a string, under two admissions: the keys must
 * agree on 61 in spite of the types.
 */
const first = { patientId: 61, admissionId: 'a' };
const second = { patientId: '61', admissionId: 'b' };

// The columns are the rows' tag infos, whether admissions count, whether integration tags are
// allowed, and the patient found. A patientId of 0 stands for no patient.
it.each<[string, (PatientTagInfo | null)[], boolean, boolean, PatientTagInfo | undefined]>([
  ['no patient', [null, { patientId: 0 }], false, true, undefined],
  ['one patient among rows without', [null, first], true, true, first],
  ['two patients', [first, { patientId: 62 }], false, false, undefined],
  ['two admissions, where they count', [first, second], true, false, undefined],
  ["two admissions, where they don't", [first, second], false, true, first],
])('finds %s', (_what, infos, byAdmission, allowIntegrationTags, patientTagInfo) => {
  const rows = infos.map((info) => toChatMessage({ patientTagInfo: info }));
  // toEqual treats an undefined property like a missing one, which the case of two patients relies
  // on.
  expect(patientOfRows(rows, byAdmission)).toEqual({ allowIntegrationTags, patientTagInfo });
});

it("presets the admission of a row's tags, not the one that the patient's record names", () => {
  const info = { ...second, patient_data: { userId: 7, admissionId: 'a', displayName: 'Maria' } };
  expect(taggedPatient(info)).toMatchObject({
    userId: '61',
    admissionId: 'b',
    displayName: 'Maria',
  });
});

/**
 * With associatedUserId 62 and userId 71, the preset must take 62.
 */
const joan = {
  userId: 71,
  displayName: 'Joan',
  associatedUserId: 62,
  caregiver_displayname: 'George',
};

// toMatchObject compares just the listed fields. The last two cases differ in the workflow flag
// alone: with a birth date it shortens 'George (Joan)' to 'George'.
it.each<[RoomPatient, boolean, object]>([
  [
    { userId: 61, displayName: 'Maria', passwordStatus: true },
    true,
    { userId: 61, displayname: 'Maria', passwordStatus: true },
  ],
  [
    { ...joan, passwordStatus: true, caregiver_passwordStatus: false },
    true,
    { userId: 62, displayname: 'George (Joan)', passwordStatus: false },
  ],
  [{ ...joan, caregiver_dob: '1950-03-07' }, true, { displayname: 'George', dob: '1950-03-07' }],
  [{ ...joan, caregiver_dob: '1950-03-07' }, false, { displayname: 'George (Joan)' }],
])('presets the patient of %j', (record, isAlternateContactWorkflow, expected) => {
  expect(toTagPatient(record, isAlternateContactWorkflow)).toMatchObject(expected);
});
