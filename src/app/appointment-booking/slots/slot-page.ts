/*
 * Lets a verified visitor pick a day and a free time, and takes the chosen slot on to the summary.
 * On the first visit it looks for the first day with a free time; after that, each chosen day
 * loads its own list. The signal `selectedDate` also tells which request is the latest, so a reply
 * for another day is dropped. A slot is checked once more with the server before the page moves
 * on. The token may vanish at any moment, so this is tested before a request and again after it.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { environment } from '../../../environments/environment';
import { setCalendarPickerMaxYear } from '../../core/helpers/calendar-limit';
import { toIsoDateTime } from '../../core/helpers/dates';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { injectBusyWork } from '../../core/state/busy-overlay';
import { Failures } from '../../core/ui/failures';
import { NavController } from '../../core/ui/nav-controller';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { CustomDatepickerComponent } from '../../shared-ui/custom-datepicker/custom-datepicker-component';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { LoadFailureComponent } from '../../shared-ui/load-failure/load-failure-component';
import { ApiService } from '../api-service';
import { BookingFeedback, succeeded } from '../booking-feedback';
import { bookingPaths } from '../booking-paths';
import { BookingSession } from '../booking-session';
import type { BookingSlot } from '../booking.records';
import { BookingFooterComponent } from '../frame/booking-footer-component';
import { BookingHeaderComponent } from '../frame/booking-header-component';
import { injectLeaveIfEnded } from '../leave-if-ended';
import { calculateNextDates, displaySlots, firstDay, shownDay } from './slot-rules';

/** Each costs a request. */
const daysLookedThrough = 14;

/** The third step: a day, and a free time of it. */
@Component({
  selector: 'app-pab-create-visit',
  imports: [
    BookingFooterComponent,
    BookingHeaderComponent,
    CustomDatepickerComponent,
    FieldComponent,
    IonContent,
    LoadFailureComponent,
    TranslatePipe,
  ],
  templateUrl: './slot-page.html',
  styleUrl: './slot-page.scss',
  host: { class: 'barlow-regular' },
})
export class SlotPage {
  private readonly apiService = inject(ApiService);
  private readonly failures = inject(Failures);
  private readonly feedback = inject(BookingFeedback);
  /**
   * The injecting happens here, while the page is created. The function that comes back can then
   * be called after an await, where inject would fail.
   */
  private readonly leaveIfEnded = injectLeaveIfEnded();
  private readonly navCtrl = inject(NavController);
  private readonly session = inject(BookingSession);
  private readonly wait = injectBusyWork();

  /**
   * Fixed when the page is created. The search, the fallback for an empty date and the rules for
   * the slots start from this same day.
   */
  protected readonly startDay = firstDay(new Date());
  protected readonly maxYear = setCalendarPickerMaxYear();
  protected readonly timeZone = this.session.timeZoneInfo;
  protected readonly selectedDate = signal(this.startDay);
  protected readonly visitDate = computed(() => shownDay(this.selectedDate()));
  protected readonly displayedDates = signal(calculateNextDates(this.startDay));
  /** There is no list before the server has answered for the chosen day. */
  protected readonly availability = signal<readonly BookingSlot[] | undefined>(undefined);
  protected readonly hasFailed = signal(false);
  /**
   * A day without a list, because it is loading or has failed, does not count as full. An empty
   * list does, since every() is true for it.
   */
  protected readonly noSlots = computed(
    () => this.availability()?.every(({ isAvailable }) => !isAvailable) ?? false,
  );

  /** Also on the way back from the summary: somebody else may have booked meanwhile. */
  ionViewWillEnter(): void {
    // A list means that a day was shown before, so that day is loaded again. Without one, also
    // after a failure, the search begins anew at the first day.
    void (this.availability() ? this.getSlots(this.selectedDate()) : this.openFirstFreeDay());
  }

  /**
   * Keeps the date of a longer text, so "2030-05-04T09:00" becomes "2030-05-04". An empty value
   * falls back to the first day.
   */
  protected getSelectedDate(value: string): void {
    const day = value.slice(0, 10) || this.startDay;
    this.displayedDates.set(calculateNextDates(day));
    void this.getSlots(day);
  }

