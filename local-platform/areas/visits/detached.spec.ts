/*
 * Checks what becomes of occurrences that were answered or moved on their own when their series is
 * cut short, deleted, handed over or split in two. Before each test a fresh platform gets one
 * daily series, at nine from the 2nd to the 8th of March 2099. Changes go mostly through `send`
 * and `put` to the servers, while results are read straight from `platform.world`, as calendar
 * lines or mail texts. `platform` and `series` are shared variables that are set anew for each
 * test, so the helpers must read them when called.
 */
import type { AccountName } from '../../platform';
import { callServer } from '../../server/testing';
import type { ServerName } from '../../server/servers';
import { startPlatform, type RunningPlatform } from '../../start';
import { readersOf } from '../messaging/membership';
import { shownWall } from '../visit-editing/history';
import { announceHandover } from '../visit-editing/pushes';
import { addMinutes, fromToday, occurrences } from './series';
import { addVisit, type Visit } from './visits';

let platform: RunningPlatform;
let series: Visit;

beforeEach(async () => {
  platform = await startPlatform();
  platform.world.visits = [];
  const repeat = { type: 'daily', interval: 1, until: '2099-03-08' } as const;
  // An untouched day of this series reads '02T09 34 20' in `calendar`: the 2nd at nine, person 34,
  // staff status 2 and patient status 0.
  series = addVisit(platform.world, { start: '2099-03-02T09:00', staffStatus: 2, repeat });
});
afterEach(() => platform.close());

async function send(account: AccountName, method: string, path: string, body: object) {
  // Only relative paths that begin with `visits` go to the visits server. A path with a leading
  // slash is sent as it stands, to the core server.
  const server: ServerName = path.startsWith('visits') ? 'visits' : 'core';
  const answer = await callServer(
    platform,
    server,
    path.startsWith('/') ? path : `/api/v1/${path}`,
    {
      method,
      headers: { 'authentication-token': platform.openSession(account).token },
      body: JSON.stringify(body),
    },
  );
  return answer.json();
}

/**
 * `editType` 2 addresses the whole series. The body is spread after it, so that `single` can
 * replace it with 1 for one occurrence.
 */
const put = (account: AccountName, body: object) =>
  send(account, 'PUT', `visits/${series.key}`, { editType: 2, ...body });
/**
 * `previousStartAt` tells which occurrence is meant, and `startAt` where it shall be. They are
 * equal here, so nothing moves unless a later spread replaces `startAt`.
 */
const single = (day: string) => ({
  editType: 1,
  previousStartAt: `2099-03-${day}T09:00Z`,
  startAt: `2099-03-${day}T09:00Z`,
});

/** Each visit in the calendar: its start, its staff, and what staff and patient have answered. */
const calendar = () =>
  platform.world.visits
    .flatMap((visit) =>
      occurrences(visit).map(
        ({ start }) =>
          `${start.slice(8, 13)} ${visit.staffIds.join('+')} ${visit.staffStatus}${visit.patientStatus}`,
      ),
    )
    .sort();

/** The patient confirms the 4th, and the 6th is moved to the evening of the 7th. */
async function answerAndMove() {
  // The confirmation turns '04T09 34 20' into '04T09 34 21'.
  await put('patient', { action: 'confirm', ...single('04') });
  const evening = { startAt: '2099-03-07T18:00Z', endAt: '2099-03-07T19:00Z' };
  // `evening` has to come last, to replace the `startAt` of `single`. The 6th is then empty, and
  // the 7th has two visits.
  await put('scheduler', { ...single('06'), ...evening });
}

it.each<[string, object, string[]]>([
  ['all', { action: 'delete' }, []],
  ['those from the 4th on', { until: '2099-03-03T10:00Z' }, ['02T09 34 20', '03T09 34 20']],
  [
    'those from the 7th on',
    { until: '2099-03-06T10:00Z' },
    ['02T09 34 20', '03T09 34 20', '04T09 34 21', '05T09 34 20'],
  ],
])('deletes %s, answered or moved', async (_, body, left) => {
  await answerAndMove();
  // With the 6th as the new end, the 6th is still a day of the series, but its visit now lies on
  // the 7th and goes. Its exception stays, so no visit returns to the 6th and the 5th is the last
  // one left.
  await put('scheduler', body);
  expect(calendar()).toEqual(left);
});

it('takes a repeated answer, whose first reply was lost, for the visit that it made', async () => {
  const [first, second] = [
    await put('nurse', { action: 'confirm', ...single('04') }),
    await put('nurse', { action: 'confirm', ...single('04') }),
  ];
  expect([second.success, second.data]).toEqual([true, first.data]);
  // The series ends on the 8th, so there is no occurrence on the 9th to answer, and a refusal
  // shows that a repeated answer is not simply waved through.
  expect(await put('nurse', { action: 'confirm', ...single('09') })).toMatchObject({
    success: false,
  });
});

