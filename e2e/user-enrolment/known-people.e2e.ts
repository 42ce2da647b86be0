/*
 * Checks that people the platform already knows keep one record and the right data when they are
 * corrected, invited again or asked to look after a further patient. The tests first shape live
 * records and the scheduler's sites, then work through the edit or invitation form, and finally
 * read the same records back. Where an invited person has to respond, a second browser page
 * follows the link from the latest mail while the scheduler's page stays signed in. Two tables
 * generate tests from rows, and a third loop runs one scenario for a known and for a new patient.
 */
import type { Page } from '@playwright/test';
import { addAdmission } from '../../local-platform/areas/admissions/admission-records';
import type { RunningPlatform } from '../../local-platform/start';
import { addStaff } from '../../local-platform/world/builders';
import { linksIn } from '../../local-platform/world/mailbox';
import { relationTo } from '../../local-platform/world/people';
import { switchOn } from '../../local-platform/world/settings';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { anotherPage } from '../chat-room/room-page';
import { answerAlert, closeMessage } from '../support/alerts';
import { button, leavePage, openTab } from '../support/controls';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import {
  agreeTo,
  beginNewPatient,
  chooseRole,
  chooseSite,
  chooseSites,
  field,
  fill,
  named,
  openFromSearch,
  pickDuplicate,
  submit,
  toggle,
} from './forms';

/**
 * Given to submit as its third argument when a patient is edited; the calls for invitations leave
 * that argument out.
 */
const save = 'Save patient details';
/**
 * The forms are filled in by site name, while the records are checked by these ids.
 */
const [harbour, eastgate, millbrook] = [7, 9, 12];

test('a correction leaves the patient at their sites, whatever their admissions', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  const george = world.person(62);
  switchOn(world, ConfigKeys.enableMultiAdmissions);
  // The admission is at Harbour Street although George may be at Eastgate alone. The correction
  // must leave his sites as they are and not derive them from it.
  addAdmission(world, george, { siteId: harbour, endDate: '2026-01-31' });
  await openSignedIn(page, platform, 'scheduler', '/user/add');
  for (const [siteIds, shown] of [
    [[eastgate], /Eastgate/],
    [[harbour, eastgate], /Harbour Street.*Eastgate/],
  ] as const) {
    // The row is read-only because of "as const", so the record gets a copy of its own.
    george.siteIds = [...siteIds];
    await page.goto('/user/add');
    await openFromSearch(page, 'George', 'Edit Patient');
    await expect(page.locator('app-patient-step app-sites')).toContainText(shown);
    // The code depends on the number of sites, 10001 for one and 10002 for two. Each round
    // therefore saves a real change, and the second can't pass on what the first has left.
    await fill(page, { "Patient's ZIP code": `1000${siteIds.length}` });
    await submit(page, 'will be saved', save);
    await closeMessage(page, 'The patient was updated.');
    expect(george).toMatchObject({ siteIds, zip: `1000${siteIds.length}` });
  }
});

test('a patient who moves to another site keeps the one that the user cannot see', async ({
  page,
  platform,
}) => {
  const henry = platform.world.person(104);
  henry.siteIds = [harbour, millbrook];
  // Henry is at sites 7 and 12, while the scheduler has 7 and 9. Site 12 is thus out of the
  // scheduler's sight, and the move must turn [7, 12] into [9, 12] without dropping it.
  platform.account('scheduler').siteIds = [harbour, eastgate];
  await openSignedIn(page, platform, 'scheduler', '/user/add');
  await openFromSearch(page, 'Henry', 'Edit Patient');
  await expect(page.locator('app-patient-step app-sites')).toContainText('Harbour Street');
  await chooseSite(page, 'Eastgate');
  await submit(page, 'will be saved', save);
  await closeMessage(page, 'The patient was updated.');
  expect(henry.siteIds).toEqual([eastgate, millbrook]);
});

