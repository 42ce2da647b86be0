import { isPresent } from './blank';
import { pick } from './pick';

type Field<T> = keyof T & string;

export interface FieldRules<T> {
  /** Fields that hold only as a whole, such as a start and an end: who changes one decides on all. */
  together?: readonly (readonly Field<T>[])[];
  /** What counts of a field that can be written in several ways. Without a value it never counts. */
  toCompare?: (record: T, field: Field<T>) => unknown;
}

export interface MergedRecord<T> {
  record: T;
  /** The fields in which it undoes what somebody else has changed meanwhile. */
  undone: Field<T>[];
}

/** The fields that differ. One blank is as good as another. */
export function changedFields<T extends object>(
  before: T,
  after: T,
  { toCompare = (record, field) => record[field] }: FieldRules<T> = {},
): Field<T>[] {
  const textOf = (record: T, field: Field<T>) => {
    const value = toCompare(record, field);
    return isPresent(value) ? JSON.stringify(value) : '';
  };
  const fields = Object.keys({ ...before, ...after }) as Field<T>[];
  return fields.filter((field) => textOf(before, field) !== textOf(after, field));
}

/**
 * Lays the user's own changes over the record as the server has it now.
 * @param loaded the record from which the form was filled
 * @param input what the form holds now; a field that it lacks is unchanged
 */
export function mergeRecord<T extends object>(
  loaded: T,
  input: Partial<T>,
  latest: T,
  rules: FieldRules<T> = {},
): MergedRecord<T> {
  const mine = { ...loaded, ...input };
  const groupOf = (field: Field<T>) =>
    rules.together?.find((group) => group.includes(field)) ?? [field];
  const changedHere = changedFields(loaded, mine, rules).flatMap(groupOf);
  const own = new Set(changedHere.filter((field) => field in mine));
  const differing = changedFields(latest, mine, rules);
  return {
    record: { ...latest, ...pick(mine, ...own) },
    undone: changedFields(loaded, latest, rules).filter(
      (field) => own.has(field) && differing.includes(field),
    ),
  };
}

/**
 * What the server has of an earlier save whose answer was lost. It is no change of somebody else, and
 * who has typed the old value again means it.
 */
export function whatArrived<T extends object>(
  sent: Partial<T>,
  latest: T,
  rules: FieldRules<T>,
): Partial<T> {
  const missing = changedFields(latest, { ...latest, ...sent }, rules);
  const fields = Object.keys(sent) as (keyof T & string)[];
  return pick(latest, ...fields.filter((field) => !missing.includes(field))) as Partial<T>;
}
