import { Component, inject, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { RoutePaths } from '../../core/constants/route-paths';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { TenantSettings } from '../../core/state/tenant-settings';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FooterComponent } from '../footer/footer-component';
import { HeaderComponent } from '../header/header-component';

/** A page that says one thing and offers the way back, or in a new tab the way in. */
@Component({
  selector: 'app-error-page',
  imports: [FooterComponent, HeaderComponent, IonContent, RouterLink, TranslatePipe],
  styles: `
    @use 'control-styles' as control;

    :host {
      display: contents;
    }
    p {
      max-width: 36em;
      margin: 32px auto;
      padding: 0 16px;
      text-align: center;
    }
    a {
      @include control.main-button;

      display: grid;
      place-items: center;
      width: fit-content;
      margin: 0 auto;
      text-decoration: none;
    }
  `,
  template: `
    <app-header [headerTitle]="headerTitle()" />
    <ion-content>
      <p>{{ message() | translate }}</p>
      @if (!settings.isUserLoggedIn()) {
        <a [routerLink]="loginPath">{{ 'BUTTONS.SIGN_IN' | translate }}</a>
      }
    </ion-content>
    <app-footer />
  `,
})
export class ErrorPage {
  readonly headerTitle = input.required<string>();
  readonly message = input.required<string>();

  protected readonly loginPath = RoutePaths.login;
  protected readonly settings = inject(TenantSettings);

  constructor() {
    // Links and partners' launches leave it to the page that they open to end the waiting, and a
    // mistyped link opens only this.
    const overlay = inject(BusyOverlay);
    overlay.endStart('session');
    overlay.endStart('partner');
  }
}
