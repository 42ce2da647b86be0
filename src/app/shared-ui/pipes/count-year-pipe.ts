import { Pipe, PipeTransform } from '@angular/core';
import { isBlank } from '../../core/helpers/blank';
import { formatDate } from '../../core/helpers/dates';
import { DateInput } from '../../core/helpers/read-date';

/** Somebody's age from the date of birth. */
@Pipe({ name: 'countYear' })
export class CountYearPipe implements PipeTransform {
  transform(birth: DateInput): number | '' {
    const [from, now] = [birth, new Date()].map((date) => Number(formatDate(date, 'YYYYMMDD')));
    // 20240310 - 19940311 = 299999: the birthday is still to come this year.
    return isBlank(birth) || Number.isNaN(from) ? '' : Math.trunc((now - from) / 10_000);
  }
}
