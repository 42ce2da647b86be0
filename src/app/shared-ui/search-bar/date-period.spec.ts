/*
 * Pins the wording of a period and the limit for slow periods against a fixed clock. One table
 * drives both describePeriod and limitingPeriod, which differ just where no days limit the list.
 */
import type { TextParams } from '../../core/ui/text-service';
import { describePeriod, isLongPeriod, limitingPeriod } from './date-period';

const range = (from: string, to: string) => ({ from, to });
const none = range('', '');
const texts = {
  translate: (key: string, params?: TextParams) =>
    params ? `${String(params['day'])} or earlier` : key,
};

it.each([
  [0, none, 'DATE_FILTER.LABELS.ALL'],
  [1, none, '07/31/2026 - 08/30/2026'],
  [3, none, '06/01/2026 - 08/30/2026'],
  [4, none, '02/28/2026 - 08/30/2026'],
  [2, range('01/05/2026', '02/07/2026'), '01/05/2026 - 02/07/2026'],
  // What the calendar gives for a last day alone.
  [2, range('01/01/1971', '02/07/2026'), '02/07/2026 or earlier'],
  [2, none, 'DATE_FILTER.LABELS.CUSTOM'],
  ['0', range('01/05/2026', '02/07/2026'), '07/31/2026 - 08/30/2026'],
  [undefined, none, '07/31/2026 - 08/30/2026'],
])('describes option %j with %j as %s', (option, days, expected) => {
  // Month 7 is August. Counted from the 30th, option 1 starts on 07/31, 30 days earlier, and
  // option 4 on 02/28, since February has no 30th. At 23:30 a day taken from UTC would already be
  // the 31st in zones west of it.
  vi.setSystemTime(new Date(2026, 7, 30, 23, 30));
  expect(describePeriod(option, days, texts)).toBe(expected);
  // A list without a limit has no days to name.
  expect(limitingPeriod(option, days, texts)).toBe(expected.startsWith('DATE') ? '' : expected);
  vi.useRealTimers();
});

// Six whole months are still quick: 01/01 to 07/31 gives 6, one day more gives 7. Reversed days
// count negative.
it.each([
  [0, none, true],
  [2, range('01/01/2024', '07/31/2024'), false],
  [2, range('01/01/2024', '08/01/2024'), true],
  [2, range('07/31/2025', '02/28/2026'), true],
  [2, range('08/01/2024', '01/01/2024'), false],
  [2, range('01/01/2024', ''), false],
  [1, none, false],
])('knows whether option %j with %j takes its time', (option, days, expected) => {
  expect(isLongPeriod(option, days)).toBe(expected);
});
