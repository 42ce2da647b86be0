import { Component, ViewEncapsulation, input } from '@angular/core';
import { IonDatetime } from '@ionic/angular/ion-datetime';
import { TranslatePipe } from '../../core/ui/translate-pipe';

@Component({
  selector: 'app-datepicker-modal',
  imports: [IonDatetime, TranslatePipe],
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
