import { PatientStatus, StaffStatus } from '../../core/constants/visit-schedule-constants';
import { formatWallTime } from '../../core/helpers/date-patterns';
import { wallOf } from '../rules/visit-time';
import type { VisitRecord } from '../visit.records';
import { confirmationRequest, updateRequest } from './view-requests';
import { daysToCome, shownVisit, viewAccess } from './view-rules';
import * as rules from './visit-draft';
import { dateAndTime } from './visit-facts';

const record = (fields: Partial<VisitRecord> = {}) =>
  ({
    ...{ startAt: '2099-03-02', startTime: '22:00', endAt: '2099-03-03', endTime: '02:00' },
    ...{ repeatType: 'weekly', untilDate: '2099-04-01', locationTimeZone: 'America/Chicago' },
    ...{ staffId: '38, 34', patientId: '61', patientArray: [{ caregiver_userid: '71' }] },
    ...{ staffVisitStatusId: '2', patientVisitStatusId: '0', requestPatientConfirmation: '1' },
    eventVisitTitle: 'Dose',
    ...fields,
  }) as VisitRecord;

const tapped = { startDate: '2099-03-16T22:00:00', endDate: '2099-03-17T02:00:00' };
const visit = shownVisit(record({ staffReasonForCancel: 'Old' }), tapped);
const draft = rules.draftOf(visit);

it.each([
  ['the second of two assignees', 34, { staffVisitStatusId: '1' }, true, false],
  ['the same on a draft', 34, { staffVisitStatusId: '1', visitStatusId: '2' }, false, true],
  ['the same after accepting', 34, {}, false, true],
  ['the same after the patient declined', 34, { patientVisitStatusId: '2' }, false, false],
  ['a colleague', 3, { staffVisitStatusId: '1' }, false, false],
  ['the caregiver', 71, {}, true, false],
  ['the patient, when the staff has canceled', 61, { staffVisitStatusId: '5' }, false, false],
  ['a patient who is not asked', 61, { requestPatientConfirmation: '0' }, false, false],
])('in a virtual session, %s', (_, userId, fields, confirms, edits) => {
  const access = viewAccess({ record: record(fields) }, { userId, group: '2' }, true);
  expect([access.showConfirmButton, !access.isDisabledField]).toEqual([confirms, edits]);
});

it.each([
  ['2099-03-10T12:00', ['03-16 22:00', '03-23 22:00', '03-30 22:00']],
  // It ends two hours after midnight.
  ['2099-03-17T01:59', ['03-16 22:00', '03-23 22:00', '03-30 22:00']],
  ['2099-03-17T02:00', ['03-23 22:00', '03-30 22:00']],
  ['2099-04-01T12:00', []],
])('at %s names the days to come of a series', (now, days) => {
  const shown = daysToCome(record(), wallOf(now)).map((wall) =>
    formatWallTime(wall, 'YYYY-MM-DD HH:mm').slice(5),
  );
  expect(shown).toEqual(days);
});

it('confirms without a stored reason, and declines the tapped occurrence', () => {
  const confirmation = confirmationRequest(visit, { action: 'confirm', staffUser: true }, 2);
  expect(confirmation).toEqual({ action: 'confirm', editType: 2 });
  const decline = { action: 'decline', staffUser: false, reason: 'Away' } as const;
  expect(confirmationRequest(visit, decline, 1)).toEqual({
    ...{ action: 'decline', editType: 1, patientReasonForCancel: 'Away' },
    ...{ startAt: '2099-03-16T22:00Z', endAt: '2099-03-17T02:00Z' },
  });
});

it.each([
  [1, { startAt: '2099-03-16T23:30Z', previousStartAt: '2099-03-16T22:00Z' }],
  [2, { startAt: '2099-03-02T23:30Z', endAt: '2099-03-03T03:30Z', until: '2099-04-01T03:30Z' }],
])('saves a later start with the scope %i', (editType, expected) => {
  expect(updateRequest(visit, rules.setStartTime(draft, '23:30'), editType)).toMatchObject(
    expected,
  );
});

it.each([
  ['setStartDate', '2099-03-18', false],
  ['setEndDate', '2099-03-16', true],
  ['setEndTime', '01:00', false],
] as const)('checks the end after %s', (setter, value, isFault) => {
  expect(rules.faultsOf(rules[setter](draft, value)).end).toBe(isFault);
});

it.each([
  ['21:59', '23:00', true],
  ['22:00', '22:00', true],
  ['22:00', '', true],
  ['22:00', '22:01', false],
])('checks the actual times %s to %s', (actualStartTime, actualEndTime, isFault) => {
  const completed = rules.staffStatusChange(draft, StaffStatus.completed, visit.record);
  const actual = { actualStartDate: '2099-03-16', actualStartTime, actualEndTime };
  expect(rules.faultsOf({ ...completed, ...actual }).actual).toBe(isFault);
});

it.each([StaffStatus.notConfirmed, StaffStatus.confirmed, StaffStatus.canceled])(
  "takes the patient's completion back when the staff status becomes %i instead",
  (status) => {
    const completed = rules.staffStatusChange(draft, StaffStatus.completed, visit.record);
    expect(completed.patientStatus).toBe(PatientStatus.completed);
    const { patientStatus } = rules.staffStatusChange(completed, status, visit.record);
    expect(patientStatus).toBe(PatientStatus.notConfirmed);
  },
);

it.each([
  ['none', '0', [1, 2, 4, 5]],
  ['none', '1', [1, 2, 5]],
  ['weekly', '0', [1, 2, 5]],
])('offers before the end, repeated %s, at the patient status %s', (repeatType, status, values) => {
  const fields = { repeatType, patientVisitStatusId: status };
  const options = rules.staffOptions(draft, record(fields));
  expect(options.filter(({ disabled }) => !disabled).map(({ value }) => value)).toEqual(values);
});

it('breaks a line only before the hour', () => {
  const lines = dateAndTime(wallOf('2099-03-02', '15:00')).split(' ');
  expect(lines).toEqual(['03/02/2099\u00a0', '03:00\u00a0PM']);
});
