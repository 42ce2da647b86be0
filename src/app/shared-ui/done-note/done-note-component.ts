import { Component, input } from '@angular/core';
import { TranslatePipe } from '../../core/ui/translate-pipe';

/** The last page for somebody without an account, who has no menu to go on with. */
@Component({
  selector: 'app-done-note',
  imports: [TranslatePipe],
  template: `
    <strong>{{ done() }}</strong>
    @for (line of more(); track line) {
      <p>{{ line }}</p>
    }
    <p>{{ 'MESSAGES.MAY_CLOSE_PAGE' | translate }}</p>
  `,
  styles: `
    @use 'line-icon' as *;

    :host {
      display: grid;
      gap: 12px;
      align-content: safe center;
      justify-items: center;
      box-sizing: border-box;
      max-width: 32em;
      min-height: 100%;
      margin: 0 auto;
      padding: 24px;
      line-height: 1.5;
      outline: none;
      overflow-wrap: anywhere;
      text-align: center;

      &::before {
        @include line-icon('M5 13l4 4 10-10', 64px);

        color: var(--ion-color-success);
      }
    }

    strong {
      font-size: 1.25rem;
    }

    p {
      margin: 0;
    }
  `,
  host: { role: 'status', tabindex: '-1' },
})
export class DoneNoteComponent {
  readonly done = input.required<string>();
  /** For whom it was done, and what comes next. */
  readonly more = input<readonly string[]>([]);
}
