import { Signal, WritableSignal, computed, linkedSignal } from '@angular/core';

/** Fills the screen of a phone; the rest follows in the next frames. */
const first = 12;
/** A few rows in every frame scroll more evenly than many in some. */
const step = { least: 2, most: 12 };
/** One row more a step for each such stretch by which the list has fallen behind. */
const catchUpPixels = 400;

/**
 * The first rows of a list, and more as the user scrolls: drawing thousands at once takes seconds.
 * Place `<i (appNearEnd)="window.grow($event)"></i>` behind the rows while `hasMore`.
 */
export class RowWindow<T> {
  private readonly count: WritableSignal<number>;

  readonly shown = computed(() => this.all()?.slice(0, this.count()) ?? []);
  readonly hasMore = computed(() => this.count() < (this.all()?.length ?? 0));

  /** @param identity what a row is known by when its record was replaced */
  constructor(
    private readonly all: Signal<readonly T[] | undefined>,
    identity: (row: T) => unknown = (row) => row,
  ) {
    this.count = linkedSignal<readonly T[], number>({
      source: () => all() ?? [],
      computation: (rows, before) =>
        before && isSameList(before.source, rows, before.value, identity) ? before.value : first,
    });
  }

  /** @param missingPixels by how much the drawn rows fall short of what should lie ahead */
  grow(missingPixels = 0): void {
    const rows = Math.min(step.least + Math.floor(missingPixels / catchUpPixels), step.most);
    this.count.update((count) => count + rows);
  }
}

/**
 * Whether the list has only changed here and there, so that its reader must not lose the place. The
 * hits of another search are a new list: it begins at its beginning, and quickly.
 */
function isSameList<T>(
  before: readonly T[],
  now: readonly T[],
  count: number,
  identity: (row: T) => unknown,
): boolean {
  const drawn = before.slice(0, count);
  const present = new Set(now.slice(0, count).map(identity));
  return drawn.filter((row) => present.has(identity(row))).length >= drawn.length * 0.75;
}
