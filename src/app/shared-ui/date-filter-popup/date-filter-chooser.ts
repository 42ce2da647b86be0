import { Service, inject } from '@angular/core';
import { DateRange } from '../../core/state/date-filter';
import { Modals } from '../../core/ui/modals';
import { DateFilterPopupComponent } from './date-filter-popup-component';
import { DateOption } from './date-options-component';

/** Opens the choosers of `app-date-filter-popup`; no answer means that nothing was chosen. */
@Service()
export class DateFilterChooser {
  private readonly modals = inject(Modals);

  async chooseOption(
    event: Event,
    selected: number | undefined,
    monthTypes: readonly DateOption[],
  ): Promise<number | undefined> {
    const popover = await this.modals.createPopover({
      component: DateFilterPopupComponent,
      componentProps: { isDateRange: false, selected, monthTypes },
      cssClass: 'custom-class-date-filter',
      label: 'LABELS.CHOOSE_PERIOD',
      mode: 'ios',
      event,
    });
    await popover.present();
    // Gone at once, and the cursor back on the button, where the modal for a range will leave it again.
    popover.animated = false;
    return (await popover.onDidDismiss<number | undefined>()).data;
  }

  async chooseRange(dateRange: Readonly<DateRange>): Promise<DateRange | undefined> {
    const result = await this.modals.ask<DateRange | ''>({
      component: DateFilterPopupComponent,
      componentProps: { isDateRange: true, dateRange: { ...dateRange } },
      cssClass: 'custom-calendar-class',
      label: 'LABELS.CALENDAR',
    });
    return result || undefined;
  }
}
