/*
 * Ends the booking with a page of thanks. On entry it takes the visit from the navigation state,
 * turns it into translated sentences for the done note, and then has the session forget the
 * patient. The sentences are stored as finished texts, so the page needs nothing from the session
 * afterwards.
 */
import { Component, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { environment } from '../../../environments/environment';
import { AppConstants } from '../../core/constants/app-constants';
import { formatDate } from '../../core/helpers/dates';
import { onPageEntry } from '../../core/helpers/navigation-state';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { DoneNoteComponent } from '../../shared-ui/done-note/done-note-component';
import { BookingSession } from '../booking-session';
import { BookingFooterComponent } from '../frame/booking-footer-component';
import { BookingHeaderComponent } from '../frame/booking-header-component';

/** What the summary hands over. */
export interface BookedVisit {
  /**
   * Already formatted for display by the summary, not YYYY-MM-DD.
   */
  visitDate: string;
  /**
   * The start with its AM or PM, such as "09:30 AM", without a time zone.
   */
  visitTime: string;
  hasReminder: boolean;
}

@Component({
  selector: 'app-visit-success',
  imports: [
    BookingFooterComponent,
    BookingHeaderComponent,
    DoneNoteComponent,
    IonContent,
    TranslatePipe,
  ],
  template: `
    <app-header />
    <ion-content>
      <app-done-note [done]="'LABELS.THANK_YOU' | translate" [more]="facts()" />
    </ion-content>
    <app-footer />
  `,
  host: { class: 'barlow-regular' },
})
export class VisitSuccessPage {
  protected readonly facts = signal<readonly string[]>([]);

  constructor() {
    const session = inject(BookingSession);
    const texts = inject(TextService);
    // The defaults cover a state without these fields; a missing hasReminder chooses the text for
    // no reminder.
    onPageEntry<BookedVisit>(({ visitDate = '', visitTime = '', hasReminder }) => {
      // The time zone's name is read here, ahead of forgetPatient below.
      const visit = {
        visitDate: formatDate(visitDate, AppConstants.dateFormat.eeeddmmmDD),
        visitTime,
        timeZoneName: session.timeZoneInfo?.name ?? '',
      };
      const clinic = environment.bookingClinic;
      // An environment without a clinic name leaves its sentence out instead of showing a gap.
      this.facts.set([
        texts.translate('LABELS.APPOINTMENT_SAVED_SUCCESSFULLY', visit),
        ...(clinic ? [texts.translate('LABELS.APPOINTMENT_WITH', { clinic })] : []),
        texts.translate(
          hasReminder ? 'MESSAGES.REMINDER_WILL_COME' : 'MESSAGES.NOTHING_UNTIL_VISIT',
        ),
      ]);
      // Whoever uses this tab next finds neither who has booked nor a token that books for them.
      session.forgetPatient();
    });
  }
}
