/*
 * Lets the user edit the absence part of the profile draft: switch, message and period. The
 * component holds no copy of its own: its computed values read the shared draft, and edits go back
 * through ProfileForm. Which inputs take taps and which problem is shown are therefore worked out
 * anew after each edit.
 */
import { Component, computed, inject } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { close } from 'ionicons/icons';
import { formatNow } from '../../../core/helpers/dates';
import { TranslatePipe } from '../../../core/ui/translate-pipe';
import { DateTimeFieldComponent } from '../../../shared-ui/field/date-time-field-component';
import { FieldComponent } from '../../../shared-ui/field/field-component';
import { SwitchRowComponent } from '../../../shared-ui/field/switch-row-component';
import { ProfileForm } from '../profile-form';
import { Absence, endsTooEarly, isOver, maxStatusLength, usableFields } from './absence';

/**
 * Start and end differ only in these names. The clear entries match keys of usableFields, and "as
 * const" keeps the names literal, so the compiler can check them as keys.
 */
const edges = [
  {
    date: 'startDate',
    time: 'startTime',
    clear: 'clearStart',
    dateLabel: 'LABELS.START_DATE',
    timeLabel: 'LABELS.START_TIME',
    clearLabel: 'BUTTONS.CLEAR_ABSENCE_START',
  },
  {
    date: 'endDate',
    time: 'endTime',
    clear: 'clearEnd',
    dateLabel: 'LABELS.END_DATE',
    timeLabel: 'LABELS.END_TIME',
    clearLabel: 'BUTTONS.CLEAR_ABSENCE_END',
  },
] as const;

@Component({
  selector: 'app-absence',
  imports: [
    DateTimeFieldComponent,
    FieldComponent,
    FormField,
    IonIcon,
    SwitchRowComponent,
    TranslatePipe,
  ],
  templateUrl: './absence-component.html',
  styleUrl: './absence-component.scss',
})
export class AbsenceComponent {
  private readonly profile = inject(ProfileForm);

  protected readonly edges = edges;
  protected readonly form = this.profile.userUpdateForm.absence;
  /**
   * Read once when the component is created; it doesn't move on at midnight.
   */
  protected readonly today = formatNow('YYYY-MM-DD');
  protected readonly absence = computed(() => this.profile.draft().absence);
  protected readonly usable = computed(() => usableFields(this.absence()));
  /**
   * The order matters: an end that is not after its start is reported first, even if it has also
   * passed. An end equal to the start counts as too early.
   */
  protected readonly problem = computed(() => {
    if (endsTooEarly(this.absence())) return 'VALIDATION_MESSAGES.VALIDATE_DATE_TIME';
    // startDate is usable exactly when the absence is switched on or has a message, so it serves
    // as the test for an active absence.
    const isActive = this.usable().startDate;
    return isActive && isOver(this.absence()) ? 'VALIDATION_MESSAGES.OUT_OF_OFFICE_OVER' : '';
  });
  /**
   * A stored text over the limit shows as it is, for example 200/180.
   */
  protected readonly counter = computed(
    () => `${this.absence().statusMessage.length}/${maxStatusLength}`,
  );

  constructor() {
    addIcons({ close });
  }

  /**
   * Copies the current absence and replaces one field, so a complete Absence is handed on.
   */
  protected change<Field extends keyof Absence>(field: Field, value: Absence[Field]): void {
    this.profile.change({ absence: { ...this.absence(), [field]: value } });
  }

  protected clearStatusMessage(): void {
    this.change('statusMessage', '');
  }

  /**
   * Date and time go in one step, so no time is left behind without its date. Clearing the start
   * leaves the end as it is.
   */
  protected clearDateTime({ date, time }: (typeof edges)[number]): void {
    this.profile.change({ absence: { ...this.absence(), [date]: '', [time]: '' } });
  }
}
