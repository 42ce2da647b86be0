import { DOCUMENT, Service, inject } from '@angular/core';
import { anyOverlay, overlayEvents } from '../../core/ui/open-overlays';

const presentedOverlay = `:is(${anyOverlay}):not(.overlay-hidden)`;

/**
 * The controls kit hides the page from screen readers behind an overlay, and shows it again when
 * the last one begins to close. Of two that close together, such as a picker and its confirmation,
 * neither takes itself for the last, and the page would stay hidden.
 */
@Service()
export class OverlayCleanup {
  private readonly document = inject(DOCUMENT);

  follow(): void {
    for (const event of overlayEvents('DidDismiss')) {
      // The overlay leaves the page only after its event.
      this.document.addEventListener(event, () => setTimeout(() => this.check()));
    }
  }

  private check(): void {
    if (this.document.querySelector(presentedOverlay)) return;
    this.document.querySelector('ion-router-outlet')?.removeAttribute('aria-hidden');
    this.document.body.classList.remove('backdrop-no-scroll');
  }
}
