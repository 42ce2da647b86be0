import { Component, booleanAttribute, computed, input, output } from '@angular/core';
import { repeatConstants } from '../../core/constants/repeat-constants';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FieldComponent } from '../../shared-ui/field/field-component';
import type { Cadence, RepeatRule } from '../../schedule-center';

const units = {
  none: '',
  daily: 'GENERAL.DAYS',
  weekly: 'GENERAL.WEEKS',
  monthly: 'GENERAL.MONTHS',
} as const;

/** Cadence, interval, weekdays and monthly rule. The date on which it ends is the form's own. */
@Component({
  selector: 'app-repeat-fields',
  imports: [FieldComponent, TranslatePipe],
  templateUrl: './repeat-fields-component.html',
  styleUrl: './repeat-fields-component.scss',
})
export class RepeatFieldsComponent {
  readonly rule = input.required<RepeatRule>();
  /** Leaves "does not repeat" out, for a form that has a switch for it. */
  readonly withoutNone = input(false, { transform: booleanAttribute });
  /** What ends on another day can't repeat daily. */
  readonly isDailyDisabled = input(false);
  /** The weekday that can't be taken out. */
  readonly lockedWeekday = input('');
  readonly disabled = input(false);
  /** What follows from a new cadence differs between the forms; see `withCadence`. */
  readonly cadenceChange = output<Cadence>();
  /** Another interval, other weekdays or another monthly rule. */
  readonly ruleChange = output<RepeatRule>();

  protected readonly options = repeatConstants;
  protected readonly unit = computed(() => units[this.rule().cadence]);
  protected readonly cadences = computed(() =>
    this.withoutNone() ? repeatConstants.repeatSchedules : repeatConstants.schedulesCadence,
  );

  protected chooseCadence(value: string): void {
    this.cadenceChange.emit(value as Cadence);
  }

  protected change(part: Partial<RepeatRule>): void {
    this.ruleChange.emit({ ...this.rule(), ...part });
  }

  protected toggleWeekday(weekday: string, isChosen: boolean): void {
    const { weekdays, impliedWeekday } = this.rule();
    const others = weekdays.filter((each) => each !== weekday);
    this.change({
      weekdays: isChosen ? [...others, weekday] : others,
      // Ticked by hand, it no longer follows the first day.
      ...(weekday === impliedWeekday && { impliedWeekday: '' }),
    });
  }
}
