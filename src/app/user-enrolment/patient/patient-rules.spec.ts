/*
 * Checks the rules of the patient's forms as tables of input and expected verdict: what is
 * missing, what counts as somebody else's change, when the MRN is locked, and how replies about
 * user names and quick saves are read. The rules are called directly with small records; only the
 * MRN test builds a PatientEntry, with an injector from TestBed.
 */
import { Injector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { mergeRecord } from '../../core/helpers/merge-record';
import type { PatientRecord } from '../../patients';
import { firstMissing } from '../fields/required-fields';
import { judgeContactName } from './contact-flows';
import { contactDraftOf, missingOfPatient, patientDraftOf } from './patient-drafts';
import { PatientEntry } from './patient-entry';
import { contactFieldNames, patientFields } from './patient-fields';
import { judgeQuickSave } from './quick-patient-flow';

/**
 * Has no email, number, MRN or site, so each case can ask for one of them and find it lacking.
 */
const zoe = { firstname: 'Zoe', lastname: 'Abbott', dob: '1950-03-07T00:00:00Z' };

it.each([
  [{}, { site: true }, 'VALIDATION_MESSAGES.SITE_REQUIRED'],
  [{ ...zoe, dob: null }, { contact: true }, 'VALIDATION_MESSAGES.DATE_OF_BIRTH_REQUIRED'],
  [
    { ...zoe, username: 'zoe' },
    { contact: true, mrn: true },
    'VALIDATION_MESSAGES.EMAIL_OR_PHONE_REQUIRED',
  ],
  [zoe, { mrn: true }, 'VALIDATION_MESSAGES.MRN_REQUIRED'],
  [zoe, {}, undefined],
])('the patient %j, where %j is needed, lacks %s', (record, needs, key) => {
  const needed = { site: false, contact: false, mrn: false, ...needs };
  // Only the first gap is reported, so the order counts: the empty record lacks names too but
  // gives the site, and the third case lacks contact and MRN but gives the contact. A username
  // alone does not make a patient reachable.
  expect(firstMissing(missingOfPatient(patientDraftOf(record), needed))?.key).toBe(key);
});

it('a number that was typed with its 1 is no change of somebody else once it is stored', () => {
  const [mobile, typed] = ['2125550199', { mobile: '12125550199' }];
  // Loaded is empty, and input and stored value both differ from it. That would be a conflict if
  // 12125550199 and 2125550199 were compared as text.
  const undone = [
    mergeRecord(patientDraftOf(), typed, patientDraftOf({ mobile }), patientFields).undone,
    mergeRecord(contactDraftOf(), typed, contactDraftOf({ mobile }), contactFieldNames).undone,
  ];
  expect(undone).toEqual([[], []]);
});

// A stored MRN is locked. An empty one stays open only where it is needed, so that it can be
// filled in.
it.each([
  ['MR-1', true, true],
  ['', true, false],
  ['', false, true],
])("an existing patient's MRN %j, needed: %s, is locked: %s", (mrn, needsMrn, isLocked) => {
  const record = { ...zoe, userid: 9, tenantid: 5, mrn } as PatientRecord;
  const entry = new PatientEntry(
    { isInvitePage: true, record, needsMrn },
    TestBed.inject(Injector),
    () => undefined,
  );
  expect(entry.invitePatientForm.mrnForPatient().disabled()).toBe(isLocked);
});

it.each([
  [{}, { isTaken: false }],
  [{ tenantid: 6 }, { isTaken: true }],
  [{ realUser: true, users: { userType: 'Patient' } }, { isTaken: true }],
  [
    { realUser: true, users: { userType: 'Alternate Contact' } },
    { isTaken: false, alternateContactId: 9 },
  ],
  [{ realUser: true, users: { userType: 'Caregiver' } }, { isTaken: true }],
  [
    { realUser: true, users: { userType: 'Caregiver' } },
    { isTaken: false, alternateContactId: 9 },
    true,
  ],
])("a contact's user name that %j holds gives %j", (holder, verdict, hasCaregivers = false) => {
  // The holder is spread last, so tenantid 6 replaces the '5'. That text has to match the number 5
  // passed below.
  const data = { userid: 9, tenantid: '5', ...holder };
  expect(judgeContactName({ userExist: true, sameTenant: true, data }, 5, hasCaregivers)).toEqual(
    verdict,
  );
});

// The message counts as 1 whether number or text. With status 2 an offer also needs a
// virtualPatientId, and status 0 fails whatever else the reply holds.
it.each([
  [{ status: 1, message: '0' }, 'saved'],
  [{ status: 1, already: true, message: 1 }, 'offered'],
  [{ status: 1, already: true, message: '0' }, 'exists'],
  [{ status: 2, already: true, message: '1', virtualPatientId: 9 }, 'offered'],
  [{ status: 2, already: true, message: '1' }, 'failed'],
  [{ status: 0, already: true, message: '1', virtualPatientId: 9 }, 'failed'],
])('the quick form takes %j as %s', (reply, verdict) => {
  expect(judgeQuickSave(reply)).toBe(verdict);
});
