/*
 * Runs form edits through the visit rules and compares the resulting save plans, overlap checks
 * and dates. Most cases start from a stored visit built by opened, change its form with the same
 * functions the editor rules export, and hand form and context to planSave or planChecks. The main
 * concern is a series that splits: the past keeps its stored values while a new series carries the
 * edits. Other cases pin down repeat dates, midnight crossings and time zones. Expected objects
 * are mostly partial, so fields they omit are not compared.
 */
import {
  type RepeatRule,
  type VisitListItem,
  type VisitRecord,
  datesOf,
  dayQuery,
  noRepeat,
} from '../../../schedule-center';
import { updateActualTime, visitAssignToStaff, visitationTypeChange } from './form-changes';
import { checkInZone, overlapDates } from './overlap';
import { type VisitAvailabilityCheck, planChecks, planSave, shortenedSeries } from './save-plan';
import { revisedStartTimeChange, startTimeChange, toggleMultipleDates } from './schedule-changes';
import { getRevisedDates, onRevisedChange, possibleSplitDate, splitAt } from './series';
import { lastDayToKeep, needsDayVisits } from './series-end';
import { allSettings, now, ofNewVisit, opened, weekly } from './testing';
import { type VisitForm, newVisitForm } from './visit-form';

const scheduled = { isDraft: false };
/**
 * Ends on the day after the stored start of 3 March, so the date of the end has to be carried
 * along with its hour.
 */
const night = { startTime: '22:00', endAt: '2027-03-04', endTime: '02:00' };
/**
 * The occurrence of 17 March, two weeks after the series began, given as the start and end that
 * the calendar passes.
 */
const lastNight: [string, string] = ['2027-03-17T22:00:00', '2027-03-18T02:00:00'];
const priya = [{ id: '38', name: 'Priya' }];

describe('a visit that is saved untouched', () => {
  // Without this the stubbed device zone would leak into the tests that follow.
  afterEach(() => vi.unstubAllEnvs());

  // Expected in every untouched save. The country code goes out as plain digits although the form
  // holds it with a plus sign.
  const kept = {
    locationTimezone: 'America/Chicago',
    visitAddress: 'At her sister',
    assignedTo: ['34'],
    countryCode: '44',
  };
  // Each row holds a name, an opened visit and the fields its save must send. A series sends its
  // stored first day even when a later occurrence was opened, and its until joins the last day to
  // the hour at which the visit ends.
  const cases: [string, ReturnType<typeof opened>, object][] = [
    ['once', opened(), { editType: 2, startAt: '2027-03-03T11:00Z', repeatType: 'none' }],
    [
      'in an hour that the device skips',
      opened({ startAt: '2027-03-14', startTime: '02:30', endAt: '2027-03-14' }),
      { startAt: '2027-03-14T02:30Z' },
    ],
    [
      'confirmed by the patient first',
      opened({ staffVisitStatusId: '1' }),
      { staffConfirmation: '1', patientConfirmation: '1' },
    ],
    [
      'one occurrence',
      opened(weekly),
      { editType: 1, previousStartAt: '2027-03-17T11:00Z', repeatType: 'none', until: '' },
    ],
    [
      'a running series over midnight',
      opened({ ...weekly, ...night }, 2, lastNight),
      { startAt: '2027-03-03T22:00Z', endAt: '2027-03-04T02:00Z', until: '2027-03-31T02:00Z' },
    ],
    [
      'monthly by weekday',
      opened({ ...weekly, repeatType: 'monthly', repeatMonthType: 'dayOfWeek' }, 2),
      { repeatMonthType: 'dayOfWeek', repeatDays: '', repeatInterval: 1 },
    ],
    [
      'stopped on the next day',
      opened({
        actualTimeIn: '2027-03-03T23:00:10',
        actualStartTime: '2027-03-03T23:00:10',
        actualEndTime: '2027-03-04T00:20:00',
      }),
      { actualTimeIn: '2027-03-03T23:00Z', actualTimeOut: '2027-03-04T00:20Z' },
    ],
  ];

  // Neither zone is the visit's own, America/Chicago, so any conversion through device time would
  // shift the expected hours. Denver also skips 02:30 on 14 March 2027.
  describe.each(['America/Denver', 'Australia/Sydney'])('on a device in %s', (zone) => {
    it.each(cases)('keeps what it has: %s', (_, { stored: { record, editType, form } }, sent) => {
      vi.stubEnv('TZ', zone);
      // The cases were built while the tests were being collected, before the zone was stubbed.
      // Opening the record again here makes the reading run in the stubbed zone too, on the same
      // occurrence.
      const entry = [`${form.startDate}T${form.startTime}`, `${form.endDate}T${form.endTime}`];
      const context = opened(record, editType, entry as [string, string]);
      expect(planSave(context.stored.form, context, scheduled)).toMatchObject({
        kind: 'update',
        info: { ...kept, ...sent },
      });
    });
  });
});

