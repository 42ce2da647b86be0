/*
 * Shows and edits when a visit takes place: dates, times, time zone, repeat rule and the split of
 * a series. The template reads computed signals derived from the form and context in VisitStore,
 * and edits go back through store.change with a rule from schedule-changes, so the component keeps
 * no copy of the form. One path waits for the user: a new start date for the revised part may need
 * an answer through ActionRunner before the form changes.
 */
import { Component, ElementRef, computed, inject, viewChild } from '@angular/core';
import { setCalendarPickerMaxYear } from '../../../core/helpers/calendar-limit';
import { shownDate } from '../../../core/helpers/day-and-time';
import { isSameRecord } from '../../../core/helpers/objects';
import { SharedService } from '../../../core/state/shared-service';
import { TimeZones } from '../../../core/server-config/time-zones';
import { TextService } from '../../../core/ui/text-service';
import { TranslatePipe } from '../../../core/ui/translate-pipe';
import { datesOf, isDraft, siteZone, zoneOptions } from '../../../schedule-center';
import { CustomDatepickerComponent } from '../../../shared-ui/custom-datepicker/custom-datepicker-component';
import { FieldComponent } from '../../../shared-ui/field/field-component';
import { SwitchRowComponent } from '../../../shared-ui/field/switch-row-component';
import { DateTimeFieldComponent } from '../../../shared-ui/field/date-time-field-component';
import { SelectFieldComponent } from '../../../shared-ui/field/select-field-component';
import { RepeatFieldsComponent } from '../../timing/repeat-fields-component';
import { type Span, addDays } from '../../timing/span';
import * as changes from '../rules/schedule-changes';
import { seriesQuestion } from '../rules/series-question';
import {
  endOnSeriesMinDate,
  isEditSeriesMode,
  lockedWeekday,
  revisedStartDateMinValue,
} from '../rules/series';
import type { VisitContext, VisitForm } from '../rules/visit-form';
import { pastOf } from '../rules/visit-rights';
import { ActionRunner } from '../services/action-runner';
import { VisitStore } from '../services/visit-store';

@Component({
  selector: 'app-schedule-details',
  imports: [
    CustomDatepickerComponent,
    DateTimeFieldComponent,
    FieldComponent,
    RepeatFieldsComponent,
    SelectFieldComponent,
    SwitchRowComponent,
    TranslatePipe,
  ],
  templateUrl: './schedule-details-component.html',
  styleUrl: './section.scss',
  styles: '.rule-buttons { display: flex; justify-content: flex-end; margin-top: -16px; }',
})
export class ScheduleDetailsComponent {
  /**
   * Kept uncalled, so that timeZones reads the list when it is evaluated and not once at
   * construction.
   */
  private readonly offeredZones = inject(TimeZones).timeZones;

  private readonly runner = inject(ActionRunner);
  private readonly texts = inject(TextService);
  private readonly user = inject(SharedService).userData;

  /**
   * Reads the host element instead of the component instance, because the focus has to be set on a
   * button inside it. It is undefined while the field isn't rendered.
   */
  private readonly revisedStart = viewChild('revisedStart', {
    read: ElementRef<HTMLElement>,
  });

  protected readonly store = inject(VisitStore);
  /**
   * A template reaches only members of its class, so the module of rules is exposed here for use
   * with apply.
   */
  protected readonly changes = changes;
  protected readonly maxYear = setCalendarPickerMaxYear();

  /**
   * For a stored visit the stored zone is passed on, not the one just picked, so picking another
   * zone doesn't change the options. A new visit has only the zone of its form.
   */
  protected readonly timeZones = computed(() => {
    const { timeZone } = this.store.stored()?.form ?? this.store.form();
    return zoneOptions(this.offeredZones(), timeZone);
  });

  /** Nothing tells the app which zone another site is in, so the user is asked to look. */
  protected readonly otherSite = computed(() => {
    const { siteName, timeZone } = this.store.form();
    const user = this.user();
    // The user's site id is converted because siteName is compared as a number. No site counts as
    // the user's own. Without a user the id becomes NaN, which equals nothing, but then there is
    // no list of sites to take a name from either.
    const isOwn = !siteName || siteName === Number(user?.mySiteinfo?.id);
    // The hint is for a new visit at another site whose zone is still that of the user's site. It
    // goes away as soon as a different zone is picked.
    if (this.store.stored() || isOwn || timeZone !== siteZone(user)) return undefined;
    return user?.mySites?.find(({ id }) => Number(id) === siteName)?.name;
  });

