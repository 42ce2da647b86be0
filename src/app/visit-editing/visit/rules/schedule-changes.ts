import { AppConstants } from '../../../core/constants/app-constants';
import { instantToWallTime } from '../../../core/helpers/wall-time';
import { type Cadence, type RepeatRule, datesOf, noRepeat } from '../../../schedule-center';
import { changeWeeklySelection, moveFirstDate, withCadence } from '../../timing/repeat-rule';
import {
  type Span,
  addDays,
  daysBetween,
  endWall,
  later,
  movedTo,
  spanBetween,
  spanFrom,
  spanOn,
  startWall,
} from '../../timing/span';
import { firstDateOf, firstDayFrom, isEditSeriesMode, onRevisedChange } from './series';
import type { RevisedSeries, VisitContext, VisitForm } from './visit-form';

// How dates, times and the repeat rule follow each other while the user edits.

/** An occurrence of a stored series takes its rule as it is. */
const ownsRule = ({ stored }: VisitContext) => !stored?.form.recurrence;

function withEndOn(form: VisitForm, context: VisitContext): VisitForm {
  if (!ownsRule(context)) return form;
  return { ...form, endOn: form.recurrence ? later(form.endOn, addDays(form.endDate, 1)) : '' };
}

/** The rule follows its first date, and always has the weekday of that. */
function withFirstWeekday(form: VisitForm, before: VisitForm, context: VisitContext): VisitForm {
  if (!ownsRule(context) && !isEditSeriesMode(context.stored)) return form;
  const [old, next] = [before, form].map((each) => firstDateOf(each, context));
  return { ...form, repeat: changeWeeklySelection(moveFirstDate(form.repeat, old, next), next) };
}

/** Where the screen has no row for the end date, an end before the start means the next day. */
function withEndTime<Times extends Span>(span: Times, endTime: string): Times {
  if (daysBetween(span.startDate, span.endDate) > 1) return { ...span, endTime };
  return { ...span, endTime, endDate: addDays(span.startDate, endTime < span.startTime ? 1 : 0) };
}

export function hasDateRows(form: VisitForm, { stored }: VisitContext): boolean {
  return !form.showMultipleDatesSelection && !isEditSeriesMode(stored);
}

export function startDateChange(form: VisitForm, date: string, context: VisitContext): VisitForm {
  // Both dates of a new visit become the picked one, unless that would put a night's end before its
  // start.
  const span = context.stored
    ? spanOn(date, form)
    : { startDate: date, endDate: addDays(date, form.endTime < form.startTime ? 1 : 0) };
  return withFirstWeekday(withEndOn({ ...form, ...span }, context), form, context);
}

export function endDateChange(form: VisitForm, endDate: string, context: VisitContext): VisitForm {
  return checkStartAndEndDate(withEndOn({ ...form, endDate }, context), context);
}

/**
 * Typed times stay: they are read as the clocks of whichever zone stands above them. An hour that was
 * tapped in the calendar is a moment, which the clocks of the new zone show in their own way.
 */
export function timeZoneChange(
  form: VisitForm,
  timeZone: string,
  tappedAt: number,
  context: VisitContext,
): VisitForm {
  const next = { ...form, timeZone };
  if (startWall(form) !== instantToWallTime(tappedAt, form.timeZone)) return next;
  const start = instantToWallTime(tappedAt, timeZone);
  const span = spanBetween(start, start + endWall(form) - startWall(form));
  const days = daysBetween(form.startDate, span.startDate);
  if (!days) return { ...next, ...span };
  const multipleDates = form.multipleDates.map((date) => addDays(date, days));
  return withFirstWeekday(withEndOn({ ...next, ...span, multipleDates }, context), form, context);
}

/** A visit that was saved keeps its length. */
export function startTimeChange(
  form: VisitForm,
  time: string,
  { stored }: VisitContext,
): VisitForm {
  const { startDate, durationMin } = form;
  const span = stored ? movedTo(time, form, durationMin) : spanFrom(startDate, time, durationMin);
  return { ...form, ...span };
}

export function endTimeChange(form: VisitForm, endTime: string, context: VisitContext): VisitForm {
  return hasDateRows(form, context) ? { ...form, endTime } : withEndTime(form, endTime);
}

export function toggleMultipleDates(form: VisitForm, isOn: boolean, date: string): VisitForm {
  return { ...closeRecurrence(form), showMultipleDatesSelection: isOn, multipleDates: [date] };
}

export function recurrenceChange(form: VisitForm, isOn: boolean, context: VisitContext): VisitForm {
  if (!isOn) return closeRecurrence(form);
  return checkStartAndEndDate(withEndOn({ ...form, recurrence: true }, context), context);
}

export function closeRecurrence(form: VisitForm): VisitForm {
  return { ...deleteRecurrence(form), recurrence: false };
}

export function deleteRecurrence(form: VisitForm): VisitForm {
  return { ...form, repeat: noRepeat, endOn: '' };
}

/** What ends on another day would run into its own next occurrence if it repeated daily. */
function checkStartAndEndDate(form: VisitForm, context: VisitContext): VisitForm {
  if (!form.recurrence || !ownsRule(context)) return form;
  const cadence = form.startDate === form.endDate ? AppConstants.daily : AppConstants.weekly;
  const { none, daily } = AppConstants;
  const isChosen = form.repeat.cadence !== none && form.repeat.cadence !== daily;
  if (isChosen || cadence === form.repeat.cadence) return form;
  return scheduleCadenceChange(form, cadence, context);
}