describe('a new visit', () => {
  // Moving the start from 09:00 to 23:45 pushes the half-hour visit past midnight, to end at
  // 00:15.
  const late = startTimeChange(
    newVisitForm({ date: '2027-03-10', time: '09:00' }),
    '23:45',
    ofNewVisit,
  );

  // The chosen 31 March replaces the form's own 10 March, so exactly one visit is planned, and its
  // end rolls over into April.
  it('ends after midnight on each of its dates', () => {
    const form = { ...toggleMultipleDates(late, true, ''), multipleDates: ['2027-03-31'] };
    expect(planSave(form, ofNewVisit, { isDraft: true })).toMatchObject({
      visits: [
        { info: { startAt: '2027-03-31T23:45Z', endAt: '2027-04-01T00:15Z', visitStatus: '2' } },
      ],
    });
  });

  // Searching the serialized plan finds a field name at any depth. Keys whose value is undefined
  // vanish in JSON and so count as left out.
  it('leaves out the fields that are off or not due', () => {
    const context = { now, settings: { ...allSettings, enableTherapyFields: false } };
    const sent = JSON.stringify(planSave(late, context, scheduled));
    expect(sent).not.toMatch(/therapyType|dosageAppointment|totalMileage|actualTime|editType/);
  });

  // A check needs an assignee: an organization alone asks for none. Status 4 or 5 drops the check
  // even though the assignee is still there.
  it.each<[Partial<VisitForm>, number]>([
    [{ assignees: priya }, 1],
    [{ subcontracted: true, organization: 'Aldermoor' }, 0],
    [{ subcontracted: true, organization: 'Aldermoor', assignees: priya }, 1],
    [{ assignees: priya, staffPartnerVisitStatus: 5 }, 0],
    [{ assignees: priya, staffPartnerVisitStatus: 4 }, 0],
  ])('with %o needs %i checks for overlaps', (fields, count) => {
    expect(planChecks({ ...late, ...fields }, ofNewVisit)).toHaveLength(count);
  });
});

