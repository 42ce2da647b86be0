import { Component, computed, inject, input, linkedSignal, viewChild } from '@angular/core';
import { formatDate } from '../../core/helpers/dates';
import { DateRange, emptyDateRange } from '../../core/state/date-filter';
import { Modals } from '../../core/ui/modals';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FieldComponent } from '../field/field-component';
import { DayRange, wholeRange } from './calendar-month';
import { maskDate, readDay, writeDay } from './date-text';
import { RangeCalendarComponent } from './range-calendar-component';

/** Lets a modal's user type or tap a range of days, with which the modal closes. */
@Component({
  selector: 'app-date-range-form',
  imports: [FieldComponent, RangeCalendarComponent, TranslatePipe],
  templateUrl: './date-range-form-component.html',
  styleUrl: './date-range-form-component.scss',
})
export class DateRangeFormComponent {
  readonly dateRange = input.required<Readonly<DateRange>>();

  private readonly modals = inject(Modals);
  private readonly calendar = viewChild.required(RangeCalendarComponent);

  /** What the two fields show, finished or not. */
  protected readonly texts = linkedSignal(() => this.dateRange());
  protected readonly days = computed<DayRange>(
    () => ({ from: readDay(this.texts().from), to: readDay(this.texts().to) }),
    // A tap on the calendar also leaves a field, and must not count as undone by that.
    { equal: (a, b) => Object.is(a.from, b.from) && Object.is(a.to, b.to) },
  );

  protected type(end: keyof DateRange, field: HTMLInputElement): void {
    const isAtEnd = field.selectionStart === field.value.length;
    const caret = field.selectionStart;
    const text = maskDate(field.value);
    if (field.value !== text) {
      field.value = text;
      // A digit set right in the middle must not send the user to the end.
      if (!isAtEnd) field.setSelectionRange(caret, caret);
    }
    this.texts.update((texts) => ({ ...texts, [end]: text }));
  }

  /** A field that is left keeps only a date that exists. */
  protected leave(end: keyof DateRange, field: HTMLInputElement): void {
    this.texts.set(this.settled());
    // Who types fast leaves before the page has taken note of the text that is to go.
    field.value = this.texts()[end];
  }

  protected choose({ from, to }: DayRange): void {
    this.texts.set({ from: writeDay(from), to: writeDay(to) });
  }

  protected done(): void {
    this.texts.set(this.settled());
    const tapped = this.calendar().begun();
    const chosen = tapped === undefined ? this.days() : { from: tapped, to: tapped };
    const { from, to } = wholeRange(chosen, readDay(formatDate()));
    const dates = Number.isNaN(from)
      ? emptyDateRange()
      : { from: writeDay(from), to: writeDay(to) };
    void this.modals.close(dates);
  }

  protected cancel(): void {
    void this.modals.close('');
  }

  private settled(): DateRange {
    const kept = (text: string) => (Number.isNaN(readDay(text)) ? '' : text);
    const { from, to } = this.texts();
    return { from: kept(from), to: kept(to) };
  }
}
