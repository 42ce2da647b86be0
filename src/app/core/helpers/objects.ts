/**
 * Copies through JSON: dates become texts, functions and members without a value are left out. That
 * is what a record looks like after a trip to the server.
 */
export function deepClone<T>(value: T): T {
  return typeof value === 'object' && value !== null
    ? (JSON.parse(JSON.stringify(value)) as T)
    : value;
}

/** Works in place and returns the same object. */
export function removeNullKeys<T>(value: T): T {
  if (typeof value !== 'object' || value === null) return value;
  const record = value as Record<string, unknown>;
  for (const key of Object.keys(record)) {
    if (record[key] === null || record[key] === undefined) delete record[key];
  }
  return value;
}

export function getKeyByValue(record: object, value: unknown): string | undefined {
  return Object.entries(record).find(([, member]) => member === value)?.[0];
}

/** Whether both would look the same to a server. */
export function isSameRecord(a: object, b: object): boolean {
  return JSON.stringify(a) === JSON.stringify(b);
}
