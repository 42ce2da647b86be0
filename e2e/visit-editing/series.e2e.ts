/*
 * Takes a weekly series of visits, and one of working hours, through a chain of changes made in
 * the app, and compares what is stored with a `SeriesModel` along the way. A change is made on the
 * page and also told to the model through `from`, `on` or `end`. `linesOf` unfolds the stored
 * records into sorted lines, one for each occurrence, in the form that `lines()` gives, so it
 * doesn't matter into how many records a series was cut. The steps of a test share one world and
 * one model, so each builds on those before it.
 */
import type { Page } from '@playwright/test';
import { addAvailability } from '../../local-platform/areas/availability/blocks';
import { shownWall } from '../../local-platform/areas/visit-editing/history';
import {
  type Series,
  dateOf,
  fromToday,
  minutesOf,
  occurrences,
  timeOf,
} from '../../local-platform/areas/visits/series';
import type { AccountName } from '../../local-platform/platform';
import type { RunningPlatform } from '../../local-platform/start';
import { statusWords } from '../../src/app/core/constants/visit-schedule-constants';
import { answerAlert, closeMessage } from '../support/alerts';
import { button } from '../support/controls';
import { pickValue } from '../support/date-picker';
import { setDeviceTime } from '../support/device-time';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import { type Plan, SeriesModel, daysLater, lineOf } from './series-model';
import { field, fillNewVisit, openCalendar, pickStaff } from './visit-page';

// Each deed goes through the app, and the servers must then hold what the model says.

const [ann, priya] = [34, 38];
/**
 * Goes to the device as well as to `fromToday`, so that the app and the test agree on which day is
 * tomorrow.
 */
const timeZone = 'America/New_York';
/** Read once: a test that runs over midnight would mean other days than it began with. */
const tomorrow = dateOf(fromToday(timeZone, 1));
/** Weekly from two weeks ago on, and never today. */
const day = (weeks: number) => daysLater(tomorrow, weeks * 7);

/**
 * `planOf` supplies what visits and availability store differently, while date, time and length
 * come from the occurrence. The result is a list and not a set: a day held by two records shows up
 * twice and fails the comparison.
 */
function linesOf<Kind extends Series>(
  all: Kind[],
  planOf: (one: Kind) => Pick<Plan, 'staffIds' | 'status' | 'address'>,
): string[] {
  return all
    .flatMap((one) =>
      occurrences(one).map((span) =>
        lineOf(dateOf(span.start), {
          ...{ time: timeOf(span.start), minutes: minutesOf(span) },
          ...planOf(one),
        }),
      ),
    )
    .sort();
}

/**
 * Both answers go into one status, staff first, so 'Confirmed/Not Confirmed' means that the
 * patient's answer is still open.
 */
const visitsOf = ({ world }: RunningPlatform) =>
  linesOf(world.visits, ({ staffIds, address, staffStatus, patientStatus }) => ({
    ...{ staffIds, address },
    status: `${statusWords.staff[staffStatus]}/${statusWords.patient[patientStatus]}`,
  }));

/** Opens the details of what the calendar has on a day. */
async function tap(page: Page, date: string): Promise<void> {
  const shown = page.locator('.calendar-steps h2');
  // `innerText` doesn't wait for the month to appear, so the heading must have its year before it
  // is read below.
  await expect(shown).toHaveText(/\d/);
  // Numbers the months without a break, so the turn of a year is one step: December 2026 is 24323,
  // January 2027 is 24324. Both dates are read as UTC, or a first of the month could slip into the
  // month before.
  const monthOf = (time: number) => {
    const at = new Date(time);
    return at.getUTCFullYear() * 12 + at.getUTCMonth();
  };
  const ahead = monthOf(Date.parse(date)) - monthOf(Date.parse(`1 ${await shown.innerText()} UTC`));
  for (let step = 0; step < Math.abs(ahead); step++) {
    await button(page, ahead > 0 ? 'Next' : 'Previous').click();
  }
  await page.locator(`.calendar-entry[data-entry*="${date}T"]`).first().click();
}

/** What is no longer like its series has a record of its own, and no scope. */
async function edit(page: Page, date: string, scope?: 'this visit' | 'the series') {
  await tap(page, date);
  await button(page, 'Edit').click();
  if (scope) await button(page, `Edit ${scope}`).click();
  // The stored visit must be in the form, and the menu of scopes gone, before a caller changes a
  // field.
  await expect(page.getByLabel('Visit title')).toHaveValue('Infusion');
  await expect(page.locator('ion-popover')).toHaveCount(0);
}

async function update(page: Page): Promise<void> {
  await button(page, 'Update').click();
  await closeMessage(page, 'The visit is updated.');
}

