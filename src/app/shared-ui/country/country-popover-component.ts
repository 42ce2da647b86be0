/*
 * Lets the user find a country by name and pick it inside a popover. Typing writes the search text
 * into a signal, from which the list of matches is computed, and a tap hands the chosen row to the
 * call that closes the popover.
 */
import { Component, ViewEncapsulation, computed, inject, signal } from '@angular/core';
import { CountryRow } from '../../core/constants/country-list';
import { Modals } from '../../core/ui/modals';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { CountryFlagComponent } from './country-flag-component';
import { searchCountries } from './find-country';

@Component({
  selector: 'app-country-popover',
  imports: [CountryFlagComponent, TranslatePipe],
  template: `
    <input
      #search
      id="search-country"
      type="search"
      autocomplete="off"
      [attr.aria-label]="'LABELS.SEARCH_COUNTRY' | translate"
      [placeholder]="'LABELS.SEARCH_COUNTRY' | translate"
      (input)="searchText.set(search.value)"
    />
    <div class="countries">
      @for (country of found(); track country.code) {
        <button type="button" [id]="country.dialCode" (click)="choose(country)">
          <app-country-flag [code]="country.code" />
          <span>{{ country.name }}</span>
          <span class="dial-code">{{ country.dialCode }}</span>
        </button>
      } @empty {
        <p>{{ 'MESSAGES.NO_COUNTRY_FOUND' | translate }}</p>
      }
    </div>
  `,
  styleUrl: './country-popover-component.scss',
  // The popover around it needs a width of its own.
  encapsulation: ViewEncapsulation.None,
})
export class CountryPopoverComponent {
  private readonly modals = inject(Modals);

  protected readonly searchText = signal('');
  /**
   * The empty text is part of every name, so the whole list shows until something is typed.
   */
  protected readonly found = computed(() => searchCountries(this.searchText()));

  protected choose(country: CountryRow): void {
    // The row goes on whole, with its code already in lower case, as searchCountries gives it.
    void this.modals.closePopover(country);
  }
}
