/*
 * Checks how the time is written and how it shifts to the server's zone, with the device's offset
 * faked.
 */
import { clientTime, serverWallTime } from './client-time';

describe('the time that sign-in and session requests tell', () => {
  /** Friday, 2 January 2026, 23:45 on the device's clock. */
  const now = new Date(2026, 0, 2, 23, 45);

  // `getTimezoneOffset` counts west as positive, hence the minus: -5 hours gives 300.
  const onDevice = (hoursFromUtc: number) =>
    vi.spyOn(Date.prototype, 'getTimezoneOffset').mockReturnValue(-hoursFromUtc * 60);

  afterEach(() => vi.restoreAllMocks());

  it('is written as the servers read it', () => {
    onDevice(-5);
    expect(clientTime(new Date(2026, 0, 4, 7, 5))).toEqual({
      date: '20260104',
      dayNumber: 0,
      currentTime: '07:05',
      clientLoginedTimeZone: -300,
    });
  });

  // From UTC+5:30 to a server at -4 the shift is -9.5 hours, so 23:45 becomes 14:15. From UTC+5:45
  // it is -9.75, of which only the 9 hours count: 14:45.
  it.each([
    ['UTC-5', -5, -4, '20260103', '00:45'],
    ['UTC+5:30', 5.5, -4, '20260102', '14:15'],
    ['UTC+5:45, whose 45 minutes the server ignores', 5.75, -4, '20260102', '14:45'],
    ['UTC-3:30', -3.5, -4, '20260102', '23:15'],
    ['UTC-3:30 with a server east of it', -3.5, -2, '20260103', '01:15'],
    ['the server itself', -4, -4, '20260102', '23:45'],
  ])('shifts from %s to the zone of the server', (_name, device, server, date, currentTime) => {
    onDevice(device);
    expect(clientTime(serverWallTime(server, now))).toMatchObject({ date, currentTime });
  });
});
