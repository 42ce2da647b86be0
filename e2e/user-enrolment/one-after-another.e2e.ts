/*
 * Enrols one person after another through the same form and checks that nothing of the first
 * reaches the record of the second. Each test brings somebody into the form, by picking, searching
 * or a submission that went wrong, then types another name over them and submits. The result is
 * read from the records of the local platform rather than from the page, mostly against a copy
 * taken beforehand. Faults are set before the request that they should meet, and those with a
 * handle are ended before the try that should succeed. Tables of cases generate many of the tests.
 */
import type { Page } from '@playwright/test';
import { checkBeforeInviting } from '../../local-platform/areas/enrolment/user-checks';
import type { RunningPlatform } from '../../local-platform/start';
import {
  addContact,
  addPartner,
  addStaff,
  addVirtualPatient,
} from '../../local-platform/world/builders';
import type { Person } from '../../local-platform/world/people';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage } from '../support/alerts';
import { button, openTab } from '../support/controls';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import {
  agreeTo,
  beginNewPatient,
  chooseRole,
  chooseSite,
  chooseSites,
  chooseTag,
  field,
  fill,
  fillPatient,
  named,
  openFromSearch,
  pickDuplicate,
  pickDuplicateOnly,
  submit,
  toggle,
} from './forms';

type Kind = 'patient' | 'staff' | 'partner';

/**
 * Opens the form for one kind and makes the choices that come before the personal details.
 * Patients get a single site and no role, so they return early; the other two kinds have a tab, a
 * role and a list of sites.
 */
async function begin(page: Page, kind: Kind): Promise<void> {
  if (kind === 'patient') {
    // The button is labelled by task, and this helper runs under both /user/add and /user/invite.
    await button(page, /^(Add|Invite) patient$/).click();
    return chooseSite(page, 'Harbour Street');
  }
  await openTab(page, kind === 'staff' ? 'Staff' : 'Partner');
  await chooseRole(page, kind === 'staff' ? 'Nurse' : 'Partner');
  await chooseSites(page, 'Harbour Street');
}

/** Over whoever is in the form. */
async function enter(page: Page, kind: Kind, name: string, born: string): Promise<void> {
  const [first, last] = name.split(' ');
  const email = `${first.toLowerCase()}@mail.test`;
  // The date of birth is used for patients alone, which is why tests about staff pass an empty
  // string.
  if (kind === 'patient') return fillPatient(page, name, born, { "Patient's email": email });
  const fields =
    kind === 'staff'
      ? ['First name', 'Last name', 'Email']
      : ["Partner's first name", "Partner's last name", "Partner's email"];
  // The order of the labels matters: first name, last name and address are matched to them by
  // position.
  await fill(page, { [fields[0]]: first, [fields[1]]: last, [fields[2]]: email });
}

/**
 * The username equals the address that enter() derives from "Zoe Abbott", so a stored Zoe matches
 * the typed one. The mobile number isn't typed by enter(), so finding it on the next person would
 * mean that it came from her record.
 */
const zoe = {
  ...{ firstName: 'Zoe', lastName: 'Abbott', username: 'zoe@mail.test', siteIds: [7] },
  mobile: '+12125550199',
};
/**
 * Puts Zoe straight into the world, without the app, and returns her record. Call it before the
 * step that looks for matching people, or there is nobody to pick.
 */
const known: Record<Kind, (platform: RunningPlatform) => Person> = {
  patient: ({ world }) =>
    addVirtualPatient(world, { ...zoe, dateOfBirth: '03/07/1950', userTagIds: [601] }),
  staff: ({ world }) => addStaff(world, { ...zoe, account: 'none' }),
  partner: ({ world }) => addPartner(world, { ...zoe, account: 'none' }),
};

/**
 * The label of the button depends on the form. The anchors keep longer labels that contain
 * "Submit" from matching.
 */
const save = /^(Submit|Save patient details)$/;

/** With details that the next one must not get. */
async function enterZoe(page: Page, kind: Kind): Promise<void> {
  await begin(page, kind);
  await enter(page, kind, 'Zoe Abbott', '03/07/1950');
  // Each kind has its own tag to leave behind. The loop over the mishaps later expects an empty
  // list of tags for Paula.
  await chooseTag(
    page,
    { patient: 'Fall risk', staff: 'Night shift', partner: 'Weekend cover' }[kind],
  );
  // The organization is asked of partners here, and Paula's must be undefined in the end.
  if (kind === 'partner') await fill(page, { Organization: 'Abbott Nursing' });
}

