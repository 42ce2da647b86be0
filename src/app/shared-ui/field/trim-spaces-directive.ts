import { Directive, ElementRef, inject } from '@angular/core';

/** Removes white space at both ends of a field's text when the user leaves it. */
@Directive({ selector: '[appTrimSpaces]', host: { '(blur)': 'onBlur()' } })
export class TrimSpacesDirective {
  private readonly element =
    inject<ElementRef<HTMLInputElement | HTMLTextAreaElement>>(ElementRef).nativeElement;

  protected onBlur(): void {
    const trimmed = this.element.value.trim();
    if (trimmed === this.element.value) return;
    this.element.value = trimmed;
    // The form takes the text as if it had been typed.
    this.element.dispatchEvent(new Event('input', { bubbles: true }));
  }
}