test('who is known already joins as what the form shows, and keeps what it cannot show', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  const known = { account: 'none', roleId: 2, siteIds: [harbour], userTagIds: [611] } as const;
  const colleagues = ['Kim', 'Lou'].map((firstName) =>
    addStaff(world, {
      ...structuredClone({ ...known, siteIds: [harbour], userTagIds: [611] }),
      ...{ firstName, lastName: 'Reed', username: `${firstName}@larkfield.test` },
    }),
  );
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  await openTab(page, 'Staff');
  for (const { firstName, username } of colleagues) {
    await chooseSites(page, 'Eastgate');
    await chooseRole(page, 'Pharmacist');
    await fill(page, { 'First name': firstName, 'Last name': 'Reed', Email: username });
    // With a staff ID nobody is asked who it is.
    if (firstName === 'Lou') {
      await fill(page, { 'Staff ID': 'S-9' });
    } else {
      await button(page, 'Submit').click();
      await pickDuplicate(page, /Kim Reed/);
    }
    await submit(page, 'This staff will be invited');
    await closeMessage(page, 'The staff was invited');
  }
  // Role and site come from the form and replace Harbour Street, whereas tag 611, which was never
  // entered there, has to survive. Both ways of being recognised, by pick and by staff ID, must
  // give the same result.
  const joined = { roleName: 'Pharmacist', siteIds: [eastgate], userTagIds: [611] };
  expect(colleagues).toMatchObject([joined, joined]);

  const ravi = world.person(136);
  Object.assign(ravi, { mrn: 'MR-136', optedOutOf: ['sms'], userTagIds: [602] });
  await openTab(page, 'Patient');
  await beginNewPatient(page, 'Ravi Menon', '06/01/1976', { "Patient's email": 'r@mail.test' });
  await fill(page, { "Patient's mobile number": '2125550136' });
  await button(page, 'Submit').click();
  await pickDuplicate(page, /Ravi Menon/);
  // Nobody typed the MRN, so it can only have come from the picked record.
  await expect(field(page, 'MRN')).toHaveValue('MR-136');
  await submit(page, 'This patient will be invited');
  await closeMessage(page, 'The patient was registered and invited');
  // The typed address and number are taken over, the number with its prefix: 2125550136 becomes
  // +12125550136. Opt-out, tag and site remain as they were on the record.
  expect(ravi).toMatchObject({
    ...{ username: 'r@mail.test', mobile: '+12125550136', siteIds: [harbour] },
    ...{ mrn: 'MR-136', optedOutOf: ['sms'], userTagIds: [602] },
  });
});

test('a known patient whose record is out of sight is left to a colleague', async ({
  page,
  platform,
}) => {
  // Louis is found as a duplicate, but his record lies outside the two sites left to the
  // scheduler.
  platform.account('scheduler').siteIds = [harbour, eastgate];
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  const typed = { "Patient's email": 'louis@mail.test' };
  await beginNewPatient(page, 'Louis Bernard', '10/27/1962', typed);
  await button(page, 'Submit').click();
  await pickDuplicate(page, /Louis Bernard/);
  await closeMessage(page, 'Please ask a colleague there');
  // The number was not typed, so an empty field shows that nothing of the hidden record has
  // reached the form. The user can still go on from here, as Submit is enabled.
  await expect(field(page, "Patient's mobile number")).toHaveValue('');
  await expect(button(page, 'Submit')).toBeEnabled();
  expect(platform.world.mailbox.sent).toEqual([]);
});

// The label serves twice, as the key of the field to fill in and as the field to check, so one
// test body covers both the address and the number.
for (const [what, label, wrong, right] of [
  ['address', "Patient's email", 'zoe@mial.test', 'zoe@mail.test'],
  ['number', "Patient's mobile number", '2125550198', '2125550199'],
] as const) {
  test(`a corrected ${what} ends the invitation to the wrong one, and offers another`, async ({
    page,
    platform,
  }) => {
    const { world } = platform;
    await openSignedIn(page, platform, 'scheduler', '/user/invite');
    await beginNewPatient(page, 'Zoe Abbott', '03/07/1950', { [label]: wrong });
    await submit(page, 'This patient will be invited');
    await closeMessage(page, 'was invited');
    await page.goto('/user/add');
    await openFromSearch(page, 'Zoe', 'Edit Patient');
    await expect(field(page, label)).toHaveValue(wrong);
    await fill(page, { [label]: right });
    await submit(page, 'will be saved', save);
    const question = page.locator('ion-alert', { hasText: `${wrong} has ended` });
    await expect(question).toContainText(`Invite Zoe Abbott at ${right}?`);
    // The old invitation has ended as soon as the correction is saved, before the question about a
    // new one is answered.
    expect(world.invitations).toEqual([]);
    await leavePage(page, () => answerAlert(page, 'Invite'));
    await expect(field(page, label)).toHaveValue(right);
    await submit(page, 'Zoe Abbott');
    await closeMessage(page, 'was invited');
    expect(world.invitations).toHaveLength(1);
    // Containing the value is enough, because a number may carry a country prefix that the typed
    // one lacks.
    expect(world.mailbox.sent.at(-1)?.to).toContain(right);
    expect(named(platform, 'Zoe Abbott')).toHaveLength(1);
  });
}

/**
 * Uses the first link of the newest mail, so it has to run right after the invitation it is meant
 * for, before any other mail is sent.
 */
