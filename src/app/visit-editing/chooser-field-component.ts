import { Component, booleanAttribute, input, output } from '@angular/core';
import { TranslatePipe } from '../core/ui/translate-pipe';
import { FieldComponent } from '../shared-ui/field/field-component';
import { FieldFrame } from '../shared-ui/field/field-frame';

/** A field that shows what was picked, and opens its picker at a tap. */
@Component({
  selector: 'app-chooser-field',
  imports: [FieldComponent, TranslatePipe],
  template: `
    <app-field [label]="label()" [hint]="hint()" [error]="error()" [mandatory]="mandatory()">
      <button
        type="button"
        aria-haspopup="dialog"
        [attr.id]="inputId()"
        [disabled]="disabled()"
        (click)="opened.emit()"
      >
        <span [class.placeholder]="!text()" [class.one-line]="oneLine()">{{
          text() || (placeholder() | translate)
        }}</span>
      </button>
    </app-field>
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }

    .one-line {
      display: block;
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
  `,
})
export class ChooserFieldComponent extends FieldFrame {
  readonly inputId = input<string>();
  readonly text = input<string>();
  readonly placeholder = input('LABELS.SELECT');
  /** Cuts a long text, so that filters side by side keep their height. */
  readonly oneLine = input(false, { transform: booleanAttribute });
  readonly disabled = input(false);
  readonly opened = output();
}
