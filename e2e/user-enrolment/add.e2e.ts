/*
 * Signs in as a scheduler and walks through adding and editing patients, their contacts, staff and
 * partners, checking both what the page says and what the platform's world then holds. The form
 * helpers fill in and confirm, while `platform.faults` makes chosen calls fail or wait until
 * `end()` is called. People taken from the world are live objects: a test reads the result of a
 * save from them, and writes to them to play a colleague who changes the same record meanwhile.
 * Within a test the steps build on one another, so their order matters.
 */
import type { Page } from '@playwright/test';
import { changePrivileges } from '../../local-platform/areas/configuration';
import { addVirtualPatient } from '../../local-platform/world/builders';
import { switchOn } from '../../local-platform/world/settings';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { Privileges } from '../../src/app/core/constants/privileges';
import { anotherPage } from '../chat-room/room-page';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage } from '../support/alerts';
import { button, chooseCountry, openTab } from '../support/controls';
import { openSignedIn } from '../support/session';
import { signIn, signInHere, signOut } from '../support/sign-in';
import { expect, test } from '../support/test';
import {
  agreeTo,
  chooseRole,
  chooseSite,
  chooseSites,
  chooseTag,
  field,
  fill,
  fillPatient,
  lastBody,
  named,
  submit,
  toggle,
} from './forms';

const save = 'Save patient details';

