/**
 * What a row of one-digit boxes holds after one of them was changed, and which box comes next. The
 * changed box may hold a whole code: pasted, or put there by the phone that received it.
 */
export function spreadDigits(
  before: readonly string[],
  index: number,
  typed: string,
  length: number,
): { values: string[]; next: number } {
  const values = Array.from({ length }, (_, box) => before[box] ?? '');
  let digits = typed.replace(/\D/g, '');
  // Typed beside the digit that was there already, before or behind it: the new one counts.
  if (digits.length === 2 && values[index]) digits = digits.replace(values[index], '');

  if (!digits) {
    // Another character leaves the digit, deleting takes it.
    return { values: values.with(index, typed ? values[index] : ''), next: index };
  }
  const start = digits.length >= length ? 0 : index;
  [...digits].slice(0, length - start).forEach((digit, offset) => (values[start + offset] = digit));
  return { values, next: Math.min(start + digits.length, length - 1) };
}
