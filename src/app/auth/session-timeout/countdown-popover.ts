/*
 * Builds the popover that counts down to the end of a session, behind the interface that the
 * session code in core declares, so core need not import this component.
 */
import { Service, inject } from '@angular/core';
import { OpenCountdown, SessionCountdown } from '../../core/session/session-countdown';
import { PopoverController } from '../../core/ui/popover-controller';
import { SessionTimeoutComponent } from './session-timeout-component';

@Service()
export class CountdownPopover implements SessionCountdown {
  private readonly popovers = inject(PopoverController);

  create(): Promise<OpenCountdown> {
    // A tap beside the popover must not close it, since the user has to answer. As an alertdialog
    // it takes its accessible name from the element with the id 'session-timeout-time', which the
    // component has to keep.
    return this.popovers.create({
      component: SessionTimeoutComponent,
      id: 'session-timeout',
      htmlAttributes: { role: 'alertdialog', 'aria-labelledby': 'session-timeout-time' },
      cssClass: 'session-timeout-popup',
      backdropDismiss: false,
    });
  }
}
