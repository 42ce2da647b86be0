/*
 * Pins down isWithinWorkingHours minute by minute, for windows within a day and over midnight, and
 * then for days off.
 */
import { isWithinWorkingHours } from './working-hours';

const clock = (time: string) => {
  const [hours, minutes] = time.split(':').map(Number);
  return { hours, minutes };
};

/** 2026-12-23 is a Wednesday. */
const at = (day: number, time: string) => {
  const { hours, minutes } = clock(time);
  // Month 11 is December, and the 20th is a Sunday, so day matches the numbers of getDay: 0 is
  // Sunday, 3 Wednesday.
  return new Date(2026, 11, 20 + day, hours, minutes);
};

const everyDay = '1,2,3,4,5,6,0';

// Both ends belong to the window, to the full minute.
it.each([
  ['9:00', '17:30', '08:59 no, 09:00 yes, 17:30 yes, 17:31 no'],
  ['9:00', '6:00', '09:00 yes, 23:59 yes, 00:00 yes, 06:00 yes, 06:01 no, 08:59 no'],
  ['22:30', '6:15', '22:29 no, 22:30 yes, 06:15 yes, 06:16 no'],
  ['22:30', '22:15', '22:14 yes, 22:20 no, 22:30 yes'],
])('opens from %s to %s at %s', (start, end, expected) => {
  const answers = expected.split(', ').map((entry) => {
    const [time] = entry.split(' ');
    const isOpen = isWithinWorkingHours(at(3, time), everyDay, clock(start), clock(end));
    return `${time} ${isOpen ? 'yes' : 'no'}`;
  });
  expect(answers.join(', ')).toBe(expected);
});

it('stays closed on days off, also for a window that began the day before', () => {
  // At 1:00 on Saturday, Friday's window no longer counts; Monday at 1:00 is open although Sunday
  // is off.
  const openDays = [0, 1, 2, 3, 4, 5, 6].filter((day) =>
    isWithinWorkingHours(at(day, '1:00'), '1,2,3,4,5', clock('22:00'), clock('6:00')),
  );
  expect(openDays).toEqual([1, 2, 3, 4, 5]);
});
