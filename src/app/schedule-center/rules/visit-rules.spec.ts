/*
 * Checks the rules around a visit through tables of cases: who may edit it, what news it gives,
 * and how times, patient names, calendar entries and stored filters are read. Most cases state
 * just the fields that matter and are laid over a common base. The cases share no state that
 * changes, so they can run in any order.
 */
import { instantToWallTime, wallTimeToInstant } from '../../core/helpers/wall-time';
import { entryText } from '../calendar/calendar-rules';
import type { CalendarEntry } from '../calendar/calendar.records';
import { filterQuery, isApplied, readFilter } from '../filter/visit-filter';
import { VisitViewModel } from '../visit-models';
import type { VisitRecord } from '../visit.records';
import { patientNameDisplay } from './visit-labels';
import { visitNews } from './visit-news';
import { VisitPermissionContext, shouldShowModifyButton } from './visit-permissions';
import { wallOf, zoneConverter } from './visit-time';

describe('who may open a visit for editing', () => {
  // The padded text must match the numeric user id 12 below: assignees in the details are compared
  // as numbers.
  const own = { visitStaffData: [{ userId: '0012' }] };
  const chair = { chairName: 'Chair 1' };
  const canceled = { ...own, patientVisitStatus: 'Canceled' };
  const completed = { ...own, staffVisitStatus: 'Completed', patientVisitStatus: 'Completed' };
  const [scheduler, selfScheduler] = [{ allowRole: true }, { createModifyOwn: true }];

  // The columns are the case, its context, whether completed visits may be edited, and the
  // expected answer. Staff ids on the page take precedence over those in the details, so user 12
  // loses access once the page lists only "7". A review refuses even a scheduler who has the
  // privilege, while completion needs the privilege together with the right to edit all fields.
  it.each<[string, Partial<VisitPermissionContext>, boolean, boolean]>([
    ['an assignee', { visitDetails: own }, false, true],
    ['one whom the page has replaced', { visitDetails: own, staffIds: ['7'] }, false, false],
    ['a self-scheduler who is not assigned', { ...selfScheduler, visitDetails: {} }, false, false],
    ['anybody, at a chair without staff', { visitDetails: chair }, false, true],
    ['anybody, at a staffed chair', { visitDetails: chair, staffIds: ['7'] }, false, false],
    ['an assignee, when canceled', { visitDetails: canceled }, false, false],
    ['a self-scheduler, when canceled', { ...selfScheduler, visitDetails: canceled }, false, true],
    ['a scheduler, when completed', { ...scheduler, visitDetails: completed }, false, false],
    ['the same with the privilege', { ...scheduler, visitDetails: completed }, true, true],
    ['an assignee with only that privilege', { visitDetails: completed }, true, false],
    ['a scheduler, after review', { ...scheduler, visitData: { visitStatusId: 4 } }, true, false],
  ])('%s', (_, context, mayEditCompleted, expected) => {
    // Without rights of its own, so that each case grants what it is about.
    const user = { allowRole: false, createModifyOwn: false, currentUserId: 12 };
    expect(shouldShowModifyButton({ ...user, ...context }, mayEditCompleted)).toBe(expected);
  });
});

// Each case gives the changed fields and the news in its expected order. The case with several
// assignees also changes the staff, so "given to" precedes a decline that names nobody.
it.each<[string, Partial<VisitRecord>, string[]]>([
  ['nothing', { visitAddress: '2 Elm Street', staffVisitStatusId: '2' }, []],
  ['who declined', { staffVisitStatusId: '3' }, ['DECLINED_BY Ann Lee', 'REASON Ill']],
  [
    'that one of several declined',
    { staffVisitStatusId: '3', staffId: '34, 38', assignedUserName: 'Ann Lee, Priya Nair' },
    ['GIVEN_TO Ann Lee, Priya Nair', 'DECLINED', 'REASON Ill'],
  ],
  ['what the patient wants', { patientVisitStatusId: '2' }, ['DECLINED_FOR Maria', 'REASON Away']],
  ['a review', { staffVisitStatusId: '4', visitStatusId: '4' }, ['COMPLETED', 'REVIEWED']],
  ['without a reason', { staffVisitStatusId: '5', staffReasonForCancel: '' }, ['CANCELED']],
  ['lost staff', { staffId: '', assignedUserName: '' }, ['LOST_ITS_STAFF']],
])('tells of a changed visit %s', (_, fields, expected) => {
  // Both reasons are filled from the start, which shows that a reason without a decline or
  // cancellation is no news.
  const before = {
    ...{ staffId: '34', assignedUserName: 'Ann Lee', patientName: 'Maria' },
    ...{ staffVisitStatusId: '1', patientVisitStatusId: '0', visitStatusId: '1' },
    ...{ staffReasonForCancel: 'Ill', patientReasonForCancel: 'Away' },
  } as VisitRecord;
  // Stands in for the translation: it strips the common start of the key and appends the
  // parameters, so `MESSAGES.VISIT_WAS_DECLINED_BY` with Ann Lee becomes "DECLINED_BY Ann Lee".
  const news = visitNews(before, { ...before, ...fields }, (key, params = {}) =>
    [key.replace(/^MESSAGES.VISIT_(WAS_)?/, ''), ...Object.values(params)].join(' '),
  );
  expect(news).toEqual(expected);
});

