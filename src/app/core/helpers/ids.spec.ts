/*
 * Holds the clock at a fixed time to check that ids differ and keep their outward form.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createMessageUniqueId, generateUniqueId, guidCreate } from './ids';

beforeEach(() => {
  // Just before a full second, so that the ids soon meet the tick that is skipped: 998, 999, then
  // 001.
  vi.useFakeTimers({ now: new Date('2030-01-01T00:00:00.998Z') });
});

afterEach(() => {
  vi.useRealTimers();
});

it('never repeats an id, even while the clock stands still or is set back', () => {
  const ids = Array.from({ length: 3000 }, () => generateUniqueId(1));
  // The clock falls back by 498 ms, yet ticks go on from the last one given.
  vi.setSystemTime(new Date('2030-01-01T00:00:00.500Z'));
  ids.push(...Array.from({ length: 3000 }, () => generateUniqueId(1)));
  expect(new Set(ids).size).toBe(ids.length);
});

it('keeps the forms that servers know', () => {
  expect(generateUniqueId()).toMatch(/^[\da-e]+(-[\da-e]+){4}$/);
  expect(generateUniqueId(1)).toMatch(/^[\da-e]+$/);
  expect(createMessageUniqueId(12, '34')).toMatch(/^002-12-34-1893456000998-[\da-e]+$/);
  expect(guidCreate(77, 'ab_cd')).toMatch(/^[\da-e]+-abcd-[\da-f]{7}-77$/);
  expect(guidCreate('77')).toMatch(/^[\da-e]+-[\da-f]{8}-[\da-f]{7}-77$/);
});
