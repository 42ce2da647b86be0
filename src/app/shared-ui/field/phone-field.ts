import { Component, booleanAttribute, inject, input, model } from '@angular/core';
import { FieldTree, FormField } from '@angular/forms/signals';
import { CountryRow } from '../../core/constants/country-list';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { CountryChooser } from '../country/country-chooser';
import { CountryFlag } from '../country/country-flag';
import { findCountry } from '../country/find-country';
import { FieldComponent } from './field-component';
import { FieldFrame } from './field-frame';

/** A phone number without its dial code, behind the button that chooses its country. */
@Component({
  selector: 'app-phone-field',
  imports: [CountryFlag, FieldComponent, FormField, TranslatePipe],
  template: `
    <app-field
      [label]="label()"
      [field]="field()"
      [hint]="hint()"
      [error]="error()"
      [messages]="messages()"
      [mandatory]="mandatory()"
      [eager]="eager()"
    >
      <button
        fieldStart
        type="button"
        aria-haspopup="dialog"
        [attr.aria-label]="
          'LABELS.COUNTRY_OF_NUMBER'
            | translate: { name: country()?.name, code: country()?.dialCode }
        "
        [disabled]="countryLocked() || field()().disabled()"
        (click)="presentCountryPopover($event)"
      >
        <app-country-flag [code]="country()?.code" />
        {{ country()?.dialCode }}
        <svg viewBox="0 0 24 24" aria-hidden="true"><path d="m6 9 6 6 6-6" /></svg>
      </button>
      <input
        type="tel"
        [id]="inputId()"
        [attr.autocomplete]="autocomplete()"
        [formField]="field()"
      />
    </app-field>
  `,
  styleUrl: './phone-field.scss',
})
export class PhoneField extends FieldFrame {
  readonly field = input.required<FieldTree<string>>();
  /** `findCountry` gives that of a stored number; without one it is the deployment's. */
  readonly country = model<CountryRow | undefined>(findCountry(undefined));
  readonly countryLocked = input(false, { transform: booleanAttribute });
  readonly inputId = input('');
  /** "tel-national" where people enter their own; staff must not be offered theirs for a patient. */
  readonly autocomplete = input('off');
  /** The page's name, by which the list of countries opens above or below the button. */
  readonly page = input<string>();

  private readonly chooser = inject(CountryChooser);

  protected presentCountryPopover(event: Event): void {
    void this.chooser.presentCountryPopover(event, (row) => this.country.set(row), this.page());
  }
}
