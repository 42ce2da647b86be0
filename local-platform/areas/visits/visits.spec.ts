/*
 * Checks the visit area on two levels: the pure rules by which a series repeats, then the servers,
 * called as different demo accounts. Each server test gets a fresh platform with an emptied visit
 * list, puts its visits straight into the world with `addVisit`, and compares answers or the state
 * of the world. These records are live, so a test can change one between two steps. The visit
 * clock is reset after each of them.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import type { AccountName } from '../../platform';
import { callServer } from '../../server/testing';
import { startPlatform, type RunningPlatform } from '../../start';
import { stopVisitClock } from '../../world/clock';
import { addMessage, markRead, unreadMessages } from '../messaging/messages';
import { findRoom, memberOf } from '../messaging/rooms';
import { dateOf, fromToday, occurrences, type Repeat } from './series';
import { addVisit } from './visits';

// `until` is inclusive and weeks begin on Sunday: from Wednesday 3 March, every second week skips
// 7 March and goes on with the 14th and 17th. The first row crosses the night on which New York
// has no 02:30, and still expects that wall time. A monthly series from the 31st leaves out
// February and April instead of moving to their last day. By `dayOfWeek`, 12 October is a second
// Tuesday, so 9 November follows, and 14 December falls after the end.
it.each<[string, Omit<Repeat, 'until'>, string, string[]]>([
  ['2027-03-13T02:30', { type: 'daily', interval: 1 }, '2027-03-15', ['03-13', '03-14', '03-15']],
  [
    '2027-03-03T09:00',
    { type: 'weekly', interval: 2, days: ['SU', 'WE'] },
    '2027-03-17',
    ['03-03', '03-14', '03-17'],
  ],
  ['2027-01-31T09:00', { type: 'monthly', interval: 1 }, '2027-04-30', ['01-31', '03-31']],
  [
    '2027-10-12T09:00',
    { type: 'monthly', interval: 1, monthType: 'dayOfWeek' },
    '2027-12-13',
    ['10-12', '11-09'],
  ],
])('a series from %s with %o keeps its wall time', (start, rule, until, days) => {
  const series = { start, end: start, timeZone: 'America/New_York', exceptions: [] };
  const starts = occurrences({ ...series, repeat: { ...rule, until } }).map((one) => one.start);
  expect(starts).toEqual(days.map((day) => `2027-${day}${start.slice(10)}`));
});

describe('the visit server', () => {
  let platform: RunningPlatform;

  beforeEach(async () => {
    platform = await startPlatform();
    // Seeded visits would show up in the lists, and some tests reach into `world.visits` by
    // position.
    platform.world.visits = [];
  });

  afterEach(() => {
    // A time set by one test must not reach the next, even when that test fails halfway.
    stopVisitClock();
    return platform.close();
  });

  async function call<Data>(account: AccountName, path: string, body?: object) {
    const answer = await callServer(platform, 'visits', `/api/v1/visits${path}`, {
      method: body ? 'PUT' : 'GET',
      headers: {
        authorization: platform.openSession(account).token,
        'content-type': 'application/json',
      },
      body: body && JSON.stringify(body),
    });
    return (await answer.json()) as { success?: boolean; data: Data };
  }

  it.each<[AccountName, string, string[]]>([
    ['patient', '', ['Night']],
    ['caregiver', '', ['George']],
    ['nurse', '', ['Night', 'Draft']],
    ['scheduler', '', ['Night', 'Draft', 'George']],
    ['scheduler', '&status=2', ['Draft']],
    ['scheduler', '&siteId=9&staffId=40,%2038&title=geo', ['George']],
  ])('lists for the %s with "%s" what overlaps the day', async (account, filter, titles) => {
    const { world } = platform;
    // The edges of the day decide here. Each visit lasts the default hour: 'Before' ends at
    // midnight, just as the day begins, and is left out, while 'Night' runs until 00:30 and
    // counts. 'After' starts at 23:00 in Chicago, which is 05:00Z, one second past the range.
    addVisit(world, { title: 'Before', start: '2027-03-09T23:00' });
    addVisit(world, { title: 'Night', start: '2027-03-09T23:30' });
    addVisit(world, { title: 'Draft', start: '2027-03-10T09:00', state: 'draft' });
    addVisit(world, { title: 'George', start: '2027-03-10T10:00', patientId: 62, staffIds: [38] });
    addVisit(world, { title: 'After', start: '2027-03-10T23:00', timeZone: 'America/Chicago' });
    const day = 'startDate=2027-03-10T05:00:00Z&endDate=2027-03-11T04:59:59Z';
    const list = await call<{ title: string }[]>(account, `?calendarType=allVisit&${day}${filter}`);
    expect(list.data.map(({ title }) => title)).toEqual(titles);
  });

  it('opens a chat about a visit only where somebody of the clinic reads it', async () => {
    const { world } = platform;
    const { key } = addVisit(world, { staffIds: [], createdBy: platform.account('patient').id });
    const answers: unknown[] = [];
    // One after another, since the patient asks twice and is refused until the scheduler has asked
    // in between.
    for (const account of ['patient', 'scheduler', 'patient'] as const) {
      answers.push((await call(account, `/${key}/chat`)).success);
    }
    expect(answers).toEqual([false, true, true]);
  });

  it('leaves whoever has opened the chat of a visit in it once a nurse has the visit', async () => {
    const { world } = platform;
    const visit = addVisit(world, { staffIds: [] });
    await call('scheduler', `/${visit.key}/chat`);
    // The scheduler, who is the creator by default, has to stay a member without being an
    // assignee.
    visit.staffIds = [platform.account('nurse').id];
    const room = findRoom(world, visit.chatRoomId)!;
    expect(memberOf(world, room, visit.createdBy)).toBeDefined();
  });

  it("lets a nurse add something after her last visit until the next nurse's first one", async () => {
    const { world } = platform;
    const day = (days: number) => dateOf(fromToday(world.tenant.timeZone, days));
    const repeat = { type: 'weekly', interval: 1, until: day(-1) } as const;
    const visit = addVisit(world, { start: `${day(-7)}T09:00`, repeat });
    // By default it starts tomorrow with the same patient. `latestHalf` follows a successor only
    // if it starts later and keeps the patient.
    visit.continuedById = addVisit(world, { staffIds: [38] }).id;
    const nurse = platform.account('nurse').id;

    // Three days ago the only occurrence was over, but the last day of the series, yesterday, was
    // not. The nurse is then still in the room beside her successor; back in the present she is
    // out, though no record was edited.
    stopVisitClock(Date.now() - 3 * 86_400_000);
    await call('nurse', `/${visit.key}/chat`);
    const room = findRoom(world, visit.chatRoomId)!;
    const areIn = () => [visit.patientId, nurse, 38].map((id) => !!memberOf(world, room, id));
    expect(areIn()).toEqual([true, true, true]);
    stopVisitClock();
    expect(areIn()).toEqual([true, false, true]);

    // Once she has the series again, what the other one has read isn't new to her.
    addMessage(world, room, { fromId: visit.patientId, text: 'The pump beeps' });
    markRead(room, memberOf(world, room, 38)!);
    world.visits[1].staffIds = [nurse];
    expect(unreadMessages(room, memberOf(world, room, nurse)!)).toEqual([]);
  });

  // Each body is laid over a confirmation of 11 March. An `action` of undefined is dropped by
  // `JSON.stringify`, so the last call arrives as an edit without an action.
  it.each<[string, AccountName, object]>([
    ['a scheduler who confirms for others', 'scheduler', {}],
    ["another patient's caregiver", 'caregiver', {}],
    ['a day without an occurrence', 'nurse', { startAt: '2027-03-20T09:00Z' }],
    ['a decline without a reason', 'patient', { action: 'decline', staffReasonForCancel: 'No' }],
    ["a patient's edit", 'patient', { action: undefined, visitTitle: 'Mine' }],
  ])('refuses %s and leaves the series whole', async (_, account, body) => {
    const repeat = { type: 'daily', interval: 1, until: '2027-03-12' } as const;
    const { key } = addVisit(platform.world, { start: '2027-03-10T09:00', repeat });
    // A copy, since detaching an occurrence would change the live records: a new exception in the
    // series and one more visit.
    const before = structuredClone(platform.world.visits);
    const single = { action: 'confirm', editType: 1, startAt: '2027-03-11T09:00Z' };
    expect((await call(account, `/${key}`, { ...single, ...body })).success).toBeFalsy();
    expect(platform.world.visits).toEqual(before);
  });

  it("follows a new number of its patient's record, unless another was typed for it", async () => {
    const { world } = platform;
    const weekly = { type: 'weekly', interval: 1 } as const;
    // The first series is over, the second runs until 2099 and the third visit has a number of its
    // own, so only the second may change.
    addVisit(world, { start: '2020-03-10T09:00', repeat: { ...weekly, until: '2020-04-10' } });
    addVisit(world, { start: '2020-03-10T09:00', repeat: { ...weekly, until: '2099-04-10' } });
    addVisit(world, { start: '2099-03-11T09:00', phoneNumber: '2125550199' });
    const [old] = world.visits.map(({ phoneNumber }) => phoneNumber);
    const path = `/clinic/vorabel/v4/${ApiEndpoints.saveVirtualUser}`;
    const { firstName: firstname, lastName: lastname, username: email } = world.person(61);
    const record = { firstname, lastname, email, virtualPatientId: 61, userType: 'patient' };
    const reply = await callServer(platform, 'api', path, {
      method: 'POST',
      headers: { 'authentication-token': platform.openSession('scheduler').token },
      body: JSON.stringify({
        ...{ ...record, source: 'addUser', siteIds: '7' },
        ...{ dob: '03/07/1950', countryCode: '+1', cell: '2125550177' },
      }),
    });
    expect(await reply.json()).toMatchObject({ status: 1 });
    const numbers = world.visits.map(({ phoneNumber }) => phoneNumber);
    expect(numbers).toEqual([old, '2125550177', '2125550199']);
  });
});
