/*
 * Works out which days a save touches, and puts a patient's name and such days into one line of
 * text for a question. The cases are tried in order, and the first that fits wins: a split series,
 * a stored series, single picked dates, then a new series or one day.
 */
import { shownDate, shownTime, wallOf } from '../../../core/helpers/day-and-time';
import { type Translate, datesOf, listedDays } from '../../../schedule-center';
import { momentAt } from '../../timing/span';
import { isEditSeriesMode } from './series';
import { type VisitContext, type VisitForm, repeats } from './visit-form';

/** The days that saving the form plans or changes. Those of a series that are over aren't among them. */
export function datesToSave(form: VisitForm, { stored, now }: VisitContext): string[] {
  // An opened occurrence has `recurrence` set in its stored form, so it isn't new and yields just
  // its own `startDate`.
  const isNewSeries = !stored?.form.recurrence && repeats(form);
  if (form.revised) return datesOf(form.repeat, form.revised.startDate, form.revised.until);
  if (isEditSeriesMode(stored)) {
    const today = momentAt(now, form.timeZone).date;
    const dates = datesOf(form.repeat, form.seriesStartDate, form.seriesEndDate);
    // YYYY-MM-DD texts sort like the days they name, and today itself stays in.
    return dates.filter((date) => date >= today);
  }
  if (form.showMultipleDatesSelection) return [...form.multipleDates];
  return isNewSeries ? datesOf(form.repeat, form.startDate, form.endOn) : [form.startDate];
}

/** Whose visit a question is about, and when. */
export function visitSummary(
  { patientName, startTime, revised }: VisitForm,
  dates: readonly string[],
  translate: Translate,
): string {
  const [first] = dates;
  const days = listedDays(dates.map(toWall), translate);
  // Without dates this is undefined, and the name stands alone.
  const when =
    dates.length > 1
      ? translate('LABELS.VISITS_ON_DAYS', { count: dates.length, days })
      : first && `${shownDate(first)} ${shownTime(revised?.startTime ?? startTime)}`;
  return [patientName, when].filter(Boolean).join(' · ');
}

const toWall = (date: string) => wallOf(date);
