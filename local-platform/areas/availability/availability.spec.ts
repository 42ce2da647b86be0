/*
 * Checks the availability calls of the visits service on a platform started anew for each test, so
 * that no change reaches the next case. Every test begins with one weekly series of the demo
 * nurse, late in the evening in Chicago and already after midnight in New York, so a mixed-up zone
 * shows as a wrong date. The helpers send a call as an account, list March 2027, and shorten the
 * rows to their starts.
 */
import type { AccountName } from '../../platform';
import { callServer } from '../../server/testing';
import { startPlatform, type RunningPlatform } from '../../start';
import { addAvailability, type Availability } from './blocks';

let platform: RunningPlatform;
/**
 * Occurs on March 2, 9 and 16, since the until day is included.
 */
let series: Availability;

beforeEach(async () => {
  platform = await startPlatform();
  // Removes the seeded blocks, so that the counts and lists below hold nothing but this series.
  platform.world.availability = [];
  // Tuesdays, in Chicago; the nurse's own site is in New York.
  series = addAvailability(platform.world, {
    start: '2027-03-02T23:30',
    end: '2027-03-03T07:30',
    timeZone: 'America/Chicago',
    repeat: { type: 'weekly', interval: 1, until: '2027-03-16' },
  });
});
afterEach(() => platform.close());

async function call(account: AccountName, method: string, path: string, body?: object) {
  const answer = await callServer(platform, 'visits', `/api/v1/availability${path}`, {
    method,
    headers: { authorization: platform.openSession(account).token },
    body: body && JSON.stringify(body),
  });
  // The HTTP status gets a name of its own beside the fields of the answer's body.
  return { http: answer.status, ...(await answer.json()) };
}

function list(account: AccountName, query: Record<string, string> = {}) {
  // The query is spread last, so a case can replace the zone or a bound.
  const search = new URLSearchParams({
    tenantTimeZoneName: 'America/New_York',
    startIntervalTime: '2027-03-01T00:00:00Z',
    endIntervalTime: '2027-03-31T23:59:00Z',
    ...query,
  });
  return call(account, 'GET', `?${search.toString()}`);
}

async function starts(account: AccountName = 'nurse', query: Record<string, string> = {}) {
  const { data } = await list(account, query);
  // Cuts the year and whatever follows the minutes: '03-02T23:30' is left, in the wall time of the
  // block and not of the query's zone.
  return data.map(({ start }: { start: string }) => start.slice(5, 16));
}

/**
 * A valid form for two Tuesdays, March 9 and 16, on which the cases below replace single fields.
 */
const form = {
  type: 1,
  timezone: 'America/Chicago',
  availabilityType: '1',
  startDate: '2027-03-09',
  startTime: '10:00',
  endDate: '2027-03-09',
  endTime: '12:00',
  repeatSchedule: 'weekly',
  repeatUntil: '2027-03-16',
};

