/*
 * Turns a list of period names into radio buttons and closes the surrounding popover with the
 * number of the chosen one. The choice is held in a local signal until a button is pressed, so
 * tapping a radio button alone reports nothing.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { Modals } from '../../core/ui/modals';
import { TranslatePipe } from '../../core/ui/translate-pipe';

/** Name of a period that lists can be filtered by. */
export type DateOption = keyof typeof AppConstants.filterSelectedOptions;

/** Offers periods in a popover, which closes with the number of the chosen one. */
@Component({
  selector: 'app-date-options',
  imports: [TranslatePipe],
  template: `
    <div role="radiogroup" [attr.aria-label]="'LABELS.PERIOD' | translate">
      @for (option of options(); track option.value) {
        <label>
          <input
            type="radio"
            name="date-option"
            [checked]="option.value === chosen()"
            (change)="chosen.set(option.value)"
          />
          {{ option.label | translate }}
        </label>
      }
    </div>
    <div class="buttons">
      <button type="button" (click)="close()">{{ 'BUTTONS.CANCEL' | translate }}</button>
      <button type="button" class="main" (click)="close(chosen())">
        {{ 'BUTTONS.APPLY' | translate }}
      </button>
    </div>
  `,
  styleUrl: './date-options-component.scss',
})
export class DateOptionsComponent {
  readonly selected = input<number>();
  readonly monthTypes = input.required<readonly DateOption[]>();

  private readonly modals = inject(Modals);

  /**
   * Starts as the number passed in and is then overwritten by the radio buttons; a new `selected`
   * input would replace the user's choice.
   */
  protected readonly chosen = linkedSignal(this.selected);
  /**
   * The same name looks up number and label, so it needs an entry in both constants.
   */
  protected readonly options = computed(() =>
    this.monthTypes().map((name) => ({
      value: AppConstants.filterSelectedOptions[name] as number,
      label: AppConstants.filterOptions[name],
    })),
  );

  /**
   * Cancel passes no number. Apply does the same while nothing is chosen, so the opener cannot
   * tell the two apart.
   */
  protected close(option?: number): void {
    void this.modals.closePopover(option);
  }
}
