import { Component, ViewContainerRef, effect, inject } from '@angular/core';
import { VideoCallLink } from '../core/video/video-call-link';

/** Keeps the place of the call overlay, whose code comes with the video area's. */
@Component({ selector: 'app-call-overlay-outlet', template: '' })
export class CallOverlayOutlet {
  constructor() {
    const place = inject(ViewContainerRef);
    const { area } = inject(VideoCallLink);
    effect(() => {
      if (!area.loaded()) return;
      void import('../video-call').then((m) => place.createComponent(m.CallOverlay));
    });
  }
}
