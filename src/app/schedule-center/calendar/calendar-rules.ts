import { AppConstants } from '../../core/constants/app-constants';
import { VisitScheduleConstants } from '../../core/constants/visit-schedule-constants';
import { add } from '../../core/helpers/date-math';
import { formatWallTime } from '../../core/helpers/date-patterns';
import { wallOf } from '../rules/visit-time';
import type { CalendarEntry } from './calendar.records';

const { month, week, day, dayGridMonth, timeGridWeek, timeGridDay } = VisitScheduleConstants;

/** `stored` is what the server calls the view. */
export const calendarViews = [
  { name: dayGridMonth, stored: month, label: 'CALENDAR.MONTH' },
  { name: timeGridWeek, stored: week, label: 'CALENDAR.WEEK' },
  { name: timeGridDay, stored: day, label: 'CALENDAR.DAY' },
] as const;

export function firstView(stored: string | undefined): string {
  if (!stored) return dayGridMonth;
  return calendarViews.find((view) => view.stored === stored)?.name ?? timeGridDay;
}

/** Such as "9a" or "9:30p". */
function shortTime(dateTime: string): string {
  return formatWallTime(wallOf(dateTime), 'h:mm a').replace(/(:00)? ([ap])m$/, '$2');
}

interface EntryText {
  above?: string;
  time: string;
  /** Left out where a day is a few letters wide. */
  until?: string;
  rest: string;
}

/**
 * @param options.hasOneLine among hours, whose place tells the time, but which leave no room below it
 * @param options.namesPatientFirst for whoever may have a visit for each of several patients
 */
export function entryText(
  entry: CalendarEntry,
  isVisitMode: boolean,
  { hasOneLine = false, namesPatientFirst = false } = {},
): EntryText {
  const { visitTitle, title } = entry;
  const start = shortTime(entry.start);
  const until = entry.end ? ` - ${shortTime(entry.end)}` : '';
  const join = (parts: (string | undefined)[], separator: string) =>
    parts.filter((part) => part?.trim()).join(separator);

  if (isVisitMode) {
    const isNamed = hasOneLine && !!entry.patientName?.trim();
    const names = [visitTitle || title, isNamed ? '' : entry.patientName];
    if (namesPatientFirst) names.reverse();
    const rest = join([...names, entry.visitType], ' | ');
    const [above, time, then] = isNamed
      ? [entry.patientName, '', ` | ${start}${until}`]
      : ['', start, until];
    return { above, time, until: rest ? `${then} | ` : then, rest };
  }
  const above = `${visitTitle || title || ''}\n`.trimStart();
  const isPatients = !!visitTitle && entry.myVisitFor === AppConstants.myVisitPatient;
  const rest = visitTitle && title && !isPatients ? `\n${title}` : '';
  return { above, time: isPatients ? start : start + until, rest };
}

/** The days that the page should load for a view, whose `end` is the midnight after its last day. */
export function daysToLoad(start: number, end: number, isVisitMode: boolean) {
  const { ymd } = AppConstants.dateFormat;
  return {
    startIntervalTime: formatWallTime(isVisitMode ? start : add(start, -1, 'days'), ymd),
    endIntervalTime: formatWallTime(add(end, isVisitMode ? -1 : 1, 'days'), ymd),
  };
}
