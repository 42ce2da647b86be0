/**
 * A record as URL-encoded form text. The servers read nested values as JSON, and a missing value as
 * an empty one.
 */
export function toFormText(record: unknown): string {
  return Object.entries(Object(record) as Record<string, unknown>)
    .map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(fieldText(value))}`)
    .join('&');
}

function fieldText(value: unknown): string {
  if (value === null || value === undefined) return '';
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
}
