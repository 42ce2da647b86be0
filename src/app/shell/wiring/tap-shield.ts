import { DOCUMENT, Service, inject } from '@angular/core';
import { overlayEvents } from '../../core/ui/open-overlays';

/** The second of two quick taps comes within this time. */
const secondTapMs = 400;

/**
 * Many people tap twice. The kit lets taps through an overlay as soon as it begins to close, so the
 * second one would press whatever lies below the chosen button.
 */
@Service()
export class TapShield {
  private readonly document = inject(DOCUMENT);

  private lastTapAt = -Infinity;

  follow(): void {
    this.document.addEventListener('click', () => (this.lastTapAt = performance.now()), true);
    for (const event of overlayEvents('WillDismiss'))
      this.document.addEventListener(event, () => this.raise());
  }

  private raise(): void {
    const restMs = this.lastTapAt + secondTapMs - performance.now();
    if (restMs <= 0) return; // No tap has closed it.
    const shield = this.document.createElement('div');
    shield.className = 'tap-shield';
    this.document.body.append(shield);
    setTimeout(() => shield.remove(), restMs);
  }
}