async function joinByLastMail(page: Page, { world }: RunningPlatform): Promise<void> {
  await page.goto(linksIn(world.mailbox.sent.at(-1)!)[0]);
  await choosePassword(page);
}

/**
 * Waiting for the sign-in link makes sure the password has been accepted before a caller goes on
 * to read the account or closes the page.
 */
async function choosePassword(page: Page): Promise<void> {
  await page.getByLabel('New password').fill('Quiet-Harbor7');
  await button(page, 'Save').click();
  await expect(page.getByRole('link', { name: 'Sign in' })).toBeVisible();
}

test('a household shares an address, and each of them gets an account', async ({
  browser,
  page,
  platform,
}) => {
  const { world } = platform;
  // The invited people use a page of their own, so opening their links doesn't disturb the
  // scheduler's session.
  const outside = await anotherPage(browser, platform);
  world.tenant.config[ConfigKeys.defaultPatientsWorkflow] = 'caregiver';
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  const atHome = { "Patient's email": 'moss@mail.test' };
  await beginNewPatient(page, 'Leo Moss', '02/03/2015', atHome);
  await submit(page, 'Leo Moss');
  await closeMessage(page, 'was invited');
  await beginNewPatient(page, 'Mia Moss', '04/05/2017', atHome);
  await submit(page, 'Mia Moss');
  // Leo's open invitation has taken the address as user name. Mia keeps the shared address for her
  // mail but needs a user name of her own, hence the toggle and the extra field.
  await closeMessage(page, 'invited with the user name moss@mail.test. Please choose another one.');
  await toggle(page, 'Sign in with the email address').uncheck();
  await fill(page, { 'User name': 'mia@mail.test' });
  await submit(page, 'Mia Moss');
  await closeMessage(page, 'was invited');
  await joinByLastMail(outside, platform);
  expect(world.findAccount('mia@mail.test')).toMatchObject({ firstName: 'Mia' });
  // The last mail was Mia's, so her joining must not use up the invitation that is still open for
  // Leo.
  expect(world.invitations).toMatchObject([{ firstName: 'Leo' }]);

  for (const patient of ['Henry', 'Aisha']) {
    await page.goto('/user/invite');
    await openFromSearch(page, patient, 'Invite caregiver');
    await button(page, 'Next').click();
    await fill(page, { "Caregiver's first name": 'Cal', "Caregiver's last name": 'Moss' });
    await fill(page, { "Caregiver's email": 'cal@mail.test' });
    await button(page, 'Next').click();
    await submit(page, 'This caregiver will be invited');
    await closeMessage(page, 'The caregiver was invited');
  }
  await joinByLastMail(outside, platform);
  // Cal was invited for two patients before he had an account. Following just the second mail must
  // give him one account with both, 104 and 109.
  expect(world.findAccount('cal@mail.test')?.patientIds).toEqual([104, 109]);
  await outside.context().close();
});

/**
 * Each row describes one answer to a request: who is asked, how the invitation is made, what is
 * clicked, and the relation and status expected afterwards. The caregiver's status is undefined
 * because that case is checked to have no contact status.
 */
const asked = [
  {
    who: 'a caregiver gets a second patient with the account that she has',
    workflow: 'caregiver',
    patientId: 104,
    contactId: 71,
    invite: async (page: Page) => {
      await openFromSearch(page, 'Henry', 'Invite caregiver');
      await button(page, 'Next').click();
      await fill(page, { "Caregiver's first name": 'Joan', "Caregiver's last name": 'Whitlock' });
      await fill(page, { "Caregiver's email": 'joan.whitlock@mail.test' });
      await button(page, 'Next').click();
      await submit(page, 'Ask them to look after this patient too?');
    },
    answer: 'Accept',
    relation: 'Caregiver',
    status: undefined,
  },
  {
    who: 'a contact who accepts stays the daughter, and gets an account',
    workflow: 'alternateContact',
    patientId: 103,
    contactId: 154,
    invite: inviteSophie,
    answer: 'Accept',
    relation: 'Daughter',
    status: 'active',
  },
  {
    who: 'a contact who says no is listed so',
    workflow: 'alternateContact',
    patientId: 103,
    contactId: 154,
    invite: inviteSophie,
    answer: 'Reject',
    relation: 'Daughter',
    status: 'declined',
  },
];

/**
 * Renames a listed contact while inviting her, so two questions follow: whether Sophie becomes
 * Sofia, and whether to invite. The table above can refer to this function because function
 * declarations are hoisted.
 */
async function inviteSophie(page: Page): Promise<void> {
  await openFromSearch(page, 'Nora', 'Invite alternate contact');
  await button(page, /Sophie Whitaker/).click();
  await button(page, 'Next').click();
  await fill(page, { "Contact's first name": 'Sofia' });
  await button(page, 'Next').click();
  await submit(page, 'Sophie Whitaker becomes Sofia Whitaker');
  await agreeTo(page, 'will be invited');
}

