/*
 * Lets the user choose between deleting a series from today on and from a later day on, and hands
 * the chosen day back to whoever opened the dialog. The radio buttons and the date field each
 * write a signal, and `day` is computed from both. The summary and the continue button depend on
 * `day` alone, so neither accepts a day outside the bounds.
 */
import { Component, ViewEncapsulation, computed, input, signal } from '@angular/core';
import { TranslatePipe } from '../../../core/ui/translate-pipe';
import { injectClose } from '../../../schedule-center';
import { DateTimeFieldComponent } from '../../../shared-ui/field/date-time-field-component';

/** Asks from which day on a series is deleted, and closes with that day. */
@Component({
  selector: 'app-delete-series',
  imports: [DateTimeFieldComponent, TranslatePipe],
  template: `
    <h2 id="delete-series-title">{{ 'TITLES.DELETE_SERIES' | translate }}</h2>
    <div role="radiogroup" aria-labelledby="delete-series-title">
      @for (choice of choices; track choice.value) {
        <label>
          <input
            type="radio"
            name="deleteSeriesModel"
            [value]="choice.value"
            [checked]="deleteSeriesModel() === choice.value"
            (change)="deleteSeriesModel.set(choice.value)"
          />
          {{ choice.label | translate }}
        </label>
      }
    </div>
    @if (max() < min()) {
      <p>{{ 'MESSAGES.VISIT_SERIES_IS_OVER' | translate }}</p>
    } @else if (deleteSeriesModel() === 'from') {
      <app-date-time-field
        label="LABELS.FIRST_DAY_TO_DELETE"
        [value]="deleteSeriesFrom()"
        [opensOn]="min()"
        [min]="min()"
        [max]="max()"
        (picked)="deleteSeriesFrom.set($event)"
      />
    }
    @if (day(); as day) {
      <p role="status">{{ summary()(day) }}</p>
    }
    <div class="sheet-buttons">
      <button type="button" (click)="close()">{{ 'BUTTONS.CANCEL' | translate }}</button>
      <button type="button" class="main" [disabled]="!day()" (click)="close(day())">
        {{ 'BUTTONS.CONTINUE' | translate }}
      </button>
    </div>
  `,
  styleUrl: './delete-series-component.scss',
  // The modal around it needs a size of its own.
  encapsulation: ViewEncapsulation.None,
})
export class DeleteSeriesComponent {
  /** Today in the visit's zone. */
  readonly min = input.required<string>();
  /** The last day of the series. */
  readonly max = input.required<string>();

  /** Whose visits go, and which, if they are deleted from a day on. */
  readonly summary = input.required<(day: string) => string>();

  /**
   * Called with a day it confirms, and without one it cancels.
   */
  protected readonly close = injectClose<string>();
  protected readonly choices = [
    { value: 'today', label: 'LABELS.DELETE_ALL_FUTURE_EVENTS' },
    { value: 'from', label: 'LABELS.DELETE_ALL_FUTURE_EVENTS_FROM' },
  ] as const;
  protected readonly deleteSeriesModel = signal<'today' | 'from'>('today');
  /**
   * Kept apart from the radio choice, so a picked day is still there after switching to today and
   * back.
   */
  protected readonly deleteSeriesFrom = signal('');

  protected readonly day = computed(() => {
    const day = this.deleteSeriesModel() === 'today' ? this.min() : this.deleteSeriesFrom();
    // With bounds from the 10th to the 31st, the 5th gives undefined. So does "", which sorts
    // before any date, until a day is picked. If the series is over, `max` lies before `min` and
    // no day can pass, not even today.
    return day >= this.min() && day <= this.max() ? day : undefined;
  });
}