test('a patient and her contact are added and edited, and a nurse finds her', async ({
  browser,
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'scheduler', '/user/add');
  // The same search is pressed twice, during the outage and after it, so that a failed call isn't
  // mistaken for a search that found nobody.
  const outage = platform.faults.fail(ApiEndpoints.checkPatientForCaregiverDocument, 500);
  await page.getByRole('searchbox').fill('Abbott');
  await button(page, 'Search').click();
  await expect(page.locator('app-patient-search')).toContainText('Something went wrong');
  outage.end();
  await button(page, 'Search').click();
  await expect(page.locator('app-patient-search')).toContainText('Nobody was found for "Abbott"');
  await expectAccessible(page);

  // The buttons that lead to a step go with the one before it, and would take the focus along.
  const form = page.locator('app-invite-patient');
  await button(page, 'Add patient').click();
  await expect(form).toBeFocused();
  // This leaves two mistakes at once, no site and a date that doesn't exist, and a third follows
  // when the last name is emptied. The form names one at a time, in the order site, last name,
  // date, and moves the focus to the field concerned.
  await fillPatient(page, 'Zoe Abbott', '02/31/1950', { MRN: 'MR-1061' });
  await button(page, save).click();
  await closeMessage(page, 'Please choose a site.');
  await expect(page.locator('#site-dropdown:visible')).toBeFocused();
  await chooseSite(page, 'Eastgate');
  await fill(page, { "Patient's last name": '' });
  await button(page, save).click();
  await closeMessage(page, 'Please enter the last name.');
  await expect(field(page, "Patient's last name")).toBeFocused();
  await fill(page, { "Patient's last name": 'Abbott' });
  await chooseTag(page, 'Fall risk');
  await button(page, save).click();
  await expect(page.getByText('Enter a real date')).toBeInViewport();
  await expect(field(page, "Patient's date of birth")).toBeFocused();
  // Month first and without leading zeros. It is sent as 07-03-1950, day first, and stored as
  // 03/07/1950, which the checks after the save tell apart.
  await fill(page, { "Patient's date of birth": '3/7/1950' });
  await toggle(page, 'Notify by text message').uncheck();
  await expectAccessible(page);
  await button(page, save).click();
  // There is no mobile number yet, and this question comes before the app reports that the ID is
  // taken. Once a number and another ID are filled in, the save goes straight to the question
  // whether to add her.
  await answerAlert(page, 'Continue without');
  await closeMessage(page, 'The ID MR-1061 belongs to Maria Santos.');

  await fill(page, { MRN: 'MR-9', "Patient's mobile number": '(212) 555-0199' });
  // The call succeeds as HTTP and only its body has the status 0, so the app has to look into the
  // answer to notice the failure.
  const refusal = platform.faults.fail(ApiEndpoints.saveVirtualUser, 200, { status: 0 });
  await submit(page, 'will be added', save);
  await closeMessage(page, 'Something went wrong');
  refusal.end();
  // A pasted blank, which the field loses as the question opens.
  await fill(page, { MRN: 'MR-9 ' });
  // Enter in a field must submit the form just as the button does.
  await field(page, 'MRN').press('Enter');
  await agreeTo(page, 'will be added');
  await closeMessage(page, 'The patient was added.');
  await expect(form).toBeFocused();
  expect(lastBody(platform, ApiEndpoints.checkUserExist)).toMatchObject({ dob: '07-03-1950' });
  const [zoe] = named(platform, 'Zoe Abbott');
  // The site, the tag and the switch come back as 9, 602 and an opt-out of `sms`, and (212)
  // 555-0199 has gained the prefix +1. The edit further down must leave all of these alone, so
  // they are compared again there.
  const stored = { siteIds: [9], userTagIds: [602], optedOutOf: ['sms'], mobile: '+12125550199' };
  expect(zoe).toMatchObject({ ...stored, account: 'none', dateOfBirth: '03/07/1950' });

  // Saving the patient leads on to her contact within the same page, where the tabs are gone and
  // the step can be skipped.
  await expect(page.locator('app-invite app-header')).toContainText('Add alternate contact');
  await expect(button(page, 'Skip')).toBeVisible();
  await expect(page.locator('app-segment-bar')).toHaveCount(0);
  await fill(page, {
    "Contact's first name": 'Ivy',
    "Contact's last name": 'Abbott',
    "Contact's email": 'ivy@mail.test',
    Relation: 'Sister',
  });
  await expectAccessible(page);
  await submit(page, 'contact will be added');
  await closeMessage(page, 'was added to');

  await button(page, /Ivy Abbott/).click();
  await button(page, 'Edit').click();
  await expect(page.locator('app-invite app-header')).toContainText('Edit alternate contact');
  await fill(page, { Relation: 'Twin' });
  // The object of the world itself, so what is assigned to it below is what the servers hold from
  // then on.
  const [ivy] = named(platform, 'Ivy Abbott');
  // By a colleague, in the meantime.
  ivy.mobile = '+12125550188';
  await submit(page, 'will be saved');
  await closeMessage(page, 'was updated');
  await expect(button(page, /Ivy Abbott/)).toBeVisible();
  const newer = { mobile: '+12125550188', contact: { relation: 'Twin' } };
  // The relation comes from the form and the number from the colleague. A save that sent back the
  // whole form as it was opened would lose the number.
  expect(ivy).toMatchObject({ patientIds: [zoe.id], ...newer });

  await button(page, /Ivy Abbott/).click();
  await button(page, 'Edit').click();
  // Cuts the tie to the patient after the form has opened, so only the save can find out.
  ivy.patientIds = [];
  await button(page, 'Submit').click();
  await closeMessage(page, 'Somebody has removed this contact');
  // Ties her to the patient again, because the list after the patient's edit is expected to show
  // her.
  ivy.patientIds = [zoe.id];

  await page.goto('/user/add/search-patients/zoe');
  await button(page, /Zoe Abbott/).click();
  await button(page, 'Edit Patient').click();
  await expect(button(page, 'Remove the tag Fall risk')).toBeVisible();
  // The ID can't be changed any more once the patient exists.
  await expect(field(page, 'MRN')).toBeDisabled();
  await fill(page, { "Patient's ZIP code": '10001' });
  await submit(page, 'will be saved', save);
  await closeMessage(page, 'The patient was updated.');
  await expect(button(page, /Ivy Abbott/)).toBeVisible();
  // An array must match in length too, so this also proves that the edit has made no second Zoe
  // Abbott. The ID is stored without the blank that was typed after it.
  expect(named(platform, 'Zoe Abbott')).toMatchObject([{ ...stored, zip: '10001', mrn: 'MR-9' }]);

  const nurse = await anotherPage(browser, platform);
  await openSignedIn(nurse, platform, 'nurse', '/patient-activity');
  // The nurse has a browser context of her own, so the scheduler's session plays no part in what
  // she sees.
  await expect(nurse.locator('app-patient-listing')).toContainText(/Zoe|Abbott/);
  await nurse.context().close();
});

