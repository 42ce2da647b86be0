/*
 * Checks the slot rules with fixed dates and a fixed clock, so that no result hangs on the day of
 * the run. The dates lie just after midnight, just before it and at the end of a year, where
 * counting days goes wrong most easily.
 */
import { calculateNextDates, displaySlots, firstDay } from './slot-rules';

const row = (startTime: string, availability = true) => ({
  startTime,
  endTime: '23:30:00',
  availability,
});
/**
 * On this day an hour must be above 15: 15:30 is refused, 16:00 is not.
 */
const clock = { startDay: '2027-03-03', hour: 15 };

describe('the slots of a booking', () => {
  it.each([
    [new Date(2027, 2, 2, 0, 5), 'WED Mar 03, THU Mar 04, FRI Mar 05'],
    [new Date(2027, 2, 13, 23, 55), 'SUN Mar 14, MON Mar 15, TUE Mar 16'],
    [new Date(2027, 11, 30, 12), 'FRI Dec 31, SAT Jan 01, SUN Jan 02'],
  ])('at %s begin with %s', (now, cards) => {
    const texts = calculateNextDates(firstDay(now)).map(({ day, label }) => `${day} ${label}`);
    expect(texts.join(', ')).toBe(cards);
  });

  it.each([
    ['2027-03-03', '15:30:00', true, false],
    ['2027-03-03', '16:00:00', true, true],
    ['2027-03-03', '16:00:00', false, false],
    ['2027-03-04', '08:00:00', true, true],
    ['2027-03-04', '08:00:00', false, false],
  ])('on %s at %s, free: %s, can be booked after 3 pm: %s', (date, time, isFree, isAvailable) => {
    expect(displaySlots([row(time, isFree)], date, clock)).toMatchObject([{ isAvailable, date }]);
  });

  it('stand in the order of the day', () => {
    // Rows come unsorted and with or without seconds; both forms have to sort together.
    const rows = ['13:00', '12:00:00', '00:15:00', '09:30'].map((time) => row(time));
    expect(displaySlots(rows, '2027-03-04', clock).map(({ from }) => from)).toEqual([
      '12:15 AM',
      '09:30 AM',
      '12:00 PM',
      '01:00 PM',
    ]);
  });
});
