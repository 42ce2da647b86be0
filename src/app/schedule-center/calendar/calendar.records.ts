import type { AppConstants } from '../../core/constants/app-constants';

/** What the calendar reads of an entry; it hands all other fields back with a click. */
export interface CalendarEntry {
  id?: string | number;
  /** Wall times of the calendar's zone, without an offset. */
  start: string;
  end: string;
  title?: string;
  visitTitle?: string;
  patientName?: string;
  visitType?: string;
  myVisitFor?: string;
  backgroundColor?: string;
  textColor?: string;
  borderColor?: string;
}

export interface DatesSet {
  operation: typeof AppConstants.datesSet;
  /** Both days as YYYY-MM-DD. */
  param: { startIntervalTime: string; endIntervalTime: string; view: string };
}

/** `start` and `end` are written as "2024-03-05T14:30:00" here. */
export type EventClick<Entry> = Entry & {
  operation: typeof AppConstants.eventClick;
  event: Entry;
  range: { start: string; end: string };
};

export interface DateClick {
  operation: 'dateClick';
  /** YYYY-MM-DD and, from a time grid, HH:mm. */
  dateTimeParam: { date: string; time?: string };
}

export type CalendarAction<Entry> = DatesSet | EventClick<Entry> | DateClick;