describe('a running series', () => {
  const context = opened({ ...weekly, repeatDays: 'WE,FR' }, 2);
  const { form } = context.stored;

  // The same weekdays in another order are no change to the rule, and a new title does not split
  // the series. The other rows end the old series on 16 March and start the new one on 17 March.
  it.each<[Partial<VisitForm>, boolean]>([
    [{ visitTitle: 'Other' }, false],
    [{ repeat: { ...form.repeat, weekdays: ['FR', 'WE'] } }, false],
    [{ repeat: { ...form.repeat, interval: 2 } }, true],
    [{ assignees: priya }, true],
    [{ organization: 'Aldermoor' }, true],
    [{ patientID: '62' }, true],
    [{ timeZone: 'America/Denver' }, true],
    [{ showRevisedTimeUpdate: true }, true],
  ])('changed by %o is split: %s', (change, isSplit) => {
    const changed = onRevisedChange({ ...form, ...change }, context);
    expect(changed.revised?.startDate).toBe(isSplit ? '2027-03-17' : undefined);
    expect(changed.seriesEndDate).toBe(isSplit ? '2027-03-16' : '2027-03-31');
    const { revised, seriesEndDate } = changed;
    // Putting the split onto the original fields must give back the original form, so undoing an
    // edit also undoes its split. toEqual ignores keys that are undefined, so a leftover empty
    // revised would pass.
    expect(onRevisedChange({ ...form, revised, seriesEndDate }, context)).toEqual(form);
  });

  // The assignee change comes first because it creates the revised part that
  // revisedStartTimeChange then moves. The 90 minutes are kept, so 23:45 ends at 01:15 the next
  // day. Title and address are edited after the split and still reach the new series alone.
  it('keeps its past, and has the new series checked', () => {
    const assigned = onRevisedChange(visitAssignToStaff(form, priya, context), context);
    const retimed = revisedStartTimeChange(assigned, '23:45');
    const edited = { ...retimed, visitTitle: 'Other', visitAddress: 'At home' };
    const times = { startAt: '2027-03-17T23:45Z', endAt: '2027-03-18T01:15Z' };
    expect(planSave(edited, context, scheduled)).toMatchObject({
      newSeries: {
        ...{ ...times, assignedTo: ['38'], staffConfirmation: '1' },
        ...{ visitTitle: 'Other', visitAddress: 'At home' },
      },
      oldSeries: {
        ...{ visitTitle: 'Infusion', visitAddress: 'At her sister' },
        ...{ startAt: '2027-03-03T11:00Z', until: '2027-03-16T12:30Z', isSubcontracted: false },
        ...{ staffConfirmation: '2', patientConfirmation: '1' },
        assignedTo: [context.stored.record.assignedToUserId],
      },
    });
    // Just the new series is checked, under the stored visit's key.
    expect(planChecks(edited, context)).toMatchObject([{ ...times, visitKey: 'key' }]);
  });

  // Changing the visit type empties the chair of the new series; the old series must still send
  // the stored type, location and chair.
  it('keeps the chair of its past when a nurse takes over at home', () => {
    const inChair = { visitType: '2', visitTypeLocation: '601', visitChair: '611' };
    const before = opened({ ...weekly, ...inChair, staffId: '', assignedToUserId: '[]' }, 2);
    const atHome = visitationTypeChange(before.stored.form, '1');
    expect(planSave(visitAssignToStaff(atHome, priya, before), before, scheduled)).toMatchObject({
      newSeries: { visitType: '1', visitChair: '' },
      oldSeries: inChair,
    });
  });

  // The date offered is that of the opened occurrence. 3 March is the first day of the series, so
  // there would be no past to keep and nothing to ask.
  it.each([
    ['24', '2027-03-24'],
    ['03', undefined],
  ])('opened on the %s asks from when on it has another chair', (day, date) => {
    const before = opened(weekly, 2, [`2027-03-${day}T11:00:00`, `2027-03-${day}T12:30:00`]);
    const changed = { ...before.stored.form, visitChair: { id: '612', name: 'Chair 2' } };
    expect(possibleSplitDate(onRevisedChange(changed, before), before)).toBe(date);
  });

  // Every third day from 3 March gives 6, 9 and 12 March. The fortnightly row counts weeks from
  // Sunday: 3 March lies in the week of 28 February, so the next one begins on 14 March. A monthly
  // 31st stays the 31st after a short February, and 18 February, a third Thursday, leads to 18
  // March. A series that ends on 10 March has no later day.
  it.each<[Partial<VisitRecord>, string | undefined]>([
    [{ repeatType: 'daily', repeatInterval: 3 }, '2027-03-12'],
    [{ repeatInterval: 2, repeatDays: 'SU,WE' }, '2027-03-14'],
    [{ repeatType: 'monthly', startAt: '2027-01-31' }, '2027-03-31'],
    [{ repeatType: 'monthly', repeatMonthType: 'dayOfWeek', startAt: '2027-02-18' }, '2027-03-18'],
    [{ untilDate: '2027-03-10' }, undefined],
  ])('with %o goes on at %s', (rule, next) => {
    const begun: [string, string] = ['2027-03-10T11:00:00', '2027-03-10T12:30:00'];
    expect(getRevisedDates(opened({ ...weekly, ...rule }, 2, begun).stored, now)?.new).toBe(next);
  });
});

