/*
 * Shows the re-sign and submit buttons as the store's controls allow, and passes their clicks to
 * Submission. When neither button is due, the surrounding bar is left out as well.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { SigningStore } from './signing-store';
import { Submission } from './submission';

/** What the representative can do once the patient has confirmed. */
@Component({
  selector: 'app-signing-bar',
  imports: [TranslatePipe],
  template: `
    @let shown = controls();
    @if (shown.reSign || shown.submit) {
      <div class="tools">
        @if (shown.reSign) {
          <button type="button" (click)="submission.reSignDocument()">
            {{ 'BUTTONS.RE_SIGN' | translate }}
          </button>
        }
        @if (shown.submit) {
          <button type="button" class="main" (click)="submission.submitDocument(false, false)">
            {{ 'BUTTONS.SUBMIT_SIGNED_DOCUMENT' | translate }}
          </button>
        }
      </div>
    }
  `,
  styles: `
    @use '../page/bars';
    @include bars.tools;
  `,
})
export class SigningBar {
  /**
   * The signal is kept here, not its value, so the template follows later changes of progress and
   * role.
   */
  protected readonly controls = inject(SigningStore).controls;
  protected readonly submission = inject(Submission);
}
