import { Directive } from '@angular/core';

const editingKeys = /^(\d|Delete|Backspace|Tab|Escape|Enter|Home|End|ArrowLeft|ArrowRight)$/;

const digitsOf = (text: string) => text.replace(/\D/g, '');

/** Keeps a text input to the digits 0 to 9. */
@Directive({
  selector: '[appNumericOnly]',
  host: {
    '(keydown)': 'onKeyDown($event)',
    '(input)': 'onInput($event)',
    '(paste)': 'onPaste($event)',
  },
})
export class NumericOnlyDirective {
  protected onKeyDown(event: KeyboardEvent): void {
    // Keyboards of phones don't name their keys; `onInput` cleans what they type.
    if (event.key !== 'Unidentified' && !editingKeys.test(event.key)) event.preventDefault();
  }

  protected onInput({ target }: Event): void {
    const field = target as HTMLInputElement;
    const digits = digitsOf(field.value);
    if (digits === field.value) return;
    field.value = digits;
    field.dispatchEvent(new Event('input', { bubbles: true }));
  }

  protected onPaste(event: ClipboardEvent): void {
    event.preventDefault();
    const text = event.clipboardData?.getData('text/plain');
    // The only way to insert at the caret that the browser can undo.
    if (text) document.execCommand('insertText', false, digitsOf(text));
  }
}