async function answer(page: Page, date: string, action: string, scope: string): Promise<void> {
  await tap(page, date);
  await button(page, 'View').click();
  await button(page, action).click();
  // Declining wants a reason before the scope; accepting goes to the scope at once.
  if (action.startsWith('Decline')) {
    await page.getByLabel('Reason').fill('On leave');
    await page.locator('#btn-save').click();
  }
  await answerAlert(page, scope);
  await expect(page).toHaveURL('/schedule-center/visits');
}

const pick = (page: Page, label: string, value: string) => pickValue(field(page, label), value);

/**
 * `run` does the deed in the app as the account `by`, and `means` tells the model what should
 * follow, including a status that falls back.
 */
interface Deed {
  by: AccountName;
  run(page: Page): Promise<void>;
  means(series: SeriesModel): void;
}

/**
 * A new time, place or nurse voids the answers already given, so the deeds that change these set
 * this status again.
 */
const asked = 'Not Confirmed/Not Confirmed';
const address = '5 Chandler Court, c/o Santos, second floor, Larkfield, NY 10004';
const infusion = { time: '10:00', minutes: 90, staffIds: [ann], status: asked, address };

/**
 * Each deed finds the series as those above left it. Moving or dropping one changes what the later
 * ones open and what they mean.
 */
const deeds: Record<string, Deed> = {
  'its nurse accepts all': {
    by: 'nurse',
    run: (page) => answer(page, day(0), 'Accept visit', 'All'),
    means: (series) => series.from(day(0), { status: 'Confirmed/Not Confirmed' }),
  },
  'one moves to the next day': {
    by: 'scheduler',
    run: async (page) => {
      await edit(page, day(1), 'this visit');
      await pick(page, 'Start date', daysLater(day(1), 1));
      await pick(page, 'Start time', '14:00');
      await update(page);
    },
    // Filed under `day(1)`, the day that the rule yields, with `date` for where the visit now
    // lies. Filed under the new day it would be lost, as `lines()` passes over other weekdays.
    means: (series) =>
      series.on(day(1), { date: daysLater(day(1), 1), time: '14:00', status: asked }),
  },
  'all move to the afternoon from a day on': {
    by: 'scheduler',
    run: async (page) => {
      await edit(page, day(2), 'the series');
      await page.getByLabel('Change the dates or times of the visits to come').check();
      // It begins with its own first day from then on.
      // The question lies above the picker, which a test closes by itself.
      await Promise.all([
        pick(page, 'New series starts', daysLater(day(1), 3)),
        answerAlert(page, /^Keep /),
      ]);
      // The day picked above lies four days before `day(2)`, on another weekday. Once the question
      // is answered, the field must show `day(2)`, the first visit to get the new time.
      await expect(field(page, 'New series starts')).toHaveText(shownWall(day(2)));
      await pick(page, 'New start time', '15:00');
      await update(page);
    },
    means: (series) => series.from(day(2), { time: '15:00', status: asked }),
  },
  'a substitute takes over at another address from a day on': {
    by: 'scheduler',
    run: async (page) => {
      await edit(page, day(3), 'the series');
      await pickStaff(page, 'Ann Lee', 'Priya Nair');
      await page.getByLabel('Address', { exact: true }).fill('At her sister');
      await button(page, 'Update').click();
      // Its new half hasn't begun yet, so all of it might be meant.
      await answerAlert(page, /^From /);
      await closeMessage(page, 'The visit is updated.');
    },
    // `day(2)` stays with Ann at 15:00, since the part that began there is cut again. Priya's
    // visits keep the 15:00, because this change names no time.
    means: (series) =>
      series.from(day(3), { staffIds: [priya], status: asked, address: 'At her sister' }),
  },
  'the patient declines one': {
    by: 'patient',
    run: (page) => answer(page, day(0), 'Decline visit', 'Only this visit'),
    means: (series) => series.on(day(0), { status: 'Confirmed/Declined' }),
  },
  'one is deleted': {
    by: 'scheduler',
    run: async (page) => {
      await edit(page, day(4), 'this visit');
      await button(page, 'Delete').click();
      await answerAlert(page, 'Delete');
      await closeMessage(page, 'The visit is deleted.');
    },
    means: (series) => series.on(day(4), 'deleted'),
  },
  'it ends early': {
    by: 'scheduler',
    run: async (page) => {
      await edit(page, day(3), 'the series');
      await button(page, 'Delete').click();
      await page.getByLabel('Delete all visits from a date on').check();
      await pick(page, 'First day to delete', day(5));
      await button(page, 'Continue').click();
      await closeMessage(page, 'The visit is deleted.');
    },
    // `day(4)` was deleted by the deed before, so the last line left is that of `day(3)`.
    means: (series) => series.end(day(4)),
  },
  'a visit that took place is completed': {
    by: 'nurse',
    run: async (page) => {
      await edit(page, day(-1));
      await button(page, 'Complete').click();
      await pick(page, 'Actual date', day(-1));
      await pick(page, 'Time in', '10:05');
      await page.getByLabel('Total mileage').fill('9');
      await button(page, 'Complete').click();
      await closeMessage(page, 'The visit is completed.');
    },
    // The actual 10:05 must not touch the plan: the line still says 10:00 and 90 min.
    means: (series) => series.on(day(-1), { status: 'Completed/Completed' }),
  },
  'the patient declines all that the substitute has': {
    by: 'patient',
    run: (page) => answer(page, day(3), 'Decline visit', 'All'),
    // Of the substitute's visits, `day(3)` alone is left by now. Ann's on `day(2)` must stay
    // unanswered, so 'All' may not reach back over the cut.
    means: (series) => series.from(day(3), { status: 'Not Confirmed/Declined' }),
  },
};