test("a patient's new address is the name that she signs in with, and everybody hears of it", async ({
  page,
  platform,
}) => {
  const { world } = platform;
  const maria = platform.account('patient');
  // Taken before the edit, since the question quotes the old user name and the sign-in at the end
  // needs the password, which the new address leaves as it was.
  const { firstName, lastName, dateOfBirth, username, password } = maria;
  // A namesake is no reason to refuse her.
  addVirtualPatient(world, { firstName, lastName, dateOfBirth });
  await openSignedIn(page, platform, 'scheduler', '/user/add/search-patients/maria');
  // The namesake shares the name and the date of birth, so the search result is picked by the ID.
  await button(page, new RegExp(maria.mrn!)).click();
  await button(page, 'Edit Patient').click();
  await fill(page, { "Patient's email": 'maria@new.test' });
  await submit(page, `sign in with maria@new.test, and no longer with ${username}`, save);
  await closeMessage(page, 'The patient was updated.');
  // The newest message must have gone to the new address. That address then serves as the user
  // name below.
  const [{ to, text }] = world.mailbox.sent.slice(-1);
  expect([to, text]).toEqual(['maria@new.test', expect.stringContaining('sign in with maria@new')]);
  // The save leads on to this list, and a menu opened before would go with its page.
  await expect(page.locator('app-alternate-contact-list')).toBeVisible();
  await signOut(page);
  // Signing out has left the login page open, so this goes on there instead of loading it again.
  await signInHere(page, { username: to, password });
  await expect(page).toHaveURL('/home');
});

test('two people change one patient, and neither undoes what the other has done', async ({
  browser,
  page,
  platform,
}) => {
  // The stored person, read after each save and changed directly where a further colleague is
  // played.
  const irene = platform.world.person(137);
  const [email, zip] = ["Patient's email", "Patient's ZIP code"];
  const open = async (tab: Page, task: string) => {
    await openSignedIn(tab, platform, 'scheduler', `/user/${task}/search-patients/irene`);
    await button(tab, /Irene Kowalski/).click();
  };
  const colleague = await anotherPage(browser, platform);
  // Both pages search before either of them saves, so the first one still holds the old details
  // when the colleague is done.
  await open(page, 'add');
  await open(colleague, 'add');
  await button(colleague, 'Edit Patient').click();
  await fill(colleague, { "Patient's mobile number": '2125550111', [email]: 'irene@new.test' });
  await submit(colleague, 'will be saved', save);
  await closeMessage(colleague, 'The patient was updated.');

  // The details are still those of the search.
  await button(page, 'Edit Patient').click();
  // Waits until the form shows the colleague's address in place of the one from the search, before
  // anything is typed.
  await expect(field(page, email)).toHaveValue('irene@new.test');
  await fill(page, { [zip]: '10001' });
  // Other fields than the one typed here change while the form is open. There is no conflict, so
  // the save asks the usual question and must keep both sides' changes.
  Object.assign(irene, { mobile: '+442075550112', countryIsoCode: 'gb', userTagIds: [602] });
  await submit(page, 'will be saved', save);
  await closeMessage(page, 'The patient was updated.');
  const stored = { username: 'irene@new.test', mobile: '+442075550112', userTagIds: [602] };
  expect(irene).toMatchObject({ ...stored, zip: '10001' });

  await open(page, 'add');
  // Holds back the patient's details, so that the ZIP code is typed while they are still on their
  // way and must survive their arrival.
  const slow = platform.faults.hold('getPatientDetails');
  await button(page, 'Edit Patient').click();
  await fill(page, { [zip]: '10002' });
  // Now both have changed the same field, 10002 here and 10003 in the world, and the app has to
  // ask before it overwrites the other value.
  irene.zip = '10003';
  slow.end();
  await button(page, save).click();
  await expect(page.getByRole('alertdialog')).toContainText("Patient's ZIP code: 10003");
  await expectAccessible(page);
  await answerAlert(page, 'Cancel');
  // Cancelling must leave the colleague's value stored and the typed one in the form, for the next
  // save sends 10002 without its being typed again.
  expect(irene.zip).toBe('10003');
  await button(page, save).click();
  // Two questions follow one another this time, and each is answered with the same button.
  await answerAlert(page, 'Save');
  await answerAlert(page, 'Save');
  await closeMessage(page, 'The patient was updated.');
  expect(irene).toMatchObject({ ...stored, zip: '10002' });
  await colleague.context().close();
});

