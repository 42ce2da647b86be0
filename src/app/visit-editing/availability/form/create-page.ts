/*
 * Fills a signal form with one block or series of availability and saves it as a new record or as
 * a change of a stored one. Each page entry brings a navigation state: open() resets the form from
 * it, and for an update load() then fetches the record while the page is busy. On submit,
 * findSent() first settles what became of an earlier save without an answer, then save() sends a
 * create or a merged update. Three fields carry this between calls: edited is the stored record to
 * change, sent a form whose fate is unknown, and untouched the baseline for finding the user's
 * changes.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { FormField, form, required } from '@angular/forms/signals';
import { IonContent } from '@ionic/angular/ion-content';
import { of } from 'rxjs';
import { AppConstants } from '../../../core/constants/app-constants';
import { RoutePaths } from '../../../core/constants/route-paths';
import { shownDate, shownTime } from '../../../core/helpers/day-and-time';
import { onPageEntry } from '../../../core/helpers/navigation-state';
import { changedFields } from '../../../core/helpers/merge-record';
import { oneAtATime } from '../../../core/helpers/one-at-a-time';
import { SharedService } from '../../../core/state/shared-service';
import { CommonService } from '../../../core/ui/common-service';
import { ConcurrentChanges } from '../../../core/ui/concurrent-changes';
import { Failures } from '../../../core/ui/failures';
import { Questions } from '../../../core/ui/questions';
import { TranslatePipe } from '../../../core/ui/translate-pipe';
import type { PageWithInput } from '../../../core/unsent/unsaved-input';
import {
  type Cadence,
  Pickers,
  type RepeatRule,
  type VisitAnswer,
  VisitScheduleService,
  siteZone,
} from '../../../schedule-center';
import { FieldComponent } from '../../../shared-ui/field/field-component';
import { FooterComponent } from '../../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../../shared-ui/header/header-component';
import { DateTimeFieldComponent } from '../../../shared-ui/field/date-time-field-component';
import { RepeatFieldsComponent } from '../../timing/repeat-fields-component';
import { type Span, addDays, momentAt, startWall } from '../../timing/span';
import { answerOrNothing } from '../../answer-or-nothing';
import type { AvailabilityFormState, AvailabilityRecord } from '../availability.records';
import { ChooserFieldComponent } from '../../chooser-field-component';
import { availabilityFields } from './availability-changes';
import {
  type AvailabilityForm,
  type Edited,
  changeSchedule,
  endsBeforeStart,
  filledForm,
  inScope,
  isForOtherStaff,
  isRepeating,
  needsReason,
  newForm,
  readEdited,
  toPayload,
  toUpdatePayload,
  withPicked,
} from './availability-form';
import { LatestAvailability } from './latest-availability';

/** Time to read that it was saved. */
const leaveDelayMs = 2000;

/** Records a block of availability or a series of them, or changes one. */
@Component({
  selector: 'app-create',
  imports: [
    ChooserFieldComponent,
    DateTimeFieldComponent,
    FieldComponent,
    FooterComponent,
    FormField,
    HeaderComponent,
    IonContent,
    RepeatFieldsComponent,
    TranslatePipe,
  ],
  providers: [LatestAvailability],
  templateUrl: './create-page.html',
  styleUrl: './create-page.scss',
})
export class CreatePage implements PageWithInput {
  private readonly common = inject(CommonService);
  private readonly concurrent = inject(ConcurrentChanges);
  private readonly failures = inject(Failures);
  private readonly latest = inject(LatestAvailability);
  private readonly pickers = inject(Pickers);
  private readonly questions = inject(Questions);
  private readonly service = inject(VisitScheduleService);
  private readonly user = inject(SharedService).userData;

  /** Ends when the page is left: a late answer must not lead the user away from another page. */
  private stay = new AbortController().signal;
  /**
   * The stored record that the next save changes; while it is undefined, a save creates a new one.
   * It can be set on a page for adding too, once findSent() has found an earlier create.
   */
  private edited?: Edited;
  /** What the server may have under a key that the page doesn't know, until an answer has come. */
  private sent?: AvailabilityForm;
  /**
   * Zone of the loaded record. open() clears it, so that the zone of an earlier edit isn't carried
   * into the next form.
   */
  private readonly storedZone = signal('');