  protected readonly view = computed(() => {
    const [form, context] = [this.store.form(), this.store.context()];
    const { stored } = context;
    const isSeries = isEditSeriesMode(context.stored);
    // A rule can still be added to a new visit, or to a stored draft that was saved without one. A
    // stored series gets its rule fields through isSeries instead.
    const viewRecurrenceTab = !stored || (isDraft(stored.record) && !stored.form.recurrence);
    return {
      ...pastOf(context),
      isNew: !stored,
      isSeries,
      hasDateRows: changes.hasDateRows(form, context),
      hasRepeatSwitch: viewRecurrenceTab && !form.showMultipleDatesSelection,
      hasRule: isSeries || (viewRecurrenceTab && form.recurrence),
      multipleDates: form.multipleDates.map(shownDate).join(', '),
      lockedWeekday: lockedWeekday(form, context),
      endOnMinDate: addDays(form.endDate, 1),
      endOnSeriesMinDate: isSeries ? endOnSeriesMinDate(form, context) : '',
      revisedStartDateMinValue: isSeries ? revisedStartDateMinValue(stored!, context.now) : '',
      revisedEndDateMinValue: form.revised?.startDate ?? '',
    };
  });

  /** Compared by value: the days of a long rule are not counted again for each typed letter. */
  private readonly newRule = computed(
    () => {
      const { repeat, startDate, endOn } = this.store.form();
      return { repeat, startDate, endOn };
    },
    { equal: isSameRecord },
  );

  /**
   * Undefined if the rule gives no day, so the fallback to an empty string only keeps shownDate
   * from getting undefined. A rule with three days gives the plural text with count 3 and the
   * third day as its date; one with a single day gives the other text.
   */
  protected readonly ruleOutcome = computed(() => {
    const { repeat, startDate, endOn } = this.newRule();
    const dates = datesOf(repeat, startDate, endOn);
    const date = shownDate(dates.at(-1) ?? '');
    const text = dates.length > 1 ? 'MESSAGES.VISIT_RULE_GIVES' : 'MESSAGES.VISIT_RULE_GIVES_ONE';
    return dates.length ? { text, values: { count: dates.length, date } } : undefined;
  });

  /**
   * Lets the template name a rule and a value. The form and context come from the store at the
   * moment of the change, so the rule doesn't work on an older form.
   */
  protected apply<Value>(
    rule: (form: VisitForm, value: Value, context: VisitContext) => VisitForm,
    value: Value,
  ): void {
    this.store.change((form, context) => rule(form, value, context));
  }

  /** Who gives no answer takes the day back. */
  protected async revisedStartDateChange(date: string): Promise<void> {
    const question = seriesQuestion(this.store.form(), date, this.store.context(), (key, params) =>
      this.texts.translate(key, params),
    );
    const movesThere = question ? await this.runner.choose(question) : false;
    // The picker was still closing when the question came, so that can't give the focus back.
    if (question) this.revisedStart()?.nativeElement.querySelector('button')?.focus();
    // Only undefined stops here and leaves the form as it was. False goes on, whether it was the
    // answer or nothing had to be asked.
    if (movesThere === undefined) return;
    this.store.change((form, context) =>
      changes.revisedStartDateChange(form, date, context, movesThere),
    );
  }

  protected timeZoneChange(timeZone: string): void {
    const { tappedAt } = this.store;
    this.store.change((form, context) => changes.timeZoneChange(form, timeZone, tappedAt, context));
  }

  protected toggleMultipleDates(isOn: boolean): void {
    const { openedOn } = this.store;
    this.store.change((form) => changes.toggleMultipleDates(form, isOn, openedOn));
  }

  /**
   * Exactly one day later counts: from 31 March to 1 April gives the label, while the same day or
   * 2 April gives an empty string.
   */
  protected nextDayHint({ startDate, endDate }: Span): string {
    return endDate === addDays(startDate, 1) ? 'LABELS.VISIT_ENDS_NEXT_DAY' : '';
  }
}