describe('a series that has not begun', () => {
  // The weekly days are 17, 24 and 31 March, so opening the 17th means the first day and the 31st
  // the last.
  const future = { ...weekly, startAt: '2027-03-17', endAt: '2027-03-17' };
  const openedOn = (day: string) =>
    opened(future, 2, [`2027-03-${day}T11:00:00`, `2027-03-${day}T12:30:00`]);

  // An assignee or address change asks for a date, while a title change does not. Opening the
  // first day, or moving the first day of the series, leaves no split to offer.
  it.each<[string, string, Partial<VisitForm>, string | undefined]>([
    ['another nurse from its second day', '24', { assignees: priya }, '2027-03-24'],
    ['another nurse from its first day', '17', { assignees: priya }, undefined],
    ['another nurse on its last day', '31', { assignees: priya }, '2027-03-31'],
    ['another address', '24', { visitAddress: 'At home' }, '2027-03-24'],
    ['another title', '24', { visitTitle: 'Other' }, undefined],
    ['another first day', '24', { assignees: priya, seriesStartDate: '2027-03-18' }, undefined],
  ])('asks from when on it gets %s', (_, day, change, date) => {
    const context = openedOn(day);
    expect(possibleSplitDate({ ...context.stored.form, ...change }, context)).toBe(date);
  });

  // 24 March is a Wednesday. If the new rule has Fridays alone, the new series starts on 26 March,
  // yet the old one still ends on 23 March, the day before the chosen date.
  it('goes on with the first day that its new rule has', () => {
    const { form } = openedOn('24').stored;
    const repeat = { ...form.repeat, weekdays: ['WE', 'FR'] };
    const onFridays = { ...form, repeat: { ...repeat, weekdays: ['FR'] } };
    expect(splitAt({ ...form, repeat }, '2027-03-24').revised?.startDate).toBe('2027-03-24');
    expect(splitAt(onFridays, '2027-03-24')).toMatchObject({
      ...{ seriesEndDate: '2027-03-23', revised: { startDate: '2027-03-26' } },
    });
  });

  it('goes on as a new one from the day that was chosen', () => {
    const context = openedOn('24');
    const form = visitAssignToStaff(context.stored.form, priya, context);
    // The from date is what turns the save into two series; the same form without it changes the
    // whole series in place.
    expect(planSave(form, context, { ...scheduled, from: '2027-03-24' })).toMatchObject({
      newSeries: { startAt: '2027-03-24T11:00Z', until: '2027-03-31T12:30Z', assignedTo: ['38'] },
      oldSeries: { startAt: '2027-03-17T11:00Z', until: '2027-03-23T12:30Z' },
    });
    expect(planSave(form, context, scheduled)).toMatchObject({
      info: { startAt: '2027-03-17T11:00Z', until: '2027-03-31T12:30Z', assignedTo: ['38'] },
    });
  });
});

describe('deleting future events', () => {
  const { stored } = opened({ ...weekly, visitStatusId: '2' }, 2);
  // Fills in just the key and start of a listed visit, hence the cast.
  const listed = (startDate: string) => [{ visitKey: 'key', startDate } as VisitListItem];

  // A listed visit moves the last kept day to the day it began, even if that was the evening
  // before. With none listed, the day before the chosen one is kept, and from the first day of the
  // series nothing remains to keep.
  it.each([
    ['2027-03-10', listed('2027-03-10T11:00:00'), '2027-03-10'],
    ['2027-03-10', listed('2027-03-09T22:00:00'), '2027-03-09'],
    ['2027-03-24', [], '2027-03-23'],
    ['2027-03-03', [], undefined],
  ])('from %s keeps what has begun', (day, visits, lastDay) => {
    expect(lastDayToKeep(stored, day, visits)).toBe(lastDay);
  });

  it("reckons on the visit's clocks, and sends the stored values", () => {
    // The answer flips within the eleven minutes before now, so it depends on the hour and not on
    // the date alone.
    expect(needsDayVisits(stored, '2027-03-10', now)).toBe(true);
    expect(needsDayVisits(stored, '2027-03-10', now - 11 * 60_000)).toBe(false);
    // Clocks go forward in Chicago on this day: it begins at UTC-6 and ends at UTC-5, so the query
    // spans 23 hours.
    expect(dayQuery(stored.record, '2027-03-14')).toMatchObject({
      startDate: '2027-03-14T06:00:00Z',
      endDate: '2027-03-15T04:59:59Z',
    });
    // The last day takes the stored end time, 12:30, and the stored status is sent on unchanged.
    expect(shortenedSeries(stored, '2027-03-10', allSettings)).toMatchObject({
      ...{ startAt: '2027-03-03T11:00Z', until: '2027-03-10T12:30Z', visitStatus: '2' },
    });
  });
});