/**
 * One way for Zoe to be left in the form. The text becomes the middle of the test's title, the
 * task picks the page to open, and a test is made for each kind listed.
 */
interface Mishap {
  what: string;
  task: 'add' | 'invite';
  kinds: Kind[];
  /** What becomes of Zoe, whose form isn't emptied. */
  play: (page: Page, platform: RunningPlatform, kind: Kind) => Promise<unknown>;
}

const mishaps: Mishap[] = [
  {
    what: 'who was picked from the matching entries',
    task: 'invite',
    kinds: ['patient', 'staff', 'partner'],
    // Zoe is stored first and then typed, so that saving offers her as a match to pick.
    play: async (page, platform, kind) => {
      known[kind](platform);
      await enterZoe(page, kind);
      await button(page, save).click();
      await pickDuplicate(page, /Zoe Abbott/);
    },
  },
  ...[false, true].map((isLost): Mishap => ({
    what: `who was picked, and whose record came ${isLost ? 'at the second try' : 'late'},`,
    task: 'invite',
    kinds: ['patient'],
    // Lets the picked record arrive after Paula has been typed. In one variant it is merely late;
    // in the other the delayed request fails and is repeated by hand.
    play: async (page, platform, kind) => {
      known[kind](platform);
      await enterZoe(page, kind);
      await button(page, save).click();
      // Both faults are in place before the pick, because the pick itself sends the request.
      // Without an outage the second constant is simply false.
      const slow = platform.faults.hold('getPatientDetails');
      const outage = isLost && platform.faults.fail('getPatientDetails', 500);
      await pickDuplicateOnly(page, /Zoe Abbott/);
      // Typing may start only once the request is under way. Otherwise Paula could be entered
      // before the app had asked for Zoe's record, and the overlap would not be tested.
      await slow.hasArrived;
      // The veil keeps off taps, but no keys.
      await enter(page, kind, 'Paula Abbott', '01/02/1980');
      slow.end();
      if (outage) {
        await button(page, 'Try again').waitFor();
        // The outage ends before the button is pressed, so that the repeated request can succeed.
        outage.end();
        await button(page, 'Try again').click();
      }
      // The save button is usable again when the late record has been dealt with. Going on earlier
      // would make the outcome depend on timing.
      await expect(button(page, save)).toBeEnabled();
    },
  })),
  {
    what: 'who was opened from the search',
    task: 'invite',
    kinds: ['patient'],
    play: async (page, platform, kind) => {
      known[kind](platform);
      await openFromSearch(page, 'Zoe', 'Invite patient');
      // The address appears once the record has been loaded into the form, so this also keeps the
      // test from typing Paula too early.
      await expect(page.getByLabel("Patient's email")).toHaveValue('zoe@mail.test');
    },
  },
  {
    what: 'whose invitation was refused',
    task: 'invite',
    kinds: ['patient', 'staff', 'partner'],
    play: async (page, { faults }, kind) => {
      await enterZoe(page, kind);
      // The refusal comes with status 200 and an empty body, so the app has to recognise it by the
      // content and not by the status.
      const refusal = faults.fail(ApiEndpoints.prescribe, 200, {});
      await submit(page, 'will be invited');
      await closeMessage(page, "We couldn't send the invitation");
      // The fault would otherwise also meet Paula's invitation.
      refusal.end();
    },
  },
  {
    what: 'who was stored though no answer came',
    task: 'add',
    kinds: ['patient', 'staff', 'partner'],
    // Zoe is stored here by the app itself, not by the test. The reply is lost after the server
    // has done its work, so the form can't know whether she exists.
    play: async (page, { faults }, kind) => {
      await enterZoe(page, kind);
      faults.loseReply(ApiEndpoints.saveVirtualUser);
      await button(page, save).click();
      await agreeTo(page, 'will be added');
      await closeMessage(page, 'may have worked');
    },
  },
];

