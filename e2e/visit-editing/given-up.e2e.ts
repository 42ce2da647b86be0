/*
 * Checks what becomes of a save when the user stops waiting for its answer, or the answer is lost,
 * and then saves again. The request may have been stored meanwhile, so the next save has to change
 * that entry and not add a second one, unless the user has moved on to something else. The tests
 * hold a call, go on without it, let it go and compare the platform's lists before and after the
 * next save. Visits, availability, attached files and the start of a visit are covered, the first
 * two largely through tables of cases.
 */
import type { Page } from '@playwright/test';
import { addAvailability } from '../../local-platform/areas/availability/blocks';
import { addVisit } from '../../local-platform/areas/visits/visits';
import type { RunningPlatform } from '../../local-platform/start';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { pdfNamed } from '../document-center/new-request';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage } from '../support/alerts';
import { button, goOnWithout } from '../support/controls';
import { pickDaysOfMonth } from '../support/date-picker';
import { setDeviceTime } from '../support/device-time';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import { edit, entries, fillNewVisit, openCalendar, pick, pickDays, pickStaff } from './visit-page';

const manage = '/schedule-center/manage';

/**
 * `as const` keeps 'weekly' as a literal type. From March 3 on, this repeat gives five Wednesdays,
 * the last on the 31st.
 */
const weekly = { type: 'weekly', interval: 1, until: '2027-03-31' } as const;
/** The demo's therapy, without which no visit can be saved. */
const therapy = { therapyTypeId: 651, therapyId: 662 };

/**
 * One case for the loop below. `prepare` leaves a form open with a change that isn't saved yet,
 * `save` runs while `call` is held, and `first` is what must be stored once it is let go. Then
 * `type` changes the form, `save` runs again, and `last` and `told` are checked.
 */
interface Saving {
  /**
   * Put into the middle of the test's title, so it has to read as the object of "saving". That is
   * why one of them ends with a comma.
   */
  what: string;
  prepare: (page: Page, platform: RunningPlatform) => Promise<unknown>;
  /** The call whose answer the user doesn't wait for. */
  call: string;
  /**
   * Runs twice on the same form, so it must cope with a question that comes only the first time.
   */
  save: (page: Page) => Promise<unknown>;
  /** What the servers have after it, and after the next save. */
  stored: (platform: RunningPlatform) => unknown[];
  first: unknown[];
  type: (page: Page) => Promise<unknown>;
  last: unknown[];
  told: string;
}

const title = (page: Page, text: string) => page.getByLabel('Visit title').fill(text);
const reason = (page: Page, text: string) => page.getByLabel('Reason').fill(text);
/**
 * Gives one line for each stored visit, not for each occurrence: a series counts once, by its
 * first day. 2027-03-11T11:00 with the title 'Lab draw' becomes '11 Lab draw'. A visit that was
 * saved twice would show as an extra line.
 */
const titles = ({ world }: RunningPlatform) =>
  world.visits.map((visit) => `${visit.start.slice(8, 10)} ${visit.title}`).sort();
const reasons = ({ world }: RunningPlatform) =>
  world.availability.map((block) => `${block.start.slice(8, 10)} ${block.reason}`).sort();

/** The next save may go on without the question. */
async function answerIfAsked(page: Page, answer: string | RegExp): Promise<void> {
  // `isVisible` answers at once and doesn't wait. The line below therefore waits until either the
  // question or the closing message is there, or a question that comes late would be missed.
  const alert = page.locator('ion-alert');
  await expect(alert.or(page.locator('app-common-message'))).toBeVisible();
  if (await alert.isVisible()) await answerAlert(page, answer);
}

