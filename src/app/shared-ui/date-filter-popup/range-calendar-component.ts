/*
 * Shows a month as weeks of days and turns taps and keys into a range. The range comes in as an
 * input and a finished one goes out through `rangeChange`; the owner has to pass it back in for it
 * to be shown. In between, `begun` holds the first tap, and the weeks are computed from it, the
 * month and the range. The focusable day is derived from the weeks, so whatever changes them also
 * resets it.
 */
import {
  ChangeDetectorRef,
  Component,
  ElementRef,
  computed,
  inject,
  input,
  linkedSignal,
  output,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronBack, chevronForward } from 'ionicons/icons';
import { add, startOf } from '../../core/helpers/date-math';
import { formatWallTime } from '../../core/helpers/date-patterns';
import { formatDate } from '../../core/helpers/dates';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import {
  CalendarDay,
  DayRange,
  calendarMonth,
  monday,
  monthOf,
  monthToShow,
} from './calendar-month';
import { earliestDay, readDay } from './date-text';

const weekdays = ['Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday', 'Sunday'];

/** One month at a time, in which two taps choose a range of days. */
@Component({
  selector: 'app-range-calendar',
  imports: [IonIcon, TranslatePipe],
  templateUrl: './range-calendar-component.html',
  styleUrl: './range-calendar-component.scss',
})
export class RangeCalendarComponent {
  readonly range = input.required<DayRange>();
  /** A whole range, its earlier day first. */
  readonly rangeChange = output<DayRange>();

  private readonly changes = inject(ChangeDetectorRef);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /**
   * Read once when the calendar is created, and turned into a midnight so that it compares with
   * the other days.
   */
  private readonly today = readDay(formatDate());

  protected readonly weekdays = weekdays;
  protected readonly month = linkedSignal<DayRange, number>({
    source: this.range,
    // `before` is undefined on the first run; later it lets `monthToShow` weigh the new range
    // against the old one and the month on view.
    computation: (range, before) =>
      monthToShow(range, this.today, before && { range: before.source, month: before.value }),
  });
  /** The first tap of a range whose second one is to come. */
  readonly begun = linkedSignal<DayRange, number | undefined>({
    source: this.range,
    // Any new range, such as one typed into the fields, drops a half-finished choice.
    computation: () => undefined,
  });
  protected readonly title = computed(() => formatWallTime(this.month(), 'MMMM YYYY'));
  protected readonly isFirstMonth = computed(() => this.month() <= earliestDay);
  protected readonly weeks = computed(() => {
    const begun = this.begun();
    // While the second tap is awaited, the first one is shown as a range of one day in place of
    // the old range.
    const range = begun === undefined ? this.range() : { from: begun, to: begun };
    return calendarMonth(this.month(), range, this.today);
  });
  /** The one day that the Tab key reaches; arrow keys lead on from there. */
  protected readonly current = linkedSignal(() => {
    const days = this.weeks()
      .flat()
      .filter((day) => day !== undefined);
    // Takes the earliest day on view that bounds the range or is today, else the first of the
    // month, so that one day can be focused in whatever month is shown.
    return (days.find((day) => day.isFirst || day.isLast || day.isToday) ?? days[0]).day;
  });

  constructor() {
    addIcons({ chevronBack, chevronForward });
  }

  protected turn(count: number): void {
    this.month.set(add(this.month(), count, 'months'));
  }

  protected choose({ day }: CalendarDay): void {
    const begun = this.begun();
    // The first tap is stored, the second clears it and emits. Tapping 20 and then 12 gives 12 to
    // 20; tapping one day twice gives a range of that day.
    this.begun.set(begun === undefined ? day : undefined);
    if (begun !== undefined) {
      this.rangeChange.emit({ from: Math.min(begun, day), to: Math.max(begun, day) });
    }
    // Must come last: changing `begun` recomputes the weeks, which would reset the focusable day.
    this.current.set(day);
  }

  protected onKey(event: KeyboardEvent): void {
    const move = moves[event.key];
    if (!move) return;
    event.preventDefault();
    const day = Math.max(move(this.current(), event.shiftKey), earliestDay);
    // The month goes first, since a change of month recomputes `current` and would discard a day
    // set before it.
    this.month.set(monthOf(day));
    this.current.set(day);
    // The button of that day may be yet to come.
    this.changes.detectChanges();
    this.host.querySelector<HTMLElement>('[tabindex="0"]')?.focus();
  }
}

/**
 * Keys without an entry keep their usual effect, because `onKey` returns before it prevents the
 * default. Shift matters to the Page keys alone, which then move by a year.
 */
const moves: Partial<Record<string, (day: number, isYear: boolean) => number>> = {
  ArrowLeft: (day) => add(day, -1, 'days'),
  ArrowRight: (day) => add(day, 1, 'days'),
  ArrowUp: (day) => add(day, -7, 'days'),
  ArrowDown: (day) => add(day, 7, 'days'),
  Home: (day) => startOf(day, 'week', monday),
  End: (day) => add(startOf(day, 'week', monday), 6, 'days'),
  PageUp: (day, isYear) => add(day, isYear ? -12 : -1, 'months'),
  PageDown: (day, isYear) => add(day, isYear ? 12 : 1, 'months'),
};
