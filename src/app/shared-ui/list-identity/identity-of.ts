/** What makes a row the same row after its record was replaced: the value of the named field. */
export function identityOf(item: object, name: string | undefined): unknown {
  if (!name) throw new Error('Property name not defined');
  const identity = (item as Record<string, unknown>)[name];
  if (identity === undefined) throw new Error(`Property ${name} is undefined`);
  return identity;
}
