import { Directive, computed, input } from '@angular/core';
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

/** A date in short, with day and hour in its tooltip and for screen readers. */
@Directive({
  selector: 'time[appShortDateTime]',
  host: {
    '[textContent]': 'short()',
    '[title]': 'full()',
    '[attr.aria-label]': 'full()',
  },
})
export class ShortDateTimeDirective {
  readonly appShortDateTime = input.required<DateInput>();

  protected readonly short = computed(() => shortDateTime(this.appShortDateTime()));
  protected readonly full = computed(() => {
    const date = this.appShortDateTime();
    return isBlank(date) ? '' : formatDate(date, 'MMM DD YYYY hh:mm A');
  });
}