// A separate time replaces the one within the date, seconds included. A day that doesn't exist,
// such as February 30, gives NaN instead of rolling over into March. Months count from 0 in
// `Date.UTC`, so 2 is March.
it.each([
  ['2027-03-05T14:30Z', undefined, Date.UTC(2027, 2, 5, 14, 30)],
  ['2027-03-05T14:30:15', undefined, Date.UTC(2027, 2, 5, 14, 30, 15)],
  ['2027-03-05T14:30', '09:00', Date.UTC(2027, 2, 5, 9)],
  ['2027-02-30T14:30', undefined, NaN],
])('reads %s with the time %s', (date, time, wall) => {
  expect(wallOf(date, time)).toBe(wall);
});

// The two weeks contain the changes to and from daylight saving time in New York, on March 14 and
// November 7. 336 steps of 1,800,000 ms are seven days of 48 half hours. One converter serves both
// source zones, and must agree with the longer way through an instant at each step; Kolkata adds
// an offset of half an hour.
it.each(['2027-03-11', '2027-11-04'])('converts each half hour of the week from %s', (day) => {
  const convert = zoneConverter('America/New_York');
  const walls = Array.from({ length: 336 }, (_, step) => wallOf(day) + step * 1_800_000);
  for (const from of ['America/Chicago', 'Asia/Kolkata']) {
    expect(walls.map((wall) => convert(wall, from))).toEqual(
      walls.map((wall) => instantToWallTime(wallTimeToInstant(wall, from), 'America/New_York')),
    );
  }
});

// A birth date is accepted as an ISO text or as month, day and year, and comes out alike.
it.each([
  [{}, 'Ann'],
  [{ dob: '1950-03-07T00:00:00Z', IdentityValue: '9' }, 'Ann - 03/07/1950 [MRN: 9]'],
  [
    { dob: '03/07/1950', caregiver_userid: 2, caregiver_displayname: 'Jo' },
    'Ann (Jo) - 03/07/1950',
  ],
])('names the patient %o', (row, label) => {
  expect(patientNameDisplay({ displayname: 'Ann', ...row })).toBe(label);
});

// The columns are the entry's fields, whether the calendar is in visit mode, the text and the
// options, which default to none. A blank patient name counts as missing.
it.each<[Partial<CalendarEntry>, boolean, string, Parameters<typeof entryText>[2]?]>([
  [{ patientName: ' ' }, true, '9a - 12:30p'],
  [{ title: 'Dose', patientName: 'Ann' }, true, '9a - 12:30p | Dose | Ann'],
  [{ title: 'Dose', patientName: 'Ann' }, true, 'Ann | 9a - 12:30p | Dose', { hasOneLine: true }],
  [{ patientName: 'Ann' }, true, 'Ann | 9a - 12:30p', { hasOneLine: true }],
  [{ title: 'Dose' }, true, '9a - 12:30p | Dose', { hasOneLine: true }],
  [
    { title: 'Dose', patientName: 'Ann', visitType: 'Home' },
    true,
    '9a - 12:30p | Ann | Dose | Home',
    { namesPatientFirst: true },
  ],
  [{ title: 'Ann' }, false, 'Ann\n9a - 12:30p'],
  [{ title: 'Ann', visitTitle: 'Dose' }, false, 'Dose\n9a - 12:30p\nAnn'],
  [{ title: 'Ann', visitTitle: 'Dose', myVisitFor: 'patient' }, false, 'Dose\n9a'],
])('writes the entry %o', (entry, isVisitMode, text, options = {}) => {
  // Spread before the entry, so a case could set its own times.
  const times = { start: '2027-03-10T09:00:00', end: '2027-03-10T12:30:00' };
  const {
    above = '',
    time,
    until = '',
    rest,
  } = entryText({ ...times, ...entry }, isVisitMode, options);
  // The parts are joined without a separator, so the line breaks and bars in the expected texts
  // come from `entryText` itself.
  expect(above + time + until + rest).toBe(text);
});

describe('a stored filter', () => {
  // Each field has a wrong shape: a text for a list, a number, and null for an object.
  it('is not applied when it is damaged', () => {
    expect(isApplied(readFilter({ types: 'x', schedules: 7, visitChair: null }))).toBe(false);
  });

  // The same chair is stored in both cases, but only type 2 sends it, and as text although the
  // stored id is a number.
  it.each([
    ['1', ''],
    ['2', '611'],
  ])('with the type %s asks for the chairs "%s"', (id, visitChair) => {
    const filter = readFilter({ types: [{ id, selected: true }], visitChair: { id: 611 } });
    expect(filterQuery(filter)).toMatchObject({ type: id, visitChair });
  });
});

// The start has a time but no date, so it is left out, while the complete end is formatted.
// `toMatchObject` ignores extra properties, hence the separate check that `startTime` is absent.
it('gives the view model no time without its date', () => {
  const model = VisitViewModel({ startTime: '09:00', endDate: '2027-03-10', endTime: '14:30' });
  expect(model).toMatchObject({ endDate: '03/10/2027', endTime: '2:30 PM' });
  expect(model).not.toHaveProperty('startTime');
});
