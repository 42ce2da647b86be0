/*
 * Checks the availability form from its first time slot to the payload that is sent. Most cases
 * start from one form, opened on a fixed Tuesday by the staff member 34, and pass it through the
 * same functions that handle picks in the page. The main concerns are how the end and the last day
 * follow a pick, when a daily rule is set aside and comes back, and that an occurrence edited
 * across zones keeps its own wall time.
 */
import { changedFields } from '../../../core/helpers/merge-record';
import type { AvailabilityRecord } from '../availability.records';
import { availabilityFields } from './availability-changes';
import {
  changeSchedule,
  endsBeforeStart,
  filledForm,
  newForm,
  readEdited,
  toPayload,
  toUpdatePayload,
  withPicked,
} from './availability-form';

// A Tuesday.
const formAt = (time = '10:10', userId = 34) =>
  newForm(
    { name: 'Ann Lee', userId },
    { ownId: '34', timezone: 'America/New_York', now: { date: '2027-03-02', time } },
  );

type Form = ReturnType<typeof formAt>;

/**
 * The year is cut off, so "2027-03-02" reads "03-02" and a span over midnight is easy to see.
 */
const spanText = ({ startDate, startTime, endDate, endTime }: ReturnType<typeof formAt>) =>
  `${startDate.slice(5)} ${startTime} to ${endDate.slice(5)} ${endTime}`;

