// The gallery shows each shared piece of the app by itself, for browser tests and for the eye.
//
// To add a piece, write one file, pieces/NAME.ts, that exports its states:
//
//   export const states: GalleryStates = {
//     empty: { component: SiteSelector, inputs: { sites: [] } },
//   };
//
// It opens at /gallery/NAME/STATE, and /gallery/NAME lists the states. A piece that needs a page
// around it, such as a button that opens it, gets a small component of its own in that file.
//
// For the eye: `npm run gallery`, then http://localhost:4200/gallery/NAME.
// In a test: `test` and `openPiece` of support/gallery.ts. On the page, `gallery.events` holds what
// the piece has emitted, and `gallery.set({ input: value })` gives it other inputs.

import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { provideAppInitializer, provideBrowserGlobalErrorListeners } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { RouteReuseStrategy, provideRouter } from '@angular/router';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { appHttpInterceptor } from '../../src/app/core/interceptors/app-http-interceptor';
import { overlayInterceptor } from '../../src/app/core/interceptors/overlay-interceptor';
import { provideKit } from '../../src/app/core/ui/provide-kit';
import { GalleryComponent } from './gallery-component';
import { prepareGallery } from './prepare-gallery';

bootstrapApplication(GalleryComponent, {
  providers: [
    provideBrowserGlobalErrorListeners(),
    provideAppInitializer(prepareGallery),
    provideHttpClient(withInterceptors([appHttpInterceptor, overlayInterceptor])),
    // As in the app itself.
    provideKit({ useSetInputAPI: true, innerHTMLTemplatesEnabled: true }),
    { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
    provideRouter([{ path: '**', children: [] }]),
  ],
}).catch((error: unknown) => console.error(error));