for (const { who, workflow, patientId, contactId, invite, answer, relation, status } of asked) {
  test(who, async ({ browser, page, platform }) => {
    const { world } = platform;
    const [patient, contact] = [world.person(patientId), world.person(contactId)];
    world.tenant.config[ConfigKeys.defaultPatientsWorkflow] = workflow;
    // Without an id of another system, only their record tells who a renamed contact is.
    if (contact.contact) contact.contact.externalId = '';
    await openSignedIn(page, platform, 'scheduler', '/user/invite');
    await invite(page);
    await closeMessage(page, 'invited');

    const outside = await anotherPage(browser, platform);
    await outside.goto(linksIn(world.mailbox.sent.at(-1)!)[0]);
    // The link asks for the patient's date of birth, not the contact's. It is typed key by key, as
    // a person would enter it.
    await outside.getByLabel('Date of birth').pressSequentially(patient.dateOfBirth!);
    await button(outside, 'Verify').click();
    await button(outside, answer).click();
    // Rejecting has to be confirmed in an alert, accepting does not.
    if (answer === 'Reject') await answerAlert(outside, answer);
    // The expected status is built from the answer, so Accept gives accepted and Reject gives
    // rejected. It is polled because the click can return before the platform has stored the
    // answer.
    await expect.poll(() => world.linkRequests[0].status).toBe(`${answer.toLowerCase()}ed`);
    // The caregiver in the first row has an account already, so just the contact who accepts goes
    // on to choose a password.
    if (status === 'active') await choosePassword(outside);
    await outside.context().close();

    // This also holds for the contact who declines: she stays listed with the patient and keeps
    // her relation, but has no account.
    expect(contact.patientIds).toContain(patientId);
    expect(relationTo(contact, patient)).toBe(relation);
    expect(contact.account).toBe(status === 'declined' ? 'none' : 'active');
    expect(contact.contact?.status).toBe(status);
    // The rest concerns the refusal alone: the scheduler gets a message that uses the new name,
    // and the patient's page marks the contact as declined.
    if (status !== 'declined') return;
    const text = expect.stringMatching(/^Sofia Whitaker .* contact of Nora Whitaker\./);
    expect(world.mailbox.of(platform.account('scheduler'))).toMatchObject([{ text }]);
    await page.goto('/user/add');
    await openFromSearch(page, 'Nora', 'Edit Patient');
    await submit(page, 'will be saved', save);
    await expect(button(page, /Sofia Whitaker.*Declined/)).toBeVisible();
  });
}

// Both ways end on the empty contact step, so the test body needn't know whether the patient was
// on record before.
for (const { of, open } of [
  {
    of: 'a known patient',
    open: async (page: Page) => {
      await openFromSearch(page, 'Henry', 'Invite alternate contact');
      await button(page, 'Next').click();
    },
  },
  {
    of: 'a new patient',
    open: async (page: Page) => {
      await beginNewPatient(page, 'Zoe Abbott', '03/07/1950');
      await toggle(page, 'Sign up an alternate contact').check();
      await button(page, 'Next').click();
    },
  },
]) {
  test(`a new contact of ${of} whose first invitation had no answer is corrected, not doubled`, async ({
    page,
    platform,
  }) => {
    const { world } = platform;
    await openSignedIn(page, platform, 'scheduler', '/user/invite');
    await open(page);
    await fill(page, { "Contact's first name": 'Jon', "Contact's last name": 'Moss' });
    await fill(page, { "Contact's email": 'moss@mail.test' });
    await button(page, 'Next').click();
    // The contact is saved as Jon, but the form never learns of it. Correcting the name must
    // therefore find that record again instead of adding John beside it.
    platform.faults.loseReply(ApiEndpoints.saveVirtualUser);
    await submit(page, 'Jon Moss');
    await closeMessage(page, 'No answer has come');
    await button(page, 'Previous').click();
    await fill(page, { "Contact's first name": 'John' });
    await button(page, 'Next').click();
    // The question names both spellings, which shows that the form has recognised the earlier
    // record as the same person.
    await submit(page, 'Jon Moss becomes John Moss');
    await agreeTo(page, 'will be invited');
    await closeMessage(page, 'was invited');
    expect(world.peopleAt('moss@mail.test')).toMatchObject([{ firstName: 'John' }]);
    // The first attempt got no further than saving the record, so the corrected invitation
    // accounts for the single mail.
    expect(world.mailbox.sent).toHaveLength(1);
  });
}
