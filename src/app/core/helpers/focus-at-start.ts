import { isAtDesk } from './at-desk';

/** On phones the keyboard would cover the page before anybody has seen it. */
export function focusAtStart(field: HTMLElement): void {
  if (isAtDesk()) field.focus();
}
