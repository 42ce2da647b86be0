/*
 * Puts one field of each kind into a single form and prints the form's values as JSON, so that a
 * test sees both what a field shows and what it stores. The form has no values of its own: it
 * reads and writes the values signal, which the output and the site button's text read too. The
 * country of the phone number lives beside the form, in its own signal bound in both directions,
 * and only its dial code is printed.
 */
import { JsonPipe } from '@angular/common';
import { Component, signal } from '@angular/core';
import { FormField, disabled, form, pattern, required } from '@angular/forms/signals';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { findCountry } from '../../../src/app/shared-ui/country/find-country';
import { BirthDateFieldComponent } from '../../../src/app/shared-ui/field/birth-date-field-component';
import { FieldComponent } from '../../../src/app/shared-ui/field/field-component';
import { PhoneFieldComponent } from '../../../src/app/shared-ui/field/phone-field-component';
import { TrimSpacesDirective } from '../../../src/app/shared-ui/field/trim-spaces-directive';
import type { GalleryStates } from '../state';

/** One field of each kind. */
@Component({
  imports: [
    BirthDateFieldComponent,
    FieldComponent,
    FormField,
    JsonPipe,
    PhoneFieldComponent,
    TrimSpacesDirective,
  ],
  template: `
    <app-field label="MRN" mandatory hint="As on the chart" [field]="fields.mrn">
      <input appTrimSpaces [formField]="fields.mrn" />
    </app-field>
    <app-birth-date-field
      label="Date of birth"
      [field]="fields.dob"
      [messages]="{ pattern: 'This is no date.' }"
    />
    <app-phone-field label="Mobile" [field]="fields.mobile" [(country)]="country" />
    <app-field label="Role" [field]="fields.role">
      <select [formField]="fields.role">
        <option value="nurse">Nurse</option>
      </select>
    </app-field>
    <app-field label="Site" [field]="fields.site">
      <button type="button" (click)="fields.site().value.set('North')">{{ values().site }}</button>
    </app-field>
    <app-field label="Notes"><textarea [formField]="fields.notes"></textarea></app-field>
    <button type="button" (click)="fields().markAsTouched()">Save</button>
    <output>{{ values() | json }} {{ country()?.dialCode }}</output>
  `,
  styles: ':host { display: block; max-width: 432px; padding: 16px; }',
})
class Fields {
  /**
   * Starts from both the dial code and the country, since +1 alone belongs to more than one
   * country.
   */
  protected readonly country = signal(findCountry('+1', 'ca'));
  /**
   * Its keys decide which fields exist: a new field needs a starting value here before the
   * template or the rules can name it. Strings start empty rather than undefined, which would
   * leave the field out.
   */
  protected readonly values = signal({
    mrn: '',
    dob: '',
    mobile: '',
    role: 'nurse',
    site: '',
    notes: '',
  });
  /**
   * Must stay below values, because fields are initialized in order. No copy is made: setting the
   * site field to 'North' changes values().site at once, and the button then reads North.
   */
  protected readonly fields = form(this.values, (path) => {
    // This rule brings no message, unlike the one for site, so the two show an error with and
    // without a text of its own.
    required(path.mrn);
    required(path.site, { message: 'Choose a site.' });
    // The text for this error is given in the template instead, through the messages of the birth
    // date field, under the key pattern.
    pattern(path.dob, AppConstants.validationPattern.dateOfBirthPattern);
    // Without a condition the field is disabled for good. Its value stays in the signal, so the
    // output still has "nurse".
    disabled(path.role);
  });
}

export const states: GalleryStates = { all: { component: Fields } };
