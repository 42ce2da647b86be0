/*
 * Starts the platform at awkward moments and checks that its data still fits the day. The messages
 * are read from the world as `Platform` builds it; the visits are checked after `fillDemo`, when
 * each demo account must have one in the current month.
 */
import { dateOf, occurrences, wallAt } from '../areas/visits/series';
import { isOwnVisit } from '../areas/visits/visits';
import { Platform } from '../platform';
import { demoAccounts } from '../world/people';
import { fillDemo } from '.';

afterEach(() => vi.useRealTimers());

it.each([
  ['the first minute of a month', '2027-08-01T00:01-04:00'],
  ['the last evening of a year', '2027-12-31T23:30-05:00'],
  ['the morning on which clocks change', '2027-03-14T08:05-04:00'],
])('started in %s, the demo lies around that day', (_when, now) => {
  // Only `Date` is faked, so timers go on running for real.
  vi.useFakeTimers({ now: new Date(now), toFake: ['Date'] });
  const platform = new Platform();
  const { world } = platform;
  const wallOf = (seconds: number) => wallAt(seconds * 1000, world.tenant.timeZone);
  const written = world.rooms.flatMap(({ messages }) => messages.map(({ sent }) => wallOf(sent)));
  const hours = written.map((wall) => Number(wall.slice(11, 13)));
  // Wall times share one format, so comparing them as strings finds messages later than now.
  expect(written.filter((wall) => wall > now.slice(0, 16))).toEqual([]);
  expect(hours.filter((hour) => hour < 5 || hour > 21)).toEqual([]);

  fillDemo(platform);
  const isThisMonth = (start: string) => dateOf(start).startsWith(now.slice(0, 7));
  const withoutVisits = Object.entries(demoAccounts).filter(
    ([, id]) =>
      !world.visits
        .filter((visit) => isOwnVisit(world, visit, world.person(id)))
        .some((visit) => occurrences(visit).some(({ start }) => isThisMonth(start))),
  );
  expect(withoutVisits).toEqual([]);
  expect(world.visits.filter(({ therapyId }) => !therapyId)).toEqual([]);
});
