import {
  Component,
  ElementRef,
  afterNextRender,
  computed,
  input,
  output,
  viewChildren,
} from '@angular/core';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { spreadDigits } from './spread-digits';

export interface OtpInputConfig {
  /** Number of boxes. */
  otpLength: number;
  /** Puts the cursor into the first box at once. */
  autofocus?: boolean;
  /** Leaves the last box once all are filled, which closes a phone's keyboard. */
  autoblur?: boolean;
  classList?: { container?: string };
}

/** A one-time code, a box a digit. Typing, pasting and a phone's code suggestion all fill the row. */
@Component({
  selector: 'app-otp-input',
  imports: [TranslatePipe],
  template: `
    <div id="otp" [class]="config().classList?.container ?? ''">
      @for (number of numbers(); track number) {
        <input
          #box
          type="text"
          inputmode="numeric"
          pattern="[0-9]*"
          autocapitalize="off"
          spellcheck="false"
          [autocomplete]="number === 1 ? 'one-time-code' : 'off'"
          [attr.aria-label]="'LABELS.OTP_DIGIT' | translate: { number, count: config().otpLength }"
          [attr.aria-invalid]="status() === 'error' || null"
          [disabled]="disable()"
          (focus)="box.select()"
          (input)="take(number - 1)"
          (keydown)="move($event, number - 1)"
        />
      }
    </div>
  `,
  styleUrl: './otp-input-component.scss',
  // A label that a page gives the element names the row.
  host: { role: 'group' },
})
export class OtpInputComponent {
  readonly config = input<OtpInputConfig>({ otpLength: 6 });
  readonly disable = input(false);
  /** 'error' marks the code as wrong. */
  readonly status = input<'' | 'error'>('');

  /** The boxes' values in order, whenever one changes; an empty box gives an empty text. */
  readonly otpChange = output<string[]>();
  /** The whole code, once every box is filled. */
  readonly fill = output<string>();

  private readonly boxes = viewChildren<ElementRef<HTMLInputElement>>('box');
  protected readonly numbers = computed(() =>
    Array.from({ length: this.config().otpLength }, (_, index) => index + 1),
  );
  /** What the boxes hold; the page's own copy may already have the next key in it. */
  private values: string[] = [];

  constructor() {
    afterNextRender(() => {
      if (this.config().autofocus) this.focus();
    });
  }

  clear(): void {
    if (this.values.some(Boolean)) this.show([]);
  }

  /** Without an index the cursor goes where the next digit is missing. */
  focus(index = Math.max(this.values.indexOf(''), 0)): void {
    this.boxes().at(index)?.nativeElement.focus();
  }

  protected take(index: number): void {
    const typed = this.boxes()[index].nativeElement.value;
    const { values, next } = spreadDigits(this.values, index, typed, this.config().otpLength);
    this.show(values);
    const isFull = values.every(Boolean);
    if (isFull && this.config().autoblur) this.boxes()[index].nativeElement.blur();
    else this.focus(next);
    if (isFull) this.fill.emit(values.join(''));
  }

  protected move(event: KeyboardEvent, index: number): void {
    const step = { ArrowLeft: -1, ArrowRight: 1, Backspace: this.values[index] ? 0 : -1 }[
      event.key
    ];
    const target = index + (step ?? 0);
    if (!step || target < 0 || target >= this.config().otpLength) return;
    event.preventDefault();
    if (event.key === 'Backspace') {
      this.show(this.values.map((value, place) => (place === target ? '' : value)));
    }
    this.focus(target);
  }

  private show(values: readonly string[]): void {
    this.values = this.numbers().map((number) => values[number - 1] ?? '');
    this.boxes().forEach((box, index) => (box.nativeElement.value = this.values[index]));
    this.otpChange.emit([...this.values]);
  }
}
