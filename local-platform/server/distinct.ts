/** A second handler would silently hide the first, so the platform refuses to start with one. */
export function assertDistinct(kind: string, names: string[]): void {
  const twice = names.find((name, index) => names.indexOf(name) !== index);
  if (twice !== undefined) {
    throw new Error(`Two handlers answer the ${kind} ${twice}.`);
  }
}