const savings: Saving[] = [
  {
    what: 'the new half of a series',
    // The visit of the 10th has begun by the time set below, so the new half starts on the 17th.
    // The next save must rename that half and not create a third series.
    prepare: async (page, platform) => {
      addVisit(platform.world, { ...therapy, start: '2027-03-03T11:00', repeat: weekly });
      await openCalendar(page, platform, 'scheduler');
      await edit(page, 'Home infusion', 0, 'Edit the series');
      await pickStaff(page, 'Ann Lee', 'Priya Nair');
    },
    call: 'POST visits',
    save: (page) => button(page, 'Update').click(),
    stored: titles,
    first: ['03 Home infusion', '17 Home infusion'],
    type: (page) => title(page, 'Dressing'),
    last: ['03 Home infusion', '17 Dressing'],
    told: 'The visit is updated.',
  },
  {
    what: 'the new half of a series, handed back meanwhile,',
    prepare: async (page, platform) => {
      addVisit(platform.world, { ...therapy, start: '2027-03-03T11:00', repeat: weekly });
      await openCalendar(page, platform, 'scheduler');
      await edit(page, 'Home infusion', 0, 'Edit the series');
      await pickStaff(page, 'Ann Lee', 'Priya Nair');
    },
    call: 'POST visits',
    save: (page) => button(page, 'Update').click(),
    // Reads the nurses in the order in which the visits are stored. After the hand-back both
    // halves belong to 34, but they are still two visits.
    stored: ({ world }) => world.visits.flatMap(({ staffIds }) => staffIds),
    first: [34, 38],
    type: (page) => pickStaff(page, 'Priya Nair', 'Ann Lee'),
    last: [34, 34],
    told: 'The visit is updated.',
  },
  {
    what: 'a series that loses a weekday from then on',
    // Mondays and Wednesdays from the 15th on, so index 1 is Wednesday the 17th. Without
    // Wednesdays, the first visit from there on is Monday the 22nd.
    prepare: async (page, platform) => {
      const repeat = { ...weekly, days: ['MO', 'WE'] };
      addVisit(platform.world, { ...therapy, start: '2027-03-15T11:00', repeat });
      await openCalendar(page, platform, 'scheduler');
      await edit(page, 'Home infusion', 1, 'Edit the series');
      await page.getByRole('checkbox', { name: 'Wednesday' }).uncheck();
    },
    call: 'POST visits',
    save: async (page) => {
      await button(page, 'Update').click();
      await answerIfAsked(page, 'From 03/17/2027 on');
    },
    // Shows the first and last day of each series. After the first save '15-31' and '22-31'
    // overlap, because the new half is stored but the old one hasn't been ended. The second save
    // makes up for that: the old one becomes '15-16', up to the day before the 17th.
    stored: ({ world }) =>
      world.visits.map(({ start, repeat }) => `${start.slice(8, 10)}-${repeat?.until.slice(8)}`),
    first: ['15-31', '22-31'],
    type: (page) => title(page, 'Dressing'),
    last: ['15-16', '22-31'],
    told: 'The visit is updated.',
  },
  {
    what: 'a changed visit',
    prepare: async (page, platform) => {
      addVisit(platform.world, { ...therapy, start: '2027-03-11T11:00' });
      await openCalendar(page, platform, 'scheduler');
      await edit(page, 'Home infusion');
      await title(page, 'Lab draw');
    },
    call: 'PUT visits/{visitKey}',
    save: (page) => button(page, 'Update').click(),
    stored: titles,
    first: ['11 Lab draw'],
    type: (page) => title(page, 'Blood draw'),
    last: ['11 Blood draw'],
    told: 'The visit is updated.',
  },
  {
    what: 'one day of a series',
    prepare: async (page, platform) => {
      addVisit(platform.world, { ...therapy, start: '2027-03-03T11:00', repeat: weekly });
      await openCalendar(page, platform, 'scheduler');
      // Index 2 is the 17th. Saving it alone takes it out of the series as a visit of its own,
      // moved to the 18th. The second save must find that visit and not take another day out.
      await edit(page, 'Home infusion', 2, 'Edit this visit');
      await title(page, 'Lab draw');
      await pickDays(page, 'Start date', 18);
    },
    call: 'PUT visits/{visitKey}',
    save: (page) => button(page, 'Update').click(),
    stored: titles,
    first: ['03 Home infusion', '18 Lab draw'],
    type: (page) => title(page, 'Blood draw'),
    last: ['03 Home infusion', '18 Blood draw'],
    told: 'The visit is updated.',
  },
  {
    what: 'a new series of availability',
    prepare: async (page, platform) => {
      await openSignedIn(page, platform, 'nurse', manage);
      await button(page, 'Add availability').click();
      await page.getByLabel('Availability type').selectOption('Unavailable');
      await page.getByLabel('Repeat', { exact: true }).selectOption('weekly');
      await pickDaysOfMonth(page.getByRole('button', { name: /^Until/ }), 31);
      await reason(page, 'Course');
    },
    call: 'POST availability',
    save: (page) => button(page, 'Save').click(),
    stored: reasons,
    first: ['10 Course'],
    type: (page) => reason(page, 'Training'),
    last: ['10 Training'],
    told: 'The availability is saved.',
  },
  {
    what: 'one day of a series of availability',
    prepare: async (page, platform) => {
      addAvailability(platform.world, {
        ...{ start: '2027-03-03T09:00', kind: 'unavailable', reason: 'Course' },
        repeat: weekly,
      });
      await openSignedIn(page, platform, 'nurse', manage);
      // The third entry of the weekly series is the 17th. Its first save splits it off, and the
      // second must change the split-off block, not the series.
      await page.locator('app-calendar').getByText('Ann Lee: Unavailable').nth(2).click();
      await button(page, 'View').click();
      await reason(page, 'Training');
    },
    call: 'PUT availability/{key}',
    save: async (page) => {
      await button(page, 'Update').click();
      await answerIfAsked(page, 'Only this one');
    },
    stored: reasons,
    first: ['03 Course', '17 Training'],
    type: (page) => reason(page, 'Holiday'),
    last: ['03 Course', '17 Holiday'],
    told: 'The availability is updated.',
  },
];