// A time-out of 00:30 after a time-in of 23:30 belongs to the next day if the planned visit itself
// crosses midnight; for a daytime visit it stays on the same date. A therapy of 45 minutes
// replaces the time-out: 23:30 plus 45 minutes is 00:15 on 4 March.
it.each<[string, Partial<VisitRecord>, Partial<VisitForm>, string]>([
  ['a night', night, {}, '2027-03-04T00:30Z'],
  ['a day', {}, {}, '2027-03-03T00:30Z'],
  ['a therapy', {}, { hasTherapyDuration: true, durationMin: 45 }, '2027-03-04T00:15Z'],
])('dates the time-out of %s', (_, record, fields, actualTimeOut) => {
  const context = opened(record);
  const form = { ...context.stored.form, actualDate: '2027-03-03', actualTimeOut: '00:30' };
  const started = updateActualTime({ ...form, ...fields }, 'actualTimeIn', '23:30', context);
  expect(planSave(started, context, scheduled)).toMatchObject({ info: { actualTimeOut } });
});

// The until day is included, as 16 March shows, and an empty until gives no days at all. Every
// second week from 10 March skips Monday the 15th and resumes on the 22nd and 24th.
it.each<[Partial<RepeatRule>, string, string[]]>([
  [{ cadence: 'weekly', weekdays: ['WE'] }, '2027-03-11', ['10']],
  [{ cadence: 'weekly', weekdays: ['WE', 'MO'], interval: 2 }, '2027-03-31', ['10', '22', '24']],
  [{ cadence: 'daily', interval: 3 }, '2027-03-16', ['10', '13', '16']],
  [{ cadence: 'daily' }, '', []],
])('counts the days of %o until %s', (rule, until, days) => {
  const dates = datesOf({ ...noRepeat, ...rule }, '2027-03-10', until);
  expect(dates.map((date) => date.slice(8))).toEqual(days);
});

// The planned visit is at 9:00 in New York, the stored one an hour long there.
it.each<[string, Partial<VisitRecord> | undefined, string[]]>([
  ['none', undefined, ['10']],
  ['weekly', undefined, []],
  ['weekly', { startAt: '2027-03-24' }, ['24']],
  ['weekly', { ...weekly, startTime: '08:30', endTime: '09:30' }, ['10', '17', '24', '31']],
  ['weekly', { ...weekly, repeatInterval: 2, startTime: '08:30', endTime: '09:30' }, ['17', '31']],
  ['daily', { ...weekly, startAt: '2027-03-15', endAt: '2027-03-15', repeatDays: 'MO' }, []],
])('names the days on which a %s visit meets %o: %s', (repeatType, other, days) => {
  // A planned visit that does not repeat answers with its own day, even without a found record. A
  // weekly one needs the record, and a single found visit gives its day without comparing hours.
  // Two series must share both day and hours: the fortnightly one from 3 March meets on the 17th
  // and 31st, and the Monday one starts at 11:00, after the planned visit has ended.
  const check = {
    ...{ startAt: '2027-03-10T09:00Z', endAt: '2027-03-10T10:00Z', until: '2027-04-30T10:00Z' },
    ...{ repeatType, repeatDays: repeatType === 'weekly' ? 'WE' : '', repeatInterval: 1 },
  } as VisitAvailabilityCheck;
  const record = other && opened({ ...other, locationTimeZone: 'America/New_York' }).stored.record;
  const dates = overlapDates(check, 'America/New_York', record);
  expect(dates.map((date) => date.slice(8))).toEqual(days);
});

// 23:00 on Wednesday in Los Angeles is 02:00 on Thursday in New York. The start moves by one day,
// so each weekday moves with it, and Saturday wraps round to Sunday. The until was already past
// midnight and keeps its date.
it('asks about a weekly night on the clocks of a zone in which it is morning', () => {
  const check = {
    ...{ startAt: '2027-03-10T23:00Z', endAt: '2027-03-11T00:30Z', until: '2027-04-30T00:30Z' },
    ...{ repeatType: 'weekly', repeatDays: 'WE,SA' },
  } as VisitAvailabilityCheck;
  expect(checkInZone(check, 'America/Los_Angeles', 'America/New_York')).toMatchObject({
    ...{ startAt: '2027-03-11T02:00Z', endAt: '2027-03-11T03:30Z', until: '2027-04-30T03:30Z' },
    repeatDays: 'TH,SU',
  });
});
