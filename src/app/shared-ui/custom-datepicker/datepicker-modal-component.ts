import { CUSTOM_ELEMENTS_SCHEMA, Component, ViewEncapsulation, input } from '@angular/core';
import { defineCustomElement as defineDatetime } from '@ionic/core/components/ion-datetime.js';
import { TranslatePipe } from '../../core/ui/translate-pipe';

// The kit's component for it would bring the forms library into the app's first load.
defineDatetime();

@Component({
  selector: 'app-datepicker-modal',
  imports: [TranslatePipe],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  template: `
    <ion-datetime
      #picker
      color="primary"
      size="cover"
      [id]="pickerType() === 'date' ? 'custom-datepicker' : 'custom-timepicker'"
      [presentation]="pickerType()"
      [min]="min()"
      [max]="max()"
      [hourCycle]="hourCycle()"
      [minuteValues]="minuteValues()"
      [multiple]="!!reportDates()"
      [value]="value()"
      (ionChange)="onChange($event.detail.value)"
    >
      <div slot="buttons">
        <button type="button" (click)="picker.cancel(true)">
          {{ 'BUTTONS.CANCEL' | translate }}
        </button>
        @if (!withoutClear()) {
          <button type="button" (click)="report()('')">{{ 'BUTTONS.CLEAR' | translate }}</button>
        }
        <button type="button" (click)="picker.confirm(true)">
          {{ 'BUTTONS.DONE' | translate }}
        </button>
      </div>
    </ion-datetime>
  `,
  styleUrl: './datepicker-modal-component.scss',
  // The modal around it needs a size of its own.
  encapsulation: ViewEncapsulation.None,
})
export class DatepickerModalComponent {
  readonly pickerType = input<'date' | 'time'>('date');
  readonly min = input<string>();
  readonly max = input<string>();
  readonly hourCycle = input<'h12' | 'h23'>();
  readonly minuteValues = input<number | number[] | string>();
  readonly value = input<string | string[]>();
  readonly withoutClear = input(false);
  /** Given for a choice of several dates. */
  readonly reportDates = input<(dates: string[]) => void>();
  /** Gets every confirmed value, and "" for Clear, which leaves the picker open. */
  readonly report = input.required<(value: string) => void>();

  protected onChange(value: string | string[] | null | undefined): void {
    const reportDates = this.reportDates();
    if (reportDates) reportDates([value ?? []].flat().sort());
    // Done without a choice confirms nothing.
    else if (typeof value === 'string') this.report()(value);
  }
}
