/*
 * Exercises the edits of a visit's dates, times and repeat rule as pure functions from one form to
 * the next, with the assertions reading the resulting form. Each scenario builds a context, folds
 * a list of edits over a form with `after`, and compares a compact string or list of dates. The
 * edits run in the given order, and later ones depend on what earlier ones left in the form, such
 * as a proposed new half or an end that was picked. The cases go from single visits and series yet
 * to begin to running series that are split in an old and a new half.
 */
import { addDays } from '../../timing/span';
import * as changes from './schedule-changes';
import { datesLeftOut, lockedWeekday, onRevisedChange } from './series';
import { ofNewVisit, opened, weekly } from './testing';
import { type VisitContext, type VisitForm, newVisitForm } from './visit-form';

type Change = (form: VisitForm, context: VisitContext) => VisitForm;

/**
 * Runs `onRevisedChange` after each deed, not once at the end, so the next deed finds the new half
 * and the old end that the last one led to. Without deeds the form comes back untouched.
 */
const after = (context: VisitContext, form: VisitForm, ...deeds: Change[]) =>
  deeds.reduce((next, deed) => onRevisedChange(deed(next, context), context), form);

/** A Wednesday's visit of which nothing is stored yet. */
const wednesday = newVisitForm({ date: '2027-03-10', time: '09:00' });
const startOn =
  (date: string): Change =>
  (form, context) =>
    changes.startDateChange(form, date, context);
const startAt =
  (time: string): Change =>
  (form, context) =>
    changes.startTimeChange(form, time, context);

describe('another start', () => {
  const night = opened({ startTime: '22:00', endAt: '2027-03-04', endTime: '02:00' });
  const weekend = opened({ startTime: '08:00', endAt: '2027-03-05', endTime: '18:00' });

  // A stored visit moves with its length: 22:00 to 02:00 is four hours, so a start at 23:00 ends
  // at 03:00 the next day. A stay keeps its distance in days, here two. The new visit lasts 30
  // minutes, which from 23:45 carries its end past midnight.
  it.each<[string, VisitContext, Change, string]>([
    ['a stored visit', opened(), startAt('14:00'), '03-03 14:00 to 03-03 15:30'],
    ['a stored night', night, startAt('23:00'), '03-03 23:00 to 03-04 03:00'],
    ['a stored stay', weekend, startOn('2027-03-10'), '03-10 08:00 to 03-12 18:00'],
    ['a new visit', ofNewVisit, startAt('23:45'), '03-10 23:45 to 03-11 00:15'],
  ])('keeps the length of %s', (_, context, deed, span) => {
    const form = after(context, context.stored?.form ?? wednesday, deed);
    const { startDate, startTime, endDate, endTime } = form;
    const shown = `${startDate.slice(5)} ${startTime} to ${endDate.slice(5)} ${endTime}`;
    expect(shown).toBe(span);
  });

  it('leaves a chosen last day alone, and the weekdays that were ticked', () => {
    const weeklyFrom = after(
      ofNewVisit,
      wednesday,
      (form, context) => changes.recurrenceChange(form, true, context),
      (form, context) => changes.scheduleCadenceChange(form, 'weekly', context),
      (form) => ({ ...form, endOn: '2027-04-14' }),
    );
    // Adds to the weekdays the form has by then, so it must stand in the list at the point where
    // the user would tick.
    const tick =
      (weekday: string): Change =>
      (form) => ({
        ...form,
        repeat: { ...form.repeat, weekdays: [...form.repeat.weekdays, weekday] },
      });
    const ruleAfter = (...deeds: Change[]) => {
      const { repeat, endOn } = after(ofNewVisit, weeklyFrom, ...deeds);
      return `${[...repeat.weekdays].sort().join()} until ${endOn}`;
    };
    const [monday, tuesday] = [startOn('2027-03-15'), startOn('2027-03-16')];
    // The Wednesday came with the first date and leaves with it, while a ticked day stays even
    // after the start has been on it and moved on.
    expect(ruleAfter(tuesday)).toBe('TU until 2027-04-14');
    expect(ruleAfter(tick('MO'), tick('TH'), monday)).toBe('MO,TH until 2027-04-14');
    expect(ruleAfter(tick('MO'), monday, tuesday)).toBe('MO,TU until 2027-04-14');
    // The new start lies behind the chosen last day of 04-14, so the end gives way to the day
    // after the visit.
    expect(ruleAfter(startOn('2027-05-05'))).toBe('WE until 2027-05-06');
  });

  // 2027-03-31 is a Wednesday. Moving the start to a Tuesday swaps WE for TU and leaves MO alone;
  // moving it to a Monday that the rule already has changes no weekday.
  it.each([
    ['WE', '2027-04-06', 'TU'],
    ['MO,WE', '2027-04-05', 'MO,WE'],
    ['MO,WE', '2027-04-06', 'MO,TU'],
  ])('of a stored series of %s on %s gives %s', (repeatDays, date, weekdays) => {
    const future = { ...weekly, startAt: '2027-03-31', endAt: '2027-03-31', repeatDays };
    const context = opened({ ...future, untilDate: '2027-05-31' }, 2);
    const form = changes.seriesStartDateChange(context.stored.form, date, context);
    expect([...form.repeat.weekdays].sort().join()).toBe(weekdays);
    expect(form.seriesEndDate).toBe('2027-05-31');
  });
});

