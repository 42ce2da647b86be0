import { Pipe, PipeTransform } from '@angular/core';
import { isBlank } from '../../core/helpers/blank';
import { formatDate } from '../../core/helpers/dates';
import { DateInput } from '../../core/helpers/read-date';

/** The time of today's dates, the day of all others. */
export function shortDateTime(date: DateInput): string {
  if (isBlank(date)) return '';
  const day = 'YYYY-MM-DD';
  return formatDate(
    date,
    formatDate(date, day) === formatDate(new Date(), day) ? 'hh:mm A' : 'DD MMM',
  );
}

@Pipe({ name: 'shortDateTime' })
export class ShortDateTimePipe implements PipeTransform {
  transform(date: DateInput): string {
    return shortDateTime(date);
  }
}
