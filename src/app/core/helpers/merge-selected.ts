interface WithId {
  id: number | string;
}

/** The options of a chooser, those marked `selected` that were chosen before. */
export function mergeSelectedData<T extends WithId>(
  chosen: readonly WithId[] | null | undefined,
  options: readonly T[],
): (T & { selected: boolean })[] {
  // Stored choices may hold as text what the servers send as a number.
  const ids = new Set((chosen ?? []).map(({ id }) => String(id)));
  return options.map((option) => ({ ...option, selected: ids.has(String(option.id)) }));
}