describe('a running series that is handed over', () => {
  // Today's visit has begun. The one of the 24th was opened.
  const context = opened(weekly, 2, ['2027-03-24T11:00:00', '2027-03-24T12:30:00']);
  const handOver: Change = (form) => ({ ...form, assignees: [{ id: '38', name: 'Priya' }] });
  const goOn =
    (date: string): Change =>
    (form) =>
      changes.revisedStartDateChange(form, date, context);
  const end =
    (date: string): Change =>
    (form) =>
      changes.seriesEndDateChange(form, date, context);

  // The pair holds the old half's last day and the new half's first; the last list holds the dates
  // that neither covers. With an end picked on 03-16 and a start on 03-31, the Wednesdays 03-17
  // and 03-24 drop out. An end on 03-25 overtakes the proposed start of 03-24, so the new half
  // goes on with the next Wednesday, 03-31.
  it.each<[string, Change[], [string, string], string[]]>([
    ['proposes the opened day', [], ['03-23', '03-24'], []],
    ['ends the old half before an earlier start', [goOn('2027-03-17')], ['03-16', '03-17'], []],
    ['ends the old half before a later start', [goOn('2027-03-31')], ['03-30', '03-31'], []],
    ['keeps an end that was chosen', [end('2027-03-16')], ['03-16', '03-24'], ['03-17']],
    [
      'keeps it when the start moves, too',
      [end('2027-03-16'), goOn('2027-03-31')],
      ['03-16', '03-31'],
      ['03-17', '03-24'],
    ],
    ['goes on by its rule after a later end', [end('2027-03-25')], ['03-25', '03-31'], []],
  ])('%s', (_, deeds, days, leftOut) => {
    const form = after(context, context.stored.form, handOver, ...deeds);
    const dates = [form.seriesEndDate, form.revised?.startDate ?? ''];
    expect(dates).toEqual(days.map((day) => `2027-${day}`));
    expect(datesLeftOut(form, context)).toEqual(leftOut.map((day) => `2027-${day}`));
    expect(form.repeat.weekdays).toEqual(['WE']);
  });

  it("leaves a pause that was chosen, and no day of another rule to the old half's staff", () => {
    const long = opened({ ...weekly, untilDate: '2027-05-31' }, 2);
    const handed = after(long, long.stored.form, handOver);
    const pause = after(long, handed, end('2027-03-25'), goOn('2027-04-07'));
    expect([pause.seriesEndDate, pause.revised?.startDate]).toEqual(['2027-03-25', '2027-04-07']);
    // From Monday 03-29 a Friday rule first has 04-02. Wednesday 03-31 is a day of the old rule
    // only, so it must be reported as left out rather than quietly stay with the old half.
    const repeat = { ...handed.repeat, weekdays: ['FR'] };
    const onFridays = after(long, { ...handed, repeat }, (form) =>
      changes.revisedStartDateChange(form, '2027-03-29', long),
    );
    expect(datesLeftOut(onFridays, long)).toEqual(['2027-03-31']);
  });

  const from = { startAt: '2027-03-02', endAt: '2027-03-02', untilDate: '2027-05-31' };
  const monthly = { ...weekly, ...from, repeatType: 'monthly', repeatDays: '' };
  // The picked date is a lower bound, and the new half begins on the rule's next day. Every second
  // week counted from 03-02 has the weeks of 03-01, 03-15 and 03-29, so picking 03-22 skips that
  // whole week and gives 03-30.
  it.each<[string, object, string, string]>([
    ['every Wednesday', weekly, '2027-03-29', '03-31 WE'],
    [
      'Tuesdays and Thursdays',
      { ...weekly, ...from, repeatDays: 'TU,TH' },
      '2027-03-26',
      '03-30 TU,TH',
    ],
    [
      'every second week',
      { ...weekly, ...from, repeatDays: 'TU,TH', repeatInterval: 2 },
      '2027-03-22',
      '03-30 TU,TH',
    ],
    ['each 2nd of a month', { ...monthly, repeatMonthType: 'dayOfMonth' }, '2027-04-01', '04-02 '],
    ['each first Tuesday', { ...monthly, repeatMonthType: 'dayOfWeek' }, '2027-04-01', '04-06 '],
    ['the last day', weekly, '2027-03-31', '03-31 WE'],
  ])('keeps its days and its end: %s', (_, fields, date, days) => {
    const running = opened(fields, 2);
    const { revised, repeat, seriesEndDate } = after(
      running,
      running.stored.form,
      handOver,
      (form) => changes.revisedStartDateChange(form, date, running),
    );
    expect(`${revised!.startDate.slice(5)} ${repeat.weekdays.join()}`).toBe(days);
    expect(revised!.until).toBe(running.stored.form.seriesEndDate);
    // Strictly before, as a shared day would be in both halves.
    expect(seriesEndDate < revised!.startDate).toBe(true);
  });

  it('keeps its length at another time', () => {
    const form = after(context, context.stored.form, handOver, (each) =>
      changes.revisedStartTimeChange(each, '14:00'),
    );
    expect(form.revised).toMatchObject({ startTime: '14:00', endTime: '15:30' });
  });
});

