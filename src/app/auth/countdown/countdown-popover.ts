/*
 * Builds the popover that asks an idle user whether to go on, loading the overlay kit when it is
 * needed. Its id has to match the one with which CountdownComponent closes it, and a tap beside it
 * does not dismiss it.
 */
import { Service, inject } from '@angular/core';
import { OpenCountdown, SessionCountdown } from '../../core/session/session-countdown';
import { OverlayLoader } from '../../core/ui/overlay-loader';
import { CountdownComponent } from './countdown-component';

@Service()
export class CountdownPopover implements SessionCountdown {
  private readonly overlays = inject(OverlayLoader);

  async create(): Promise<OpenCountdown> {
    const kit = await this.overlays.load();
    return kit.popover({
      component: CountdownComponent,
      id: 'session-timeout',
      htmlAttributes: { role: 'alertdialog', 'aria-labelledby': 'session-timeout-time' },
      cssClass: 'session-timeout-popup',
      backdropDismiss: false,
    });
  }
}
