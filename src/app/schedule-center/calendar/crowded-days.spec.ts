/*
 * Checks which entries a crowded day keeps and how many it reports as left out, from one shuffled
 * list with six entries starting on day 3 and one on day 4.
 */
import { thinOut } from './crowded-days';

const at = (day: number, hour: number) => Date.UTC(2027, 2, day, hour);
const entry = (id: string, start: number, end: number) => ({ id, start, end });

describe('thinOut', () => {
  const entries = [
    entry('late', at(3, 15), at(3, 16)),
    entry('overnight', at(3, 22), at(4, 1)),
    entry('short', at(3, 10), at(3, 11)),
    entry('long', at(3, 10), at(3, 14)),
    entry('second', at(3, 9), at(3, 10)),
    entry('first', at(3, 8), at(3, 9)),
    entry('next day', at(4, 20), at(4, 21)),
  ];

  it("keeps a day's first entries in the grid's order, and counts the others", () => {
    const { kept, leftOutOn } = thinOut(entries);
    expect(kept.map(({ id }) => id)).toEqual(['first', 'second', 'long', 'overnight', 'next day']);
    // Day 3 counts five entries that end the same day, so 5 - 3 = 2; `overnight` stays uncounted.
    expect([3, 4, 5].map((day) => leftOutOn(at(day, 0)))).toEqual([2, 0, 0]);
  });

  it('keeps all of the day whose list is open', () => {
    // The opened day skips counting altogether, hence 0 left out.
    const { kept, leftOutOn } = thinOut(entries, at(3, 0));
    expect([kept.length, leftOutOn(at(3, 0))]).toEqual([entries.length, 0]);
  });
});
