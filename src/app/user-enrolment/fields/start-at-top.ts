import { ElementRef, Signal, effect, inject } from '@angular/core';

/** For a form's constructor: its button is at the end, and the next step would open down there. */
export function startAtTop(step: Signal<unknown>): void {
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  effect(() => {
    step();
    void host.closest('ion-content')?.scrollToTop();
  });
}
