import { Component, input } from '@angular/core';
import { TranslatePipe } from '../../core/ui/translate-pipe';

/**
 * Lies at the end of a password field and offers to show what was typed, or to hide it again. The
 * field's owner listens to its clicks. Drawn here, since the login page must not wait for icons.
 */
@Component({
  selector: 'app-eye-button',
  imports: [TranslatePipe],
  template: `
    <button
      type="button"
      id="toggle-password"
      [attr.aria-label]="
        (isShown() ? 'BUTTONS.HIDE_PASSWORD' : 'BUTTONS.SHOW_PASSWORD') | translate
      "
    >
      <svg viewBox="0 0 24 24" aria-hidden="true">
        <path
          d="M2 12c2.4-4.4 5.7-6.6 10-6.6S19.6 7.6 22 12c-2.4 4.4-5.7 6.6-10 6.6S4.4 16.4 2 12z"
        />
        <circle cx="12" cy="12" r="3.2" />
        @if (isShown()) {
          <path d="M4 20 20 4" />
        }
      </svg>
    </button>
  `,
  styles: `
    button {
      width: 44px;
      height: 44px;
      padding: 10px;
      border: 0;
      border-radius: 8px;
      background: none;
      color: var(--vorabel-text-secondary);
      cursor: pointer;
    }
    button:focus-visible {
      outline: 2px solid var(--ion-color-primary);
    }
    svg {
      display: block;
      fill: none;
      stroke: currentcolor;
      stroke-linecap: round;
      stroke-width: 1.8;
    }
  `,
})
export class EyeButtonComponent {
  readonly isShown = input(false);
}
