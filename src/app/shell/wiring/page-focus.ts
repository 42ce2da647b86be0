import { DOCUMENT, Service, inject } from '@angular/core';
import { nextPaint } from '../../core/helpers/after-paint';
import { OpenOverlays, overlayEvents } from '../../core/ui/open-overlays';

const menuClosing = 'ionDidClose';

/**
 * Hands the focus to a new page's heading. It would get lost with the page that is left, and nothing
 * would tell people with a screen reader that they are somewhere else.
 */
@Service()
export class PageFocus {
  private readonly document = inject(DOCUMENT);
  private readonly overlays = inject(OpenOverlays);

  /** Chats and forms learn their title from the server. */
  private readonly titles = new MutationObserver(() => this.focusAfterPaint());
  private hasStarted = false;
  /** Set until it has the focus. */
  private newPage?: HTMLElement;

  follow(): void {
    // Captured, because pages keep this event to themselves.
    this.document.addEventListener('ionViewDidEnter', ({ target }) => this.enter(target), true);
    for (const event of [...overlayEvents('DidDismiss'), menuClosing]) {
      // The kit lets go of the focus after its event.
      this.document.addEventListener(event, () => setTimeout(() => this.focusHeading()));
    }
  }

  private enter(target: EventTarget | null): void {
    // Modals send this event too.
    if (!(target instanceof HTMLElement && target.matches('ion-router-outlet > *'))) return;
    this.titles.disconnect();
    // Browsers and screen readers announce the first page by themselves.
    if (this.hasStarted) {
      this.newPage = target;
      this.titles.observe(target, { childList: true, characterData: true, subtree: true });
      this.focusAfterPaint();
    }
    this.hasStarted = true;
  }

  /** The browser needs the page's layout for it, which the next frame makes anyway. */
  private focusAfterPaint(): void {
    void nextPaint().then(() => this.focusHeading());
  }

  private focusHeading(): void {
    const { newPage: page } = this;
    if (!page || this.overlays.isAnyOpen() || this.overlays.isMenuInView()) return;
    // The page has focused a field of its own, or somebody is typing already.
    if (!page.contains(this.document.activeElement)) {
      const heading = page.querySelector('h1');
      if (!heading?.innerText.trim() && !heading?.querySelector('img')) return;
      if (!heading.hasAttribute('tabindex')) heading.tabIndex = -1;
      heading.focus({ preventScroll: true });
    }
    this.titles.disconnect();
    this.newPage = undefined;
  }
}