  protected readonly availabilityTypes = AppConstants.availabilityTypes;
  protected readonly halfHours = [0, 30];
  /**
   * blankForm() reads this.user, so this initializer has to stay below that field.
   */
  protected readonly values = signal(this.blankForm({ name: '', userId: '' }));
  /** What the form would save without the user. */
  private untouched = this.values();
  protected readonly isRepeating = computed(() => isRepeating(this.values()));
  protected readonly needsReason = computed(() => needsReason(this.values()));
  protected readonly isForOtherStaff = computed(() => isForOtherStaff(this.values()));
  protected readonly endsBeforeStart = computed(() => endsBeforeStart(this.values()));
  /**
   * The first day offered for the end of a repetition is the one after the block's end date: a
   * block that ends on the 10th gives the 11th.
   */
  protected readonly firstUntil = computed(() => addDays(this.values().endDate, 1));
  /**
   * Set by open() to the end date of the blank form, so it doesn't follow later changes of the
   * dates.
   */
  protected readonly firstDay = signal('');
  protected readonly isEdit = signal(false);
  /**
   * True while a record is being loaded and again after a successful save; submit does nothing
   * meanwhile.
   */
  protected readonly isBusy = signal(false);

  /**
   * The conditions read computed signals over values, so a field becomes required or optional as
   * the form changes. An end before the start is no validation error here, which is why submit
   * checks it separately.
   */
  protected readonly addAvailForm = form(this.values, (path) => {
    required(path.staffName, { when: () => this.isForOtherStaff() });
    required(path.repeatUntil, { when: () => this.isRepeating() });
    required(path.nonAvailReason, { when: () => this.needsReason() });
  });

  /**
   * Waits until the field is touched, so that a fresh form doesn't start with an error.
   */
  protected readonly isStaffMissing = computed(() => {
    const staff = this.addAvailForm.staffName();
    return staff.touched() && staff.invalid();
  });

  /**
   * A zone that the constant list lacks is added with its own value as the name, so that it can
   * still be offered. With a list of A and B, a record in C gives A, B, C, and a record in A gives
   * the list unchanged.
   */
  protected readonly timeZones = computed(() => {
    const value = this.storedZone() || siteZone(this.user());
    const known: readonly { value: string; name: string }[] = AppConstants.timeZones;
    return known.some((zone) => zone.value === value) ? known : [...known, { value, name: value }];
  });

  constructor() {
    onPageEntry<{ data: AvailabilityFormState }>(({ data }, stay) => {
      // Kept before open() runs, because open() hands this signal on to load().
      this.stay = stay;
      if (data) this.open(data);
      else this.common.redirectPage(RoutePaths.scheduleCenterManage);
    });
  }

  /**
   * Compares with the baseline and not with an empty form, so defaults and loaded values don't
   * count as input.
   */
  hasUnsavedInput(): boolean {
    return changedFields(this.untouched, this.values(), availabilityFields).length > 0;
  }

  protected pick(field: keyof Span | 'repeatUntil', value: string): void {
    this.values.update((values) => withPicked(values, field, value, this.isEdit()));
  }

  protected changeSchedule(cadence: Cadence): void {
    this.values.update((values) => changeSchedule(values, cadence));
  }

  protected changeRule(rule: RepeatRule): void {
    this.values.update((values) => ({ ...values, rule }));
  }

  protected readonly presentModal = oneAtATime(async () => {
    const userId = this.values().staffId;
    const choice = await this.pickers.clinician({ type: AppConstants.staffPartner, userId });
    // Marked before the check for a choice, so that closing the picker without one shows that the
    // name is missing.
    this.addAvailForm.staffName().markAsTouched();
    if (!choice) return;
    // The id becomes a string, as the user's own does in blankForm(). findSent() compares staff
    // ids with ===, where a number would pass for somebody else.
    const staff = { staffName: choice.name, staffId: String(choice.userId) };
    this.values.update((values) => ({ ...values, ...staff }));
  });