// Picking Monday 03-22 without moving there starts the half on Wednesday 03-24. Ticking MO then
// puts the picked day into the rule and the start goes back to 03-22, yet no weekday is locked, so
// the tick can still be undone.
it.each([
  ['its own day', '2027-03-24', false, 'FR', 'WE'],
  ['another, to which it moves', '2027-03-22', true, 'FR', 'MO'],
  ['another, while it keeps its days', '2027-03-22', false, 'FR', 'WE'],
  ['another that is ticked then, maybe by mistake', '2027-03-22', false, 'MO', ''],
])('the first weekday of a new half stays: %s', (_, date, movesThere, ticked, locked) => {
  const context = opened(weekly, 2);
  const tick = ({ repeat }: VisitForm) => ({ ...repeat, weekdays: [...repeat.weekdays, ticked] });
  const form = after(
    context,
    context.stored.form,
    (each) => ({ ...each, showRevisedTimeUpdate: true }),
    (each) => changes.revisedStartDateChange(each, date, context, movesThere),
    (each) => changes.ruleChange(each, tick(each), context),
  );
  expect(lockedWeekday(form, context)).toBe(locked);
});

describe('a Wednesday series that moves within its week', () => {
  const context = opened(weekly, 2);
  const isOn =
    (value: boolean): Change =>
    (form) =>
      changes.showRevisedTimeUpdateChange(form, value, context);
  // Counts from the last day of February, so 18 is 18 March and 32 is 1 April.
  const start =
    (day: number, movesThere = true): Change =>
    (form) =>
      changes.revisedStartDateChange(form, addDays('2027-02-28', day), context, movesThere);
  const end =
    (day: number): Change =>
    (form) =>
      changes.seriesEndDateChange(form, `2027-03-${day}`, context);
  const until =
    (date: string): Change =>
    (form) =>
      changes.revisedEndDateChange(form, date);
  // Replaces the whole set of weekdays, unlike a tick that adds one.
  const tick =
    (...weekdays: string[]): Change =>
    (form) =>
      changes.ruleChange(form, { ...form.repeat, weekdays }, context);
  const monthly: Change = (form) => changes.scheduleCadenceChange(form, 'monthly', context);
  const assign: Change = (form) => ({ ...form, assignees: [{ id: '38', name: 'Priya' }] });

  // Moving to Thursday 03-18 takes along Wednesday 03-17 of the same week, so the old half ends on
  // 03-16. That holds while the rule has one weekday and the visit hasn't begun; with TH,FR the
  // old half keeps 03-17. A picked end survives a later start but not one on or before it, and
  // choosing the end that is already shown doesn't count as picking.
  it.each<[string, Change[], string]>([
    ['takes the old visit along', [start(18)], '03-16 03-18 TH'],
    ['leaves one that has begun', [start(11)], '03-10 03-11 TH'],
    ['takes it along beyond its last day', [start(39)], '04-06 04-08 TH'],
    ['leaves that of another week', [start(22)], '03-21 03-22 MO'],
    [
      'takes it along by a tick',
      [start(18, false), tick('WE', 'TH'), tick('TH')],
      '03-16 03-18 TH',
    ],
    ['leaves it beside a second day', [start(18), tick('TH', 'FR')], '03-17 03-18 TH,FR'],
    ['leaves it after a second thought', [start(18), start(25)], '03-23 03-25 TH'],
    [
      'keeps a picked end, whatever is ticked',
      [start(18), end(17), tick('TH', 'FR'), tick('TH')],
      '03-17 03-18 TH',
    ],
    ['gives it up for an earlier start', [end(25), start(18)], '03-16 03-18 TH'],
    ['follows after a mere look at the end', [start(18), end(16), start(25)], '03-23 03-25 TH'],
    ['leaves all before a monthly rule', [start(25), monthly], '03-24 03-25 '],
    ['keeps a picked end where it is extended', [end(31), start(32)], '03-31 04-01 TH'],
    ['keeps a picked end at another start', [start(18), end(17), start(19)], '03-17 03-19 FR'],
    ['has its own days again', [start(22), isOn(false)], '03-31  WE'],
    ['is only handed over then', [start(22), assign, isOn(false)], '03-16 03-17 WE'],
  ])('%s', (_, deeds, meant) => {
    // The switch goes on first, because the edits of the new half change nothing while there is
    // none.
    const form = after(context, context.stored.form, isOn(true), ...deeds);
    const { seriesEndDate, revised, repeat } = form;
    const days = [seriesEndDate, revised?.startDate ?? ''].map((day) => day.slice(5)).join(' ');
    expect(`${days} ${repeat.weekdays.join()}`).toBe(meant);
  });

  // With Thursdays from 03-18, the visit of 03-31 would move to 04-01, behind the last day, and so
  // is named until the end is extended to 04-01. With Mondays from 03-22 the old half keeps 03-17,
  // and 03-29 still lies within the series, so nothing is lost.
  it.each<[string, Change[], string]>([
    ['also the last one, which moves behind the end', [start(18)], '03-17 03-31'],
    ['not if the end moves, too', [start(18), until('2027-04-01')], '03-17'],
    ['nor if it moves to an earlier day', [start(22)], ''],
  ])('names the visits that fall away, %s', (_, deeds, meant) => {
    const form = after(context, context.stored.form, isOn(true), ...deeds);
    const days = datesLeftOut(form, context).map((day) => day.slice(5));
    expect(days.join(' ')).toBe(meant);
  });
});
