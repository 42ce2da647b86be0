import { WritableSignal, signal } from '@angular/core';

export interface AdvancedSelectOption {
  id: number | string;
  name?: string;
  meta?: unknown;
  /** Marks other than true and false pass through as they came. */
  selected?: unknown;
  /** Is not shown and keeps its mark. */
  isHide?: boolean;
}

/** One option while the user chooses. Its mark is a signal, so that a tap redraws one row. */
export interface SelectEntry {
  readonly option: AdvancedSelectOption;
  readonly selected: WritableSignal<unknown>;
}

export function toEntries(options: readonly AdvancedSelectOption[]): SelectEntry[] {
  return options.map((option) => ({ option, selected: signal(option.selected ?? false) }));
}

export function findEntries(entries: readonly SelectEntry[], search: string): SelectEntry[] {
  const wanted = search.toLowerCase();
  return entries.filter(
    ({ option: { isHide, name } }) =>
      !isHide && (!wanted || !!name?.toLowerCase().includes(wanted)),
  );
}

/** What several-choice hands back: records of its own, so that the caller's stay as they were. */
export function toSelectedData(entries: readonly SelectEntry[]): AdvancedSelectOption[] {
  return entries.map(({ option: { id, name, meta, isHide }, selected }) => ({
    id,
    name,
    meta,
    selected: selected(),
    isHide: isHide ?? false,
  }));
}

/**
 * What one-choice hands back: the caller's own records, on which pages rely, with marks that only
 * the chosen one has. Without a choice none is marked.
 */
export function markOnly<T extends AdvancedSelectOption>(
  options: readonly T[],
  chosen?: AdvancedSelectOption,
): readonly T[] {
  for (const option of options) option.selected = option === chosen;
  return options;
}