describe('the availability form', () => {
  // The slot starts at the next full or half hour strictly after now, so 10:30 gives 11:00, and it
  // lasts an hour even into the next day.
  it.each([
    ['10:10', '03-02 10:30 to 03-02 11:30'],
    ['10:30', '03-02 11:00 to 03-02 12:00'],
    ['22:45', '03-02 23:00 to 03-03 00:00'],
    ['23:45', '03-03 00:00 to 03-03 01:00'],
  ])('at %s offers %s', (time, slot) => {
    expect(spanText(formAt(time))).toBe(slot);
  });

  // The last column is whether the end lies before the start. An end at 10:30, equal to the start,
  // passes, and 10:00 doesn't.
  it.each([
    ['10:10', 'startTime', '23:30', '03-02 23:30 to 03-03 00:30', false],
    ['10:10', 'startDate', '2027-03-09', '03-09 10:30 to 03-09 11:30', false],
    ['22:45', 'startDate', '2027-03-09', '03-09 23:00 to 03-10 00:00', false],
    ['10:10', 'endTime', '10:30', '03-02 10:30 to 03-02 10:30', false],
    ['10:10', 'endTime', '10:00', '03-02 10:30 to 03-02 10:00', true],
  ] as const)('opened at %s, %s %s gives %s', (time, field, value, span, isRefused) => {
    const form = withPicked(formAt(time), field, value);
    expect([spanText(form), endsBeforeStart(form)]).toEqual([span, isRefused]);
  });

  it('starts a cadence from the form’s dates, and keeps a chosen last day', () => {
    const weekly = changeSchedule(formAt(), 'weekly');
    // The form ends on 03-02, and a new series lasts at least until the day after its end, so the
    // last day becomes 03-03.
    expect(toPayload(weekly)).toMatchObject({ repeatDays: 'TU', repeatUntil: '2027-03-03' });

    const longer = withPicked(weekly, 'repeatUntil', '2027-06-01');
    // An interval of 3 is put in to show that a new cadence starts from a fresh rule, with an
    // interval of 1 again. The last day is kept because it is later than the minimum.
    const monthly = changeSchedule({ ...longer, rule: { ...longer.rule, interval: 3 } }, 'monthly');
    expect(toPayload(monthly)).toMatchObject({
      repeatDays: '',
      repeatInterval: 1,
      repeatMonthType: 'dayOfMonth',
      repeatUntil: '2027-06-01',
    });
    expect(changeSchedule(monthly, 'none').repeatUntil).toBe('');
  });

  it.each([
    ['endDate', '2027-03-03'],
    ['startTime', '23:30'],
  ] as const)('stops repeating daily when %s carries it over midnight', (field, value) => {
    // A start at 23:30 carries the end to 00:30 on the next day, which has the same effect as
    // picking that end date.
    const form = withPicked(changeSchedule(formAt(), 'daily'), field, value);
    expect([form.rule.cadence, form.repeatUntil]).toEqual(['none', '']);
  });

  it.each<[string, Parameters<typeof withPicked>[1], string]>([
    ['the end time', 'endTime', '23:00'],
    ['the start time', 'startTime', '16:00'],
    ['the end date', 'endDate', '2027-03-10'],
  ])('repeats daily again once %s is back', (_, field, value) => {
    const daily = { cadence: 'daily', interval: 1, weekdays: [], monthly: '' } as const;
    const opened = { startDate: '2027-03-10', endDate: '2027-03-10', repeatUntil: '2027-03-19' };
    const stored = { ...formAt(), ...opened, startTime: '16:00', endTime: '23:00', rule: daily };
    // The stored span lasts seven hours. Moved to 18:00 it keeps them and ends at 01:00 on the
    // next day, so the daily rule is set aside with its last day.
    const late = withPicked(stored, 'startTime', '18:00', true);
    expect([spanText(late), late.rule.cadence]).toEqual(['03-10 18:00 to 03-11 01:00', 'none']);
    // Each pick brings the end back to 03-10. For the end time this works because 01:00 isn't
    // after 18:00, which marks the end as carried over, and 23:00 fits on the day of the start.
    const { rule, repeatUntil, endDate } = withPicked(late, field, value, true);
    expect([rule, repeatUntil, endDate]).toEqual([daily, '2027-03-19', '2027-03-10']);
  });

  it('lasts into the next day where that was picked, and never ends before it starts', () => {
    const daily = changeSchedule(formAt(), 'daily');
    // The end of 11:30 is after the start of 10:30, so the next day was picked and not carried
    // over. Picking 12:00 therefore leaves the end date alone.
    const long = withPicked(withPicked(daily, 'endDate', '2027-03-03'), 'endTime', '12:00');
    expect(spanText(long)).toBe('03-02 10:30 to 03-03 12:00');
    const later = withPicked(long, 'startDate', '2027-03-09');
    // The rule was set aside with 03-04 as its last day. By now the start is 03-09, so the last
    // day is raised to that when the rule returns.
    const { rule, repeatUntil } = withPicked(later, 'endDate', '2027-03-09');
    expect([rule.cadence, repeatUntil]).toEqual(['daily', '2027-03-09']);
  });

  it('ends on its last day when that is changed', () => {
    const rule = changeSchedule(formAt(), 'daily').rule;
    const stored = { ...formAt(), rule, repeatUntil: '2027-03-02' };
    // A stored series may end on the day it starts. Without the last argument the minimum would be
    // the day after the end, 03-03.
    expect(withPicked(stored, 'startDate', '2027-03-02', true).repeatUntil).toBe('2027-03-02');
    expect(withPicked(stored, 'startDate', '2027-03-03', true).repeatUntil).toBe('2027-03-03');
  });

  it.each([
    ['nothing', (form: Form) => ({ ...form }), true],
    ['a time', (form: Form) => withPicked(form, 'startTime', '09:00'), false],
    ['a reason that went with its kind', (form: Form) => ({ ...form, nonAvailReason: 'x' }), true],
    [
      'a rule that was given up',
      (form: Form) => changeSchedule(changeSchedule(form, 'weekly'), 'none'),
      true,
    ],
  ])('knows whether %s would be lost', (_case, change, isSame) => {
    // Both forms are built anew, so it is their content that is compared and not their identity.
    const changed = changedFields(formAt(), change(formAt()), availabilityFields);
    expect(changed.length === 0).toBe(isSame);
  });

  it('names the staff member only for others, and a reason only when unavailable', () => {
    // The reason is in the form, but its kind is still available, so the payload carries an empty
    // one.
    const own = toPayload({ ...formAt(), nonAvailReason: 'Leave' });
    expect(own).toMatchObject({ type: 1, nonAvailReason: '' });
    expect(own).not.toHaveProperty('staffId');
    expect(
      toPayload({ ...formAt('10:10', 38), availabilityType: '2', nonAvailReason: 'Leave' }),
    ).toMatchObject({ type: 2, staffId: '38', nonAvailReason: 'Leave' });
  });

  // The stored times span nine hours, so a start at 09:00 ends at 18:00. Wednesday 03-03 is among
  // the days already and changes nothing, while Saturday 03-06 takes the place of Tuesday, the day
  // of the old start.
  it.each([
    ['startTime', '09:00', 'MO,TU,WE,TH,FR 03-02 09:00 to 18:00'],
    ['startDate', '2027-03-03', 'MO,TU,WE,TH,FR 03-03 08:00 to 17:00'],
    ['startDate', '2027-03-06', 'MO,WE,TH,FR,SA 03-06 08:00 to 17:00'],
  ] as const)('keeps stored working days when their %s becomes %s', (field, value, expected) => {
    const rule = { ...changeSchedule(formAt(), 'weekly').rule, impliedWeekday: undefined };
    const weekdays = ['MO', 'TU', 'WE', 'TH', 'FR'];
    const times = { startTime: '08:00', endTime: '17:00', repeatUntil: '2027-04-27' };
    const stored = { ...formAt(), ...times, rule: { ...rule, weekdays } };
    const next = withPicked(stored, field, value, true);
    const { startDate, startTime, endTime, repeatUntil } = next;
    const days = next.rule.weekdays.join();
    expect(`${days} ${startDate.slice(5)} ${startTime} to ${endTime}`).toBe(expected);
    expect(repeatUntil).toBe('2027-04-27');
  });

  // The calendar shows New York; the last column is the tapped occurrence in the record's zone.
  it.each([
    ['America/New_York', '2027-03-09 09:00', '2027-03-09T09:00'],
    ['America/Chicago', '2027-03-16 10:00', '2027-03-16T09:00'],
    ['Australia/Sydney', '2027-03-08 17:00', '2027-03-09T09:00'],
    ['Europe/London', '2027-03-16 05:00', '2027-03-16T09:00'],
    ['UTC', '2027-11-07 01:30', '2027-11-07T06:30'],
  ])('saved untouched, an occurrence in %s tapped at %s stays at %s', (zone, shown, own) => {
    // In the UTC case 01:30 occurs twice in New York that night, as 05:30 and as 06:30 UTC. The
    // expected 06:30 comes from the record, as only the day is taken from the tap.
    const [date, time] = own.split('T');
    const record: AvailabilityRecord = {
      startAt: `2027-03-02T${time}:00Z`,
      endAt: '2027-03-03T02:00:00Z',
      locationTimeZone: zone,
      repeatType: 'weekly',
      repeatDays: 'SU,TU',
      until: '2027-12-31T00:00:00Z',
      availabilityType: 3,
      staffId: 34,
    };
    const [start, startTime] = shown.split(' ');
    const tapped = { id: 'key', start, startTime, end: '', endTime: '' };
    const edited = readEdited(record, tapped, 'America/New_York');
    const form = filledForm(formAt(), record, edited);
    const kept = { timezone: zone, startDate: date, startTime: time, endTime: '02:00' };

    // Edit type 1 changes the tapped occurrence alone, so the rule is dropped, though the form
    // still holds it.
    expect(toUpdatePayload(form, edited, 1)).toMatchObject({
      ...kept,
      previousStartAt: `${own}Z`,
      repeatSchedule: 'none',
      repeatDays: '',
      repeatUntil: '',
    });
    // Edit type 2 sends the whole rule, yet `previousStartAt` remains the tapped occurrence and
    // not the first one of the series. The last day is read as a wall date, so no zone shifts it.
    expect(toUpdatePayload(form, edited, 2)).toMatchObject({
      ...kept,
      previousStartAt: `${own}Z`,
      availabilityType: '3',
      repeatSchedule: 'weekly',
      repeatInterval: 1,
      repeatDays: 'SU,TU',
      repeatUntil: '2027-12-31',
    });
  });
});
