import { computed, signal } from '@angular/core';
import type { Id } from '../../core/helpers/ids';

/**
 * Which listed rows are chosen: those that the opener named, on whatever page they arrive, until the
 * user says otherwise. Ids are compared as text.
 */
export class Marks<Row> {
  private readonly preselected = signal<ReadonlySet<string>>(new Set());
  private readonly changed = signal<ReadonlyMap<string, boolean>>(new Map());

  /** In list order. */
  readonly chosen = computed(() => this.rows().filter(this.has));

  constructor(
    private readonly rows: () => readonly Row[],
    private readonly idOf: (row: Row) => Id,
  ) {}

  readonly has = (row: Row): boolean => {
    const id = String(this.idOf(row));
    return this.changed().get(id) ?? this.preselected().has(id);
  };

  preselect(ids: readonly Id[]): void {
    this.preselected.set(new Set(ids.map(String)));
    this.forgetChanges();
  }

  forgetChanges(): void {
    this.changed.set(new Map());
  }

  toggle(row: Row): void {
    this.set([row], !this.has(row));
  }

  /** Only the rows that are listed so far. */
  setAll(isChosen: boolean): void {
    this.set(this.rows(), isChosen);
  }

  private set(rows: readonly Row[], isChosen: boolean): void {
    const changes = rows.map((row) => [String(this.idOf(row)), isChosen] as const);
    this.changed.update((before) => new Map([...before, ...changes]));
  }
}
