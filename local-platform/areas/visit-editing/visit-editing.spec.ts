/*
 * Sends real requests to the visit server of a running platform and checks both what it answers
 * and what it leaves in the world. Before each test a new platform starts and its visits are
 * emptied; the tests then plan visits by POST or put them into the world with `addVisit`, and
 * change them by PUT. Refusals are read from `error.message` of the answer's data, while stored
 * visits, socket pushes and the mailbox show the effects. The tests build their bodies from the
 * valid visit `planned` and override just what the case is about.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { Privileges } from '../../../src/app/core/constants/privileges';
import type { AccountName } from '../../platform';
import { callServer } from '../../server/testing';
import { startPlatform, type RunningPlatform } from '../../start';
import { grant } from '../../world/settings';
import { linksIn } from '../../world/mailbox';
import { addVisit, type Visit } from '../visits/visits';

let platform: RunningPlatform;

// The demo visits have to go, since the tests compare the whole list of visits and count on one
// they didn't add being absent.
beforeEach(async () => {
  platform = await startPlatform();
  platform.world.visits = [];
});
afterEach(() => platform.close());

/**
 * Opens a session for the account on each call and returns the parsed body without looking at the
 * HTTP status, so a refusal doesn't throw here: the test has to look for it in the answer.
 */
async function send(account: AccountName, method: string, path: string, body: object) {
  const answer = await callServer(platform, 'visits', `/api/v1/${path}`, {
    method,
    headers: { authorization: platform.openSession(account).token },
    body: JSON.stringify(body),
  });
  return answer.json();
}

/**
 * The Z doesn't make these UTC, as visits keep wall times: below, 09:00Z meets a visit at 8:00 in
 * Chicago, which in true UTC would be 14:00.
 */
const times = (start: string, end: string) => ({ startAt: `${start}Z`, endAt: `${end}Z` });
/**
 * A body that is accepted as it stands. 34 is the nurse, and the year 2099 keeps the visit from
 * having begun.
 */
const planned = {
  ...{ patientId: '61', visitTitle: 'Infusion', visitType: '1', assignedTo: ['34'] },
  ...times('2099-03-04T09:00', '2099-03-04T10:00'),
};
const later = { start: '2099-03-04T09:00' };
const earlier = { start: '2020-03-04T09:00' };
/**
 * Status 4 is completed. It goes with the early start because a visit that hasn't begun can't be
 * completed.
 */
const completed = { ...earlier, staffStatus: 4, patientStatus: 4 };
const daily = { repeat: { type: 'daily', interval: 1, until: '2099-03-10' } } as const;

// The last column is a part of the refusal, or undefined where the visit is stored. The first row
// passes without staff and type because `checkVisit` lets a draft go before it asks for them; the
// title is asked for earlier, so a blank one is refused even in a draft.
it.each<[AccountName, object, string | undefined]>([
  ['scheduler', { visitStatus: '2', assignedTo: [], visitType: '' }, undefined],
  ['scheduler', { assignedTo: [] }, 'needs staff'],
  ['scheduler', { visitStatus: '2', visitTitle: ' ' }, 'needs a title'],
  ['scheduler', { endAt: planned.startAt }, 'must end after'],
  ['scheduler', { repeatType: 'daily', until: '2099-03-03T10:00Z' }, 'before its first day'],
  ['nurse', {}, undefined],
  ['nurse', { assignedTo: ['34', '38'] }, 'only for yourself'],
  ['partner', { assignedTo: ['81'] }, 'may not plan'],
  ['patient', {}, 'may not plan'],
])('answers the %s who creates %o with: %s', async (account, fields, refusal) => {
  // With this privilege the nurse may plan for herself alone: 34 passes, but 34 with 38 is another
  // list than her own id and is refused.
  grant(platform.world, 'nurse', Privileges.allowStaffToScheduleForThemselves);
  const { data } = await send(account, 'POST', 'visits', { ...planned, ...fields });
  // Without a refusal the expected value is undefined, so the row also fails if an unexpected
  // error message comes back.
  expect(data.error?.message).toEqual(refusal && expect.stringContaining(refusal));
  expect(platform.world.visits).toHaveLength(refusal ? 0 : 1);
});

