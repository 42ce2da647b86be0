/**
 * Encodes a value as exactly one segment of a path. Ids come from links and notifications, and a
 * "/", "?" or ".." among them would send the request, with the user's token, to another address.
 */
export function pathSegment(value: string | number): string {
  const text = String(value);
  // Browsers drop these segments even when they are percent-encoded.
  if (text === '' || text === '.' || text === '..') {
    throw new Error(`Not usable as a part of an address: "${text}"`);
  }
  return encodeURIComponent(text);
}

/**
 * Fills every "{name}" and "{{name}}" of an endpoint, each as one encoded segment. A placeholder
 * without a value is a mistake of the caller and never reaches the server.
 */
export function fillPath(
  endpoint: string,
  values: Readonly<Record<string, string | number | null | undefined>>,
): string {
  return endpoint.replace(/\{\{(\w+)\}\}|\{(\w+)\}/g, (placeholder, double, single) => {
    const name: string = double ?? single;
    const value = Object.hasOwn(values, name) ? values[name] : undefined;
    if (value === undefined || value === null) {
      throw new Error(`No value for ${placeholder} in "${endpoint}"`);
    }
    return pathSegment(value);
  });
}
