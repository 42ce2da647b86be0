/*
 * Draws a button in the frame of a form field, showing the picked text or a placeholder, and
 * leaves opening the picker to the parent.
 */
import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '../../../core/ui/translate-pipe';
import { FieldComponent } from '../../../shared-ui/field/field-component';
import { FieldFrame } from '../../../shared-ui/field/field-frame';

/** A field that shows what was picked, and opens its picker at a tap. */
@Component({
  selector: 'app-choice-field',
  imports: [FieldComponent, TranslatePipe],
  template: `
    <app-field [label]="label()" [hint]="hint()" [error]="error()" [mandatory]="mandatory()">
      <button type="button" aria-haspopup="dialog" [disabled]="disabled()" (click)="opened.emit()">
        @if (text()) {
          {{ text() }}
        } @else {
          <span class="placeholder">{{ 'LABELS.SELECT' | translate }}</span>
        }
      </button>
    </app-field>
  `,
  styles: ':host { display: block; min-width: 0; }',
})
export class ChoiceFieldComponent extends FieldFrame {
  /**
   * Undefined and "" both show the placeholder.
   */
  readonly text = input<string>();
  readonly disabled = input(false);
  /**
   * Carries no value; the parent has to pass the new `text` in after a choice. A disabled button
   * doesn't emit it.
   */
  readonly opened = output();
}
