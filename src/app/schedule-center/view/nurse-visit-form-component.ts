/*
 * Lets the nurse edit a draft of the shown visit, kept apart from the visit itself. The draft is
 * derived from the `visit` input and merged anew whenever that changes; the form, the checks
 * across fields and the values for the template all follow from it. Changes that touch more than
 * one field go through the functions of `visit-draft`, and leaving or saving through the loader
 * and the actions that the page provides.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { FormField, form, validate } from '@angular/forms/signals';
import { AppConstants } from '../../core/constants/app-constants';
import { PatientStatus, StaffStatus } from '../../core/constants/visit-schedule-constants';
import { formatNow } from '../../core/helpers/dates';
import { isSameRecord } from '../../core/helpers/objects';
import { requireText } from '../../core/helpers/validators';
import { TimeZones } from '../../core/server-config/time-zones';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { type PageWithInput, UnsavedInput } from '../../core/unsent/unsaved-input';
import { DateTimeFieldComponent } from '../../shared-ui/field/date-time-field-component';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { SelectFieldComponent } from '../../shared-ui/field/select-field-component';
import { zoneOptions } from '../rules/visit-time';
import { withInput } from './changes-meanwhile';
import { type ShownVisit, repeats } from './view-rules';
import { ViewedVisitActions } from './viewed-visit-actions';
import { ViewedVisitLoader } from './viewed-visit-loader';
import * as rules from './visit-draft';
import { isHomeVisit, shown } from './visit-facts';

const { ymd, hhmm0 } = AppConstants.dateFormat;

/** Where the assigned nurse, who came by a link, changes and completes the visit. */
@Component({
  selector: 'app-nurse-visit-form',
  imports: [DateTimeFieldComponent, FieldComponent, FormField, SelectFieldComponent, TranslatePipe],
  templateUrl: './nurse-visit-form-component.html',
  styleUrl: './nurse-visit-form-component.scss',
})
export class NurseVisitFormComponent implements PageWithInput {
  readonly visit = input.required<ShownVisit>();

  private readonly offeredZones = inject(TimeZones).timeZones;
  private readonly unsaved = inject(UnsavedInput);

  protected readonly actions = inject(ViewedVisitActions);
  protected readonly loader = inject(ViewedVisitLoader);
  /**
   * The template can reach only members of the class, so the imported module is exposed as one.
   */
  protected readonly rules = rules;
  /**
   * Read once when the component is created, so it doesn't move on if the form stays open past
   * midnight.
   */
  protected readonly today = formatNow(ymd);

  /** What has been put in stays when the visit is shown anew, because others have changed it. */
  protected readonly draft = linkedSignal<ShownVisit, rules.VisitDraft>({
    source: this.visit,
    // On the first run there is no `before`, and the draft is a plain copy of the visit. Later,
    // `before.source` is the visit the draft was based on and `before.value` the draft with its
    // input. The merge needs both to tell what the user changed from what others changed.
    computation: (visit, before) =>
      before ? withInput(before.source, before.value, visit) : rules.draftOf(visit),
  });
  /**
   * Built on the draft signal itself, so typing in a field and calling `draft.update` change the
   * same data.
   */
  protected readonly viewForm = form(this.draft, (path) =>
    validate(path.eventVisitTitle, requireText('VALIDATION_MESSAGES.VISIT_TITLE_NEEDED')),
  );
  /** What several fields say together. */
  protected readonly faults = computed(() => rules.faultsOf(this.draft()));
  /**
   * The form's own validation covers just the title. Faults between fields are flags beside it,
   * and a single true one is enough to make the input invalid.
   */
  protected readonly isInvalid = computed(
    () => this.viewForm().invalid() || Object.values(this.faults()).includes(true),
  );
  /**
   * Recomputed from draft and visit together. Whether the actual times and the reasons are offered
   * follows the draft's statuses, so they appear as soon as a status is picked, before anything is
   * saved. Patient statuses missing from `draft.patientOptions` stay in the list but are disabled.
   */
  protected readonly shown = computed(() => {
    const [draft, { record }] = [this.draft(), this.visit()];
    return {
      startDate: shown(draft.start, ymd),
      startTime: shown(draft.start, hhmm0),
      endDate: shown(draft.end, ymd),
      endTime: shown(draft.end, hhmm0),
      timeZones: zoneOptions(this.offeredZones(), record.locationTimeZone),
      staffOptions: rules.staffOptions(draft, record),
      patientOptions: AppConstants.patientVisitStatus.map((option) => ({
        ...option,
        disabled: !draft.patientOptions.includes(option.value),
      })),
      isSeries: repeats(record),
      hasAddress: !isHomeVisit(record),
      hasActualTimes: draft.staffStatus === StaffStatus.completed,
      hasStaffReason: draft.staffStatus === StaffStatus.canceled,
      hasPatientReason: draft.patientStatus === PatientStatus.canceled,
    };
  });

  /**
   * After a save the draft may still differ from the visit held here, so `isSaved` is asked first.
   * Otherwise the draft is compared with a fresh one: typing something and taking it back counts
   * as no input.
   */
  hasUnsavedInput(): boolean {
    return !this.actions.isSaved() && !isSameRecord(this.draft(), rules.draftOf(this.visit()));
  }

  /** Whoever came by a link stays on the page, which shows the stored visit again. */
  protected async cancel(): Promise<void> {
    if (await this.unsaved.mayLeave(this)) this.loader.navigateToCalendarView();
  }

  /**
   * The setter decides how the other fields follow the new value. An empty value is ignored, which
   * leaves the earlier date or time in place.
   */
  protected reschedule(setter: typeof rules.setStartDate, value: string): void {
    if (value) this.draft.update((draft) => setter(draft, value));
  }

  protected change(change: Partial<rules.VisitDraft>): void {
    this.draft.update((draft) => ({ ...draft, ...change }));
  }

  /**
   * Passes the stored record along, because the rule for a new staff status depends on it as well
   * as on the draft.
   */
  protected staffStatusChange(status: number): void {
    const { record } = this.visit();
    this.draft.update((draft) => rules.staffStatusChange(draft, status, record));
  }
}
