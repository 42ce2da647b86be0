import { inject } from '@angular/core';
import { environment } from '../../../environments/environment';
import { PreloadWhenIdle } from '../preload-when-idle';

/**
 * The framework's own client can also talk to the worker. Nobody does, and it would be a hundredth of
 * the first load.
 */
export function registerServiceWorker(): void {
  if (!environment.enableServiceWorker || !('serviceWorker' in navigator)) return;
  // It fetches the whole app too, which would compete with the page's own requests for code.
  inject(PreloadWhenIdle).done.subscribe(async () => {
    try {
      await navigator.serviceWorker.register('ngsw-worker.js');
    } catch (error) {
      // A browser may forbid it. The app then works all the same, but not without a network.
      console.error(error);
    }
  });
}
