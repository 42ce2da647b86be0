import { DOCUMENT, inject, provideAppInitializer } from '@angular/core';
import { AngularDelegate, ConfigToken } from '@ionic/angular/common';
import type { provideIonicAngular } from '@ionic/angular/provide';
import { initialize } from '@ionic/core/components';

/**
 * Starts the controls kit without its modals and popovers, a tenth of the first load. They come
 * with `OverlayKit`.
 */
export function provideKit(config: Parameters<typeof provideIonicAngular>[0]) {
  return [
    AngularDelegate,
    { provide: ConfigToken, useValue: config },
    provideAppInitializer(() => {
      // The kit's styles show its elements by this class.
      inject(DOCUMENT).documentElement.classList.add('ion-ce');
      initialize(config);
    }),
  ];
}
