/*
 * Shows a date or time as a button with readable text and lets a picker, tied to that button by
 * its id, change it. The value comes in from the parent and is never stored here: a pick is cut
 * down to the part that matters and emitted, and the display changes once the parent passes the
 * new value back.
 */
import { Component, computed, input, output } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { reformatDate } from '../../core/helpers/dates';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { CustomDatepickerComponent } from '../../shared-ui/custom-datepicker/custom-datepicker-component';
import { FieldComponent } from '../../shared-ui/field/field-component';

const { ymd, mdy, hhmm0, h2ma } = AppConstants.dateFormat;

/** A date (YYYY-MM-DD) or a time (HH:mm) with its picker. */
@Component({
  selector: 'app-moment-field',
  imports: [CustomDatepickerComponent, FieldComponent, TranslatePipe],
  template: `
    <app-field [label]="label()" [error]="error()">
      <button type="button" [id]="fieldId()" [class]="kind()">
        <span [class.placeholder]="!text()">{{ text() || (placeholder() | translate) }}</span>
      </button>
    </app-field>
    <app-custom-datepicker
      withoutClear
      pickerFormat="h12"
      [triggerID]="fieldId()"
      [pickerType]="kind()"
      [selectedDate]="value() || (isDate() ? '' : '00:00')"
      [minDate]="min()"
      [maxDate]="max()"
      [minuteVal]="minutes()"
      (selectDate)="take($event.value)"
    />
  `,
})
export class MomentFieldComponent {
  readonly kind = input.required<'date' | 'time'>();
  /**
   * Serves as the button's id and as the picker's trigger, so it must be unique on the page.
   */
  readonly fieldId = input.required<string>();
  readonly label = input.required<string>();
  /**
   * Empty when nothing is chosen. The placeholder then shows, and a time picker starts from 00:00.
   */
  readonly value = input.required<string>();
  readonly error = input('');
  readonly min = input<string>();
  readonly max = input<string>();
  /** Such as "0,30"; all without it. */
  readonly minutes = input<string>();
  readonly picked = output<string>();

  protected readonly isDate = computed(() => this.kind() === 'date');
  protected readonly placeholder = computed(() =>
    this.isDate() ? 'PLACEHOLDERS.SELECT_DATE' : 'PLACEHOLDERS.SELECT_TIME',
  );
  protected readonly text = computed(() => {
    const value = this.value();
    if (!value) return '';
    return this.isDate() ? reformatDate(value, ymd, mdy) : reformatDate(value, hhmm0, h2ma);
  });

  /** The picker answers with a whole date-time, or with a bare time when it was given one. */
  protected take(value: string): void {
    // From "2024-03-05T14:30:00" a date field takes "2024-03-05" and a time field "14:30". The
    // time pattern has no anchor, so it finds the time in a bare "14:30" as well.
    const part = this.isDate() ? /^\d{4}-\d\d-\d\d/ : /\d\d:\d\d/;
    // An answer without the expected part is emitted as an empty string, so the parent must be
    // ready for one.
    this.picked.emit(part.exec(value)?.[0] ?? '');
  }
}
