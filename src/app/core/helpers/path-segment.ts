/**
 * Encodes a value as exactly one segment of a path. Ids come from links and notifications, and a
 * "/", "?" or ".." among them would send the request, with the user's token, to another address.
 */
export function pathSegment(value: string | number): string {
  const text = String(value);
  // Encoding cannot help here: browsers resolve these two even when they are percent-encoded.
  if (text === '.' || text === '..') {
    throw new Error(`"${text}" cannot be part of an address`);
  }
  // The router takes a parenthesis for the start of a second page beside the first.
  return encodeURIComponent(text).replaceAll('(', '%28').replaceAll(')', '%29');
}

/**
 * Fills every "{name}" and "{{name}}" of an endpoint, each with one encoded segment. A missing
 * value is the caller's mistake and must not reach the server as "{name}" or "undefined".
 */
export function fillPath(
  endpoint: string,
  values: Readonly<Record<string, string | number>>,
): string {
  return endpoint.replace(
    /\{\{(\w+)\}\}|\{(\w+)\}/g,
    (placeholder: string, doubled?: string, single?: string) => {
      const value = values[doubled ?? single ?? ''];
      if (value === undefined || value === null) {
        throw new Error(`No value for ${placeholder} in "${endpoint}"`);
      }
      return pathSegment(value);
    },
  );
}
