import { AppConstants } from '../../../core/constants/app-constants';
import { diff, startOf } from '../../../core/helpers/date-math';
import { wallOf } from '../../../core/helpers/day-and-time';
import { haveSameMembers } from '../../../core/helpers/lists';
import { wallTimeToInstant } from '../../../core/helpers/wall-time';
import { type RepeatRule, changeWeeklySelection, weekdayOf } from '../../timing/repeat-rule';
import {
  type Span,
  addDays,
  daysBetween,
  endWall,
  momentAt,
  spanOn,
  startWall,
} from '../../timing/span';
import {
  type StoredVisit,
  type VisitContext,
  type VisitForm,
  areStaffIdsEqual,
} from './visit-form';

// Past, begun and ended are decided on the clocks of the stored visit's zone.

export function hasBegun(span: Span, { form }: StoredVisit, now: number): boolean {
  return wallTimeToInstant(startWall(span), form.timeZone) <= now;
}

export function hasEnded(span: Span, { form }: StoredVisit, now: number): boolean {
  return wallTimeToInstant(endWall(span), form.timeZone) < now;
}

export function isEditSeriesMode(stored: StoredVisit | undefined): stored is StoredVisit {
  return !!stored?.form.recurrence && stored.editType === AppConstants.editType.series;
}

/** Weeks begin on Sunday, and a month without the day is skipped. */
function occursOn(date: string, rule: RepeatRule, firstDate: string): boolean {
  const [wall, first] = [wallOf(date), wallOf(firstDate)];
  const isDue = (count: number) => count % rule.interval === 0;
  const [day, firstDay] = [wall, first].map((each) => new Date(each).getUTCDate());
  switch (rule.cadence) {
    case 'none':
      return date === firstDate;
    case 'daily':
      return isDue(daysBetween(firstDate, date));
    case 'weekly':
      return (
        rule.weekdays.includes(weekdayOf(date)) &&
        isDue(diff(startOf(wall, 'week'), startOf(first, 'week'), 'weeks'))
      );
    case 'monthly':
      return (
        isDue(diff(startOf(wall, 'month'), startOf(first, 'month'), 'months')) &&
        (rule.monthly === AppConstants.dayOfWeek
          ? weekdayOf(date) === weekdayOf(firstDate) &&
            Math.ceil(day / 7) === Math.ceil(firstDay / 7)
          : day === firstDay)
      );
  }
}

/** The days on which a rule gives a visit, from its first day on. */
export function datesOf(rule: RepeatRule, firstDate: string, until: string): string[] {
  const dates: string[] = [];
  for (let date = firstDate; date && date <= until; date = addDays(date, 1)) {
    if (occursOn(date, rule, firstDate)) dates.push(date);
  }
  return dates;
}

/** The date of the first occurrence that fits, among those that aren't over by `now`'s day. */
function findOccurrence(stored: StoredVisit, now: number, fits: (span: Span) => boolean) {
  const { form } = stored;
  const today = momentAt(now, form.timeZone).date;
  const earliest = addDays(today, -daysBetween(form.startDate, form.endDate));
  let date = earliest > form.seriesStartDate ? earliest : form.seriesStartDate;
  for (; date <= form.seriesEndDate; date = addDays(date, 1)) {
    if (occursOn(date, form.repeat, form.seriesStartDate) && fits(spanOn(date, form))) return date;
  }
  return undefined;
}

export function isSeriesCompleted(stored: StoredVisit, now: number): boolean {
  return !findOccurrence(stored, now, (span) => !hasEnded(span, stored, now));
}

/** The whole series is being edited, and it has begun but not ended. */
export function isEditRecursiveRevised({ stored, now }: VisitContext): boolean {
  return (
    isEditSeriesMode(stored) &&
    hasBegun(spanOn(stored.form.seriesStartDate, stored.form), stored, now) &&
    !isSeriesCompleted(stored, now)
  );
}

/** The next occurrence that hasn't begun, and the day before it; nothing during the last one. */
export function getRevisedDates(stored: StoredVisit, now: number) {
  const next = findOccurrence(stored, now, (span) => !hasBegun(span, stored, now));
  return next === undefined ? undefined : { old: addDays(next, -1), new: next };
}

function isSameRule(one: RepeatRule, other: RepeatRule): boolean {
  return (
    one.cadence === other.cadence &&
    one.interval === other.interval &&
    (one.cadence !== 'weekly' || haveSameMembers(one.weekdays, other.weekdays)) &&
    (one.cadence !== 'monthly' || one.monthly === other.monthly)
  );
}

/** Whether saving must split the series, because the change would rewrite its past. */
function isRecursiveEnabled(form: VisitForm, context: VisitContext): boolean {
  const loaded = context.stored?.form;
  if (!loaded || !isEditRecursiveRevised(context)) return false;
  const isUnchanged =
    startWall(form) === startWall(loaded) &&
    endWall(form) === endWall(loaded) &&
    form.timeZone === loaded.timeZone &&
    isSameRule(form.repeat, loaded.repeat) &&
    areStaffIdsEqual(form, loaded) &&
    form.organization.trim() === loaded.organization.trim() &&
    form.patientID === loaded.patientID;
  return !isUnchanged || form.showRevisedTimeUpdate;
}

/** Runs after every change, so that the dates of a split show before the save. */
export function onRevisedChange(form: VisitForm, context: VisitContext): VisitForm {
  const { stored, now } = context;
  const isActive = isRecursiveEnabled(form, context);
  if (!stored || isActive === !!form.revised) return form;
  if (!isActive) return { ...form, revised: null, seriesEndDate: stored.form.seriesEndDate };

  const proposed = getRevisedDates(stored, now);
  const first = proposed?.new ?? addDays(stored.form.seriesEndDate, 1);
  return {
    ...form,
    // Without a next occurrence the end lies before the start: the user has to choose one.
    revised: { ...spanOn(first, form), until: form.seriesEndDate },
    seriesEndDate: proposed?.old ?? stored.form.seriesEndDate,
    repeat: changeWeeklySelection(form.repeat, proposed?.new ?? ''),
  };
}

/** The date whose weekday a weekly rule can't do without. */
export function firstDateOf(form: VisitForm, { stored }: VisitContext): string {
  return (
    form.revised?.startDate ?? (isEditSeriesMode(stored) ? form.seriesStartDate : form.startDate)
  );
}

/** The earliest last day of a series being edited: what has taken place stays in it. */
export function endOnSeriesMinDate(form: VisitForm, context: VisitContext): string {
  const { stored, now } = context;
  if (!stored || !isEditRecursiveRevised(context)) return addDays(form.seriesStartDate, 1);
  const today = momentAt(now, stored.form.timeZone).date;
  const lastBegun = getRevisedDates(stored, now)?.old ?? stored.form.seriesEndDate;
  return form.revised || lastBegun < today ? lastBegun : today;
}
