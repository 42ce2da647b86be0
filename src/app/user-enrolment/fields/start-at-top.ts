import { DOCUMENT, ElementRef, Signal, afterRenderEffect, inject } from '@angular/core';

/**
 * For a form's constructor: its button is at the end, and the next step would open down there. The
 * focus would get lost with the button, so the step takes it.
 */
export function startAtTop(step: Signal<unknown>): void {
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const document = inject(DOCUMENT);
  let isLater = false;
  afterRenderEffect(() => {
    step();
    void host.closest('ion-content')?.scrollToTop();
    const focused = document.activeElement;
    // The question before a save may still be closing. At the first step the page's heading has it.
    if (isLater && (focused === document.body || focused?.closest('ion-alert'))) {
      host.tabIndex = -1;
      host.style.outline = 'none';
      host.focus({ preventScroll: true });
    }
    isLater = true;
  });
}
