/*
 * Shows a choice as a button inside a labelled field, cut off with an ellipsis when it is too long
 * for the line. It neither opens a chooser nor changes the choice: a tap only emits, and the
 * parent passes the new text back in.
 */
import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { FieldFrame } from '../../shared-ui/field/field-frame';

/** Shows on one line what was chosen, and asks for its chooser at a tap. */
@Component({
  selector: 'app-availability-chooser-field',
  imports: [FieldComponent, TranslatePipe],
  template: `
    <app-field [label]="label()" [error]="error()" [mandatory]="mandatory()">
      <button type="button" aria-haspopup="dialog" [id]="inputId()" (click)="opened.emit()">
        <span [class.placeholder]="!text()">{{ text() || (placeholder() | translate) }}</span>
      </button>
    </app-field>
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
    span {
      display: block;
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
  `,
})
export class ChooserFieldComponent extends FieldFrame {
  readonly inputId = input.required<string>();
  /**
   * Shown as it is, so the parent translates it. An empty text brings up the translated
   * placeholder instead.
   */
  readonly text = input.required<string>();
  readonly placeholder = input.required<string>();
  readonly opened = output();
}