  /** In the evening tomorrow has no time left, and a weekend may follow. */
  private async openFirstFreeDay(): Promise<void> {
    // The days are asked for one after another, because the next request is needed only if the day
    // before had nothing free.
    for (const { date } of calculateNextDates(this.startDay, daysLookedThrough)) {
      await this.showDay(date);
      // A day that has failed says so, and the visitor may have gone on to another.
      if (!this.noSlots() || this.selectedDate() !== date) return;
    }
    // Nothing was free on the days looked through, so the page returns to the first one and
    // doesn't stay on the last.
    await this.showDay(this.startDay);
  }

  private showDay(day: string): Promise<void> {
    // The row of dates moves only when the day is not in it, so it stays still while the search
    // walks through dates already on view.
    if (!this.displayedDates().some(({ date }) => date === day)) {
      this.displayedDates.set(calculateNextDates(day));
    }
    return this.getSlots(day);
  }

  /**
   * The day is set before the request, as it is what the reply is compared with later. The old
   * list goes at once, so slots of one day never show under another.
   */
  protected async getSlots(day: string): Promise<void> {
    this.selectedDate.set(day);
    this.availability.set(undefined);
    this.hasFailed.set(false);
    // Without a known time zone nothing is requested. Once the token is gone, leaveIfEnded has
    // already started the way back when it returns true.
    if (!this.timeZone || this.leaveIfEnded()) return;
    // In place of the slots the page says that they are missing.
    const isNews = () => !this.session.isVerified;
    this.wait.begin();
    const reply = await this.feedback.replyOf(this.apiService.getSlotsApi(day), isNews);
    // If the visitor went from Monday to Tuesday meanwhile, Monday's late reply ends here and
    // Tuesday's list is left alone.
    if (day !== this.selectedDate()) return;
    this.wait.end();
    // The token was there before the request but may be gone after it. Then the visitor is led
    // back instead of being shown a failed day.
    if (this.leaveIfEnded()) return;
    if (!reply || !succeeded(reply)) {
      this.hasFailed.set(true);
      return;
    }
    // The hour is read after the reply, so a page that has been open for a while judges the slots
    // by the current time.
    const clock = { startDay: this.startDay, hour: new Date().getHours() };
    // A success without data is treated as an empty list of slots, not as a failure.
    this.availability.set(displaySlots(reply.data ?? [], day, clock));
  }

  /**
   * A slot that is taken can still be chosen, and then gets an explanation in place of a request.
   */
  protected choose(slot: BookingSlot): void {
    if (slot.isAvailable) void this.checkAvailabiltyTime(slot);
    else this.failures.show('MESSAGES.SLOT_UNAVAILABLE');
  }

  private readonly checkAvailabiltyTime = oneAtATime(async (slot: BookingSlot) => {
    if (!this.timeZone || this.leaveIfEnded()) return;
    // The list may be old by now, so the server is asked about exactly this slot. The zone goes
    // along as a city, because the times themselves are plain wall clock times.
    const reply = await this.feedback.waitFor(
      this.apiService.getAvailability({
        startIntervalTime: toIsoDateTime(slot.date, slot.startTime),
        endIntervalTime: toIsoDateTime(slot.date, slot.endTime),
        regId: environment.regId,
        timeZone: this.timeZone.city,
      }),
    );
    // The token is tested first, so that the visitor is also led back when there was no reply at
    // all.
    if (this.leaveIfEnded() || !reply) return;
    if (succeeded(reply)) {
      // The slot travels in the navigation state. Waiting for the navigation keeps a second tap
      // from starting another check before the page has changed.
      await this.navCtrl.navigateForward(bookingPaths.summary, { state: { slot } });
      return;
    }
    // Marks this one slot as taken without loading the day again, and noSlots follows by itself.
    // Slots are compared by identity, so if the list was replaced meanwhile, nothing in it
    // changes.
    this.availability.update((slots) =>
      slots?.map((one) => (one === slot ? { ...slot, isAvailable: false } : one)),
    );
    this.failures.show('MESSAGES.SLOT_BOOKED');
  });
}