it('hands a series over with its answered and moved visits', async () => {
  await answerAndMove();
  await put('scheduler', { assignedTo: ['38'], until: '2099-03-07T10:00Z' });
  // The new staff has yet to answer, hence status 1 everywhere, but the patient's confirmation of
  // the 4th survives because its time is the same. The 8th lies behind the new end.
  expect(calendar()).toEqual([
    ...['02T09 38 10', '03T09 38 10', '04T09 38 11', '05T09 38 10', '07T09 38 10', '07T18 38 10'],
  ]);
  await put('scheduler', { startAt: '2099-03-02T08:00Z', endAt: '2099-03-02T09:00Z' });
  // At a new time the patient's earlier answer no longer counts: 11 has become 10.
  expect(calendar()).toContain('04T08 38 10');
});

it('tells a substitute when her visit moves with its series, and only then', async () => {
  const { world } = platform;
  await put('scheduler', { ...single('04'), assignedTo: ['38'] });
  const news = () => world.mailbox.of(world.person(38)).map(({ text }) => text);
  await put('scheduler', { until: '2099-03-07T10:00Z' });
  // The one message is about her own assignment. A new end on the 7th changes nothing about the
  // 4th, so she hears nothing of it.
  expect(news()).toHaveLength(1);
  await put('scheduler', { startAt: '2099-03-02T08:00Z', endAt: '2099-03-02T09:00Z' });
  expect(news().slice(1)).toEqual([expect.stringContaining('03/04/2099 8:00 AM has changed')]);
});

it('keeps what has begun, whatever becomes of its series', async () => {
  await answerAndMove();
  const confirmed = platform.world.visits.find(({ start }) => start === '2099-03-04T09:00')!;
  // The visit lies far in the future, so it is this entry that makes it count as begun and keeps
  // the deletion from reaching it.
  confirmed.timeIn = { at: '2099-03-04T09:05' };
  await put('scheduler', { action: 'delete' });
  expect(calendar()).toEqual(['04T09 34 21']);
});

/** From the 4th on, another nurse has the series. */
async function handOver(until = '08', tries = 1) {
  const rule = { repeatType: 'daily', repeatInterval: 1, until: `2099-03-${until}T10:00Z` };
  const { data } = await send('scheduler', 'POST', 'visits', {
    ...{ patientId: '61', visitTitle: series.title, visitType: '1', staffConfirmation: '2' },
    ...{ startAt: '2099-03-04T09:00Z', endAt: '2099-03-04T10:00Z', assignedTo: ['38'], ...rule },
  });
  // The first cut sets the detached visits aside in `cutOff`. A second one finds the series no
  // shorter than before and leaves them there, so that the link below can still pass them on to
  // the new series.
  for (let at = 0; at < tries; at += 1) await put('scheduler', { until: '2099-03-03T10:00Z' });
  const link = await send('scheduler', 'PUT', '/coreservice/api/visits/mapping/old-to-new-series', {
    newSeriesId: data.visitId,
    oldSeriesId: series.id,
  });
  expect(link).toEqual({});
}

it.each([
  ['at once', 1],
  ['at a second try, as the first reply was lost', 2],
])('splits a series without losing an answer, %s', async (_, tries) => {
  await answerAndMove();
  await handOver('08', tries);
  const { world } = platform;
  const news = world.mailbox.of(world.person(34)).map(({ text }) => text);
  expect(news.at(-1)).toContain('from 03/04/2099 9:00 AM on');
  // What is left to her is as it was.
  expect(news.at(-2)).toContain('now ends on 03/03/2099.');
  // The 4th keeps the patient's confirmation under its new nurse, and the moved visit stays on the
  // evening of the 7th. The 6th must not reappear from the rule of the new series.
  expect(calendar()).toEqual([
    ...['02T09 34 20', '03T09 34 20', '04T09 38 11', '05T09 38 10'],
    ...['07T09 38 10', '07T18 38 10', '08T09 38 10'],
  ]);
  expect(readersOf(world, series)).toEqual([34]);
  // Puts the old half into the past as a single visit. Once it is over, the staff of the series
  // that continues it are its readers.
  Object.assign(series, { start: '2020-03-02T09:00', end: '2020-03-02T10:00', repeat: undefined });
  expect(readersOf(world, series)).toEqual([38]);
});

it('tells the former nurse of her next visit, also if that has moved to a later day', () => {
  const { world } = platform;
  // The old half ends on the 2nd and the next visit is on the 4th at eleven. What she loses begins
  // with the day her own rule would have had next, the 3rd at nine, and the message must name
  // that.
  series.repeat!.until = '2099-03-02';
  const next = addVisit(world, { start: '2099-03-04T11:00', staffIds: [38] });
  announceHandover(platform, platform.account('scheduler'), series, next);
  const [{ text }] = world.mailbox.of(world.person(34));
  expect(text).toContain('from 03/03/2099 9:00 AM on are no longer yours');
});