test.beforeEach(async ({ page, platform }) => {
  // Both lists are emptied because the tests compare them whole.
  platform.world.visits = [];
  platform.world.availability = [];
  await setDeviceTime(page, { timeZone: 'America/Denver', now: '2027-03-10T10:10:00-07:00' });
});

for (const { what, prepare, call, save, stored, first, type, last, told } of savings) {
  test(`who gives up saving ${what} changes it with the next save`, async ({ page, platform }) => {
    await prepare(page, platform);
    // Has to be in place before the save, or the answer could arrive before the user gives up.
    const slow = platform.faults.hold(call);
    await save(page);
    await goOnWithout(page, slow);
    await closeMessage(page, 'may have been saved already');
    slow.end();
    // The held request finishes on its own time, so the list is polled. After the second save the
    // closing message has already been waited for, and one look is enough.
    await expect.poll(() => stored(platform)).toEqual(first);
    await type(page);
    await save(page);
    await closeMessage(page, told);
    expect(stored(platform)).toEqual(last);
  });
}

test("who doesn't wait until an availability is deleted isn't told that it stays", async ({
  page,
  platform,
}) => {
  addAvailability(platform.world, { start: '2027-03-11T09:00', kind: 'unavailable' });
  await openSignedIn(page, platform, 'nurse', manage);
  await page.locator('app-calendar').getByText('Ann Lee: Unavailable').click();
  const slow = platform.faults.hold('PUT availability/{key}');
  await button(page, 'Delete').click();
  await answerAlert(page, 'Delete');
  await goOnWithout(page, slow);
  await closeMessage(page, 'may have worked already');
});

/**
 * Adds the 12th to the 10th, which the form already has. Each date is sent as a POST of its own.
 */
const dates = async (page: Page) => {
  await page.getByLabel('Plan it on several dates').check();
  await pickDays(page, 'Dates', 12);
};
const next = async (page: Page) => {
  await pick(page, 'Patient', 'George Whitlock');
  await title(page, 'Dressing');
};

