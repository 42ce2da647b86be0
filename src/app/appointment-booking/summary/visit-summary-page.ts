/*
 * Shows what the session and the chosen slot say about the visit, and books it on confirmation.
 * The slot arrives with the navigation, while patient, time zone and consents come from the shared
 * session. A booking goes from the guards to the API, and its reply leads either to a message on
 * this page or to the success page. The session may end while the request runs, so it is checked
 * on both sides of it.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import {
  calendarOutline,
  callOutline,
  mailOutline,
  personOutline,
  timeOutline,
} from 'ionicons/icons';
import { environment } from '../../../environments/environment';
import { AppConstants } from '../../core/constants/app-constants';
import { formatWallTime } from '../../core/helpers/date-patterns';
import { toIsoDateTime } from '../../core/helpers/dates';
import { onPageEntry } from '../../core/helpers/navigation-state';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { calendarDay } from '../../core/helpers/read-date';
import { Failures } from '../../core/ui/failures';
import { NavController } from '../../core/ui/nav-controller';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import type { PageWithInput } from '../../core/unsent/unsaved-input';
import { ApiService } from '../api-service';
import { BookingFeedback, succeeded } from '../booking-feedback';
import { bookingPaths } from '../booking-paths';
import { BookingSession } from '../booking-session';
import type { BookingSlot } from '../booking.records';
import { BookingHeaderComponent } from '../frame/booking-header-component';
import { injectLeaveIfEnded } from '../leave-if-ended';
import { shownDay } from '../slots/slot-rules';
import { TermsModalComponent } from './terms-modal-component';
import type { BookedVisit } from './visit-success-page';

/**
 * The default date of birth counts as not given, and its empty text makes the row disappear. A
 * date that cannot be read is shown as it was entered, so the patient can still notice it.
 */
function shownBirthDate(dob = ''): string {
  if (dob === AppConstants.defaultDateOfBirth) return '';
  const day = calendarDay(dob);
  return day === undefined ? dob : formatWallTime(day, AppConstants.dateFormat.MMMDYYYY);
}

/** The fourth step: what will be booked, and what the patient agrees to. */
@Component({
  selector: 'app-visit-summary',
  imports: [BookingHeaderComponent, IonContent, IonIcon, TermsModalComponent, TranslatePipe],
  templateUrl: './visit-summary-page.html',
  styleUrl: './visit-summary-page.scss',
  host: { class: 'barlow-regular' },
})
export class VisitSummaryPage implements PageWithInput {
  private readonly apiService = inject(ApiService);
  private readonly failures = inject(Failures);
  private readonly feedback = inject(BookingFeedback);
  private readonly leaveIfEnded = injectLeaveIfEnded();
  private readonly navCtrl = inject(NavController);
  private readonly session = inject(BookingSession);

  private readonly slot = signal<BookingSlot | undefined>(undefined);
  /**
   * True only while the request is under way; hasUnsavedInput reports it to whatever guards the
   * page.
   */
  private isBooking = false;

  /**
   * These three are the session's own signals, not copies: a change made here is still there when
   * the patient goes back and returns.
   */
  protected readonly userConsent = this.session.userConsent;
  protected readonly patientReminder = this.session.patientReminder;
  protected readonly patientConsent = this.session.patientConsent;

  /**
   * The filter at the end drops each row without a value, so a patient without a phone number sees
   * no empty line. Until the slot has arrived, the rows for date and time are missing too.
   */
  protected readonly rows = computed(() => {
    const { patientInfo: patient, timeZoneInfo: zone } = this.session;
    const slot = this.slot();
    const row = (icon: string, label: string, value?: string) => ({ icon, label, value });
    return [
      row(personOutline, 'LABELS.FIRST_NAME', patient?.firstName),
      row(personOutline, 'LABELS.LAST_NAME', patient?.lastName),
      row(mailOutline, 'LABELS.EMAIL', patient?.email),
      row(calendarOutline, 'LABELS.DATE_OF_BIRTH_SUMMARY', shownBirthDate(patient?.dob)),
      row(callOutline, 'LABELS.PHONE_NUMBER', patient?.phoneNumber),
      row(calendarOutline, 'LABELS.DATE_VISIT', slot && shownDay(slot.date)),
      row(timeOutline, 'LABELS.VISIT_TIME', slot && `${slot.from} ${zone?.name ?? ''}`),
    ].filter(({ value }) => value);
  });

  constructor() {
    // Fills the slot on entry; without one, submitVisit leads back to the choice of slots.
    onPageEntry<{ slot: BookingSlot }>(({ slot }) => this.slot.set(slot));
  }

  /** Who went back in the middle would not hear that the visit is booked, and book another one. */
  hasUnsavedInput(): boolean {
    return this.isBooking;
  }

  protected cancelVisitSummary(): void {
    void this.navCtrl.navigateBack(bookingPaths.slots);
  }

  protected readonly submitVisit = oneAtATime(async () => {
    // Both are read once, so the request and the success page describe the same slot even if the
    // signal changes during the wait.
    const [slot, zone] = [this.slot(), this.session.timeZoneInfo];
    // The request cannot be built without a slot and a time zone, so the patient is sent back to
    // choose again.
    if (!slot || !zone) return this.cancelVisitSummary();
    // The second of two taps may come when the visit is booked, and the next page not yet there.
    if (this.leaveIfEnded()) return;
    this.isBooking = true;
    // The consents are read at the moment of sending. The slot's day is joined with its raw start
    // and end times, not with the "09:30 AM" texts made for display.
    const reply = await this.feedback.waitFor(
      this.apiService.createVisit({
        regId: environment.regId,
        startTimeWithDate: toIsoDateTime(slot.date, slot.startTime),
        endTimeWithDate: toIsoDateTime(slot.date, slot.endTime),
        patientVisitConsent: this.patientConsent(),
        patientReminder: this.patientReminder(),
        locationTimezone: zone.city,
      }),
    );
    // Reset before the exits below, so that neither a refusal nor a redirect leaves the page
    // reported as busy.
    this.isBooking = false;
    // Without a reply nobody knows of a booking, so the patient stays here and no success is
    // shown.
    if (this.leaveIfEnded() || !reply) return;
    if (!succeeded(reply)) {
      // Only a reply with the status FAILED may explain itself in its own words. In other cases,
      // or with an empty message, show receives undefined.
      const refusal = reply.status === 'FAILED' && reply.data?.error?.message;
      return this.failures.show(refusal || undefined);
    }
    // In the summary's place, so that Back does not offer to confirm it again.
    const state: BookedVisit = {
      visitDate: shownDay(slot.date),
      visitTime: slot.from,
      hasReminder: this.patientReminder(),
    };
    // Awaited, so that the task given to oneAtATime is not over before the navigation is.
    await this.navCtrl.navigateRoot(bookingPaths.success, { state, replaceUrl: true });
  });
}
