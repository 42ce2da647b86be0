/** `htmlAttributes` of a popover: the kit marks it as modal, but gives it neither role nor name. */
export function dialogAttributes(name: string): Record<string, string> {
  return { role: 'dialog', 'aria-label': name };
}
