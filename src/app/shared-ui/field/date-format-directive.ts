import { Directive, ElementRef, inject, input } from '@angular/core';
import { FORM_FIELD } from '@angular/forms/signals';
import { DateMask, formatDateInput } from './date-masks';

/** Masks what is typed into a form's date field. A value that code writes is taken as it is. */
@Directive({
  selector: 'input[appDateFormat]',
  host: { '(beforeinput)': 'noteErased()', '(input)': 'onInput($event)' },
})
export class DateFormatDirective {
  /** Another mask in place of `formatDateInput`. */
  readonly appDateFormat = input<DateMask | ''>('');

  private readonly element = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  private readonly binding = inject(FORM_FIELD, { self: true });
  private erased?: string;

  protected noteErased(): void {
    const { value, selectionStart, selectionEnd } = this.element;
    this.erased = selectionStart === selectionEnd ? value[(selectionStart ?? 0) - 1] : undefined;
  }

  protected onInput(event: Event): void {
    const { value, selectionStart } = this.element;
    const isBackspace = (event as InputEvent).inputType === 'deleteContentBackward';
    const { text, caret } = (this.appDateFormat() || formatDateInput)({
      text: value,
      caret: selectionStart ?? value.length,
      isBackspace,
      erased: isBackspace ? this.erased : undefined,
    });
    // Straight into the element, so that the next key finds text and caret in place.
    if (text !== value) {
      this.element.value = text;
      this.element.setSelectionRange(caret, caret);
    }
    this.binding.state().controlValue.set(text);
  }
}
