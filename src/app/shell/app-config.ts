/*
 * Gathers the providers the app is started with: start-up work, the HTTP chain, the settings of
 * the UI kit, the router and the areas that are loaded later. Angular finishes the initializers,
 * including promises they return, before it creates the root component. Each top-level route
 * passes through waitForTexts on its way to the router, and PreloadWhenIdle decides when lazy
 * routes are fetched ahead of use.
 */
import { LocationStrategy } from '@angular/common';
import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { ApplicationConfig, provideAppInitializer } from '@angular/core';
import { RouteReuseStrategy, TitleStrategy, provideRouter, withPreloading } from '@angular/router';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { appHttpInterceptor } from '../core/interceptors/app-http-interceptor';
import { endedSessionInterceptor } from '../core/interceptors/ended-session-interceptor';
import { lostAnswerInterceptor } from '../core/interceptors/lost-answer-interceptor';
import { overlayInterceptor } from '../core/interceptors/overlay-interceptor';
import { repeatInterceptor } from '../core/interceptors/repeat-interceptor';
import { SessionHistory } from '../core/session/session-history';
import { provideKit } from '../core/ui/provide-kit';
import { appRoutes } from './app-routes';
import { areaProviders } from './area-providers';
import { pageTransition } from './page-transition';
import { PreloadWhenIdle } from './preload-when-idle';
import { registerServiceWorker } from './start/service-worker';
import { startupInitializer } from './start/startup-initializer';
import { waitForTexts } from './start/wait-for-texts';
import { WindowTitle } from './wiring/window-title';

/**
 * The order of the interceptors matters: a request passes them from first to last, its answer from
 * last to first, so repeatInterceptor is nearest to the network and appHttpInterceptor sees the
 * answer last. WindowTitle is bound with useExisting so that the router shares the instance others
 * inject; useClass would create a second one.
 */
export const appConfig: ApplicationConfig = {
  providers: [
    provideAppInitializer(startupInitializer),
    provideAppInitializer(registerServiceWorker),
    provideHttpClient(
      withInterceptors([
        appHttpInterceptor,
        endedSessionInterceptor,
        lostAnswerInterceptor,
        overlayInterceptor,
        repeatInterceptor,
      ]),
    ),
    provideKit({
      // Without it, a modal's componentProps overwrite signal inputs.
      useSetInputAPI: true,
      // Alerts and toasts carry icons and emphasis; their texts pass the sanitiser first.
      innerHTMLTemplatesEnabled: true,
      navAnimation: pageTransition,
      scrollAssist: true,
      scrollPadding: false,
    }),
    { provide: LocationStrategy, useClass: SessionHistory },
    { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
    { provide: TitleStrategy, useExisting: WindowTitle },
    provideRouter(appRoutes.map(waitForTexts), withPreloading(PreloadWhenIdle)),
    areaProviders,
  ],
};
