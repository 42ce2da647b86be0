import {
  Component,
  ElementRef,
  ViewEncapsulation,
  afterRenderEffect,
  computed,
  inject,
  input,
  signal,
} from '@angular/core';
// Types only: the login page shows this component and must not wait for the forms library.
import type { ReadonlyFieldState } from '@angular/forms/signals';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { errorText } from './field-error';
import { FieldFrame } from './field-frame';

type ShownState = Pick<ReadonlyFieldState<unknown>, 'dirty' | 'errors' | 'touched'>;

let count = 0;

/**
 * Label, hint and error around one control: an `input`, a `textarea`, a `select`, or a `button`
 * that opens a chooser and shows what was chosen. Buttons beside it carry `fieldStart` or
 * `fieldEnd`.
 *
 *     <app-field label="LABELS.EMAIL" [field]="form.email">
 *       <input [formField]="form.email" />
 *     </app-field>
 */
@Component({
  selector: 'app-field',
  imports: [TranslatePipe],
  template: `
    <label [for]="controlId()" [id]="id + '-label'" [class.mandatory]="mandatory()">
      {{ label() | translate }}
    </label>
    <div class="field-row">
      <ng-content select="[fieldStart]" />
      <div class="field-control"><ng-content /></div>
      <ng-content select="[fieldEnd]" />
    </div>
    <div class="field-note" [id]="id + '-note'">
      @if (shownError(); as text) {
        <p class="field-error" role="alert">
          {{ text | translate: { fieldName: label() | translate } }}
        </p>
      } @else if (hint()) {
        <p>{{ hint() | translate }}</p>
      }
    </div>
  `,
  styleUrl: './field-component.scss',
  // The control belongs to the page's template.
  encapsulation: ViewEncapsulation.None,
})
export class FieldComponent extends FieldFrame {
  /** The form's field whose errors are shown. */
  readonly field = input<() => ShownState>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected readonly id = `field-${++count}`;
  protected readonly controlId = signal(this.id);

  protected readonly shownError = computed(() => {
    const state = this.field()?.();
    const isDue = state && (state.touched() || (this.eager() && state.dirty()));
    return this.error() || (isDue ? errorText(state.errors(), this.messages()) : '');
  });

  constructor() {
    super();
    afterRenderEffect(() => this.describeControl(!!this.shownError()));
  }

  focus(): void {
    this.control()?.focus();
  }

  private control(): HTMLElement | null {
    return this.host.querySelector('.field-control :is(input, textarea, select, button)');
  }

  private describeControl(isInvalid: boolean): void {
    const control = this.control();
    if (!control) return;
    control.id ||= this.id;
    this.controlId.set(control.id);
    // By ids of its own: a page lower on the stack may hold a control with the same id.
    const chosen = control instanceof HTMLButtonElement ? ` ${control.id}` : '';
    control.setAttribute('aria-labelledby', `${this.id}-label${chosen}`);
    control.setAttribute('aria-describedby', `${this.id}-note`);
    if (isInvalid) control.setAttribute('aria-invalid', 'true');
    else control.removeAttribute('aria-invalid');
  }
}
