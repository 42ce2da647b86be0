/*
 * Gives the whole years from a date of birth to the reader's local today, or an empty string when
 * no calendar day can be read.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { diff } from '../../core/helpers/date-math';
import { DateInput, calendarDay, readLocalWallTime } from '../../core/helpers/read-date';

/** Somebody's age from the date of birth. */
@Pipe({ name: 'countYear' })
export class CountYearPipe implements PipeTransform {
  transform(birth: DateInput): number | '' {
    const day = calendarDay(birth);
    return day === undefined ? '' : diff(readLocalWallTime(new Date()), day, 'years');
  }
}
