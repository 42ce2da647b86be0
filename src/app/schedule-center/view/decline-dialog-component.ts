/*
 * Shows a form for the reason of a decline and hands the trimmed text to a callback from the
 * opener. The text lives in a signal that the opener owns, and the form writes straight into it.
 * The dialog closes itself when the callback answers true, and otherwise stays open for another
 * try.
 */
import { Component, Injector, OnInit, WritableSignal, inject, input } from '@angular/core';
import { FieldTree, FormField, form, validate } from '@angular/forms/signals';
import { requireText } from '../../core/helpers/validators';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { injectClose } from '../inject-close';

/** Asks why. It stays, with what was typed, until the visit really is declined. */
@Component({
  selector: 'app-decline-dialog',
  imports: [FieldComponent, FormField, TranslatePipe],
  template: `
    <h2>{{ title() | translate }}</h2>
    @for (line of visitName(); track $index) {
      <p>{{ line }}</p>
    }
    @if (!staffUser()) {
      <p>{{ 'MESSAGES.VISIT_DECLINED_CALL' | translate }}</p>
    }
    <app-field label="LABELS.ENTER_REASON" mandatory [field]="field">
      <textarea
        [placeholder]="staffUser() ? '' : ('LABELS.SUITING_TIME' | translate)"
        rows="3"
        [id]="staffUser() ? 'decline-reason-staff' : 'decline-reason-patient'"
        [formField]="field"
      ></textarea>
    </app-field>
    <div>
      <button type="button" id="btn-cancel" (click)="dismiss()">
        {{ 'BUTTONS.BACK' | translate }}
      </button>
      <button type="button" id="btn-save" [disabled]="field().invalid()" (click)="save()">
        {{ deed() | translate }}
      </button>
    </div>
  `,
  styles: `
    @use 'control-styles' as control;

    :host {
      padding: 16px;
      background: var(--vorabel-card);
    }
    h2 {
      margin: 0 0 16px;
      font-size: 1.25rem;
      font-weight: 600;
    }
    div {
      display: flex;
      justify-content: flex-end;
      gap: 8px;
    }
    #btn-cancel {
      @include control.button;
    }
    #btn-save {
      @include control.main-button;
    }
  `,
})
export class DeclineDialogComponent implements OnInit {
  readonly staffUser = input(false);
  readonly title = input.required<string>();
  /** The text of the button. */
  readonly deed = input.required<string>();
  /** Whose visit it is, for somebody who acts for several patients, and the days of a series. */
  readonly visitName = input<readonly string[]>([]);
  /** The opener's, so that what was typed is still there after a step back. */
  readonly reason = input.required<WritableSignal<string>>();
  /**
   * Does the actual declining. It must resolve to true for success, since any false answer keeps
   * the dialog open.
   */
  readonly decline = input.required<(reason: string) => Promise<boolean>>();

  /**
   * Kept because `form` needs an injection context, and `ngOnInit` runs outside of one.
   */
  private readonly injector = inject(Injector);

  protected readonly dismiss = injectClose();
  protected field!: FieldTree<string>;

  /**
   * The form can't be built in a field initializer: `reason` is a required input, and reading it
   * before Angular has set it throws.
   */
  ngOnInit(): void {
    const { injector } = this;
    this.field = form(this.reason(), (path) => validate(path, requireText()), { injector });
  }

  protected async save(): Promise<void> {
    // The first call reads the input, which yields the opener's signal, and the second reads the
    // text in it. Trimming affects what is sent, not what stays in the field. If the promise
    // rejects, `dismiss` isn't reached.
    if (await this.decline()(this.reason()().trim())) this.dismiss();
  }
}
