/*
 * Draws a spinner with an optional translated text in a status region; the spinner itself is
 * hidden from screen readers.
 */
import { Component, input } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '../../core/ui/translate-pipe';

/** Says that a list is loading, and what. */
@Component({
  selector: 'app-list-loader',
  imports: [IonSpinner, TranslatePipe],
  template: `
    <div role="status" [class]="customClass()">
      <ion-spinner aria-hidden="true" [name]="spinnerType()" />
      @if (loaderText()) {
        {{ loaderText() | translate }}
      }
    </div>
  `,
  styles: `
    div {
      display: grid;
      justify-items: center;
      gap: 8px;
      padding: 24px 16px;
      color: var(--ion-text-color);
      text-align: center;
    }
  `,
})
export class ListLoaderComponent {
  /** A translation key. */
  readonly loaderText = input('');
  /**
   * Set on the inner `div`, which the scoped styles of a parent component don't reach, so the
   * class needs a rule that isn't scoped.
   */
  readonly customClass = input('');
  readonly spinnerType = input<HTMLIonSpinnerElement['name']>('bubbles');
}