// Columns: who sends, the stored visit, the body, a part of the refusal. The nurse lacks the
// scheduling privilege here, so she is held to the fields of an assignee. The visit with a chair
// has no assignees, which leaves her the operational fields and makes even a title too much. A
// shorter `until` counts as a change because it gives fewer days.
it.each<[AccountName, Partial<Visit>, object, string]>([
  ['nurse', later, { patientId: '62' }, 'only record how'],
  ['nurse', later, { assignedTo: ['38'] }, 'only for yourself'],
  ['nurse', { ...later, staffIds: [], chairId: 611 }, { visitTitle: 'x' }, 'only record how'],
  ['nurse', { ...later, ...daily }, { until: '2099-03-05T10:00Z' }, 'only record how'],
  ['nurse', later, { action: 'delete' }, 'may not change'],
  ['nurse', completed, { totalMileage: '3' }, 'may not change'],
  ['nurse', completed, { action: 'complete' }, 'may not change'],
  ['patient', later, { visitTitle: 'x' }, 'may not change'],
  ['scheduler', later, { staffConfirmation: '4' }, "hasn't begun"],
  ['scheduler', { ...earlier, ...daily }, { staffConfirmation: '4' }, 'one by one'],
  ['scheduler', earlier, { action: 'complete' }, 'Only a completed'],
  ['scheduler', { ...completed, state: 'reviewed' }, { visitTitle: 'x' }, 'reviewed'],
  ['scheduler', { ...completed, state: 'reviewed' }, { action: 'delete' }, 'reviewed'],
])('refuses the %s, of %o, %o', async (account, fields, body, refusal) => {
  const visit = addVisit(platform.world, fields);
  // A copy is needed, since an accepted change is written into the stored object itself and a
  // comparison with `visit` would then hold regardless.
  const before = structuredClone(visit);
  // With `editType` 2 the whole visit or series is meant, not one occurrence.
  const { data } = await send(account, 'PUT', `visits/${visit.key}`, { editType: 2, ...body });
  expect(data.error.message).toContain(refusal);
  expect(platform.world.visits).toEqual([before]);
});

// The other visit is Ann's with patient 62: Wednesdays from 8:00 to 9:00 in Chicago.
it.each<[string, object, Partial<Visit>, boolean]>([
  ['the same instant', {}, {}, true],
  ['touching ends', times('2099-03-04T10:00', '2099-03-04T11:00'), {}, false],
  ['other people', { staffId: '38, 39' }, {}, false],
  ["a patient's other clocks don't count", { patientId: '108' }, {}, true],
  ['the same patient', { staffId: '', patientId: '62' }, {}, true],
  ['a canceled visit', {}, { staffStatus: 5 }, false],
  ['a deleted occurrence', {}, { exceptions: ['2099-03-04'] }, false],
  [
    'a later occurrence of both',
    {
      ...times('2099-03-05T09:00', '2099-03-05T10:00'),
      ...{ repeatType: 'daily', repeatInterval: 13, until: '2099-03-20T10:00Z' },
    },
    {},
    true,
  ],
])('checks for overlaps: %s', async (_, check, other, overlaps) => {
  // The series falls on 25 February and on 4, 11 and 18 March. The check that repeats after 13
  // days falls on 5 and 18 March, so the two meet only at its second occurrence. `other` comes
  // last to override the series.
  const { key } = addVisit(platform.world, {
    ...{ patientId: 62, start: '2099-02-25T08:00', timeZone: 'America/Chicago' },
    repeat: { type: 'weekly', interval: 1, until: '2099-04-01' },
    ...other,
  });
  const body = { ...planned, staffId: '34', ...check };
  const ask = (more = {}) =>
    send('scheduler', 'POST', 'visits/check-availability', { ...body, ...more });
  // An overlap is no refusal: the answer names the visit that is in the way, and a free time gives
  // two empty strings.
  expect(await ask()).toMatchObject({
    status: { message: overlaps ? 'scheduleExist' : '' },
    data: { visit_key: overlaps ? key : '' },
  });
  // A visit named by `visitKey` is left out of the check, or editing it would clash with itself.
  expect((await ask({ visitKey: key })).data.visit_key).toBe('');
});

it('plans a visit once, though the scheduler repeats what got no answer', async () => {
  const answers = [];
  for (const visitTitle of ['Infusion', 'Infusion', 'Lab draw']) {
    answers.push(await send('scheduler', 'POST', 'visits', { ...planned, visitTitle }));
  }
  // The repeat gets the first answer again, key included. Another title at the same time makes it
  // a new visit.
  expect(answers[1]).toEqual(answers[0]);
  expect(platform.world.visits.map(({ title }) => title)).toEqual(['Infusion', 'Lab draw']);
});

it('keeps the time of a start that is repeated', async () => {
  const visit = addVisit(platform.world, { start: '2020-03-04T09:00' });
  for (const minute of ['05', '07']) {
    const path = `${ApiEndpoints.visitUpdateActualTime}/${visit.key}`;
    const body = { editType: 2, actualTimeIn: `2020-03-04T09:${minute}:00Z` };
    expect(await send('nurse', 'PUT', path, body)).toMatchObject({ success: true });
  }
  // The second request succeeds as well but changes nothing: 09:05 stays and 09:07 is dropped.
  expect(visit.timeIn?.at).toBe('2020-03-04T09:05');
});