// Makes one test for each mishap and kind, twelve in all: three kinds each for the picked, the
// refused and the unanswered, and a patient for each of the other three.
for (const { what, task, kinds, play } of mishaps) {
  for (const kind of kinds) {
    test(`a ${kind} ${what} stays as they are when the next one is typed over them`, async ({
      page,
      platform,
    }) => {
      await openSignedIn(page, platform, 'scheduler', `/user/${task}`);
      await play(page, platform, kind);
      // The copy is needed because records may be changed in place; the same object compared with
      // itself would always be equal.
      const before = structuredClone(named(platform, 'Zoe Abbott'));
      // Two empty lists would be equal as well, so Zoe must be there exactly once before the
      // comparison means anything.
      expect(before).toHaveLength(1);
      await enter(page, kind, 'Paula Abbott', '01/02/1980');
      await button(page, save).click();
      // Without a date of birth only the user can tell.
      if (kind !== 'patient') {
        // Patients skip this question: 03/07/1950 and 01/02/1980 already show two different
        // people.
        await expect(page.locator('ion-alert')).toContainText('Zoe Abbott becomes Paula Abbott.');
        await answerAlert(page, 'Somebody else');
      }
      await agreeTo(page, 'Paula Abbott');
      await closeMessage(page, /was added|was invited|registered and invited/);
      expect(named(platform, 'Zoe Abbott')).toEqual(before);
      const own = { username: 'paula@mail.test', mobile: undefined, userTagIds: [] };
      // The list has one entry, so a second Paula would fail as well as one who took over a
      // number, a tag or an organisation.
      expect(named(platform, 'Paula Abbott')).toMatchObject([{ ...own, organisation: undefined }]);
    });
  }
}

// Each row holds the words for the title, the number stored and expected, and what is typed.
// Typing 2125550199 must give +12125550199 even though the picked patient has the same number,
// while an empty field must stay without one.
for (const [what, mobile, typed] of [
  ['without a number', undefined, ''],
  ['at the number of the household', '+12125550199', '2125550199'],
] as const) {
  test(`the patient after a picked one is invited ${what}, as was typed`, async ({
    page,
    platform,
  }) => {
    const born = '03/07/1950';
    // The number of the row replaces the one in the shared details, so in the first row Zoe is
    // stored without any.
    addVirtualPatient(platform.world, { ...zoe, dateOfBirth: born, mobile, mrn: 'MR-1' });
    await openSignedIn(page, platform, 'scheduler', '/user/invite');
    await begin(page, 'patient');
    await enter(page, 'patient', 'Zoe Abbott', '03/07/1950');
    // This number differs from the one in both rows, so it would be recognised if it reached
    // Paula.
    await fill(page, { "Patient's mobile number": '2125550123' });
    await button(page, save).click();
    await pickDuplicate(page, /Zoe Abbott/);
    await enter(page, 'patient', 'Paula Abbott', '01/02/1980');
    await fill(page, { "Patient's mobile number": typed });
    // Passes through the MRN field without typing. A visit alone must not count as entering Zoe's
    // MR-1 for Paula, whose MRN is expected to be undefined.
    await field(page, 'MRN').focus();
    await page.keyboard.press('Tab');
    await submit(page, 'Paula Abbott');
    await closeMessage(page, /was invited|registered and invited/);
    expect(named(platform, 'Paula Abbott')).toMatchObject([
      { username: 'paula@mail.test', mobile, mrn: undefined },
    ]);
  });
}

// Picks two known patients in turn in one form. The second must keep what is hers, so values of
// the first may neither stay in the form nor be written to her record.
test('who is picked after somebody else keeps the MRN, and the number its country', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  addVirtualPatient(world, { ...zoe, dateOfBirth: '03/07/1950', mrn: 'MR-1' });
  // The number starts with +44 while Zoe's starts with +1, so a country left over from her would
  // change it.
  const own = { mobile: '+442079460199', mrn: 'MR-2' };
  const paula = addVirtualPatient(world, {
    ...{ firstName: 'Paula', lastName: 'Abbott', dateOfBirth: '01/02/1980', siteIds: [7] },
    ...{ username: 'paula@mail.test', ...own },
  });
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  await begin(page, 'patient');
  // The order is essential: Paula comes last and is the one submitted, after the form has held
  // Zoe.
  for (const [name, born] of [
    ['Zoe Abbott', '03/07/1950'],
    ['Paula Abbott', '01/02/1980'],
  ]) {
    await enter(page, 'patient', name, born);
    await button(page, save).click();
    await pickDuplicate(page, new RegExp(name));
  }
  await submit(page, 'This patient will be invited');
  await closeMessage(page, 'registered and invited');
  // The builder returned this record before the app ran, so it is checked directly for changes.
  expect(paula).toMatchObject(own);
});

