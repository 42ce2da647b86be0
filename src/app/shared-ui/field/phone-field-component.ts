import { Component, booleanAttribute, inject, input, model } from '@angular/core';
import { FieldTree, FormField } from '@angular/forms/signals';
import { CountryRow } from '../../core/constants/country-list';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { CountryChooser } from '../country/country-chooser';
import { CountryFlagComponent } from '../country/country-flag-component';
import { findCountry } from '../country/find-country';
import { FieldComponent } from './field-component';
import { FieldFrame } from './field-frame';
import { phoneDigits } from './phone-digits';

/** A phone number without its dial code, behind the button that chooses its country. */
@Component({
  selector: 'app-phone-field',
  imports: [CountryFlagComponent, FieldComponent, FormField, TranslatePipe],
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
        (click)="presentCountryPopover($event, number)"
      >
        <app-country-flag [code]="country()?.code" />
        {{ country()?.dialCode }}
        <svg viewBox="0 0 24 24" aria-hidden="true"><path d="m6 9 6 6 6-6" /></svg>
      </button>
      <input
        #number
        type="tel"
        [id]="inputId()"
        [attr.autocomplete]="autocomplete()"
        [formField]="field()"
        (input)="keepDigits(number)"
      />
    </app-field>
  `,
  styleUrl: './phone-field-component.scss',
})
export class PhoneFieldComponent extends FieldFrame {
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

  /**
   * At each key, like a mask. What the country decides is left to `nationalNumber`, since another one
   * may still be chosen.
   */
  protected keepDigits(input: HTMLInputElement): void {
    const dialCode = this.country()?.dialCode;
    const digits = phoneDigits(input.value, dialCode);
    if (digits === input.value) return;
    const caret = phoneDigits(input.value.slice(0, input.selectionStart ?? undefined), dialCode);
    input.value = digits;
    input.setSelectionRange(caret.length, caret.length);
    this.field()().controlValue.set(digits);
  }

  protected presentCountryPopover(event: Event, input: HTMLInputElement): void {
    const choose = (row: CountryRow) => {
      this.country.set(row);
      this.keepDigits(input);
    };
    void this.chooser.presentCountryPopover(event, choose, this.page());
  }
}
