import { Component } from '@angular/core';
import { TranslatePipe } from '../../core/ui/translate-pipe';

/** A visitor has no menu and no session, so the app's own header is of no use here. */
@Component({
  selector: 'app-header',
  imports: [TranslatePipe],
  template: `<h1>{{ 'TITLES.BOOK_APPOINTMENT' | translate }}</h1>`,
  styles: `
    :host {
      flex: none;
      padding-top: var(--ion-safe-area-top, 0);
      background: var(--booking-header);
      color: var(--booking-header-text);
    }
    h1 {
      margin: 0;
      padding: 16px;
      font-size: 1.25rem;
      text-align: center;
    }
  `,
  host: { role: 'banner' },
})
export class BookingHeaderComponent {}