// Submitting again after a lost answer first looks for the person. This test changes the name
// during that search, and the question must compare Zoe with the name now in the form.
test('who is typed while the app looks for the last one does not take their place', async ({
  page,
  platform,
}) => {
  const { faults } = platform;
  await openSignedIn(page, platform, 'scheduler', '/user/add');
  await begin(page, 'staff');
  await enter(page, 'staff', 'Zoe Abbott', '');
  faults.loseReply(ApiEndpoints.saveVirtualUser);
  await submit(page, 'will be added');
  await closeMessage(page, 'may have worked');
  // The search is held before saving and released after the new name is in, which fixes the order
  // of events.
  const slow = faults.hold(ApiEndpoints.checkStaffExist);
  await button(page, save).click();
  await slow.hasArrived;
  await enter(page, 'staff', 'Paula Green', '');
  slow.end();
  await expect(page.locator('ion-alert')).toContainText('Zoe Abbott becomes Paula Green.');
  await answerAlert(page, 'Somebody else');
  await agreeTo(page, 'Paula Green');
  await closeMessage(page, 'was added');
  // Both colleagues must exist once, each with their own address: Paula neither renames Zoe nor is
  // lost.
  expect(named(platform, 'Zoe Abbott')).toMatchObject([{ username: 'zoe@mail.test' }]);
  expect(named(platform, 'Paula Green')).toMatchObject([{ username: 'paula@mail.test' }]);
});

test('a colleague does not get the password of the last one, whose answer was lost', async ({
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'scheduler', '/user/add');
  await begin(page, 'staff');
  await enter(page, 'staff', 'Zoe Abbott', '');
  await toggle(page, 'Create a password').check();
  // The password belongs to Zoe's sign-up. After "Somebody else" it must be gone from the form, so
  // that it has to be chosen anew.
  await fill(page, { Password: 'first-Day-1', 'Repeat the password': 'first-Day-1' });
  platform.faults.loseReply(ApiEndpoints.signupApi);
  await submit(page, 'Zoe Abbott');
  await closeMessage(page, 'may have worked');
  await enter(page, 'staff', 'Paula Green', '');
  await button(page, save).click();
  await answerAlert(page, 'Somebody else');
  await closeMessage(page, /password/);
  await expect(field(page, 'Password')).toHaveValue('');
  // Submitting stops at the message about the password, before anything of Paula is stored.
  expect(named(platform, 'Paula Green')).toEqual([]);
});

// Somebody with an active account is typed over a contact from the list. Being enrolled, Jon is to
// be asked about this patient, which shows as a single link request.
test('an enrolled contact who is typed over a listed one is asked', async ({ page, platform }) => {
  const { world } = platform;
  const jon = { firstName: 'Jon', lastName: 'Moss', username: 'jon@mail.test' };
  // The address is the one that enterContact() makes from "Jon", so the typed person is recognised
  // as this one.
  addContact(world, [world.person(104)], { ...jon, account: 'active' });
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  await openFromSearch(page, 'Nora', 'Invite alternate contact');
  await button(page, /Sophie Whitaker/).click();
  await button(page, 'Next').click();
  await enterContact(page, 'Jon');
  await button(page, 'Next').click();
  await button(page, 'Submit').click();
  await answerAlert(page, 'Somebody else');
  await agreeTo(page, 'is enrolled already');
  await closeMessage(page, /asked|invited/);
  expect(world.linkRequests).toHaveLength(1);
});

// Carries a deletion, a refused invitation and a separate user name into the form before the next
// colleague is typed, to see which of these reach her.
test('a colleague after a deleted one gets nothing of theirs', async ({ page, platform }) => {
  const { faults, world } = platform;
  // The empty list of sites and the zip code come after the shared details and so take precedence.
  // The zip code isn't typed anywhere, so Paula could get it from this record alone.
  addStaff(world, { ...zoe, branchId: world.linkedBranches[0].id, siteIds: [], zip: '10009' });
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  await begin(page, 'staff');
  await enter(page, 'staff', 'Zoe Abbott', '');
  await button(page, save).click();
  await pickDuplicate(page, /Zoe Abbott/);
  // The user name differs from the address, and the invitation must carry it while the record
  // keeps the address.
  await fill(page, { 'User name': 'green@mail.test' });
  const refusal = faults.fail(ApiEndpoints.prescribe, 200, {});
  await submit(page, 'will be deleted');
  await closeMessage(page, "We couldn't send the invitation");
  refusal.end();
  await enter(page, 'staff', 'Paula Green', '');
  // It was typed into the wrong form before, so the browser reports no change.
  await fill(page, { 'User name': 'green@mail.test' });
  await chooseTag(page, 'Pediatrics');
  await button(page, save).click();
  await answerAlert(page, 'Somebody else');
  await agreeTo(page, 'Paula Green');
  await closeMessage(page, 'was invited');
  // The tag 612 is the one chosen for Paula herself. It has to survive the clearing that removes
  // Zoe's number and zip code.
  const own = { username: 'paula@mail.test', mobile: undefined, zip: undefined, userTagIds: [612] };
  expect(named(platform, 'Paula Green')).toMatchObject([own]);
  expect(world.invitations).toMatchObject([{ userName: 'green@mail.test' }]);
});