it('has an answered visit once if the old half ends later at a second try', async () => {
  await put('patient', { action: 'confirm', ...single('03') });
  // This cut sets the answered 3rd aside and frees its day in the rule. `handOver` then ends the
  // old half on the 3rd, which brings that day back, so the new series must not take over the
  // record as well.
  await put('scheduler', { until: '2099-03-02T10:00Z' });
  await handOver();
  expect(
    calendar()
      .map((visit) => visit.slice(0, 2))
      .join(' '),
  ).toBe('02 03 04 05 06 07 08');
});

it.each([
  ['goes with what lies behind its new end', '07', '07T11', '05', '04 05'],
  ['also with what was moved there', '05', '07T18', '05', '04'],
  ['but keeps what was moved away from there', '07', '05T18', '05', '04 05 05'],
  ['and what always lay behind its end', '08', '10T09', '08', '04 05 06 07 10'],
])('a series that is handed over %s', async (_, from, to, until, days) => {
  const span = { startAt: `2099-03-${to}:00Z`, endAt: `2099-03-${to}:30Z` };
  // In the second row the 5th moves to the 7th while the new series ends on the 5th: the visit is
  // dropped, and the 5th stays empty. In the third the 7th moves to the 5th, which then has two
  // visits.
  await put('scheduler', { ...single(from), ...span });
  await handOver(until);
  const theirs = calendar().filter((visit) => visit.includes(' 38 '));
  expect(theirs.map((visit) => visit.slice(0, 2)).join(' ')).toBe(days);
});

// Each of them twice: the first answer may have been lost on its way.
it.each<[string, AccountName, object, string]>([
  ['declined', 'nurse', { action: 'decline', staffReasonForCancel: 'Leave' }, '30'],
  ['canceled', 'scheduler', { staffConfirmation: '5', staffReasonForCancel: 'Moved away' }, '50'],
  ['handed over', 'scheduler', { assignedTo: ['38'] }, '10'],
  ['given elsewhere', 'scheduler', { visitAddress: 'Elm Street' }, '20 Elm Street'],
])('keeps the past of a running series that is %s', async (_, account, body, statuses) => {
  const [week, time] = [7 * 1440, '09:00'];
  const { timeZone } = series;
  // Weekly from eight days ago, the visits lie 8 days and 1 day back and 6 and 13 days ahead. None
  // falls on today, so the result does not depend on the hour of the test run.
  const start = fromToday(timeZone, -8, time);
  const until = fromToday(timeZone, 13).slice(0, 10);
  Object.assign(series, { start, end: addMinutes(start, 60), repeat: { ...series.repeat, until } });
  series.repeat!.type = 'weekly';
  const sent = { startAt: `${start}Z`, endAt: `${series.end}Z`, ...body };
  // Both calls use the key of the old series, although the first may already have split it.
  const replies = [await put(account, sent), await put(account, sent)];
  expect(replies.map(({ success }) => success)).toEqual([true, true]);
  const days = platform.world.visits
    .flatMap((visit) =>
      occurrences(visit).map(({ start: at }) => [
        at,
        `${visit.staffStatus}${visit.patientStatus} ${visit.address}`.trim(),
      ]),
    )
    .sort();
  const nth = (place: number) => addMinutes(start, place * week);
  expect(days).toEqual([
    ...[0, 1].map((place) => [nth(place), '20']),
    ...[2, 3].map((place) => [nth(place), statuses]),
  ]);
  // The news starts at place 2, the first visit still to come, and not at the start of the series.
  for (const { text } of platform.world.mailbox.sent) {
    expect(text).toContain(`series of visits from ${shownWall(nth(2))} on`);
  }
});

it('names the visits that are gone once none of a running series is left to come', async () => {
  const { timeZone } = series;
  const start = fromToday(timeZone, -2, '09:00');
  const until = fromToday(timeZone, 3).slice(0, 10);
  Object.assign(series, { start, end: addMinutes(start, 60), repeat: { ...series.repeat, until } });
  // Yesterday becomes the last day, so the two visits up to then stay and nothing is left to come.
  await put('scheduler', { until: `${fromToday(timeZone, -1).slice(0, 10)}T10:00Z` });
  // Without this the loop would pass even if no mail had been sent.
  expect(platform.world.mailbox.sent.length).toBeGreaterThan(0);
  for (const { text } of platform.world.mailbox.sent) {
    expect(text).toMatch(/^Your series of visits .*from .* on has changed/);
    expect(text).not.toContain(shownWall(start));
  }
});
