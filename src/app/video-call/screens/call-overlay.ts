/*
 * Shows or hides the place for a browser call's pictures by a flag in SharedService, without ever
 * taking it off the page. After the first render it signals WebMedia that the place exists. An
 * effect moves the focus to the overlay when the flag turns on, and the controls appear only while
 * there is a current call as well.
 */
import { Component, ElementRef, afterNextRender, afterRenderEffect, inject } from '@angular/core';
import { SharedService } from '../../core/state/shared-service';
import { TextService } from '../../core/ui/text-service';
import { CurrentCall } from '../call/current-call';
import { WebMedia } from '../media/web-media';
import { CallControls } from './call-controls';

/** A call in a browser or on Android. It is always on the page: the script needs its place first. */
@Component({
  selector: 'app-video-call',
  imports: [CallControls],
  template: `
    <div id="video-render"></div>
    @if (isShown() && call(); as call) {
      <app-call-controls [call]="call" />
    }
  `,
  host: {
    role: 'dialog',
    tabindex: '-1',
    '[attr.aria-label]': 'isShown() ? texts.translate("TITLES.VIDEO_CALL") : null',
    '[class]': 'isShown() ? "show-overlay" : "hide-overlay"',
  },
  styles: `
    :host {
      position: fixed;
      inset: 0;
      // Over pages and the menu, under alerts, messages and toasts.
      z-index: 10000;
      outline: none;
      background: var(--ion-color-dark);
    }

    // From its first moment on, when it has no class yet.
    :host(:not(.show-overlay)) {
      display: none;
    }

    // Clear of the buttons.
    #video-render {
      position: absolute;
      inset: var(--ion-safe-area-top, 0) 0 calc(96px + var(--ion-safe-area-bottom, 0px));
    }
  `,
})
export class CallOverlay {
  protected readonly texts = inject(TextService);
  protected readonly call = inject(CurrentCall).call;
  protected readonly isShown = inject(SharedService).videoCall.asReadonly();

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const { overlayRendered } = inject(WebMedia);
    // By now #video-render is in the document. A web call that starts earlier waits for this
    // signal before it connects.
    afterNextRender(() => overlayRendered.next());
    afterRenderEffect(() => {
      // The page that had the focus is inert now. An alert keeps it.
      const isTaken = host.ownerDocument.activeElement?.closest('ion-alert, ion-popover');
      // The render has already applied show-overlay; under display: none, focus() would do
      // nothing. isShown is the one signal read here, so a later change of focus does not rerun
      // the effect.
      if (this.isShown() && !isTaken) host.focus();
    });
  }
}