  protected readonly submit = oneAtATime(async () => {
    if (this.isBusy() || this.addAvailForm().invalid() || this.endsBeforeStart()) return;
    // A new page entry replaces the field, so the signal of this visit is held for the checks
    // after the awaits and in the timer.
    const { stay } = this;
    // findSent() has to finish first: it may set or clear edited, which is read for save() only
    // afterwards.
    const isSaved = (await this.findSent()) && (await this.save(this.values(), this.edited));
    if (stay.aborted || !isSaved) return;
    // Stays set until the next entry, so a second tap during the delay can't save again.
    this.isBusy.set(true);
    // What was saved is the new baseline, so hasUnsavedInput() turns false before the page is
    // left.
    this.untouched = this.values();
    setTimeout(() => stay.aborted || this.leave(), leaveDelayMs);
  });

  protected leave(): void {
    this.common.redirectToPage(RoutePaths.scheduleCenterManage);
  }

  /**
   * Drops what an earlier entry left behind. For an update the blank form is only a placeholder,
   * locked by isBusy until load() has filled it.
   */
  private open(state: AvailabilityFormState): void {
    const tapped = state.source === AppConstants.update ? state.eventDetails : undefined;
    this.edited = this.sent = undefined;
    this.storedZone.set('');
    this.addAvailForm().reset(this.blankForm(state));
    // reset() writes through to values, on which the form is built, so the baseline has to be
    // taken after it.
    this.untouched = this.values();
    this.firstDay.set(this.values().endDate);
    this.isEdit.set(!!tapped);
    this.isBusy.set(!!tapped);
    if (tapped) void this.load(tapped, this.stay);
  }

  private blankForm(owner: Pick<AvailabilityFormState, 'name' | 'userId'>): AvailabilityForm {
    const [ownId, timezone] = [String(this.user()?.userId), siteZone(this.user())];
    // The current moment is worked out for the site's zone, not for that of the device.
    return newForm(owner, { ownId, timezone, now: momentAt(Date.now(), timezone) });
  }

  private async load(
    tapped: NonNullable<AvailabilityFormState['eventDetails']>,
    stay: AbortSignal,
  ): Promise<void> {
    const answer = await answerOrNothing(
      this.service.getAvailabilityData<AvailabilityRecord>(tapped.id, true),
    );
    // Checked before anything is changed or shown, since the fields may already belong to another
    // entry.
    if (stay.aborted) return;
    const record = answer?.data;
    // No answer, an answer without data and a record without a start all count as not loaded. A
    // message in the record goes before the general one.
    if (!record?.startAt) {
      // Saved as it stands, the blank form would overwrite the record.
      this.failures.show(record?.error?.message || 'ERROR_MESSAGES.AVAILABILITY_NOT_LOADED');
      this.leave();
      return;
    }
    const edited = readEdited(record, tapped, siteZone(this.user()));
    // Set before isBusy is cleared; otherwise a submit could take the loaded record for a new one.
    this.edited = edited;
    this.storedZone.set(record.locationTimeZone);
    this.values.update((values) => filledForm(values, record, edited));
    // From here on the baseline is what the server had, which updateOf() needs to tell the user's
    // changes from those of others.
    this.untouched = this.values();
    this.isBusy.set(false);
  }

  /**
   * What was saved although no answer has come would be there twice, so this save changes it. False if
   * the server can't be asked, or the user doesn't say which is meant.
   */
  private async findSent(): Promise<boolean> {
    // The form of the last attempt if its answer is still missing, else the baseline.
    const before = this.sent ?? this.untouched;
    const isForSame = before.staffId === this.values().staffId;
    // For somebody else it is a new one, and the earlier one stays as it was.
    if (!this.isEdit() && !isForSame) this.edited = this.sent = undefined;
    // If a create gets no answer, sent still holds its form. When the next submit finds it on the
    // server, edited becomes that record and the save changes it. With 'gone' edited stays as it
    // was, so a create is simply sent again.
    if (this.sent) {
      const found = await this.latest.find(this.sent);
      // sent is kept here, so the next submit asks again.
      if (!found) return false;
      if (found !== 'gone') [this.edited, this.untouched] = [found, this.sent];
      this.sent = undefined;
    }
    const isSameTime = startWall(this.untouched) === startWall(this.values());
    // Only a page for adding that already has a stored record with another start needs the
    // question. If 09:00 was saved and the form now says 10:00, the user is asked; if it still
    // says 09:00 and only the reason differs, the record is changed without asking.
    return this.isEdit() || !this.edited || isSameTime || this.isCorrectionOrOther();
  }

