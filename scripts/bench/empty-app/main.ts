// What the app's framework and controls cost before there is any app: the bench measures it beside
// the app, so that its figures mean the same on any machine.

import { Component } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { RouteReuseStrategy, RouterLink, provideRouter } from '@angular/router';
import { IonApp } from '@ionic/angular/ion-app';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { provideIonicAngular } from '@ionic/angular/provide';

@Component({
  imports: [IonContent, RouterLink],
  template: `<ion-content><a routerLink="/second">Go on</a></ion-content>`,
})
class FirstPage {}

@Component({
  imports: [IonContent],
  template: `<ion-content><p>Second page</p></ion-content>`,
})
class SecondPage {}

@Component({
  selector: 'app-root',
  imports: [IonApp, IonRouterOutlet],
  template: `<ion-app><ion-router-outlet /></ion-app>`,
})
class EmptyApp {}

bootstrapApplication(EmptyApp, {
  providers: [
    // The app's pages don't move much either.
    provideIonicAngular({ animated: false }),
    { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
    provideRouter([
      { path: '', component: FirstPage },
      { path: 'second', component: SecondPage },
    ]),
  ],
}).catch((error: unknown) => console.error(error));
