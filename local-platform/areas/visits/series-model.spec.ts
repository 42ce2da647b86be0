// Takes the rules of the app, which import Angular.
import '@angular/compiler';
import { stripZones } from '../../../src/app/schedule-center/rules/visit-time';
import { visitAssignToStaff } from '../../../src/app/visit-editing/visit/rules/form-changes';
import { recordToForm } from '../../../src/app/visit-editing/visit/rules/record-to-form';
import {
  type SavePlan,
  planSave,
  shortenedSeries,
} from '../../../src/app/visit-editing/visit/rules/save-plan';
import {
  revisedStartDateChange,
  ruleChange,
  scheduleCadenceChange,
} from '../../../src/app/visit-editing/visit/rules/schedule-changes';
import { onRevisedChange } from '../../../src/app/visit-editing/visit/rules/series';
import { allSettings } from '../../../src/app/visit-editing/visit/rules/testing';
import { addDays, spanOn } from '../../../src/app/visit-editing/timing/span';
import type {
  VisitContext,
  VisitForm,
} from '../../../src/app/visit-editing/visit/rules/visit-form';
import type { RepeatRule } from '../../../src/app/schedule-center';
import { callServer } from '../../server/testing';
import { startPlatform, type RunningPlatform } from '../../start';
import { changeVisit } from './changes';
import { dateOf, occurrences, type Repeat } from './series';
import { visitRecord } from './visit-record';
import { addVisit, type Visit } from './visits';

// What a scheduler means, against what the servers hold after the app's own requests. Today is
// Thursday, 15 January 2099: the servers take it all for the future.

const now = Date.parse('2099-01-15T17:00:00Z');
/**
 * Ids of people in the platform's world. A visit added without assignees comes out as Ann's in the
 * expected days below, so the tests name her only in what they expect.
 */
const [ann, priya, daniel] = [34, 38, 39];

/**
 * Started anew for each test and emptied of its visits, so that a search by day can only find what
 * the test itself has added.
 */
let platform: RunningPlatform;
beforeEach(async () => {
  platform = await startPlatform();
  platform.world.visits = [];
});
afterEach(() => platform.close());

/**
 * The tables write days without their year: "01-07" becomes "2099-01-07". The year has to be that
 * of `now`, or the servers and the rules would disagree on what is past.
 */
const on = (day: string) => `2099-${day}`;

/** The visit that the calendar has on a day. */
function visitOn(day: string): Visit {
  // Looks through the occurrences rather than the stored start, so a day in the middle of a series
  // finds the record of that series, and a visit that was split off is found under its own day. On
  // a day without a visit this gives undefined despite the `!`, and the test fails where the
  // record is built.
  const { visits } = platform.world;
  const has = (visit: Visit) => occurrences(visit).some(({ start }) => dateOf(start) === on(day));
  return visits.find(has)!;
}

/**
 * Builds what the app has in hand once a visit is opened: the server's record, stripped first
 * because the form is made from it, and the occurrence that was clicked. Edit type 1 stands for
 * that one visit, 2 for the series. The clicked time is fixed at 09:00 to 10:00, so a series has
 * to start at 09:00 to be opened here.
 */
function open(day: string, editType: number): Required<VisitContext> {
  const { world } = platform;
  const record = visitRecord(world, visitOn(day), platform.account('scheduler'));
  stripZones(record);
  const opened = { startDate: `${on(day)}T09:00`, endDate: `${on(day)}T10:00` };
  const form = recordToForm(record, opened, editType);
  return { settings: allSettings, now, stored: { record, form, editType, opened } };
}

/**
 * The path picks the server: "visits" and "visits/<key>" go to the visits server with "/api/v1/"
 * in front, while a path such as "/coreservice/api/…" starts with a slash and goes to core as it
 * stands.
 */
async function send(method: string, path: string, body: object) {
  const server = path.startsWith('visits') ? 'visits' : 'core';
  const answer = await callServer(
    platform,
    server,
    path === 'visits' || server === 'visits' ? `/api/v1/${path}` : path,
    {
      method,
      headers: { 'authentication-token': platform.openSession('scheduler').token },
      body: JSON.stringify(body),
    },
  );
  return answer.json();
}

/**
 * Deeds are functions because the table of cases is made before `beforeEach` has started a
 * platform. Nothing may touch `platform` until the deed is called within the test.
 */
type Deed = () => Promise<unknown>;

