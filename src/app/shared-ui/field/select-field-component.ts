import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FieldComponent } from './field-component';
import { FieldFrame } from './field-frame';

export interface SelectOption {
  readonly value: string | number;
  /** A translation key or a finished text. */
  readonly text: string;
  readonly disabled?: boolean;
}

/** A select whose change runs a rule of the form, which may then set other fields too. */
@Component({
  selector: 'app-select-field',
  imports: [FieldComponent, TranslatePipe],
  template: `
    <app-field [label]="label()" [hint]="hint()" [error]="error()" [mandatory]="mandatory()">
      <select
        #select
        [attr.id]="inputId()"
        [disabled]="disabled()"
        (change)="chosen.emit(select.value)"
      >
        @if (!hasValue() || emptyText()) {
          <option value="" [selected]="!hasValue()" [disabled]="!emptyText()">
            {{ (hasValue() ? emptyText() : 'LABELS.SELECT') | translate }}
          </option>
        }
        @for (option of options(); track option.value) {
          <option
            [attr.id]="optionId() ? optionId() + $index : null"
            [value]="option.value"
            [selected]="option.value === value()"
            [disabled]="option.disabled"
          >
            {{ option.text | translate }}
          </option>
        }
      </select>
    </app-field>
  `,
  styles: ':host { display: block; min-width: 0; }',
})
export class SelectFieldComponent extends FieldFrame {
  readonly inputId = input<string>();
  readonly value = input.required<string | number>();
  readonly options = input.required<readonly SelectOption[]>();
  /** Before the index in each option's element id. */
  readonly optionId = input('');
  /** Offers an entry that takes the choice back. */
  readonly emptyText = input('');
  readonly disabled = input(false);
  readonly chosen = output<string>();

  protected readonly hasValue = computed(() =>
    this.options().some(({ value }) => value === this.value()),
  );
}
