/**
 * Puts values into a template's "{name}" places. A value that is not given leaves its place empty,
 * and what a value holds is never filled in turn: users' texts may well contain braces.
 */
export function setActivityDescription(
  values: Readonly<Record<string, unknown>>,
  template: string,
): string {
  return template.replace(/\{(\w+)\}/g, (_place, name: string) =>
    asText(Object.hasOwn(values, name) ? values[name] : undefined),
  );
}

function asText(value: unknown): string {
  if (value === null || value === undefined) return '';
  if (value instanceof Date) return value.toISOString();
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
}
