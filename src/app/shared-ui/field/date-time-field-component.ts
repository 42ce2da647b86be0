/*
 * Shows a date or time on a button and lets a picker, tied to that button by its id, change it.
 * The component stores no value of its own: the picker's answer is cut down to the part that
 * `type` asks for and emitted through `picked`. The owner must write it back to `value` before the
 * button shows it.
 */
import { Component, booleanAttribute, computed, input, output } from '@angular/core';
import { setCalendarPickerMaxYear } from '../../core/helpers/calendar-limit';
import { shownDate, shownTime } from '../../core/helpers/day-and-time';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { CustomDatepickerComponent } from '../custom-datepicker/custom-datepicker-component';
import { FieldComponent } from './field-component';
import { FieldFrame } from './field-frame';

/**
 * Shared by all instances, so that each default id differs and a picker finds its own button.
 */
let count = 0;

/** A date (YYYY-MM-DD) or a time (HH:mm) that is chosen in a picker. */
@Component({
  selector: 'app-date-time-field',
  imports: [CustomDatepickerComponent, FieldComponent, TranslatePipe],
  template: `
    <app-field [label]="label()" [hint]="hint()" [error]="error()" [mandatory]="mandatory()">
      <button
        type="button"
        aria-haspopup="dialog"
        [id]="inputId()"
        [class]="type()"
        [disabled]="disabled()"
      >
        @if (text()) {
          {{ text() }}
        } @else {
          <span class="placeholder">{{ placeholder() || defaultPlaceholder() | translate }}</span>
        }
      </button>
    </app-field>
    <app-custom-datepicker
      withoutClear
      pickerFormat="h12"
      [triggerID]="inputId()"
      [pickerType]="type()"
      [minDate]="min()"
      [maxDate]="type() === 'date' ? max() || maxYear : ''"
      [minuteVal]="minuteValues()"
      [selectedDate]="value() || opensOn()"
      (selectDate)="report($event.value)"
    />
  `,
  styles: ':host { display: block; min-width: 0; }',
})
export class DateTimeFieldComponent extends FieldFrame {
  readonly inputId = input(`date-time-${++count}`);
  readonly type = input<'date' | 'time'>('date');
  readonly value = input.required<string>();
  /** Bounds of a date. */
  readonly min = input('');
  /**
   * When empty, a date picker falls back to `maxYear`; a time picker gets no upper bound either
   * way.
   */
  readonly max = input('');
  readonly minuteValues = input<number[]>();
  /** What the picker offers while the field is empty. */
  readonly opensOn = input('');
  readonly placeholder = input('');
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly picked = output<string>();

  protected readonly maxYear = setCalendarPickerMaxYear();

  /**
   * An empty result makes the template show the placeholder instead.
   */
  protected readonly text = computed(() =>
    (this.type() === 'date' ? shownDate : shownTime)(this.value()),
  );
  protected readonly defaultPlaceholder = computed(() =>
    this.type() === 'date' ? 'PLACEHOLDERS.SELECT_DATE' : 'PLACEHOLDERS.SELECT_TIME',
  );

  /** The picker answers with a date, a time or both, as it was opened. */
  protected report(value: string): void {
    // The pattern is not anchored, so it finds its part inside a longer answer: "2024-05-06T14:30"
    // gives "2024-05-06" for a date and "14:30" for a time.
    const part = (this.type() === 'date' ? /\d{4}-\d\d-\d\d/ : /\d\d:\d\d/).exec(value);
    // An answer without the wanted part, such as an empty one, emits nothing, and the owner keeps
    // its value.
    if (part) this.picked.emit(part[0]);
  }
}
