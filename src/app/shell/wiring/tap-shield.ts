import { DOCUMENT, Service, inject } from '@angular/core';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { overlayEvents } from '../../core/ui/open-overlays';

/** The second of two quick taps comes within this time. */
const secondTapMs = 400;

/** So long a tap may still be meant for what was there before an alert. */
const lateTapMs = 400;

/**
 * Many people tap twice. The kit lets taps through an overlay as soon as it begins to close, so the
 * second one would press whatever lies below the chosen button. And a question that opens under the
 * finger would be answered by a tap on the page.
 */
@Service()
export class TapShield {
  private readonly busy = inject(BusyOverlay);
  private readonly document = inject(DOCUMENT);

  private lastTapAt = -Infinity;

  follow(): void {
    this.document.addEventListener('click', () => (this.lastTapAt = performance.now()), true);
    for (const event of overlayEvents('WillDismiss'))
      // Unless no tap has closed it.
      this.document.addEventListener(event, () =>
        this.raise(this.lastTapAt + secondTapMs - performance.now()),
      );
    this.busy.givenUp.subscribe(() => this.raise(secondTapMs));
    this.document.addEventListener('ionAlertWillPresent', () => this.raise(lateTapMs));
  }

  private raise(restMs: number): void {
    if (restMs <= 0) return;
    const shield = this.document.createElement('div');
    shield.className = 'tap-shield';
    this.document.body.append(shield);
    setTimeout(() => shield.remove(), restMs);
  }
}
