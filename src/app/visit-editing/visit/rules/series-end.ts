import { type VisitListItem, datesOf } from '../../../schedule-center';
import { addDays, momentAt, spanOn } from '../../timing/span';
import { hasBegun } from './series';
import type { StoredVisit } from './visit-form';

// Deleting the future events of a series. Days are those of the visit's zone.

/** The days from which a series can be ended. `max` lies before `min` when it is over. */
export function deleteFromBounds({ form }: StoredVisit, now: number) {
  return { min: momentAt(now, form.timeZone).date, max: form.seriesEndDate };
}

/** The visits that go with those from `day` on. */
export function datesToDelete(stored: StoredVisit, day: string, now: number): string[] {
  const { repeat, seriesStartDate, seriesEndDate } = stored.form;
  return datesOf(repeat, seriesStartDate, seriesEndDate).filter(
    (date) => date >= day && !hasBegun(spanOn(date, stored.form), stored, now),
  );
}

/** Whether an occurrence on `day` may have begun, so that the day's visits are needed. */
export function needsDayVisits(stored: StoredVisit, day: string, now: number): boolean {
  return day >= stored.form.seriesStartDate && hasBegun(spanOn(day, stored.form), stored, now);
}

/**
 * The last day that stays; nothing when none does and the whole visit has to go.
 * @param begunVisits the visits of `day`, once the time of the series has come on it
 */
export function lastDayToKeep(
  { record, form }: StoredVisit,
  day: string,
  begunVisits: readonly VisitListItem[],
): string | undefined {
  // Last night's occurrence is listed too.
  const stays = begunVisits.some(
    ({ visitKey, startDate }) => visitKey === record.visitKey && startDate.startsWith(day),
  );
  const lastDay = stays ? day : addDays(day, -1);
  return lastDay < form.seriesStartDate ? undefined : lastDay;
}
