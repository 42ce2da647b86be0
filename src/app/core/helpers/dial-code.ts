/** A dial code as it stands before a number. Servers store it with its "+" or without. */
export function setCountryCode(stored: string | number | null | undefined): string {
  const digits = String(stored ?? '').replace(/^[+\s]+/, '');
  return digits && `+${digits}`;
}
