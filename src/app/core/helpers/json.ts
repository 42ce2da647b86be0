/** The parsed value, or false when the text is not JSON. */
export function parseJson<T = unknown>(text: string): T | false {
  try {
    return JSON.parse(text) as T;
  } catch {
    return false;
  }
}

/**
 * Some servers wrap JSON in JSON texts, once or several times. Returns the object inside (an object
 * or null comes back as it is), or false when there is none.
 */
export function parseJsonDeep<T extends object = Record<string, unknown>>(
  value: unknown,
): T | null | false {
  if (typeof value === 'object') return value as T | null;
  let inner = value;
  while (typeof inner === 'string') inner = parseJson(inner);
  return typeof inner === 'object' && inner !== null ? (inner as T) : false;
}
