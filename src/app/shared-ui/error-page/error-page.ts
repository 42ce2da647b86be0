import { Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FooterComponent } from '../footer/footer-component';
import { HeaderComponent } from '../header/header-component';

/** A page that says one thing and offers the way back. */
@Component({
  selector: 'app-error-page',
  imports: [FooterComponent, HeaderComponent, IonContent, TranslatePipe],
  styles: `
    :host {
      display: contents;
    }
    p {
      max-width: 36em;
      margin: 32px auto;
      padding: 0 16px;
      text-align: center;
    }
  `,
  template: `
    <app-header [headerTitle]="headerTitle()" />
    <ion-content>
      <p>{{ message() | translate }}</p>
    </ion-content>
    <app-footer />
  `,
})
export class ErrorPage {
  readonly headerTitle = input.required<string>();
  readonly message = input.required<string>();

  constructor() {
    // Links and partners' launches leave it to the page that they open to end the waiting, and a
    // mistyped link opens only this.
    const overlay = inject(BusyOverlay);
    overlay.endStart('session');
    overlay.endStart('partner');
  }
}