  /** The time of the earlier one may have been wrong, or it is to stay beside this one. */
  private async isCorrectionOrOther(): Promise<boolean> {
    const { startDate, startTime } = this.untouched;
    const isOther = await this.questions.ask({
      message: 'MESSAGES.AVAILABILITY_IS_SAVED',
      params: { day: shownDate(startDate), time: shownTime(startTime) },
      choices: [
        { text: 'BUTTONS.ADD_ANOTHER_AVAILABILITY', answer: true },
        { text: 'BUTTONS.CHANGE_AVAILABILITY', answer: false },
      ],
      refusal: 'BUTTONS.CANCEL',
    });
    // Without edited the save creates a second record. For a change it stays, and so it does after
    // a cancel, which gives undefined and ends the submit.
    if (isOther) this.edited = undefined;
    return isOther !== undefined;
  }

  private async save(values: AvailabilityForm, edited: Edited | undefined): Promise<boolean> {
    // updateOf() may end without a request, for example when the user cancels; that counts as not
    // saved.
    const request = edited ? await this.updateOf(values, edited) : this.create(values);
    const answer = request && (await this.failures.answerOf(request));
    if (!answer) return false;
    // Any answer, even a refusal, settles what became of the request. Without one the return above
    // leaves sent for findSent().
    this.sent = undefined;
    if (answer.success) {
      this.common.showMessage(
        this.isEdit()
          ? 'SUCCESS_MESSAGES.VISIT_AVAILABILITY_UPDATE_SUCCESS'
          : 'SUCCESS_MESSAGES.AVAILABILITY_CREATED_SUCCESS',
      );
    } else this.failures.show(answer.data?.error?.message);
    return answer.success;
  }

  private create(values: AvailabilityForm) {
    // Noted before the request goes out, so that a lost answer can be followed up.
    this.sent = values;
    return this.service.createAvailability(toPayload(values));
  }

  /** The availability as it is now, with the user's own changes. Nothing if it isn't to be saved. */
  private async updateOf(values: AvailabilityForm, edited: Edited) {
    const loaded = this.untouched;
    const editType = await this.askEditType(edited, isRepeating(values));
    // A cancelled question skips the request for the latest record.
    const latest = editType && (await this.latest.fetch(edited, loaded));
    if (!latest) return undefined;
    const stored = inScope(latest.form, editType);
    // All three versions go through inScope() with the same edit type, so they can be compared
    // field by field. If the loaded end is 12:00, the input 13:00 and the latest 12:00 with a new
    // reason, the end is the user's change and the reason somebody else's.
    const merged = await this.concurrent.merge({
      ...availabilityFields,
      loaded: inScope(loaded, editType),
      input: inScope(values, editType),
      latest: stored,
    });
    if (!merged) return undefined;
    // A change of all cuts the series in two, even one without a difference.
    if (!changedFields(stored, merged, availabilityFields).length)
      return of<VisitAnswer>({ success: true });
    // The changed day of a series has a record of its own, under another key.
    if (editType === AppConstants.editType.single) this.sent = merged;
    // Built on the record as just fetched, not on the one from when the page was opened.
    const update = toUpdatePayload(merged, latest.edited, editType);
    return this.service.manageAvailabilityData(edited.key, update);
  }

  /**
   * What doesn't repeat is changed as a whole, under the series type and without a question. That
   * includes a record from find(), which sets repeats to false. Otherwise the user decides, and
   * the message depends on whether the form still repeats; a cancel gives undefined.
   */
  private async askEditType(
    { repeats }: Edited,
    staysSeries: boolean,
  ): Promise<number | undefined> {
    const { single, series } = AppConstants.editType;
    if (!repeats) return series;
    return this.questions.ask({
      message: staysSeries
        ? 'LABELS.AVAILABILITY_RECURRENCE_UPDATE_MESSAGE'
        : 'MESSAGES.AVAILABILITY_STOPS_REPEATING',
      choices: [
        { text: 'BUTTONS.SINGLE', answer: single },
        { text: 'BUTTONS.ALL', answer: series },
      ],
      refusal: 'BUTTONS.CANCEL',
    });
  }
}