it('pushes to the assignees, and to the patient as the switches say', async () => {
  const sent = vi.spyOn(platform.sockets, 'send');
  // Returns the ids pushed to since the last call and empties the record, so each expectation
  // covers one step.
  const told = () => sent.mock.calls.splice(0).map(([person]) => person.id);
  const switches = { requestPatientConfirmation: 1, sendPatientNotification: 0 };
  const draft = { ...planned, ...switches, visitStatus: '2' };
  const { visitKey } = (await send('scheduler', 'POST', 'visits', draft)).data;
  const put = (account: AccountName, body: object) =>
    send(account, 'PUT', `visits/${visitKey}`, { editType: 2, ...body });
  expect(told()).toEqual([]);

  await put('scheduler', { visitStatus: '1' });
  // Must come before `told()`, which removes the calls that are read here.
  expect(JSON.stringify(sent.mock.calls[0][2])).toContain(visitKey);
  expect(told()).toEqual([34]);
  // The patient is told only now, after the nurse has confirmed; the scheduling itself reached the
  // nurse alone.
  await put('nurse', { action: 'confirm' });
  expect(told()).toContain(61);
  await put('scheduler', { visitTitle: 'Quietly renamed' });
  expect(told()).toEqual([]);
  await put('scheduler', { endAt: '2099-03-04T11:00Z' });
  expect(told()).toEqual([34]);
  await put('scheduler', { visitAddress: 'Elm Street' });
  expect(told()).toEqual([34]);
  // Both the new assignee and the one who lost the visit are told.
  await put('scheduler', { assignedTo: ['38'] });
  expect(told()).toEqual([38, 34]);
});

const confirmed = { ...later, staffStatus: 2, patientStatus: 1 };
const declined = { ...later, staffStatus: 3, staffReason: 'Leave', patientStatus: 1 };
// The pair is the staff status and the patient status afterwards; 1 and 0 mean that the question
// is open again. Another nurse reopens only the staff's side, a new title neither, and a status
// sent along with the new time stands. A visit that has already begun asks nobody again.
it.each<[string, Partial<Visit>, object, [number, number]]>([
  ['another time', confirmed, { startAt: '2099-03-04T08:00Z' }, [1, 0]],
  ['another zone', confirmed, { locationTimezone: 'America/Chicago' }, [1, 0]],
  ['a time after a decline', declined, times('2099-03-05T09:00', '2099-03-05T10:00'), [1, 0]],
  ['another nurse', confirmed, { assignedTo: ['38'] }, [1, 1]],
  ['a new title', confirmed, { visitTitle: 'Line care' }, [2, 1]],
  [
    'a time, confirmed along with it',
    { ...confirmed, staffStatus: 1 },
    { startAt: '2099-03-04T08:00Z', staffConfirmation: '2' },
    [2, 0],
  ],
  [
    'the times of a visit that was',
    { ...confirmed, ...earlier },
    { startAt: '2020-03-04T08:00Z' },
    [2, 1],
  ],
])('asks again after %s', async (_, fields, body, statuses) => {
  const visit = addVisit(platform.world, fields);
  await send('scheduler', 'PUT', `visits/${visit.key}`, { editType: 2, ...body });
  expect([visit.staffStatus, visit.patientStatus]).toEqual(statuses);
});

it('mails the link to the nurse and to a patient without an account, from its scheduling on', async () => {
  const { world } = platform;
  // Reduces each mail to what its text says between "M " and the next full stop, and whether its
  // first link leads to the visit view.
  const news = (id: number) =>
    world.mailbox
      .of(world.person(id))
      .map((mail) => [/M (.*?)\./.exec(mail.text)?.[1], linksIn(mail)[0].includes('visit-view')]);
  const hers = { ...planned, patientId: '131', sendPatientNotification: true };
  const { data } = await send('scheduler', 'POST', 'visits', { ...hers, visitStatus: '2' });
  expect(world.mailbox.sent).toEqual([]);

  const path = `visits/${data.visitKey}`;
  await send('scheduler', 'PUT', path, { ...hers, visitStatus: '1' });
  // Only the times differ from the request before, so this mail comes from the move.
  await send('scheduler', 'PUT', path, {
    ...hers,
    ...times('2099-03-05T09:00', '2099-03-05T10:00'),
  });
  await send('scheduler', 'PUT', path, { action: 'delete' });
  const expected = [
    ['is scheduled', true],
    ['has changed', true],
    ['is deleted', false],
  ];
  // The nurse and the patient get the same three mails in the same order; 35 has no part in the
  // visit and gets none.
  expect([news(131), news(34), news(35)]).toEqual([expected, expected, []]);
});

it('plans no visit for a patient of another site', async () => {
  const { world } = platform;
  // Without a site the patient is out of the scheduler's reach. The stored visit belongs to
  // someone else, so the PUT is a change of patient and has to be checked too.
  world.person(62).siteIds = [];
  const { key } = addVisit(world, later);
  for (const [method, path] of [
    ['POST', 'visits'],
    ['PUT', `visits/${key}`],
  ]) {
    const { data } = await send('scheduler', method, path, { ...planned, patientId: '62' });
    expect(data.error.message).toBe('The patient was not found.');
  }
});