// If the same visit is saved again, or only its day or zone differs, the page names the one it has
// found and asks. Unchanged, it stays a single visit; moved or with another zone, a second one is
// created. With the next patient there is no question, as `found` is left out, and the first visit
// must keep patient 61 and its title.
for (const { what, plan, first = ['10 Lab draw 61'], change, found, last } of [
  {
    what: 'is saved once more as it is',
    found: '03/10/2027 · Lab draw · Maria Santos',
    last: ['10 Lab draw 61'],
  },
  {
    what: 'is moved',
    change: (page: Page) => pickDays(page, 'Start date', 12),
    found: '03/10/2027 · Lab draw · Maria Santos',
    last: ['10 Lab draw 61', '12 Lab draw 61'],
  },
  {
    what: 'gets another zone',
    change: async (page: Page) => {
      await page.getByLabel('Time zone').selectOption({ label: 'Pacific Time' });
    },
    found: '03/10/2027 · Lab draw · Maria Santos',
    last: ['10 Lab draw 61', '10 Lab draw 61'],
  },
  {
    what: "is followed by the next patient's",
    change: next,
    last: ['10 Dressing 62', '10 Lab draw 61'],
  },
  {
    what: "on several dates is followed by the next patient's",
    plan: dates,
    first: ['10 Lab draw 61', '12 Lab draw 61'],
    change: next,
    last: ['10 Dressing 62', '10 Lab draw 61', '12 Dressing 62', '12 Lab draw 61'],
  },
]) {
  test(`a new visit whose answer was lost stays as it was when it ${what}`, async ({
    page,
    platform,
  }) => {
    // The check for overlaps names only one visit, and may stop at this one.
    addVisit(platform.world, { start: '2027-03-10T13:00' });
    // Leaves out the visit added above, which is stored first. Two equal lines are two visits, as
    // when only the zone was changed.
    const visits = () =>
      platform.world.visits
        .slice(1)
        .map(({ start, title, patientId }) => `${start.slice(8, 10)} ${title} ${patientId}`)
        .sort();
    const save = () => button(page, 'Save as draft').click();
    await openCalendar(page, platform, 'scheduler');
    await fillNewVisit(page, 'Lab draw');
    await plan?.(page);
    const slow = platform.faults.hold('POST visits');
    await save();
    // What is given up before it has left the browser never arrives.
    await expect.poll(() => platform.received('POST visits')).toHaveLength(first.length);
    await goOnWithout(page, slow);
    await closeMessage(page, 'may have been saved already');
    slow.end();
    await expect.poll(visits).toEqual(first);
    await change?.(page);
    await save();
    if (found) {
      await expect(page.getByRole('alertdialog')).toContainText(found);
      await answerAlert(page, 'Continue');
    }
    await closeMessage(page, 'The draft is saved.');
    expect(visits()).toEqual(last);
  });
}

test('an availability whose answer was lost stays with its nurse when the next is typed', async ({
  page,
  platform,
}) => {
  const staff = async (name: string) => {
    await page.locator('#staff-name').click();
    await page.locator('ion-modal').getByText(name).click();
    await expect(page.locator('#staff-name')).toHaveText(name);
  };
  await openSignedIn(page, platform, 'scheduler', manage);
  await page.locator('#other-staff-button').click();
  await button(page, 'Add availability').click();
  await staff('Priya Nair');
  const slow = platform.faults.hold('POST availability');
  await button(page, 'Save').click();
  await goOnWithout(page, slow);
  await closeMessage(page, 'may have been saved already');
  slow.end();
  // The first block must have arrived before the next nurse is picked. Then the second save has to
  // add one for 39 and not hand over the block of 38.
  await expect.poll(() => platform.world.availability).toHaveLength(1);
  await staff('Daniel Kim');
  await button(page, 'Save').click();
  await closeMessage(page, 'The availability is saved.');
  expect(platform.world.availability.map(({ staffId }) => staffId)).toEqual([38, 39]);
});

// The same move from the 10th to the 12th can mean two things, so the answer decides whether the
// stored block is moved or a second one is added.
for (const [answer, days] of [
  ['Change it', ['2027-03-12']],
  ['Add another', ['2027-03-10', '2027-03-12']],
] as const) {
  test(`whoever moves an availability that was saved unheard says "${answer}"`, async ({
    page,
    platform,
  }) => {
    const stored = () => platform.world.availability.map(({ start }) => start.slice(0, 10));
    await openSignedIn(page, platform, 'nurse', manage);
    await button(page, 'Add availability').click();
    platform.faults.loseReply('POST availability');
    await button(page, 'Save').click();
    await closeMessage(page, 'may have been saved already');
    await pickDaysOfMonth(page.getByRole('button', { name: /^Start date/ }), 12);
    await button(page, 'Save').click();
    const question = page.getByRole('alertdialog');
    // It is 12:10 PM in New York, and the test never sets a time: 12:30 PM is the start that the
    // form proposed.
    await expect(question).toContainText('on 03/10/2027 at 12:30 PM has been saved already');
    await expectAccessible(page);
    // Cancel must not settle the matter, so the next Save has to ask again.
    await answerAlert(page, 'Cancel');
    await button(page, 'Save').click();
    await answerAlert(page, answer);
    await closeMessage(page, 'The availability is saved.');
    expect(stored()).toEqual(days);
  });
}

