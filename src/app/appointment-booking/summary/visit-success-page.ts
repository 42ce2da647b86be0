import { Component, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { AppConstants } from '../../core/constants/app-constants';
import { formatDate } from '../../core/helpers/dates';
import { onPageEntry } from '../../core/helpers/navigation-state';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { BookingSession } from '../booking-session';
import { BookingFooterComponent } from '../frame/booking-footer-component';
import { BookingHeaderComponent } from '../frame/booking-header-component';

@Component({
  selector: 'app-visit-success',
  imports: [BookingFooterComponent, BookingHeaderComponent, IonContent, TranslatePipe],
  template: `
    <app-header />
    <ion-content>
      <div role="status">
        <p>{{ 'LABELS.APPOINTMENT_SAVED_SUCCESSFULLY' | translate: visit() }}</p>
        <b>{{ 'LABELS.THANK_YOU' | translate }}</b>
      </div>
    </ion-content>
    <app-footer />
  `,
  styles: `
    @use '../frame/booking-styles' as booking;

    div {
      @include booking.column;

      display: grid;
      place-content: center;
      min-height: 80%;
      font-size: 1.25rem;
      line-height: 1.5;
      text-align: center;
    }
  `,
  host: { class: 'barlow-regular' },
})
export class VisitSuccessPage {
  protected readonly visit = signal({ visitDate: '', visitTime: '', timeZoneName: '' });

  constructor() {
    const session = inject(BookingSession);
    onPageEntry<{ visitDate: string; visitTime: string }>(({ visitDate = '', visitTime = '' }) => {
      this.visit.set({
        visitDate: formatDate(visitDate, AppConstants.dateFormat.eeeddmmmDD),
        visitTime,
        timeZoneName: session.timeZoneInfo?.name ?? '',
      });
      // Whoever uses this tab next finds neither who has booked nor a token that books for them.
      session.forgetPatient();
    });
  }
}
