import { isPresent } from './blank';
import { parseJson } from './json';

type ListOrText = readonly unknown[] | string | null | undefined;

const membersOf = (value: ListOrText): readonly unknown[] =>
  typeof value === 'string' ? value.split(',') : (value ?? []);

/**
 * Compares lists or comma-separated texts without regard to order. Of lists with repeats only the
 * lengths and the members of the first are compared.
 */
export function haveSameMembers(a: ListOrText, b: ListOrText): boolean {
  const [first, second] = [membersOf(a), membersOf(b)];
  return first.length === second.length && first.every((member) => second.includes(member));
}

/** The members of "a, b,,c", without blanks. */
export function splitList(text: string | number | null | undefined): string[] {
  return String(text ?? '')
    .split(',')
    .map((member) => member.trim())
    .filter(Boolean);
}

/** Ids come as a list, as its JSON text, as "1, 2" or as one number. */
export function toNumberArray(value: unknown): number[] {
  if (Array.isArray(value)) return value.map(Number);
  if (typeof value === 'number') return [value];
  if (typeof value !== 'string' || !isPresent(value)) return [];
  if (!value.trim().startsWith('[')) return value.split(',').map(Number);
  const list = parseJson(value);
  return Array.isArray(list) ? list.map(Number) : [];
}

/** Missing values count as 0. */
export function positiveDifference(a: unknown = 0, b: unknown = 0): number {
  return Math.max(Number(a) - Number(b), 0);
}

export interface SortKey {
  name: string;
  reverse?: boolean;
}

/** Compares by the first field, then by the next where that one is equal or can't be compared. */
export function multiKeyComparator(keys: readonly SortKey[]): (a: object, b: object) => number {
  return (a, b) => {
    for (const { name, reverse } of keys) {
      const first = (a as Record<string, string | number>)[name];
      const second = (b as Record<string, string | number>)[name];
      if (first < second) return reverse ? 1 : -1;
      if (first > second) return reverse ? -1 : 1;
    }
    return 0;
  };
}