test('a visit starts at once, with its position, for who does not wait for the address', async ({
  page,
  platform,
}) => {
  const visit = addVisit(platform.world, { staffStatus: 2, start: '2027-03-10T11:00' });
  await page.context().grantPermissions(['geolocation']);
  await page.context().setGeolocation({ latitude: 40.7118, longitude: -74.006 });
  await openCalendar(page, platform, 'nurse');
  await entries(page, 'Home infusion').click();
  await button(page, 'Start or stop visit').click();
  const slow = platform.faults.hold('maps/api/geocode/json');
  await button(page, 'Start visit').click();
  await goOnWithout(page, slow);
  await expect(button(page, 'Stop visit')).toBeVisible();
  // Let go only after the visit has started. The address that comes too late isn't added: the
  // position is stored, and the address stays empty.
  slow.end();
  expect(visit.timeIn).toMatchObject({ latLong: '40.7118,-74.006', address: '' });
});

test('a visit that is left before its start was sent does not start', async ({
  page,
  platform,
}) => {
  addVisit(platform.world, { staffStatus: 2, start: '2027-03-10T11:00' });
  await page.context().grantPermissions(['geolocation']);
  await page.context().setGeolocation({ latitude: 40.7118, longitude: -74.006 });
  await openCalendar(page, platform, 'nurse');
  await entries(page, 'Home infusion').click();
  await button(page, 'Start or stop visit').click();
  const slow = platform.faults.hold('maps/api/geocode/json');
  await button(page, 'Start visit').click();
  // Waits until the address is being looked up, so that the user leaves between the click and the
  // sending of the time. Once the form is gone, the late address must not set off the start.
  await slow.hasArrived;
  await page.goBack();
  await expect(page.locator('app-create-visit')).toHaveCount(0);
  slow.end();
  await closeMessage(page, "We couldn't record the time.");
  expect(platform.received('visitUpdateActualTime/{visitKey}')).toEqual([]);
});

test('a visit of which nothing has arrived is created by the next save, with its files', async ({
  page,
  platform,
}) => {
  await openCalendar(page, platform, 'scheduler');
  await fillNewVisit(page, 'Lab draw');
  // Only the POST is broken off, inside the browser, so the platform never hears of the visit. The
  // page can't tell this from a lost answer and gives the same warning.
  await page.route(/\/api\/v1\/visits\?/, (route) =>
    route.request().method() === 'POST' ? route.abort() : route.continue(),
  );
  await button(page, 'Save as draft').click();
  await closeMessage(page, 'may have been saved already');
  await page.unrouteAll();
  await page.getByText('Files and notifications').click();
  await page.locator('[type=file]').setInputFiles(pdfNamed('order.pdf'));
  await button(page, 'Save as draft').click();
  await closeMessage(page, 'The draft is saved.');
  // The list must hold exactly one visit with one file, though the file was added only after the
  // first try had failed.
  expect(platform.world.visits).toMatchObject([{ title: 'Lab draw', files: [expect.any(String)] }]);
});

for (const { what, start, series, stored } of [
  { what: 'a visit', start: '2027-03-11T11:00', stored: [1] },
  {
    what: 'a series that is cut in two',
    start: '2027-03-03T11:00',
    series: { repeat: weekly },
    // The new half has those of the old one.
    stored: [1, 1],
  },
]) {
  test(`a file for ${what} is attached once, though nobody waited for it`, async ({
    page,
    platform,
  }) => {
    addVisit(platform.world, { ...therapy, start, ...series });
    await openCalendar(page, platform, 'scheduler');
    // Without `series` this is `undefined`, as a single visit raises no question when it is
    // opened.
    await edit(page, 'Home infusion', 0, series && 'Edit the series');
    if (series) await pickStaff(page, 'Ann Lee', 'Priya Nair');
    await page.getByText('Files and notifications').click();
    await page.locator('[type=file]').setInputFiles(pdfNamed('order.pdf'));
    const slow = platform.faults.hold(ApiEndpoints.attachment);
    await button(page, 'Update').click();
    await goOnWithout(page, slow);
    await closeMessage(page, 'may have been saved already');
    slow.end();
    const files = () => platform.world.visits.map((visit) => visit.files.length);
    // Waits until the held file has been attached to one of the visits. The second Update must not
    // attach it again, or a count of 2 would show up.
    await expect.poll(files).toContain(1);
    await button(page, 'Update').click();
    await closeMessage(page, 'The visit is updated.');
    expect(files()).toEqual(stored);
  });
}