/**
 * The order is needed: the new series is created first, because the link at the end takes its id
 * from the answer. The old one is then shortened under its own key.
 */
async function split({ stored }: Required<VisitContext>, plan: SavePlan): Promise<void> {
  // Narrows the plan to the kind that has both series, and fails the test at once when the rules
  // chose another way to save.
  if (plan.kind !== 'split') throw new Error('The series is not split.');
  const { data } = await send('POST', 'visits', plan.newSeries);
  await send('PUT', `visits/${stored.record.visitKey}`, plan.oldSeries);
  const link = { newSeriesId: data.visitId, oldSeriesId: stored.record.id };
  await send('PUT', '/coreservice/api/visits/mapping/old-to-new-series', link);
}

/** "New series starts", "Assigned to", "Update". */
const handOver =
  (opened: string, from: string, id: number): Deed =>
  () => {
    // Opened when the deed runs, not when it is made. In the row that is handed over twice, the
    // second deed opens 02-03 and so gets the series that the first one made for Priya.
    const context = open(opened, 2);
    const assigned = visitAssignToStaff(
      context.stored.form,
      [{ id: String(id), name: '' }],
      context,
    );
    // The app's own reaction to the new assignee decides the branch below. With `revised` set, the
    // first day is picked in the form; without it, the day goes to `planSave` as `from`. The day
    // need not be one of the series: from Monday 02-02 on, a Wednesday series leaves Ann 01-28 and
    // gives Priya 02-04 first.
    const proposed = onRevisedChange(assigned, context);
    // Of a series that hasn't begun, the user says from which day on.
    const plan = proposed.revised
      ? planSave(revisedStartDateChange(proposed, on(from), context), context, { isDraft: false })
      : planSave(proposed, context, { isDraft: false, from: on(from) });
    return split(context, plan);
  };

/**
 * Unlike a deed, a step sends nothing: it takes the form and gives back the changed one.
 */
type Step = (form: VisitForm, context: VisitContext) => VisitForm;

/** "New series starts", and which answer is given where the series lacks the day. */
const start =
  (day: string, answer: 'keeps its days' | 'moves there'): Step =>
  (form, context) =>
    revisedStartDateChange(form, on(day), context, answer === 'moves there');
/**
 * Merges the change over the rule that the form has by then, so it matters what was picked before.
 * Each 10th, kept from 02-20 on, goes on at 03-10; an interval of 2 picked after that gives 03-10
 * and 05-10 and leaves out 04-10.
 */
const rule =
  (change: Partial<RepeatRule>): Step =>
  (form, context) =>
    ruleChange(form, { ...form.repeat, ...change }, context);
/**
 * In its row the Wednesdays end with 01-28, and the days from the picked 02-02 up to the last day,
 * 02-04, follow.
 */
const everyDay: Step = (form, context) => scheduleCadenceChange(form, 'daily', context);

/** "Change the dates or times of the visits to come", and what is picked then, one after the other. */
const replan =
  (opened: string, ...steps: Step[]): Deed =>
  () => {
    const context = open(opened, 2);
    // After each step the form passes through `onRevisedChange`, so the next one starts from a
    // form whose dependent fields are up to date. The switch for new times comes first, as the
    // picks that follow are made under it.
    const form = [(each: VisitForm) => ({ ...each, showRevisedTimeUpdate: true }), ...steps].reduce(
      (each, step) => onRevisedChange(step(each, context), context),
      context.stored.form,
    );
    return split(context, planSave(form, context, { isDraft: false }));
  };

const move =
  (from: string, to: string): Deed =>
  () => {
    // Edit type 1, so only the opened occurrence is moved and the rest of the series keeps its
    // days. `spanOn` puts the form's times on the new day.
    const context = open(from, 1);
    const { form, record } = context.stored;
    const moved = { ...form, ...spanOn(on(to), form) };
    const plan = planSave(moved, context, { isDraft: false });
    return send('PUT', `visits/${record.visitKey}`, 'info' in plan ? plan.info : {});
  };

const cut =
  (opened: string, from: string): Deed =>
  () => {
    // `from` is the first day to go, while `shortenedSeries` is given the last one to stay: a cut
    // from 01-19 passes 2099-01-18. A visit moved to 01-17 before that survives, and one moved
    // from 01-19 to 01-28 goes with a cut from 01-26.
    const { stored, settings } = open(opened, 2);
    const body = shortenedSeries(stored, addDays(on(from), -1), settings);
    return send('PUT', `visits/${stored.record.visitKey}`, body);
  };

