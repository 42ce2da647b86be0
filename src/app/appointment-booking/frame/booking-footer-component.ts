/*
 * Closes the booking pages with an empty coloured bar, made taller by the phone's bottom safe
 * area.
 */
import { Component } from '@angular/core';

@Component({
  selector: 'app-footer',
  template: '',
  styles: `
    :host {
      flex: none;
      height: calc(44px + var(--ion-safe-area-bottom, 0px));
      background: var(--booking-footer);
    }
  `,
})
export class BookingFooterComponent {}