test('staff and a partner are added, and a colleague with a password signs in', async ({
  browser,
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'scheduler', '/user/add');
  // The roles fail to load as the tab opens, and the outage ends before the field is focused,
  // which makes the app ask for them again.
  const outage = platform.faults.fail(ApiEndpoints.getTenantRolesByPrivilege, 500);
  await openTab(page, 'Staff');
  await closeMessage(page, 'The local platform was told');
  outage.end();
  await chooseSites(page, 'Eastgate', 'Millbrook');
  // Whoever looks for a role finds them after all.
  await page.getByRole('combobox', { name: 'Role' }).focus();
  // With two sites chosen, one of them has to be named as the home site, through a picker of its
  // own.
  await chooseSite(page, 'Millbrook', /^Home site/);
  await chooseRole(page, 'Pharmacist');
  await chooseTag(page, 'Night shift');
  await fill(page, { 'First name': 'Vic', 'Last name': 'Ames', Email: 'vic@larkfield.test' });
  await fill(page, { 'Staff ID': ' S-1 ' });
  await field(page, 'Staff ID').press('Enter');
  await agreeTo(page, 'will be added');
  await closeMessage(page, 'The staff member was added.');
  // The blanks around the staff ID are gone, and the home site is the one picked, 12.
  expect(named(platform, 'Vic Ames')).toMatchObject([
    { account: 'none', roleId: 5, staffId: 'S-1', homeSiteId: 12, userTagIds: [611] },
  ]);

  // Nothing of the last colleague goes with the next one.
  await chooseSites(page, 'Millbrook');
  await chooseRole(page, 'Nurse');
  await toggle(page, 'Create a password').check();
  // The address is one that Ann Lee has already, so the first attempt is refused and only the
  // address needs to be corrected.
  await fill(page, { 'First name': 'Uma', 'Last name': 'Reed', Email: 'ann.lee@larkfield.test' });
  await fill(page, { Password: 'first-Day-1', 'Repeat the password': 'first-Day-1' });
  await expectAccessible(page);
  await button(page, 'Submit').click();
  await closeMessage(page, 'ann.lee@larkfield.test belongs to Ann Lee.');
  await fill(page, { Email: 'uma@larkfield.test' });
  await field(page, 'Email').press('Enter');
  await answerAlert(page, 'Save');
  await closeMessage(page, 'The account is ready.');
  // With a single site nobody picks a home site, and she has no tags. Had the form kept the last
  // colleague's choices, 12 and 611 would turn up here.
  expect(named(platform, 'Uma Reed')).toMatchObject([{ homeSiteId: undefined, userTagIds: [] }]);
  // The report may arrive later than the message, so it is polled. Exactly one is expected, though
  // two people have been added.
  await expect.poll(() => platform.reported('Create Enrollment Link')).toHaveLength(1);

  await openTab(page, 'Partner');
  await chooseRole(page, 'Provider');
  await expect(toggle(page, /on behalf/)).toHaveCount(0);
  await chooseSites(page, 'Eastgate');
  await fill(page, {
    "Provider's first name": 'Pia',
    "Provider's last name": 'Lund',
    'Mobile number': '2125550188',
    Organization: 'Lund Practice',
  });
  await submit(page, 'will be added');
  await closeMessage(page, 'The partner was added.');
  expect(named(platform, 'Pia Lund')).toMatchObject([
    { group: 20, roleName: 'Provider', organisation: 'Lund Practice' },
  ]);

  // A separate context without a session, so that she goes through the login page with the
  // password from the form.
  const colleague = await anotherPage(browser, platform);
  await signIn(colleague, { username: 'uma@larkfield.test', password: 'first-Day-1' });
  await expect(colleague).toHaveURL('/home');
  await colleague.context().close();
});

