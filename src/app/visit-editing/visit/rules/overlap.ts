import { AppConstants } from '../../../core/constants/app-constants';
import { repeatConstants } from '../../../core/constants/repeat-constants';
import { add } from '../../../core/helpers/date-math';
import { wallTimeToInstant } from '../../../core/helpers/wall-time';
import {
  type VisitRecord,
  datesOf,
  readRepeatRule,
  wallOf,
  wireTime,
  zoneConverter,
} from '../../../schedule-center';
import { changeWeeklySelection } from '../../timing/repeat-rule';
import { daysBetween, momentOf } from '../../timing/span';
import type { VisitAvailabilityCheck } from './save-plan';

type Series = Pick<VisitAvailabilityCheck, 'startAt' | 'endAt' | 'until'> &
  Pick<VisitRecord, 'repeatType' | 'repeatInterval' | 'repeatDays' | 'repeatMonthType'>;

/**
 * The check carries no zone. The server reads it on the clocks on which the form began: those of the
 * stored visit, else those of the user's own site. So the times of a form that has been given another
 * zone are converted.
 */
export function checkInZone(
  check: VisitAvailabilityCheck,
  fromZone: string,
  toZone: string,
): VisitAvailabilityCheck {
  if (fromZone === toZone) return check;
  const convert = zoneConverter(toZone);
  const move = (at: string) => at && wireTime(convert(wallOf(at), fromZone));
  const startAt = move(check.startAt);
  const days = daysBetween(check.startAt.slice(0, 10), startAt.slice(0, 10));
  const weekdays = repeatConstants.repeatDays.map(({ value }) => String(value));
  const repeatDays = check.repeatDays
    .split(',')
    .map((day) => day && weekdays.at((weekdays.indexOf(day) + days) % 7))
    .join(',');
  return { ...check, startAt, endAt: move(check.endAt), until: move(check.until), repeatDays };
}

const isOnce = ({ repeatType }: Pick<VisitRecord, 'repeatType'>) =>
  !repeatType || repeatType === AppConstants.none;

function occurrencesOf(series: Series, timeZone: string) {
  const { repeatType, repeatInterval, repeatDays, repeatMonthType } = series;
  const rule = readRepeatRule(repeatType, repeatInterval, repeatDays, repeatMonthType);
  const first = momentOf(wallOf(series.startAt)).date;
  return datesOf(changeWeeklySelection(rule, first), first, series.until.slice(0, 10)).map(
    (date) => {
      const days = daysBetween(first, date);
      const instantOf = (wall: string) =>
        wallTimeToInstant(add(wallOf(wall), days, 'days'), timeZone);
      return { date, from: instantOf(series.startAt), to: instantOf(series.endAt) };
    },
  );
}

/**
 * The days on which a planned visit meets the one that its check has found. Of two series those are
 * where their rules meet: no answer tells which of the other's days were deleted.
 */
export function overlapDates(
  check: VisitAvailabilityCheck,
  timeZone: string,
  other: VisitRecord | undefined,
): string[] {
  if (isOnce(check)) return [check.startAt.slice(0, 10)];
  if (!other || isOnce(other)) return other ? [other.startAt.slice(0, 10)] : [];
  const theirs = occurrencesOf(
    {
      ...other,
      startAt: `${other.startAt}T${other.startTime}`,
      endAt: `${other.endAt}T${other.endTime}`,
      until: other.untilDate,
    },
    other.locationTimeZone,
  );
  return occurrencesOf(check, timeZone)
    .filter(({ from, to }) => theirs.some((one) => from < one.to && one.from < to))
    .map(({ date }) => date);
}