const accept =
  (day: string, id: number, editType: number): Deed =>
  async () => {
    // This wall time names the occurrence that is accepted, and is sent for edit type 1 only. With
    // 2 the answer counts for the whole record that has the day. The change is made directly in
    // the name of the given person, since `send` speaks for the scheduler.
    const start = `${on(day)}T09:00Z`;
    const info = { action: 'confirm', editType, ...(editType === 1 && { startAt: start }) };
    changeVisit(platform, platform.world.person(id), visitOn(day), info);
  };

/**
 * `as const` keeps the type as the literal that `Repeat` asks for. A row that needs another
 * interval spreads this and sets its own behind it.
 */
const weekly = (...days: string[]) => ({ type: 'weekly', interval: 1, days }) as const;

// A row holds its name, the series (first day, rule, last day), the deeds in order, and the days
// each nurse should have afterwards. 2099-01-05 is a Monday. The rhythm has to outlive a handover:
// every second week from 01-05 has visits in the weeks of 01-19 and 02-02, so a handover from
// 01-27, in the week between, starts at 02-02 and not at 01-28.
it.each<[string, [string, Omit<Repeat, 'until'>, string], Deed[], Record<string, string>]>([
  [
    'every Wednesday, handed over from a Monday on',
    ['01-07', weekly('WE'), '02-18'],
    [handOver('01-21', '02-02', priya)],
    { [ann]: '01-07 01-14 01-21 01-28', [priya]: '02-04 02-11 02-18' },
  ],
  [
    'two days a week, handed over twice',
    ['01-06', weekly('TU', 'TH'), '02-05'],
    [handOver('01-20', '01-21', priya), handOver('02-03', '02-03', daniel)],
    {
      [ann]: '01-06 01-08 01-13 01-15 01-20',
      [priya]: '01-22 01-27 01-29',
      [daniel]: '02-03 02-05',
    },
  ],
  [
    'every second week, handed over in a week without visits',
    ['01-05', { ...weekly('MO', 'WE'), interval: 2 }, '02-18'],
    [handOver('01-19', '01-27', priya)],
    { [ann]: '01-05 01-07 01-19 01-21', [priya]: '02-02 02-04 02-16 02-18' },
  ],
  [
    'each 10th of a month',
    ['01-10', { type: 'monthly', interval: 1, monthType: 'dayOfMonth' }, '04-30'],
    [handOver('02-10', '03-01', priya)],
    { [ann]: '01-10 02-10', [priya]: '03-10 04-10' },
  ],
  [
    'daily, handed over from its last day on',
    ['01-14', { type: 'daily', interval: 1 }, '01-18'],
    [handOver('01-17', '01-18', priya)],
    { [ann]: '01-14 01-15 01-16 01-17', [priya]: '01-18' },
  ],
  [
    'every Wednesday, from a picked Monday on every day',
    ['01-07', weekly('WE'), '02-04'],
    [replan('01-28', start('02-02', 'keeps its days'), everyDay)],
    { [ann]: '01-07 01-14 01-21 01-28 02-02 02-03 02-04' },
  ],
  [
    'every Wednesday, from a picked Friday on each Friday, too',
    ['01-07', weekly('WE'), '02-06'],
    [replan('01-28', start('01-23', 'keeps its days'), rule({ weekdays: ['WE', 'FR'] }))],
    { [ann]: '01-07 01-14 01-21 01-23 01-28 01-30 02-04 02-06' },
  ],
  [
    'two days a week, of which one moves',
    ['01-06', weekly('TU', 'TH'), '02-06'],
    [replan('01-27', start('01-26', 'moves there'))],
    { [ann]: '01-06 01-08 01-13 01-15 01-20 01-22 01-26 01-29 02-02 02-05' },
  ],
  [
    'two days a week, of which one is dropped',
    ['01-06', weekly('TU', 'TH'), '02-06'],
    [replan('01-27', start('01-29', 'keeps its days'), rule({ weekdays: ['TH'] }))],
    { [ann]: '01-06 01-08 01-13 01-15 01-20 01-22 01-27 01-29 02-05' },
  ],
  [
    'every second week, shifted by one',
    ['01-05', { ...weekly('MO', 'WE'), interval: 2 }, '02-18'],
    [replan('02-02', start('01-26', 'moves there'))],
    { [ann]: '01-05 01-07 01-19 01-21 01-26 01-28 02-09 02-11' },
  ],
  [
    'every Wednesday, that becomes every Thursday',
    ['01-07', weekly('WE'), '02-06'],
    [accept('01-21', ann, 1), replan('01-28', start('01-22', 'moves there'))],
    { [ann]: '01-07 01-14 01-22 01-29 02-05' },
  ],
  [
    'each 10th, that becomes each 20th and then every second one',
    ['01-10', { type: 'monthly', interval: 1, monthType: 'dayOfMonth' }, '06-30'],
    [replan('02-10', start('02-20', 'moves there'), rule({ interval: 2 }))],
    { [ann]: '01-10 02-20 04-20 06-20' },
  ],
  [
    'each 10th, kept, and then every second one',
    ['01-10', { type: 'monthly', interval: 1, monthType: 'dayOfMonth' }, '06-30'],
    [replan('02-10', start('02-20', 'keeps its days'), rule({ interval: 2 }))],
    { [ann]: '01-10 02-10 03-10 05-10' },
  ],
  [
    'a Monday moved to the Friday, from before which on another nurse accepts all',
    ['01-05', weekly('MO'), '02-02'],
    [move('01-19', '01-23'), handOver('01-26', '01-22', priya), accept('01-26', priya, 2)],
    { [ann]: '01-05 01-12', [priya]: '01-23 01-26 02-02' },
  ],
  [
    'a visit brought forward, before the day from which on all are deleted',
    ['01-05', weekly('MO'), '02-02'],
    [move('01-26', '01-17'), cut('01-19', '01-19')],
    { [ann]: '01-05 01-12 01-17' },
  ],
  [
    'one moved beyond that day',
    ['01-05', weekly('MO'), '02-02'],
    [move('01-19', '01-28'), cut('01-26', '01-26')],
    { [ann]: '01-05 01-12' },
  ],
])('%s', async (_, [first, rule, last], deeds, meant) => {
  const start = `${on(first)}T09:00`;
  addVisit(platform.world, {
    ...{ start, repeat: { ...rule, until: on(last) } },
    ...{ therapyTypeId: 651, therapyId: 662 },
  });
  // One after the other, because a deed opens the visits as the one before has left them.
  for (const deed of deeds) await deed();
  // Gathers the days of a person over their records, so the comparison is about the calendar and
  // not about how it is cut into series. Texts such as "01-07" sort by date within one year, and a
  // day held by two records would show up twice and fail.
  const days = (id: number) =>
    platform.world.visits
      .filter(({ staffIds }) => staffIds.includes(id))
      .flatMap((visit) => occurrences(visit).map((one) => one.start.slice(5, 10)))
      .sort()
      .join(' ');
  // Whoever has no visits drops out, so a row names only the nurses who should hold some.
  const held = [ann, priya, daniel].map((id) => [id, days(id)]).filter(([, found]) => found);
  expect(Object.fromEntries(held)).toEqual(meant);
});

