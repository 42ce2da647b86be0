import { Component, ViewEncapsulation, input } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { DateRange, emptyDateRange } from '../../core/state/date-filter';
import { DateOption, DateOptionsComponent } from './date-options-component';
import { DateRangeFormComponent } from './date-range-form-component';

/**
 * Asks for the days by which a list is filtered: in a popover for one of the usual periods, in a
 * modal for a range. `DateFilterChooser` opens it and hands over the answer.
 */
@Component({
  selector: 'app-date-filter-popup',
  imports: [DateOptionsComponent, DateRangeFormComponent],
  template: `
    @if (isDateRange()) {
      <app-date-range-form [dateRange]="dateRange()" />
    } @else {
      <app-date-options [selected]="selected()" [monthTypes]="monthTypes()" />
    }
  `,
  styleUrl: './date-filter-popup-component.scss',
  // The overlays around it need sizes of their own.
  encapsulation: ViewEncapsulation.None,
})
export class DateFilterPopupComponent {
  readonly isDateRange = input(false);
  /** Number of the option that is chosen at first. */
  readonly selected = input<number>();
  readonly monthTypes = input<readonly DateOption[]>(AppConstants.monthTypes.default);
  readonly dateRange = input<Readonly<DateRange>>(emptyDateRange());
}
