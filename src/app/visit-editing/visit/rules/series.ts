import { AppConstants } from '../../../core/constants/app-constants';
import { startOf } from '../../../core/helpers/date-math';
import { haveSameMembers } from '../../../core/helpers/lists';
import { wallTimeToInstant } from '../../../core/helpers/wall-time';
import { type RepeatRule, datesOf, occursOn, wallOf, weekdayOf } from '../../../schedule-center';
import { changeWeeklySelection } from '../../timing/repeat-rule';
import {
  type Span,
  addDays,
  daysBetween,
  endWall,
  momentAt,
  momentOf,
  spanOn,
  startWall,
} from '../../timing/span';
import {
  type RevisedSeries,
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

/** The next occurrence that hasn't begun; nothing during the last one. */
function nextDate(stored: StoredVisit, now: number, from = ''): string | undefined {
  return findOccurrence(
    stored,
    now,
    (span) => span.startDate >= from && !hasBegun(span, stored, now),
  );
}

/** The earliest day on which a split series can go on as a new one. */
export function revisedStartDateMinValue(stored: StoredVisit, now: number): string {
  return nextDate(stored, now) ?? addDays(stored.form.seriesEndDate, 1);
}

/** Where a series is split: at the occurrence that was opened, or else the next one. */
export function getRevisedDates(stored: StoredVisit, now: number, from = stored.form.startDate) {
  const next = nextDate(stored, now, from) ?? nextDate(stored, now);
  return next === undefined ? undefined : { old: addDays(next, -1), new: next };
}

/** The first day from `date` on that the new series has. An interval that is new can begin in any week. */
export function firstDayFrom(
  date: string,
  { repeat, revised }: VisitForm,
  { stored }: VisitContext,
): string {
  if (!stored) return date;
  const { form } = stored;
  const rule = repeat.interval === form.repeat.interval ? repeat : { ...repeat, interval: 1 };
  const first = revised?.countedFrom ?? form.seriesStartDate;
  const end = addDays(date, 732);
  for (let day = date; day < end; day = addDays(day, 1)) {
    if (occursOn(day, rule, first)) return day;
  }
  return date;
}

/** The days on which neither half of a split series has the visit that the whole one had. */
export function datesLeftOut(form: VisitForm, { stored }: VisitContext) {
  const { revised, repeat, seriesEndDate } = form;
  if (!stored || !revised) return [];
  const { startDate, until } = revised;
  const old = stored.form;
  // The last one may have moved behind the end of the series.
  const next = datesOf(repeat, startDate, addDays(until, 31)).find((date) => date > until);
  const isBehind = (date: string) =>
    next && date <= until && hasOneDay(form, old) && periodOf(date, form) === periodOf(next, form);
  return datesOf(old.repeat, old.seriesStartDate, old.seriesEndDate).filter(
    (date) => date > seriesEndDate && (date < startDate || isBehind(date)),
  );
}

function isSameRule(one: RepeatRule, other: RepeatRule): boolean {
  return (
    one.cadence === other.cadence &&
    one.interval === other.interval &&
    (one.cadence !== 'weekly' || haveSameMembers(one.weekdays, other.weekdays)) &&
    (one.cadence !== 'monthly' || one.monthly === other.monthly)
  );
}

function hasSameTimes(form: VisitForm, loaded: VisitForm): boolean {
  return (
    startWall(form) === startWall(loaded) &&
    endWall(form) === endWall(loaded) &&
    form.timeZone === loaded.timeZone &&
    isSameRule(form.repeat, loaded.repeat)
  );
}

/** The same people at the same times. */
function isSamePlan(form: VisitForm, loaded: VisitForm): boolean {
  return (
    hasSameTimes(form, loaded) &&
    areStaffIdsEqual(form, loaded) &&
    form.organization.trim() === loaded.organization.trim() &&
    form.patientID === loaded.patientID
  );
}

/** The same care at the same place. */
function isSameCare(form: VisitForm, loaded: VisitForm): boolean {
  const ids = ({ visitationTypeLocation, visitChair, therapyType, dosageAppointment }: VisitForm) =>
    [visitationTypeLocation, visitChair, therapyType, dosageAppointment].map((one) => one?.id);
  return (
    form.visitationType === loaded.visitationType &&
    form.visitAddress.trim() === loaded.visitAddress.trim() &&
    ids(form).join() === ids(loaded).join()
  );
}

/** Whether saving must split the series, because the change would rewrite its past. */
function isRecursiveEnabled(form: VisitForm, context: VisitContext): boolean {
  const loaded = context.stored?.form;
  if (!loaded || !isEditRecursiveRevised(context)) return false;
  return !isSamePlan(form, loaded) || form.showRevisedTimeUpdate;
}

/** The series is split for other people alone, who take it as it is. */
export function isHandedOver(form: VisitForm, { stored }: VisitContext): boolean {
  return !!stored && !form.showRevisedTimeUpdate && hasSameTimes(form, stored.form);
}

/**
 * The opened day of a series that isn't split by itself, if the change may be meant from there on: only
 * the user knows. Nothing where it is plain.
 */
export function possibleSplitDate(
  form: VisitForm,
  { stored, now }: VisitContext,
): string | undefined {
  if (!isEditSeriesMode(stored) || form.revised || hasBegun(stored.form, stored, now)) {
    return undefined;
  }
  const { startDate, seriesStartDate } = stored.form;
  const isWithin = startDate > seriesStartDate && startDate <= form.seriesEndDate;
  const hasMoved = form.seriesStartDate !== seriesStartDate;
  const isSame = isSamePlan(form, stored.form) && isSameCare(form, stored.form);
  return isWithin && !hasMoved && !isSame ? startDate : undefined;
}

/** The series changes from the day on, or from the first one after it that its new rule has. */
export function splitAt(form: VisitForm, date: string): VisitForm {
  const { repeat, seriesEndDate: until } = form;
  const [first = date] = datesOf(repeat, date, until);
  return { ...form, revised: { ...spanOn(first, form), until }, seriesEndDate: addDays(date, -1) };
}

/** Whether there is one visit a week or one a month, before and after. */
function hasOneDay({ repeat }: VisitForm, { repeat: old }: VisitForm): boolean {
  const { cadence } = repeat;
  const isWeekly =
    cadence === 'weekly' && [repeat, old].every(({ weekdays }) => weekdays.length === 1);
  return cadence === old.cadence && (isWeekly || cadence === 'monthly');
}

/** The first day of its week, or of its month if the visits are monthly. */
function periodOf(date: string, { repeat }: VisitForm): string {
  return momentOf(startOf(wallOf(date), repeat.cadence === 'monthly' ? 'month' : 'week')).date;
}

/**
 * The last day that the old half proposes. A visit that only moves within its week or month must not
 * come twice there, so the old one goes with it.
 */
function oldEnd(form: VisitForm, revised: RevisedSeries, stored: StoredVisit, now: number): string {
  const { startDate, from = startDate } = revised;
  // The old half may be longer than the series was.
  const old = { ...stored, form: { ...stored.form, seriesEndDate: from } };
  const moved = hasOneDay(form, stored.form) && nextDate(old, now, periodOf(startDate, form));
  return addDays(moved || from, -1);
}

/** Runs after every change, so that the dates of a split show before the save. */
export function onRevisedChange(form: VisitForm, context: VisitContext): VisitForm {
  const { stored, now } = context;
  const { revised } = form;
  const isActive = isRecursiveEnabled(form, context);
  if (!stored || isActive === !!revised) {
    const isProposed = stored && revised && !revised.isOldEndPicked;
    return isProposed ? { ...form, seriesEndDate: oldEnd(form, revised, stored, now) } : form;
  }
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

/** The date with which the rule begins. */
export function firstDateOf(form: VisitForm, { stored }: VisitContext): string {
  return (
    form.revised?.startDate ?? (isEditSeriesMode(stored) ? form.seriesStartDate : form.startDate)
  );
}

/** The weekday that a weekly rule can't do without; nothing after a tick that may be taken back. */
export function lockedWeekday(form: VisitForm, context: VisitContext): string {
  const { startDate = '', firstThen = '' } = form.revised ?? {};
  const isBroughtForward = startDate < firstThen && form.repeat.weekdays.length > 1;
  return isBroughtForward ? '' : weekdayOf(firstDateOf(form, context));
}

/** The earliest last day of a series being edited: what has taken place stays in it. */
export function endOnSeriesMinDate(form: VisitForm, context: VisitContext): string {
  const { stored, now } = context;
  if (!stored || !isEditRecursiveRevised(context)) return addDays(form.seriesStartDate, 1);
  const today = momentAt(now, stored.form.timeZone).date;
  const lastBegun = addDays(revisedStartDateMinValue(stored, now), -1);
  return form.revised || lastBegun < today ? lastBegun : today;
}