describe('availability', () => {
  // An end equal to the start is allowed, an earlier one is not. With repeatDays FR, the first
  // Friday after March 9 is March 12, past the end on March 10, so the series would have no day at
  // all.
  it.each<[AccountName, object, boolean]>([
    ['nurse', { endTime: '10:00' }, true],
    ['nurse', { endTime: '09:30' }, false],
    ['nurse', { repeatUntil: '2027-03-08' }, false],
    ['nurse', { repeatUntil: '2027-03-10', repeatDays: 'FR' }, false],
    ['nurse', { availabilityType: '2' }, false],
    ['nurse', { timezone: 'Nowhere' }, false],
    ['nurse', { type: 2, staffId: '38' }, false],
    ['scheduler', { type: 2, staffId: '38' }, true],
    ['scheduler', { type: 2, staffId: '61' }, false],
    ['patient', {}, false],
  ])('of the %s with %j is kept: %s', async (account, fields, isKept) => {
    const answer = await call(account, 'POST', '', { ...form, ...fields });
    // The series from the setup counts as well: a refused form must leave 1 block, a kept one
    // makes 2.
    expect([!!answer.success, platform.world.availability.length]).toEqual([
      isKept,
      isKept ? 2 : 1,
    ]);
  });

  // Edits name the opened occurrence in the block's own wall time, deletions in the zone of the
  // caller's site. March 10 at 00:30 in New York is thus the occurrence of March 9 at 23:30 in
  // Chicago.
  it.each<[string, object, string[]]>([
    [
      'Single moves one occurrence',
      { ...form, editType: 1, previousStartAt: '2027-03-09T23:30Z' },
      ['03-02T23:30', '03-09T10:00', '03-16T23:30'],
    ],
    [
      'All changes none before the opened one',
      { ...form, editType: 2, previousStartAt: '2027-03-09T23:30Z' },
      ['03-02T23:30', '03-09T10:00', '03-16T10:00'],
    ],
    [
      'All on another date starts there',
      {
        ...{ ...form, editType: 2, startDate: '2027-03-11', endDate: '2027-03-11' },
        ...{ previousStartAt: '2027-03-09T23:30Z', repeatUntil: '2027-03-18' },
      },
      ['03-02T23:30', '03-11T10:00', '03-18T10:00'],
    ],
    [
      'a deleted occurrence is read in the caller’s zone',
      { action: 'delete', editType: 1, startDate: '2027-03-10', startTime: '00:30' },
      ['03-02T23:30', '03-16T23:30'],
    ],
    [
      'an unknown occurrence changes nothing',
      { ...form, editType: 1, previousStartAt: '2027-03-10T23:30Z' },
      ['03-02T23:30', '03-09T23:30', '03-16T23:30'],
    ],
    [
      'All deletes none before the opened one',
      { action: 'delete', editType: 2, startDate: '2027-03-10', startTime: '00:30' },
      ['03-02T23:30'],
    ],
    ['all can be deleted', { action: 'delete', editType: 2 }, []],
  ])('%s', async (_, body, left) => {
    // A repeat, after an answer that was lost on its way, changes nothing more.
    await call('nurse', 'PUT', `/${series.key}`, body);
    // The second time, a single edit or a deletion finds its target gone and is refused. An edit
    // of the whole series writes the same fields again and splits nothing off.
    await call('nurse', 'PUT', `/${series.key}`, body);
    expect(await starts()).toEqual(left);
  });

  it('of others is hidden from staff without the privilege', async () => {
    series.staffId = 38;
    const others = { calendarType: 'otherStaffAvailability' };
    expect(await starts('nurse')).toEqual([]);
    expect((await list('nurse', others)).http).toBe(403);
    // The list of others is refused openly with 403, but a key that belongs to somebody else
    // answers 404, as an unknown one would.
    expect((await call('nurse', 'GET', `/${series.key}`)).http).toBe(404);
    expect((await call('nurse', 'PUT', `/${series.key}`, { action: 'delete' })).http).toBe(404);
    expect(await starts('scheduler', others)).toHaveLength(3);
    expect(await starts('scheduler', { calendarType: 'myAvailability' })).toEqual([]);
  });

  it.each<[Record<string, string>, number]>([
    [{ siteId: '9', selectedUserId: '38, 34' }, 3],
    [{ siteId: '12' }, 0],
    [{ selectedUserId: '38' }, 0],
    [{ statusFilter: 'oncall,unavailable' }, 0],
    [{ endIntervalTime: '2027-03-03T00:30Z' }, 0],
    [{ endIntervalTime: '2027-03-03T01:00Z' }, 1],
  ])('filtered by %j has %i rows', async (query, count) => {
    // The first occurrence begins on March 3 at 00:30 in New York: an interval ending at that
    // minute has no row, one ending at 01:00 has one.
    expect(await starts('scheduler', query)).toHaveLength(count);
  });

  it('does not offer somebody for a visit on their day off', async () => {
    addAvailability(platform.world, { kind: 'unavailable', start: '2027-03-03T00:00' });
    const query = { statusFilter: 'available', endIntervalTime: '2027-03-03T02:00Z' };
    // The status filter hides the day off itself in both calls. Only listView 'true' makes it take
    // away the nurse's working hours too.
    expect(await starts('scheduler', { ...query, listView: 'false' })).toHaveLength(1);
    expect(await starts('scheduler', { ...query, listView: 'true' })).toEqual([]);
  });
});