it("a substitute's answer stays when the series goes to a third nurse", async () => {
  const repeat = { ...weekly('MO'), until: on('02-02') };
  addVisit(platform.world, { start: `${on('01-05')}T09:00`, repeat, staffStatus: 2 });
  // Only the visit of 01-26 goes to Priya, which takes it out of Ann's series, already accepted
  // with status 2.
  const context = open('01-26', 1);
  const form = visitAssignToStaff(context.stored.form, [{ id: String(priya), name: '' }], context);
  const plan = planSave(form, context, { isDraft: false });
  await send('PUT', `visits/${context.stored.record.visitKey}`, 'info' in plan ? plan.info : {});
  // Edit type 2 is enough here: by now 01-26 is a record of its own, so the answer doesn't reach
  // the series.
  await accept('01-26', priya, 2)();
  // Opened on 02-02, a day the series still has. The handover from 01-19 spans 01-26, which must
  // keep both its nurse and her answer.
  await handOver('02-02', '01-19', daniel)();
  expect(visitOn('01-26')).toMatchObject({ staffIds: [priya], staffStatus: 2 });
  // Ann's status 2 must not pass to Daniel with the series: he starts at 1.
  expect(visitOn('02-02')).toMatchObject({ staffIds: [daniel], staffStatus: 1 });
});
