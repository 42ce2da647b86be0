/*
 * Shows and changes what really happened at a visit: time in, time out, the places where they were
 * recorded, and the drive time. The form and the stored record are both read from the shared
 * store, and every change goes back through it, so the computed values follow by themselves.
 * Planned times come from the form as it is being edited, whereas places come from the stored
 * record.
 */
import { Component, computed, inject } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { StaffStatus } from '../../../core/constants/visit-schedule-constants';
import { twoDigits } from '../../../core/helpers/two-digits';
import { TimeZones } from '../../../core/server-config/time-zones';
import { TextService } from '../../../core/ui/text-service';
import { TranslatePipe } from '../../../core/ui/translate-pipe';
import { isOfOtherClocks, wallOf } from '../../../schedule-center';
import { FieldComponent } from '../../../shared-ui/field/field-component';
import { Viewers } from '../../../shared-ui/viewers/viewers';
import { DateTimeFieldComponent } from '../../../shared-ui/field/date-time-field-component';
import { SelectFieldComponent } from '../../../shared-ui/field/select-field-component';
import { NumericOnlyDirective } from '../numeric-only-directive';
import { updateActualTime } from '../rules/form-changes';
import type { VisitForm } from '../rules/visit-form';
import { VisitStore } from '../services/visit-store';

/**
 * Counts from zero, so a length of 24 gives "00" to "23" and one of 60 gives "00" to "59".
 */
const twoDigitOptions = (length: number) =>
  Array.from({ length }, (_, count) => twoDigits(count)).map((value) => ({
    value,
    text: value,
  }));

/** What is recorded of a visit that took place: its real times and places, and the drive there. */
@Component({
  selector: 'app-actual-times',
  imports: [
    DateTimeFieldComponent,
    FieldComponent,
    FormField,
    NumericOnlyDirective,
    SelectFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './actual-times-component.html',
  styleUrls: ['./section.scss', './actual-times-component.scss'],
})
export class ActualTimesComponent {
  private readonly texts = inject(TextService);
  private readonly timeZones = inject(TimeZones);
  private readonly viewers = inject(Viewers);

  protected readonly store = inject(VisitStore);
  protected readonly driveTimeHours = twoDigitOptions(24);
  protected readonly driveTimeMinutes = twoDigitOptions(60);

  protected readonly isCompleted = computed(
    () => this.store.form().staffPartnerVisitStatus === StaffStatus.completed,
  );

  /**
   * Both ends have the same shape, so that one piece of markup can serve them. `as const` keeps
   * each `controlName` a literal, which `updateActualTime` requires. A visit that isn't stored has
   * no record, and its places are undefined.
   */
  protected readonly ends = computed(() => {
    const form = this.store.form();
    const record = this.store.stored()?.record;
    return [
      {
        controlName: 'actualTimeIn' as const,
        label: 'LABELS.ACTUAL_TIME_IN',
        mapLabel: 'BUTTONS.SHOW_START_ON_MAP',
        planned: form.startTime,
        hint: '',
        latLong: record?.timeInLatLong,
        address: record?.timeInAddress,
      },
      {
        controlName: 'actualTimeOut' as const,
        label: 'LABELS.ACTUAL_TIME_OUT',
        mapLabel: 'BUTTONS.SHOW_STOP_ON_MAP',
        planned: form.endTime,
        hint: form.actualDays === 1 ? 'LABELS.VISIT_ENDS_NEXT_DAY' : '',
        latLong: record?.timeOutLatLong,
        address: record?.timeOutAddress,
      },
    ];
  });

  /** Whoever starts a visit reads another hour than the device's then. */
  protected readonly otherZone = computed(() => {
    const { startDate, startTime, timeZone } = this.store.form();
    // Compared at the moment the visit starts, because two zones may agree in winter and differ in
    // summer. The result is "" if the clocks agree.
    const isOther = isOfOtherClocks(wallOf(startDate, startTime), timeZone);
    return isOther ? this.texts.translate(this.timeZones.nameOf(timeZone)) : '';
  });

  protected updateActualTime(controlName: 'actualTimeIn' | 'actualTimeOut', time: string): void {
    this.store.change((form, context) => updateActualTime(form, controlName, time, context));
  }

  protected updateDriveTime(part: Partial<VisitForm>): void {
    this.store.set(part);
    // Hours and minutes are two fields of the form but count as one for being touched, under a
    // name that the form itself doesn't have.
    this.store.touch('totalDriveTime');
  }

  /**
   * Expects latitude and longitude with a comma between them: "52.5,13.4" becomes `lat` 52.5 and
   * `lng` 13.4. A blank after the comma does no harm, as `Number` ignores it.
   */
  protected showGoogleMapWithMarker(latLong: string): void {
    const [lat, lng] = latLong.split(',').map(Number);
    void this.viewers.presentMap([{ lat, lng }]);
  }
}
