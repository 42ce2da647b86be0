/** `htmlAttributes` of a popover: the kit marks it as modal, but gives it neither role nor name. */
export function dialogAttributes(name: string): Record<string, string> {
  return { role: 'dialog', 'aria-label': name };
}

/** Without the focus the keyboard can't scroll. A short text stays out of the Tab key's way. */
export function focusableIfLong(overlay: HTMLElement, selector: string): void {
  const box = overlay.querySelector<HTMLElement>(selector);
  if (box && box.scrollHeight > box.clientHeight) box.tabIndex = 0;
}
