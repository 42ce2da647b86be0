/**
 * Fills a pattern such as "{tagName}-{date}", each placeholder at its first occurrence. In one
 * pass, so that a value that looks like a placeholder stays as it is.
 */
export function fillNameFormat(format: string, values: Record<string, string>): string {
  const unused = new Map(Object.entries(values));
  return format.replace(/\{(\w+)\}/g, (placeholder, key: string) => {
    const value = unused.get(key) ?? placeholder;
    unused.delete(key);
    return value;
  });
}
