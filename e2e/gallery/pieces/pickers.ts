/*
 * Shows the date and time picker, the country chooser and the code input. `DateField` and
 * `PhoneField` keep the picked value in a signal, which the picker's event or callback writes and
 * the template reads back; the code input is drawn without such a host.
 */
import { Component, inject, input, linkedSignal, signal } from '@angular/core';
import { CountryRow } from '../../../src/app/core/constants/country-list';
import { CountryChooser } from '../../../src/app/shared-ui/country/country-chooser';
import { CountryFlagComponent } from '../../../src/app/shared-ui/country/country-flag-component';
import { CustomDatepickerComponent } from '../../../src/app/shared-ui/custom-datepicker/custom-datepicker-component';
import { OtpInputComponent } from '../../../src/app/shared-ui/otp-input/otp-input-component';
import type { GalleryStates } from '../state';

/** A form's date field, which shows what was picked. */
@Component({
  imports: [CustomDatepickerComponent],
  template: `
    <label>
      Date of birth
      <input id="dob" readonly [value]="value()" />
    </label>
    <app-custom-datepicker
      triggerID="dob"
      controlName="dob"
      [pickerType]="pickerType()"
      [pickerFormat]="pickerFormat()"
      [minuteVal]="minuteVal()"
      [minDate]="minDate()"
      [maxDate]="maxDate()"
      [selectedDate]="value()"
      (selectDate)="value.set($event.value)"
    />
  `,
})
class DateField {
  readonly pickerType = input<'date' | 'time'>('date');
  readonly pickerFormat = input<'h12' | 'h23'>();
  readonly minuteVal = input<string>();
  readonly minDate = input<string>();
  readonly maxDate = input<string>();
  readonly selectedDate = input('2024-03-10');
  /**
   * Starts from the input and can be overwritten by a pick, which a `computed` would not allow. If
   * the input changes, the pick is dropped for the new value.
   */
  protected readonly value = linkedSignal(this.selectedDate);
}

@Component({
  imports: [CountryFlagComponent],
  template: `
    <button type="button" style="margin-top: 400px" (click)="choose($event)">
      <app-country-flag [code]="country()?.code" />
      {{ country()?.dialCode }}
    </button>
  `,
})
class PhoneField {
  private readonly chooser = inject(CountryChooser);
  /**
   * `chooser` must be declared above, since this initialiser already calls it. Several countries
   * share +1, so the dial code alone would not settle on one.
   */
  protected readonly country = signal<CountryRow | undefined>(
    this.chooser.getCountryDetails('+1', 'ca'),
  );

  /**
   * The choice arrives through the callback, not as a return value, so the result of the call is
   * dropped.
   */
  protected choose(event: Event): void {
    void this.chooser.presentCountryPopover(event, (country) => this.country.set(country));
  }
}

/**
 * `wrong-code` spreads these `inputs` once more, because its own `inputs` object replaces this one
 * whole and `config` would be lost.
 */
const code = {
  component: OtpInputComponent,
  inputs: { config: { otpLength: 6, autofocus: true } },
};

/**
 * `date` keeps the default 2024-03-10, which lies within its limits. `time` gives its hour by the
 * 24-hour clock, 13:30, beside the `h12` format.
 */
export const states: GalleryStates = {
  date: { component: DateField, inputs: { minDate: '2024-03-05', maxDate: '2024-04-20' } },
  time: {
    component: DateField,
    inputs: {
      pickerType: 'time',
      pickerFormat: 'h12',
      minuteVal: '0,15,30,45',
      selectedDate: '2024-03-10 13:30',
    },
  },
  country: { component: PhoneField },
  code,
  'wrong-code': { ...code, inputs: { ...code.inputs, status: 'error' } },
};
