/*
 * A modal with two buttons, which close it with the option value that belongs to them, while the
 * header's close event ends it without a value, which the forwarding flow takes as giving up.
 */
import { Component, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { Modals } from '../../core/ui/modals';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';

export interface ForwardBehaviourChoice {
  forwardBehaviour: string;
}

/** Asks whether the forwarder stays in the chat. Its modal closes with a `ForwardBehaviourChoice`. */
@Component({
  selector: 'app-forward-behaviour',
  imports: [HeaderPlainComponent, TranslatePipe],
  template: `
    <app-header-plain headerTitle="TITLES.FORWARDING_BEHAVIOURS" (close)="closeAction()" />
    <button type="button" id="keep-in-chat" (click)="closeAction(options.keepForwarder)">
      {{ 'OPTIONS.KEEP_IN_CHAT' | translate }}
    </button>
    <button type="button" id="remove-from-chat" (click)="closeAction(options.removeForwarder)">
      {{ 'OPTIONS.REMOVE_FROM_CHAT' | translate }}
    </button>
  `,
  styleUrl: './forwarding.scss',
})
export class ForwardBehaviourComponent {
  private readonly modals = inject(Modals);

  /**
   * The flow compares and sends these same values, so the buttons must not use texts of their own.
   */
  protected readonly options = AppConstants.messageForwardingBehaviourOptions;

  protected closeAction(forwardBehaviour?: string): void {
    // Without an argument this passes `undefined` on, not an object with an empty behaviour, so
    // the caller can test the answer for truth.
    void this.modals.close(forwardBehaviour && { forwardBehaviour });
  }
}
