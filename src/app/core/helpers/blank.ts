// What counts as "empty" and "true" everywhere in the app. Servers send missing values in many
// shapes (null, "null", "undefined", blanks, {}), so every input check asks here.

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null;

function isNullish(value: unknown): boolean {
  return value === null || value === undefined || value === 'null' || value === 'undefined';
}

export function isPlainObject(value: unknown): value is Record<string, unknown> {
  if (!isObject(value)) return false;
  const prototype: unknown = Object.getPrototypeOf(value);
  return prototype === Object.prototype || prototype === null;
}

/** The type guard serves the usual `if (isBlank(x)) return;`: afterwards x is neither null nor undefined. */
export function isBlank(value: unknown): value is null | undefined {
  if (isNullish(value)) return true;
  if (isPlainObject(value)) return Object.keys(value).length === 0;
  return String(value).trim() === '';
}

export function isPresent<T>(value: T): value is NonNullable<T> {
  return !isBlank(value);
}

/** Flags come from servers as true, "true", 1 or "1"; nothing else is a yes. */
export function isTrueValue(value: unknown): boolean {
  return value === true || value === 'true' || value === 1 || value === '1';
}

export function isNumeric(value: unknown): boolean {
  return isPresent(value) && typeof value !== 'symbol' && !Number.isNaN(Number(value));
}

export function isFieldOne(record: object | null | undefined, field: string): boolean {
  const value = (record as Record<string, unknown> | null | undefined)?.[field];
  return isPresent(value) && Number(value) === 1;
}
