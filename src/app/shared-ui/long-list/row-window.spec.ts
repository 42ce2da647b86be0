/*
 * Checks how many rows `RowWindow` shows after its source list changes: small changes keep the
 * grown count, a different list starts again.
 */
import { signal } from '@angular/core';
import { RowWindow } from './row-window';

interface Row {
  id: number;
  text?: string;
}

const rows = (from: number, to: number): Row[] =>
  Array.from({ length: to - from }, (_, index) => ({ id: from + index }));

/**
 * Ten calls without missing pixels add two rows each, so 12 becomes 32.
 */
function scrolled() {
  const all = signal<readonly Row[]>(rows(0, 1000));
  const window = new RowWindow(all, ({ id }) => id);
  const start = window.shown().length;
  for (let times = 0; times < 10; times++) window.grow();
  return { all, window, start, grown: window.shown().length };
}

it('keeps the place of its reader while rows come, go and change', () => {
  const { all, window, start, grown } = scrolled();
  expect(grown).toBeGreaterThan(start);
  for (const next of [
    rows(1, 1100),
    [{ id: -1 }, ...rows(0, 1000)],
    rows(0, 1000).map((row) => ({ ...row, text: 'fetched again' })),
  ]) {
    all.set(next);
    expect(window.shown()).toEqual(next.slice(0, grown));
  }
});

it('begins anew with the hits of another search', () => {
  const { all, window, start } = scrolled();
  // Of the 32 drawn ids 0 to 31 only the 11 multiples of 3 remain, fewer than the 24 that three
  // quarters demand, so the count falls back to 12.
  all.set(rows(0, 1000).filter(({ id }) => id % 3 === 0));
  expect(window.shown()).toHaveLength(start);
  all.set([]);
  expect(window.hasMore()).toBe(false);
});
