/*
 * Checks the month grid, the completion of half-chosen ranges and the choice of the month to show.
 * Days are written as month/day/year, and `today` is fixed, so no result depends on the clock.
 */
import { DayRange, calendarMonth, monthToShow, wholeRange } from './calendar-month';
import { readDay, writeDay } from './date-text';

/**
 * An empty text gives NaN, the mark of an end that is not chosen.
 */
const range = (from: string, to: string): DayRange => ({ from: readDay(from), to: readDay(to) });
const today = readDay('12/26/2026');

it('lays a month out in weeks from Monday to Sunday', () => {
  const weeks = calendarMonth(readDay('02/01/2026'), range('02/27/2026', '03/02/2026'), today);
  expect(weeks.map((week) => week.map((day) => day?.number ?? 0))).toEqual([
    [0, 0, 0, 0, 0, 0, 1],
    [2, 3, 4, 5, 6, 7, 8],
    [9, 10, 11, 12, 13, 14, 15],
    [16, 17, 18, 19, 20, 21, 22],
    [23, 24, 25, 26, 27, 28, 0],
    [0, 0, 0, 0, 0, 0, 0],
  ]);
  // March 2 ends the range, but cells outside February are undefined, so two days remain and
  // neither is the last.
  const chosen = weeks.flat().filter((day) => day?.isInRange);
  expect(chosen.map((day) => [day?.name, day?.isFirst])).toEqual([
    ['Friday, February 27, 2026', true],
    ['Saturday, February 28, 2026', false],
  ]);
});

// Reversed ends are swapped. A start after today, such as 01/05/2027, becomes its own end, since
// the later of the two is taken.
it.each([
  ['12/31/2026', '12/01/2026', '12/01/2026', '12/31/2026'],
  ['12/01/2026', '', '12/01/2026', '12/26/2026'],
  ['01/05/2027', '', '01/05/2027', '01/05/2027'],
  ['', '12/01/2026', '01/01/1971', '12/01/2026'],
  ['', '', 'Invalid date', 'Invalid date'],
])('takes "%s" to "%s" for %s to %s', (from, to, first, last) => {
  const whole = wholeRange(range(from, to), today);
  expect([writeDay(whole.from), writeDay(whole.to)]).toEqual([first, last]);
});

const none = range('', '');
const march = readDay('03/01/2026');

// The month on screen before is March 2026 in every case that has one. May 4 is a new end outside
// it, so the page turns to May.
it.each([
  ['this month without a range', none, undefined, '12/01/2026'],
  ['where the range begins', range('01/05/2026', '04/02/2026'), undefined, '01/01/2026'],
  ['the same month after a choice in it', range('01/05/2026', '03/02/2026'), none, '03/01/2026'],
  ['a typed end', range('03/02/2026', '05/04/2026'), range('03/02/2026', ''), '05/01/2026'],
  ['the same month when an end is emptied', none, range('03/02/2026', ''), '03/01/2026'],
  ['the first month there is', range('05/04/1960', ''), undefined, '01/01/1971'],
])('shows %s', (_, next, before, expected) => {
  const month = monthToShow(next, today, before && { range: before, month: march });
  expect(writeDay(month)).toBe(expected);
});
