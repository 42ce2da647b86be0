import { Component, booleanAttribute, computed, input } from '@angular/core';
import { FieldTree, FormField } from '@angular/forms/signals';
import { AppConstants } from '../../core/constants/app-constants';
import { formatDate, formatNow } from '../../core/helpers/dates';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { CustomDatepickerComponent } from '../custom-datepicker/custom-datepicker-component';
import { DateFormatDirective } from './date-format-directive';
import { DateMask, formatDateInput } from './date-masks';
import { FieldComponent } from './field-component';
import { FieldFrame } from './field-frame';

const { dateFormat, minDate, validationPattern } = AppConstants;

/** A date of birth as the text MM/DD/YYYY: typed through a mask, or taken from the date picker. */
@Component({
  selector: 'app-birth-date-field',
  imports: [
    CustomDatepickerComponent,
    DateFormatDirective,
    FieldComponent,
    FormField,
    TranslatePipe,
  ],
  templateUrl: './birth-date-field-component.html',
  styles: `
    @use 'control-styles' as control;
    @use 'line-icon' as *;

    :host {
      display: block;
      min-width: 0;
    }

    .calendar {
      @include control.icon-button;

      &::before {
        @include line-icon('M4 6h16v14H4zM4 10h16M8 3v4M16 3v4');
      }
    }
  `,
})
export class BirthDateFieldComponent extends FieldFrame {
  readonly field = input.required<FieldTree<string>>();
  readonly inputId = input('dob');
  readonly mask = input<DateMask>(formatDateInput);
  /** A tap opens the date picker, and nothing can be typed. */
  readonly picker = input(false, { transform: booleanAttribute });
  /** The date is typed, and a button beside it opens the date picker. */
  readonly withCalendar = input(false, { transform: booleanAttribute });
  /** The picker's last day; null for none. */
  readonly maxDate = input<string | null>(formatNow(dateFormat.yyyMMDDT));
  /** "bday" where people enter their own; staff must not be offered theirs for a patient. */
  readonly autocomplete = input('off');

  protected readonly minDate = minDate;
  protected readonly pickerTrigger = computed(() =>
    this.picker() ? this.inputId() : `${this.inputId()}-calendar`,
  );

  protected readonly isLocked = computed(
    () => this.field()().disabled() || this.field()().readonly(),
  );

  protected readonly selectedDate = computed(() => {
    const text = this.field()().value();
    return validationPattern.dateOfBirthPattern.test(text)
      ? formatDate(text, dateFormat.yyyMMDDT)
      : formatNow(dateFormat.yyyMMDDT);
  });

  /** The picker's clear button sends an empty value. */
  protected setDateValue(value: string): void {
    const state = this.field()();
    state.controlValue.set(value && formatDate(value, dateFormat.mdy));
    state.markAsTouched();
  }
}