// The first invitation is sent but its answer is lost. Submitting again finds it and finishes with
// Zoe, so the next one starts from a fresh form and must not refer to her.
test('whose invitation is there after all has no part in that of the next colleague', async ({
  page,
  platform,
}) => {
  const { faults, world } = platform;
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  await begin(page, 'staff');
  await enter(page, 'staff', 'Zoe Abbott', '');
  faults.loseReply(ApiEndpoints.prescribe);
  await submit(page, 'will be invited');
  await closeMessage(page, 'Submit again to find out');
  await submit(page, 'Zoe Abbott was invited already');
  await closeMessage(page, 'The staff was updated.');
  // The form is opened anew here, unlike in the tests that type over somebody.
  await begin(page, 'staff');
  await enter(page, 'staff', 'Paula Green', '');
  await submit(page, 'Paula Green');
  await closeMessage(page, 'was invited');
  const [first, next] = [...named(platform, 'Zoe Abbott'), ...named(platform, 'Paula Green')];
  // Exactly two invitations may exist, in this order, each pointing to its own person. A second
  // one for Zoe would make the list too long.
  expect(world.invitations).toMatchObject([
    { virtualUserId: first.id },
    { virtualUserId: next.id },
  ]);
});

// Covers the opposite answer: the person is the same and the name is corrected. Closing the
// question with Escape counts as no answer, so the record must be as before.
test('who corrects a patient is asked, and a question that is closed changes nothing', async ({
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  await begin(page, 'patient');
  await enter(page, 'patient', 'Ravi Menon', '06/01/1976');
  await button(page, save).click();
  // Ravi is already among the people of the world, so no builder is called before he is picked.
  await pickDuplicate(page, /Ravi Menon/);
  const ravi = platform.world.person(136);
  const before = structuredClone(ravi);
  await fill(page, { "Patient's last name": 'Menonn' });
  await button(page, save).click();
  const question = page.getByRole('alertdialog');
  await expect(question).toContainText('Ravi Menon (06/01/1976) becomes Ravi Menonn (06/01/1976).');
  await expectAccessible(page);
  await page.keyboard.press('Escape');
  await expect(question).toHaveCount(0);
  expect(ravi).toEqual(before);
  // Two questions follow each other: first whether the name changes, then the usual one before
  // sending.
  await submit(page, 'becomes Ravi Menonn');
  await agreeTo(page, 'Ravi Menonn');
  await closeMessage(page, 'invited');
  expect(ravi).toMatchObject({ lastName: 'Menonn' });
});

// The form knows just the name and date of birth of this patient. Storing them again from it would
// empty the zip code and number, so the patient must be linked to the contact without being
// rewritten.
test('a known patient who is only named for a contact keeps their record, also at a second try', async ({
  page,
  platform,
}) => {
  // Assigning changes the record in the world and returns it, so later changes by the app show up
  // here. The copy is taken after these additions.
  const patient = Object.assign(known.patient(platform), { zip: '10001', mobile: '+12125550199' });
  const before = structuredClone(patient);
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  await beginNewPatient(page, 'Zoe Abbott', '03/07/1950');
  await toggle(page, 'Sign up an alternate contact').check();
  await submit(page, 'Sign up somebody who looks after this patient?', 'Next');
  await enterContact(page, 'Jon');
  await button(page, 'Next').click();
  // The first try loses the answer to a save, and the second must neither touch the patient nor
  // add another Jon.
  platform.faults.loseReply(ApiEndpoints.saveVirtualUser);
  await submit(page, 'Jon Moss');
  await closeMessage(page, 'No answer has come');
  await submit(page, 'Jon Moss');
  await closeMessage(page, 'invited');
  expect(patient).toEqual(before);
  expect(named(platform, 'Jon Moss')).toMatchObject([{ patientIds: [patient.id] }]);
});

// Here nobody is stored under this name when the form is begun. The patient appears just before
// the submission, so what the form found out earlier is out of date.
test('a patient whom a colleague adds while their contact is typed in keeps their record', async ({
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  await beginNewPatient(page, 'Zoe Abbott', '03/07/1950');
  await toggle(page, 'Sign up an alternate contact').check();
  await button(page, 'Next').click();
  await enterContact(page, 'Jon');
  await button(page, 'Next').click();
  // Adding the patient must come after the contact step; earlier, it would be the case of a
  // patient known from the start.
  const patient = Object.assign(known.patient(platform), { zip: '10001', mrn: 'MR-9' });
  const before = structuredClone(patient);
  const refusal = platform.faults.fail(ApiEndpoints.sendNotificationEmail, 500);
  await submit(page, 'Jon Moss');
  // Any message will do, since it is the record after the second try that matters.
  await closeMessage(page, /./);
  refusal.end();
  await submit(page, 'Jon Moss');
  await closeMessage(page, 'invited');
  expect(patient).toEqual(before);
});

// The same lost answer has two outcomes. Somebody who was stored before is left alone, whereas
// somebody the form itself has just added is updated by the next try.
test('after a lost answer, who was here before keeps their record, and a new colleague is corrected', async ({
  page,
  platform,
}) => {
  const { faults } = platform;
  // The staff ID and the second site aren't entered in the form, so an overwritten record would
  // lose them.
  const colleague = Object.assign(known.staff(platform), { staffId: 'S-7', siteIds: [7, 9] });
  const before = structuredClone(colleague);
  await openSignedIn(page, platform, 'scheduler', '/user/add');
  await begin(page, 'staff');
  await enter(page, 'staff', 'Zoe Abbott', '');
  faults.loseReply(ApiEndpoints.saveVirtualUser);
  await submit(page, 'will be added');
  await closeMessage(page, 'may have worked');
  await button(page, save).click();
  await closeMessage(page, 'This person is here already.');
  expect(colleague).toEqual(before);

  await begin(page, 'staff');
  await enter(page, 'staff', 'Paula Green', '');
  await chooseTag(page, 'Night shift');
  faults.loseReply(ApiEndpoints.saveVirtualUser);
  await submit(page, 'will be added');
  await closeMessage(page, 'may have worked');
  // The tag was stored although no answer came. The second try then has to turn [611] into an
  // empty list on the same single record.
  expect(named(platform, 'Paula Green')).toMatchObject([{ userTagIds: [611] }]);
  await button(page, 'Remove the tag Night shift').click();
  await submit(page, 'will be added');
  await closeMessage(page, 'was added');
  expect(named(platform, 'Paula Green')).toMatchObject([{ userTagIds: [] }]);
});

test('nobody is invited without an address, once that of the last colleague has gone', async ({
  page,
  platform,
}) => {
  known.staff(platform);
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  await begin(page, 'staff');
  await enter(page, 'staff', 'Zoe Abbott', '');
  await button(page, save).click();
  await pickDuplicate(page, /Zoe Abbott/);
  // The address is cleared together with the change of name. Zoe's record still has a mobile
  // number, which must not stand in for Paula's missing contact details either.
  await fill(page, { 'First name': 'Paula', Email: '' });
  await button(page, save).click();
  await answerAlert(page, 'Somebody else');
  await closeMessage(page, 'Please enter an email address or a mobile number.');
});

// Father and son share a name and a patient. When the answer is lost, looking for the new contact
// by name would find the father, so the two must be told apart by more than that.
test('a son who is a contact, too, does not take the place of his father', async ({
  page,
  platform,
}) => {
  const { faults, world } = platform;
  await openSignedIn(page, platform, 'scheduler', '/user/add');
  await begin(page, 'patient');
  await enter(page, 'patient', 'Zoe Abbott', '03/07/1950');
  await submit(page, 'will be added', 'Save patient details');
  await closeMessage(page, 'was added');
  const name = { firstName: 'Jon', lastName: 'Moss', account: 'none' } as const;
  // He is added without an address, after the patient has been stored, because the builder needs
  // her record to link him to.
  const father = addContact(world, named(platform, 'Zoe Abbott'), name);
  const before = structuredClone(father);
  await enterContact(page, 'Jon');
  await fill(page, { Relation: 'Son' });
  faults.loseReply(ApiEndpoints.createAlternateContact);
  await submit(page, 'will be added');
  await closeMessage(page, 'may have worked');
  await submit(page, 'will be added');
  // The second try may find the son stored by the first, so either wording is accepted.
  await closeMessage(page, /was (added|updated)/);
  // The father comes first and unchanged, and the son is a second entry with his own address.
  expect(named(platform, 'Jon Moss')).toMatchObject([before, { username: 'jon@mail.test' }]);
});

/**
 * Two ways for a contact to be in the form already. Both end on the contact step, ready for
 * typing. The second entry is also used by its index in a later test, so keep the order.
 */
const contacts = [
  {
    what: 'a listed contact',
    play: async (page: Page) => {
      await openFromSearch(page, 'Nora', 'Invite alternate contact');
      await button(page, /Sophie Whitaker/).click();
      await button(page, 'Next').click();
    },
    name: 'Sophie Whitaker',
  },
  {
    what: 'a new contact whose invitation was refused',
    // The patient and Jon go through a submission that fails at the email. Going back one step
    // from the review then leads to his details.
    play: async (page: Page, { faults }: RunningPlatform) => {
      await beginNewPatient(page, 'Zoe Abbott', '03/07/1950');
      await toggle(page, 'Sign up an alternate contact').check();
      await button(page, 'Next').click();
      await enterContact(page, 'Jon');
      await button(page, 'Next').click();
      const refusal = faults.fail(ApiEndpoints.sendNotificationEmail, 500);
      await submit(page, 'Jon Moss');
      await closeMessage(page, /./);
      refusal.end();
      await button(page, 'Previous').click();
    },
    name: 'Jon Moss',
  },
];

async function enterContact(page: Page, first: string): Promise<void> {
  const name = { "Contact's first name": first, "Contact's last name": 'Moss' };
  await fill(page, { ...name, "Contact's email": `${first.toLowerCase()}@mail.test` });
}

for (const { what, play, name } of contacts) {
  test(`${what} stays who they are when the next one is typed over them`, async ({
    page,
    platform,
  }) => {
    await openSignedIn(page, platform, 'scheduler', '/user/invite');
    // Marks a contact who exists before the form is opened. Sophie is found here; Jon isn't stored
    // until play() runs, so for him the loop does nothing.
    for (const one of named(platform, name)) one.optedOutOf = ['sms'];
    await play(page, platform);
    const before = structuredClone(named(platform, name));
    expect(before).toHaveLength(1);
    await enterContact(page, 'Paula');
    await button(page, 'Next').click();
    await button(page, 'Submit').click();
    await expect(page.locator('ion-alert')).toContainText(`${name} becomes Paula Moss.`);
    await answerAlert(page, 'Somebody else');
    await agreeTo(page, 'Paula Moss');
    await closeMessage(page, 'invited');
    expect(named(platform, name)).toEqual(before);
    // The new contact looks after the same patients as the old one, but must not take over the
    // choice to get no text messages.
    const { patientIds } = before[0];
    expect(named(platform, 'Paula Moss')).toMatchObject([
      { username: 'paula@mail.test', mobile: undefined, optedOutOf: [], patientIds },
    ]);
  });
}

// Changes the patient as well as the contact after a refusal. Jon's address was typed in this form
// and is still there when the first name alone is replaced.
test('the next contact gets no address of the last one, also when their patient is known', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  await contacts[1].play(page, platform);
  // The helper ends on the contact step, so one more step back reaches the patient.
  await button(page, 'Previous').click();
  await fillPatient(page, 'Ravi Menon', '06/01/1976');
  await submit(page, 'Sign up somebody who looks after this patient?', 'Next');
  await fill(page, { "Contact's first name": 'Paula' });
  await button(page, 'Next').click();
  await button(page, 'Submit').click();
  await expect(page.locator('ion-alert')).toContainText('Jon Moss becomes Paula Moss.');
  await answerAlert(page, 'Somebody else');
  await closeMessage(page, 'Please enter an email address or a mobile number.');
  await button(page, 'Previous').click();
  await enterContact(page, 'Paula');
  await button(page, 'Next').click();
  await submit(page, 'Paula Moss');
  await closeMessage(page, 'invited');
  expect(named(platform, 'Jon Moss')).toMatchObject([{ username: 'jon@mail.test' }]);
  // The link is to Ravi, number 136, and not to Zoe, with whom the form began.
  expect(named(platform, 'Paula Moss')).toMatchObject([
    { username: 'paula@mail.test', patientIds: [136] },
  ]);
  // The mail to Jon was refused and never repeated, so a single message to Paula remains.
  expect(world.mailbox.sent.map(({ to }) => to)).toEqual(['paula@mail.test']);
});

// Each row gives the words for the title, the caregiver's address and the question to expect. The
// second address belongs to somebody enrolled, so the same steps lead to a request instead of an
// invitation.
for (const [what, email, question] of [
  ['invitation', 'cal@mail.test', 'Cal Moss'],
  ['request to look after one more patient', 'elena.santos@mail.test', 'is enrolled already'],
]) {
  test(`the next caregiver gets no address of the last one, whose ${what} was refused`, async ({
    page,
    platform,
  }) => {
    const { faults, world } = platform;
    // The workflow is set before signing in, so that the app starts with caregivers enabled for
    // patients.
    world.tenant.config[ConfigKeys.defaultPatientsWorkflow] = 'caregiver';
    // Builds the three labels in order, for example "Caregiver's first name", for use as keys when
    // filling in the form.
    const [first, last, address] = ['first name', 'last name', 'email'].map(
      (one) => `Caregiver's ${one}`,
    );
    await openSignedIn(page, platform, 'scheduler', '/user/invite');
    await openFromSearch(page, 'Henry', 'Invite caregiver');
    await button(page, 'Next').click();
    await fill(page, { [first]: 'Cal', [last]: 'Moss', [address]: email });
    await button(page, 'Next').click();
    const refusal = faults.fail(ApiEndpoints.prescribe, 200, {});
    await submit(page, question);
    await closeMessage(page, "We couldn't send the invitation");
    refusal.end();
    await button(page, 'Previous').click();
    // The last name and address are left as they were, which puts Cal's address under Paula's
    // name.
    await fill(page, { [first]: 'Paula' });
    await button(page, 'Next').click();
    await button(page, 'Submit').click();
    await expect(page.locator('ion-alert')).toContainText('Cal Moss becomes Paula Moss.');
    await answerAlert(page, 'Somebody else');
    await closeMessage(page, 'Please enter an email address or a mobile number.');
    // Neither the refused attempt nor the one stopped for lack of an address may have sent mail.
    expect(world.mailbox.sent).toEqual([]);
  });
}

// The number starts with +44 and has to come through two submissions unchanged, whether or not the
// search result says which country it belongs to.
for (const isNamed of [true, false]) {
  test(`a picked colleague keeps their number, whose country the server ${isNamed ? 'names' : "doesn't name"}`, async ({
    page,
    platform,
  }) => {
    const { faults, world } = platform;
    const colleague = Object.assign(known.staff(platform), { mobile: '+442079460199' });
    await openSignedIn(page, platform, 'scheduler', '/user/invite');
    await begin(page, 'staff');
    await enter(page, 'staff', 'Zoe Abbott', '');
    const names = { firstname: 'Zoe', lastname: 'Abbott', email: zoe.username };
    // The reply is made by the platform's own check for the same names, so it differs from a real
    // one just in the country fields. Spreading false adds nothing, which leaves the rows as they
    // are when the country is named.
    const { data, ...reply } = checkBeforeInviting(world, colleague, names);
    const country = { country_code: undefined, countryIsoCode: undefined };
    const usersList = data?.usersList?.map((row) => ({ ...row, ...(!isNamed && country) }));
    // The fault serves here to return a prepared reply with status 200, not an error.
    const check = faults.fail(ApiEndpoints.checkPatientForCaregiverDocument, 200, {
      ...reply,
      data: { ...data, usersList },
    });
    await button(page, save).click();
    await pickDuplicate(page, /Zoe Abbott/);
    check.end();
    // The second try finds them stored by the first.
    const refusal = faults.fail(ApiEndpoints.prescribe, 200, {});
    await submit(page, 'will be invited');
    await closeMessage(page, "We couldn't send the invitation");
    refusal.end();
    await submit(page, 'will be invited');
    await closeMessage(page, 'invited');
    expect(colleague.mobile).toBe('+442079460199');
  });
}
