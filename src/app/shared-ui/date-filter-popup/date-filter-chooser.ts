/*
 * Both methods open the same popup component through `Modals`, and `isDateRange` decides which
 * form it shows. A period is asked for in a menu placed by the event and answered with its number,
 * a range in a modal answered with two texts.
 */
import { Service, inject } from '@angular/core';
import { DateRange } from '../../core/state/date-filter';
import { Modals } from '../../core/ui/modals';
import { DateFilterPopupComponent } from './date-filter-popup-component';
import { DateOption } from './date-options-component';

/** Opens the choosers of `app-date-filter-popup`; no answer means that nothing was chosen. */
@Service()
export class DateFilterChooser {
  private readonly modals = inject(Modals);

  chooseOption(
    event: Event,
    selected: number | undefined,
    monthTypes: readonly DateOption[],
  ): Promise<number | undefined> {
    return this.modals.askInMenu<number>({
      component: DateFilterPopupComponent,
      componentProps: { isDateRange: false, selected, monthTypes },
      cssClass: 'custom-class-date-filter',
      label: 'LABELS.CHOOSE_PERIOD',
      mode: 'ios',
      event,
    });
  }

  async chooseRange(dateRange: Readonly<DateRange>): Promise<DateRange | undefined> {
    const result = await this.modals.ask<DateRange | ''>({
      component: DateFilterPopupComponent,
      componentProps: { isDateRange: true, dateRange: { ...dateRange } },
      cssClass: 'custom-calendar-class',
      label: 'LABELS.CALENDAR',
    });
    // Cancelling the range form closes the modal with '', which becomes undefined here. A range
    // that was emptied and confirmed is still an object, so it passes as an answer.
    return result || undefined;
  }
}
