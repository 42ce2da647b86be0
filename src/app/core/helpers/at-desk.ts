/** With a mouse there is a keyboard too, which covers nothing and has a Shift key in reach. */
export const isAtDesk = () => matchMedia('(pointer: fine)').matches;

/** Whether this key sends what is written. On phones it is the only one for a new line. */
export function sendsMessage({ isComposing, key, keyCode, shiftKey }: KeyboardEvent): boolean {
  // Safari tells of a composed word's last key only after its end, and then by this code.
  const endsWord = isComposing || keyCode === 229;
  return key === 'Enter' && !shiftKey && !endsWord && isAtDesk();
}
