import {
  Component,
  DestroyRef,
  ElementRef,
  Injector,
  afterNextRender,
  booleanAttribute,
  inject,
  input,
  output,
} from '@angular/core';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { toPickerValue } from './picker-value';

export interface PickedDate {
  pickerFormat: string | undefined;
  formControlName: string;
  /** ISO 8601 without a zone, "" after Clear. */
  value: string;
}

/**
 * Opens a date or time picker when the user taps another element of the same page. It shows nothing
 * itself.
 */
@Component({ selector: 'app-custom-datepicker', template: '' })
export class CustomDatepickerComponent {
  readonly triggerID = input.required<string>();
  readonly controlName = input('');
  readonly pickerType = input<'date' | 'time'>('date');
  readonly minDate = input<string | null>();
  readonly maxDate = input<string | null>();
  /** Hour cycle of the time picker. */
  readonly pickerFormat = input<'h12' | 'h23'>();
  readonly minuteVal = input<number | number[] | string>();
  readonly selectedDate = input<string | null>();
  /** Makes it a picker of several dates (YYYY-MM-DD), which answers through `selectDates`. */
  readonly selectedDates = input<readonly string[]>();
  /** For a field that can't be empty. */
  readonly withoutClear = input(false, { transform: booleanAttribute });
  readonly selectDate = output<PickedDate>();
  readonly selectDates = output<string[]>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);

  constructor() {
    const ended = new AbortController();
    inject(DestroyRef).onDestroy(() => ended.abort());
    afterNextRender(() => {
      // Other pages stay in the document and may hold an element of the same id.
      const page = this.host.closest('.ion-page') ?? document.body;
      const { signal } = ended;
      page.addEventListener('click', (event) => this.onTap(event), { signal });
      page.addEventListener('keydown', (event) => this.onKey(event as KeyboardEvent), { signal });
    });
  }

  private onTap(event: Event): void {
    if (this.isOnTrigger(event)) void this.open();
  }

  /** A button turns the key into a tap by itself; a field that only shows the date does not. */
  private onKey(event: KeyboardEvent): void {
    const isField = event.target instanceof HTMLInputElement;
    // In any other field of the page the key sends the form.
    if (event.key !== 'Enter' || !isField || !this.isOnTrigger(event)) return;
    event.preventDefault();
    void this.open();
  }

  private isOnTrigger({ target }: Event): boolean {
    return !!(target as Element).closest(`#${CSS.escape(this.triggerID())}`);
  }

  private readonly open = oneAtATime(async () => {
    // A link's first page has a date field, and no other use for modals.
    const [{ DatepickerModalComponent }, { Modals }] = await Promise.all([
      import('./datepicker-modal-component'),
      import('../../core/ui/modals'),
    ]);
    const name = this.pickerType() === 'date' ? 'LABELS.CHOOSE_DATE' : 'LABELS.CHOOSE_TIME';
    await this.injector.get(Modals).show({
      component: DatepickerModalComponent,
      id: 'custom-datepicker-modal',
      cssClass: 'custom-datepicker-modal',
      mode: 'ios',
      label: name,
      componentProps: {
        pickerType: this.pickerType(),
        min: toPickerValue(this.minDate()),
        max: toPickerValue(this.maxDate()),
        hourCycle: this.pickerFormat(),
        minuteValues: this.minuteVal(),
        value: this.selectedDates()?.slice() ?? toPickerValue(this.selectedDate()),
        withoutClear: this.withoutClear(),
        reportDates: this.selectedDates() && ((dates: string[]) => this.selectDates.emit(dates)),
        report: (value: string) =>
          this.selectDate.emit({
            pickerFormat: this.pickerFormat(),
            formControlName: this.controlName(),
            value,
          }),
      },
    });
  });
}
