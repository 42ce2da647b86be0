/** On phones the keyboard would cover the page before anybody has seen it. */
export function focusAtStart(field: HTMLElement): void {
  if (matchMedia('(pointer: fine)').matches) field.focus();
}
