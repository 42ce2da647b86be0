/*
 * Settles the country of a phone number in two ways, by lookup from its codes or by the user's
 * choice in a popover, and shares the result through `SharedService`.
 */
import { Service, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { CountryRow } from '../../core/constants/country-list';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { SharedService } from '../../core/state/shared-service';
import { Modals } from '../../core/ui/modals';
import { findCountry } from './find-country';

/** Finds and asks for the country of a phone number. The last one stays `selectedCountry`. */
@Service()
export class CountryChooser {
  private readonly modals = inject(Modals);
  private readonly shared = inject(SharedService);

  getCountryDetails(
    dialCode: string | null | undefined,
    isoCode?: string | null,
  ): CountryRow | undefined {
    const country = findCountry(dialCode, isoCode);
    // Set even when nothing was found, so an unknown code clears the country chosen before.
    this.shared.selectedCountry.set(country);
    return country;
  }

  /** Returns when the list is shown; a choice goes to the callback, no choice goes nowhere. */
  readonly presentCountryPopover = oneAtATime(
    async (event: Event, callback: (country: CountryRow) => void, page?: string): Promise<void> => {
      const popover = await this.modals.createPopover({
        component: import('./country-popover-component').then((m) => m.CountryPopoverComponent),
        event,
        cssClass: 'users-popover country-card-popover',
        label: 'LABELS.CHOOSE_COUNTRY',
        mode: 'ios',
        side: page === AppConstants.createVisitPage ? 'bottom' : 'top',
      });
      // Attached before `present` and not awaited: waiting here for the dismissal would keep the
      // popover from ever being shown.
      void popover.onWillDismiss<CountryRow>().then(({ data: country }) => {
        // Closing without a choice leaves the shared country as it was.
        if (!country?.code) return;
        // Set before the callback runs, so the callback can already read the new country from the
        // shared state.
        this.shared.selectedCountry.set(country);
        callback(country);
      });
      await popover.present();
    },
  );
}
