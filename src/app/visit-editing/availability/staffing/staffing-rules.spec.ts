/*
 * Checks the staffing rules as plain functions, without rendering the view. The cases cover the
 * statuses that each view asks for, an untouched filter, bookings across time zones, and how the
 * end reacts to a picked date or time. They share one config, from 00:30 to 12:00 on one day, and
 * the filter derived from it.
 */
import type { VisitListItem } from '../../../schedule-center';
import { bookingsIn } from './bookings';
import { endsAfterStart, firstFilter, setDateTime, staffingQuery } from './staffing-rules';

const config = {
  startTime: '12:30 AM',
  endTime: '12:00 PM',
  startIntervalTime: '2027-03-02T00:30Z',
  endIntervalTime: '2027-03-02T12:00Z',
  siteId: 0,
  statusFilter: '',
  selectedUserId: '34, 38',
};
const filter = firstFilter(config, 'America/Los_Angeles');

describe('the staffing view', () => {
  it.each([
    [undefined, 'available', ''],
    ['', '', ''],
    ['available,unavailable', 'available', 'available,unavailable'],
  ])('with the statuses %j asks the list for %j, the calendar for %j', (chosen, ...asked) => {
    // No filter and a filter with no status chosen differ: the first asks the list for the
    // available, the second sets no limit.
    const own = chosen === undefined ? undefined : { ...filter, statusFilter: chosen };
    const statuses = [true, false].map((isList) => staffingQuery(config, own, isList).statusFilter);
    expect(statuses).toEqual(asked);
  });

  it('keeps the interval when the filter is closed with Done untouched', () => {
    // Only the blank in the id list is lost, as the ids are split and joined again.
    expect(staffingQuery(config, filter, false)).toEqual({
      ...config,
      selectedUserId: '34,38',
      listView: false,
    });
  });

  it('marks who has a visit at that time, on the clocks of the asked zone', () => {
    const visit = (userId: string, start: string, end: string, more = {}) =>
      ({
        ...{ start: `2027-03-02T${start}`, end: `2027-03-02T${end}` },
        ...{ locationTimeZone: 'America/Chicago', visitStaffData: [{ userId }], ...more },
      }) as VisitListItem;
    const interval = {
      startIntervalTime: '2027-03-02T10:00Z',
      endIntervalTime: '2027-03-02T11:00Z',
    };
    // The interval is 09:00 to 10:00 in Chicago. The first visit overlaps it by half an hour, the
    // second begins as it ends, the third ends as it begins, and the fourth would fill it but is
    // canceled.
    const bookings = bookingsIn(interval, 'America/New_York', [
      visit('34', '09:30', '10:30'),
      visit('36', '10:00', '11:00'),
      visit('38', '08:00', '09:00'),
      visit('39', '09:00', '10:00', { staffVisitStatus: 'Canceled' }),
    ]);
    expect([...bookings]).toEqual([['34', '10:30 AM – 11:30 AM']]);
  });

  it.each([
    ['startTime', '09:00', '2027-03-02 12:00', true],
    ['startTime', '15:00', '2027-03-02 16:00', true],
    ['startTime', '23:30', '2027-03-03 00:30', true],
    ['startDate', '2027-03-05', '2027-03-05 12:00', true],
    ['endTime', '00:30', '2027-03-02 00:30', false],
  ] as const)('after %s %s the filter ends at %s', (field, value, end, isValid) => {
    // Starting from 00:30 to 12:00, a start at 09:00 keeps the end, while 15:00 would pass it and
    // gets a new end an hour later.
    const span = setDateTime(filter, field, value);
    expect([`${span.endDate} ${span.endTime}`, endsAfterStart(span)]).toEqual([end, isValid]);
  });
});