test('a number of another country keeps its leading 1', async ({ page, platform }) => {
  // The path doubles as the last name, which tells the two partners apart.
  for (const path of ['/user/add', '/user/invite']) {
    await openSignedIn(page, platform, 'scheduler', path);
    await openTab(page, 'Partner');
    await chooseRole(page, 'Provider');
    await chooseSites(page, 'Eastgate');
    await fill(page, {
      "Provider's first name": 'Pia',
      "Provider's last name": path,
      'Mobile number': '13800138000',
    });
    // The number is typed before the country is chosen. Its first digit is 1, like the prefix of
    // the American numbers above, and all eleven digits must still be sent, with +86 apart from
    // them.
    await chooseCountry(page, 'China');
    // This question and the message after it are cut short, so that they fit both adding and
    // inviting.
    await submit(page, 'will be');
    await closeMessage(page, /The partner was/);
    const stored = { countryCode: '+86', cell: '13800138000' };
    expect(lastBody(platform, ApiEndpoints.saveVirtualUser)).toMatchObject(stored);
  }
});

test('a clinic whose patients come from its pharmacy system is warned before adding one', async ({
  page,
  platform,
}) => {
  // Set before the sign-in, so that the app starts with it.
  switchOn(platform.world, ConfigKeys.enableProgressNoteIntegration);
  await openSignedIn(page, platform, 'scheduler', '/user/add');
  await button(page, 'Add patient').click();
  await expect(page.locator('ion-alert')).toContainText('Patients usually come from');
  // The first round declines the warning. The second presses the same button and agrees, and only
  // then is the form expected.
  await answerAlert(page, 'Cancel');
  await submit(page, 'Patients usually come from', 'Add patient');
  await expect(field(page, "Patient's first name")).toBeVisible();
});

test('the tabs follow the privileges while the page is open', async ({ page, platform }) => {
  const scheduler = platform.account('scheduler');
  await openSignedIn(page, platform, 'scheduler', '/user/add');
  await expect(page.getByRole('tab')).toHaveCount(3);
  // The change below has to reach the open page without a reload, so the test waits until the
  // user's socket has joined.
  await platform.sockets.untilJoined(scheduler);

  // The list replaces the old privileges instead of adding to them, which is why one tab of three
  // is left.
  changePrivileges(platform, scheduler, [Privileges.addVirtualPartnerUsers]);
  await expect(page.getByRole('tab')).toHaveCount(1);
  await expect(page.locator('app-invite-partner')).toBeVisible();
  changePrivileges(platform, scheduler, [Privileges.allowStaffEnrollment]);
  await expect(page).toHaveURL('/home');

  // Written straight into the world, without telling the page. Loading the address anew is what
  // makes the app notice.
  scheduler.privileges = [];
  await page.goto('/user/invite');
  await expect(page).toHaveURL('/access-denied');
});