test('a series of visits has the days that its people mean, after each deed', async ({
  page,
  platform,
}) => {
  platform.world.visits = [];
  await setDeviceTime(page, { timeZone });
  const series = new SeriesModel(
    { weekdays: [new Date(day(0)).getUTCDay()], first: day(-2), last: day(6) },
    infusion,
  );

  await test.step('it is planned, and its first day corrected', async () => {
    await openCalendar(page, platform, 'scheduler');
    await fillNewVisit(page, 'Infusion');
    await pickStaff(page, 'Ann Lee');
    await page.getByLabel('Repeat this visit').check();
    await page.getByLabel('Repeat', { exact: true }).selectOption('weekly');
    await pick(page, 'Ends on', day(6));
    // Picked after the repeat and its end, so the weekly rule has to follow the corrected first
    // day.
    await pick(page, 'Start date', day(-2));
    await pick(page, 'Start time', '10:00');
    await page.getByText('Files and notifications').click();
    await page.getByLabel('Ask the patient to confirm').check();
    await button(page, 'Send').click();
    await answerAlert(page, 'Send');
    await closeMessage(page, 'The visit is created.');
    expect(visitsOf(platform)).toEqual(series.lines());
  });
  // `Object.entries` gives these keys in the order they were written, on which the chain depends.
  // Comparing after each deed shows the first that goes wrong.
  for (const [name, { by, run, means }] of Object.entries(deeds)) {
    await test.step(name, async () => {
      await openCalendar(page, platform, by);
      await run(page);
      means(series);
      expect(visitsOf(platform), name).toEqual(series.lines());
    });
  }
});

test('working hours are corrected from the opened day on, or on that day alone', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  world.availability = [];
  await setDeviceTime(page, { timeZone });
  const [first, last] = [day(-2), day(6)];
  addAvailability(world, {
    ...{ start: `${first}T08:00`, end: `${first}T17:00`, timeZone },
    repeat: { type: 'weekly', interval: 1, days: ['MO', 'TU', 'WE', 'TH', 'FR'], until: last },
  });
  const working = { time: '08:00', minutes: 540, staffIds: [ann], status: 'available' };
  const series = new SeriesModel({ weekdays: [1, 2, 3, 4, 5], first, last }, working);
  const opened = workdayFrom(day(1));
  // Compares at its end, so the model must hear of a change before this is called, the other way
  // round from the deeds above.
  const change = async (label: string, value: string, scope: string) => {
    await openSignedIn(page, platform, 'nurse', '/schedule-center/manage');
    await tap(page, opened);
    await button(page, 'View').click();
    await expect(field(page, 'Start date')).toBeEnabled();
    await pick(page, label, value);
    await button(page, 'Update').click();
    await answerAlert(page, scope);
    await closeMessage(page, 'The availability is updated.');
    const stored = linesOf(world.availability, ({ staffId, kind }) => ({
      ...{ staffIds: [staffId], status: kind },
    }));
    expect(stored, `${label} ${value}, ${scope}`).toEqual(series.lines());
  };
  // Picks the time that is already set, so the one record must stay whole.
  await change('Start time', '08:00', 'All');
  expect(world.availability, 'what is unchanged is not cut').toHaveLength(1);
  // The model keeps 540 minutes, so the end must move with the start: 09:00 to 18:00 from the
  // opened day on, 08:00 to 17:00 before it.
  series.from(opened, { time: '09:00' });
  await change('Start time', '09:00', 'All');
  series.on(opened, { time: '10:00' });
  await change('Start time', '10:00', 'Only this one');
});

/** The day itself, or the Monday after it. */
function workdayFrom(date: string): string {
  const weekday = new Date(date).getUTCDay();
  // Saturday (6) goes two days on and Sunday (0) one, so 2027-03-13 becomes 2027-03-15. On a
  // weekend `tap` would find no working hours to open.
  return daysLater(date, weekday === 6 ? 2 : weekday === 0 ? 1 : 0);
}
