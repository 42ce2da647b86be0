import { DOCUMENT, Service, inject } from '@angular/core';
import { NavigationStart, ResolveEnd, Router } from '@angular/router';
import { StartConstants } from '../constants/start-constants';

type OpenOverlay = HTMLElement & {
  presented: boolean;
  backdropDismiss?: boolean;
  buttons?: readonly unknown[];
  dismiss(data?: unknown, role?: string): Promise<boolean>;
};

const kinds = ['ActionSheet', 'Alert', 'Loading', 'Modal', 'Popover'];

/** A selector for every overlay of the controls kit. */
export const anyOverlay = 'ion-action-sheet, ion-alert, ion-loading, ion-modal, ion-popover';

/** By these names the document hears of every one. */
export function overlayEvents(moment: 'WillPresent' | 'WillDismiss' | 'DidDismiss'): string[] {
  return kinds.map((kind) => `ion${kind}${moment}`);
}

/** These belong to the call or the session, not to the page below. */
const ofNoPage = `#${StartConstants.ringAlertId}, #waiting-msg-alert, #session-timeout`;
const openMenu = 'ion-menu.show-menu';

/** What lies over the page: the controls kit's overlays and the side menu. */
@Service()
export class OpenOverlays {
  private readonly document = inject(DOCUMENT);
  private readonly router = inject(Router);
  private closingMenu?: EventTarget | null;

  /** Whatever is open when its page goes, goes with it. Who waits for its answer hears "cancelled". */
  follow(): void {
    // Weak, since a closed one may hold on to what the last user was asked.
    let before = new WeakSet<OpenOverlay>();
    this.document.addEventListener('ionWillOpen', () => (this.closingMenu = undefined));
    this.document.addEventListener('ionWillClose', ({ target }) => (this.closingMenu = target));
    this.router.events.subscribe((event) => {
      if (event instanceof NavigationStart) before = new WeakSet(this.open());
      if (event instanceof ResolveEnd) this.closeWithPage(before);
    });
  }

  isAnyOpen(): boolean {
    return this.open().length > 0 || this.menu() !== null;
  }

  /** Also while it slides away: until then it takes the focus back. */
  isMenuInView(): boolean {
    return this.document.querySelector(openMenu) !== null;
  }

  /** Whether the one in front may wait for an answer. Menu and questions close at the tap that asks. */
  mayBeWaiting(): boolean {
    const top = this.top();
    return !!top && !top.matches('ion-alert');
  }

  /** Closes the one in front, unless it has to be answered. */
  closeTop(): void {
    const top = this.top();
    if (!top) void this.menu()?.close();
    else if (!mustBeAnswered(top)) void top.dismiss(undefined, 'backdrop');
  }

  private closeWithPage(before: WeakSet<OpenOverlay>): void {
    for (const overlay of this.open()) {
      // An alert with one button that came after the start tells why the user is led away.
      const tellsOfMove = overlay.buttons?.length === 1 && !before.has(overlay);
      if (!tellsOfMove && !overlay.matches(ofNoPage)) void overlay.dismiss();
    }
    void this.menu()?.close();
  }

  private top(): OpenOverlay | undefined {
    return this.open().sort((a, b) => layerOf(b) - layerOf(a))[0];
  }

  private open(): OpenOverlay[] {
    return [...this.document.querySelectorAll<OpenOverlay>(anyOverlay)].filter(
      (one) => one.presented,
    );
  }

  /** Not while it slides away: Back is meant for the page that comes to light. */
  private menu(): HTMLIonMenuElement | null {
    const menu = this.document.querySelector<HTMLIonMenuElement>(openMenu);
    return menu === this.closingMenu ? null : menu;
  }
}

function layerOf(overlay: OpenOverlay): number {
  return Number(overlay.style.zIndex);
}

/** Other modals and popovers that a tap beside them leaves open have a button to close them. */
function mustBeAnswered(overlay: OpenOverlay): boolean {
  if (overlay.matches('ion-loading')) return true;
  return overlay.matches('ion-alert, [role=alertdialog]') && overlay.backdropDismiss === false;
}
