import { Service, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { CountryRow } from '../../core/constants/country-list';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { dialogAttributes } from '../../core/ui/dialog-attributes';
import { TextService } from '../../core/ui/text-service';
import { findCountry } from './find-country';

/** Finds and asks for the country of a phone number. The last one stays `selectedCountry`. */
@Service()
export class CountryChooser {
  private readonly common = inject(CommonService);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);

  getCountryDetails(
    dialCode: string | null | undefined,
    isoCode?: string | null,
  ): CountryRow | undefined {
    const country = findCountry(dialCode, isoCode);
    this.shared.selectedCountry.set(country);
    return country;
  }

  /** Returns when the list is shown; a choice goes to the callback, no choice goes nowhere. */
  readonly presentCountryPopover = oneAtATime(
    async (event: Event, callback: (country: CountryRow) => void, page?: string): Promise<void> => {
      const [{ CountryPopoverComponent }, kit] = await Promise.all([
        import('./country-popover-component'),
        this.common.preloadOverlays(),
      ]);
      const popover = await kit.popover({
        component: CountryPopoverComponent,
        event,
        cssClass: 'users-popover country-card-popover',
        htmlAttributes: dialogAttributes(this.texts.translate('LABELS.CHOOSE_COUNTRY')),
        mode: 'ios',
        side: page === AppConstants.createVisitPage ? 'bottom' : 'top',
      });
      void popover.onDidDismiss().then((result) => {
        const { data: country } = result as { data?: CountryRow };
        if (!country?.code) return;
        this.shared.selectedCountry.set(country);
        callback(country);
      });
      await popover.present();
    },
  );
}