export function scheduleCadenceChange(
  form: VisitForm,
  cadence: Cadence,
  context: VisitContext,
): VisitForm {
  // In a running series the rule begins with the revised start, which this change proposes.
  const split = onRevisedChange({ ...form, repeat: { ...form.repeat, cadence } }, context);
  const next = beginningAnew(split);
  return {
    ...next,
    repeat: withCadence(next.repeat, cadence, firstDateOf(next, context)),
    endOn: next.endOn || addDays(next.endDate, 1),
  };
}

export function seriesStartDateChange(
  form: VisitForm,
  seriesStartDate: string,
  context: VisitContext,
): VisitForm {
  return withFirstWeekday({ ...form, seriesStartDate }, form, context);
}

export function seriesEndDateChange(
  form: VisitForm,
  seriesEndDate: string,
  context: VisitContext,
): VisitForm {
  const next = revise({ ...form, seriesEndDate }, (each) => ({
    ...each,
    isOldEndPicked: each.isOldEndPicked || seriesEndDate !== form.seriesEndDate,
  }));
  const { revised, repeat } = form;
  if (!revised || revised.startDate > seriesEndDate) return next;
  const dates = datesOf(repeat, revised.startDate, revised.until);
  const first = dates.find((date) => date > seriesEndDate) ?? addDays(seriesEndDate, 1);
  return withRevisedStart(next, first, context);
}

function revise(form: VisitForm, change: (revised: RevisedSeries) => RevisedSeries): VisitForm {
  return { ...form, revised: form.revised && change(form.revised) };
}

/** The day that was picked for the new series, whether or not its rule has it. */
function pickedDay({ revised, seriesEndDate }: VisitForm): string | undefined {
  return revised?.from && later(revised.from, addDays(seriesEndDate, 1));
}

function beginningOn(first: string | undefined, form: VisitForm): VisitForm {
  return first ? revise(form, (revised) => ({ ...revised, ...spanOn(first, revised) })) : form;
}

/** Off means that no date changes. Other people still take the series over, on the proposed day. */
export function showRevisedTimeUpdateChange(
  form: VisitForm,
  isOn: boolean,
  { stored }: VisitContext,
): VisitForm {
  const next = { ...form, showRevisedTimeUpdate: isOn };
  if (isOn || !stored) return next;
  const { repeat, seriesEndDate } = stored.form;
  return { ...next, repeat, seriesEndDate, revised: null };
}

/** A rule of another kind takes its days from the first one. */
function beginningAnew(form: VisitForm): VisitForm {
  const countedFrom = pickedDay(form);
  return revise(beginningOn(countedFrom, form), (revised) => ({ ...revised, countedFrom }));
}

/** Another rule may have the picked day, which the last one lacked. */
export function ruleChange(form: VisitForm, repeat: RepeatRule, context: VisitContext): VisitForm {
  const next = { ...form, repeat };
  if (repeat.monthly !== form.repeat.monthly) return beginningAnew(next);
  const picked = pickedDay(form);
  return beginningOn(picked && firstDayFrom(picked, next, context), next);
}

function isOfOtherKind({ repeat }: VisitForm, { stored }: VisitContext): boolean {
  const { cadence, monthly, impliedWeekday } = repeat;
  const old = stored?.form.repeat;
  return cadence !== old?.cadence || monthly !== old.monthly || impliedWeekday !== undefined;
}

function withRevisedStart(
  form: VisitForm,
  from: string,
  context: VisitContext,
  movesThere = false,
): VisitForm {
  const isNew = movesThere || isOfOtherKind(form, context);
  const first = isNew ? from : firstDayFrom(from, form, context);
  const next = revise(form, (revised) => ({
    ...revised,
    ...spanOn(first, revised),
    from,
    firstThen: first,
    countedFrom: isNew ? from : revised.countedFrom,
  }));
  return withFirstWeekday(next, form, context);
}

/**
 * The series keeps its last day, and begins with the next day of its rule.
 * @param movesThere it begins on the picked day instead, and goes on from there
 */
export function revisedStartDateChange(
  form: VisitForm,
  date: string,
  context: VisitContext,
  movesThere?: boolean,
): VisitForm {
  const { revised, seriesEndDate } = form;
  if (!revised) return form;
  // The old series goes on until then, unless the user has given it another end.
  const isOldEndPicked = revised.isOldEndPicked && seriesEndDate < date;
  const next = { ...form, revised: { ...revised, isOldEndPicked } };
  return withRevisedStart(next, date, context, movesThere);
}

export function revisedStartTimeChange(form: VisitForm, time: string): VisitForm {
  return revise(form, (revised) => ({ ...revised, ...movedTo(time, revised, form.durationMin) }));
}

export function revisedEndTimeChange(form: VisitForm, time: string): VisitForm {
  return revise(form, (revised) => withEndTime(revised, time));
}

export function revisedEndDateChange(form: VisitForm, until: string): VisitForm {
  return revise(form, (revised) => ({ ...revised, until }));
}
