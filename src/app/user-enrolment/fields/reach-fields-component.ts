import { Component, computed, input } from '@angular/core';
import { FieldTree, FormField } from '@angular/forms/signals';
import type { CountryRow } from '../../core/constants/country-list';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { findCountry } from '../../shared-ui/country/find-country';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { PhoneFieldComponent } from '../../shared-ui/field/phone-field-component';
import type { Fields, PersonDraft } from './person-draft';

/** Mobile number and e-mail address, which the user name follows also where it doesn't show. */
@Component({
  selector: 'app-reach-fields',
  imports: [FieldComponent, FormField, PhoneFieldComponent, TranslatePipe],
  template: `
    @if (needsOne()) {
      <p class="notice">{{ 'MESSAGES.EMAIL_OR_MOBILE_REQUIRED' | translate }}</p>
    }
    <div class="pair">
      <app-phone-field
        eager
        [label]="mobileLabel()"
        [field]="fields().mobile"
        [country]="countryDetails()"
        (countryChange)="setCountry($event)"
      />
      <app-field eager [label]="emailLabel()" [field]="fields().email">
        <input
          #email
          type="email"
          autocomplete="off"
          [formField]="fields().email"
          (input)="setUsernameSameAsEmail(email.value)"
        />
      </app-field>
    </div>
  `,
  styleUrl: './form-styles.scss',
})
export class ReachFieldsComponent {
  readonly fields = input.required<Fields<PersonDraft>>();
  readonly mobileLabel = input.required<string>();
  readonly emailLabel = input.required<string>();
  /** Says that one of the two is required. */
  readonly needsOne = input(true);
  /** For a number that shares its country with another person's. */
  readonly country = input<FieldTree<string>>();

  private readonly isoCode = computed(
    () => (this.country() ?? this.fields().countryIsoCode)().controlValue,
  );
  protected readonly countryDetails = computed(() => findCountry(undefined, this.isoCode()()));

  protected setCountry(row: CountryRow | undefined): void {
    if (row) this.isoCode().set(row.code);
  }

  /** At each key, since Enter sends the form without leaving the field. */
  protected setUsernameSameAsEmail(email: string): void {
    const { userName, isUserameSameAsEmail } = this.fields();
    if (isUserameSameAsEmail().value()) userName().value.set(email);
  }
}
