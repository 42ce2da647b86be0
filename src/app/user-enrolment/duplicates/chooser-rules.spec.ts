/*
 * Pins down the refusals and the description lines of the duplicate chooser. Each row names only
 * what differs from `duplicate()`, which stands for a virtual patient of tenant 5.
 */
import type { DuplicateUser } from '../enrolment.records';
import { duplicate } from '../flows/testing';
import { chooserRefusal, detailLines } from './chooser-rules';

// Counts and groups appear as text and as numbers, because the server sends both. The real user of
// tenant 6 passes although the group differs: neither tenant nor kind is checked for real users
// elsewhere.
it.each<[Partial<DuplicateUser>, string | undefined]>([
  [{ associateCaregiverCount: '0', associatePatientsCount: 0 }, undefined],
  [
    { associateCaregiverCount: '1' },
    'MESSAGES.NOT_ALLOWED_TO_INVITE_PATIENT_ASSOCIATED_WITH_CAREGIVER',
  ],
  [
    { associatePatientsCount: 2 },
    'MESSAGES.NOT_ALLOWED_TO_INVITE_CAREGIVER_ASSOCIATED_WITH_PATIENT',
  ],
  [{ user: 'Real' }, 'MESSAGES.NOT_ALLOWED_TO_REINVITE_ACTIVE_USER_WITHIN_CURRENT_TENANT'],
  [{ user: 'Real', tenantid: 6, grp: 2 }, undefined],
  [{ tenantid: 6 }, 'MESSAGES.VIRTUAL_USER_IN_DIFFERENT_TENANT'],
  [{ grp: '20' }, 'MESSAGES.NOT_ALLOWED_TO_CONVERT_VIRTUAL_USER'],
])('picking %j as a patient is refused with %s', (row, key) => {
  expect(chooserRefusal(duplicate(row), 'patient', 5)?.key).toBe(key);
});

// Noon local time keeps the day the same wherever the test runs; month 2 is March.
it.each<[Partial<DuplicateUser>, string[]]>([
  [{ registration_type: 1 }, ['LABELS.VIRTUAL_PATIENT, LABELS.CREATED_BY_IMPORT']],
  [{ user: 'Real', grp: '20' }, ['LABELS.REGISTERED_USER (GENERAL.PARTNER)']],
  [
    { user: 'Real', grp: 7, active_since: new Date(2024, 2, 7, 12).getTime() / 1000 },
    ['LABELS.REGISTERED_USER (GENERAL.STAFF)', 'LABELS.ACTIVE_SINCE 03/07/2024'],
  ],
])('describes %j', (row, lines) => {
  expect(detailLines(duplicate(row), (key) => key)).toEqual(lines);
});
