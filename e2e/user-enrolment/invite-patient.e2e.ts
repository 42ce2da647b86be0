/*
 * Takes patients, alternate contacts and caregivers through the invitation form in a browser, then
 * reads the local platform's people, invitations, mail and received calls to see that nobody is
 * doubled, lost or changed by accident. People are typed in as new or handed over from the patient
 * search or from a patient's list of contacts. The objects taken from the platform's world are
 * live records, so tests change them to prepare a case and clone them where a before-and-after
 * comparison is needed. Many steps repeat a submission after a fault, and the checks at the end
 * cover the attempts together.
 */
import { linksIn } from '../../local-platform/world/mailbox';
import { switchOn } from '../../local-platform/world/settings';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage } from '../support/alerts';
import { button, openTab } from '../support/controls';
import { openSignedIn } from '../support/session';
import { signInHere, signOut } from '../support/sign-in';
import { expect, test } from '../support/test';
import {
  beginNewPatient,
  chooseSite,
  chooseTag,
  field,
  fill,
  fillPatient,
  lastBody,
  named,
  openFromSearch,
  pickDuplicate,
  submit,
  toggle,
} from './forms';

test('a new patient is invited once, and a duplicate is picked in place of a second record', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  switchOn(world, ConfigKeys.allowPrefillingDuringPartialEnrollment);
  const reach = { "Patient's mobile number": '2125550199', "Patient's email": 'zoe@mail.test' };
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  await beginNewPatient(page, 'Zoe Abbott', '03/07/1950', reach);
  await expectAccessible(page);
  // Enter in a field must submit the form just as the button does, so the confirmation is answered
  // directly here.
  await field(page, "Patient's email").press('Enter');
  await answerAlert(page, 'Invite');
  await closeMessage(page, 'The patient was registered and invited.');
  // The request already names the patient's record, so that record has to be saved before the
  // enrolment call is made. The birth date is typed month first and sent in words: 03/07/1950
  // becomes Mar 7, 1950.
  expect(lastBody(platform, ApiEndpoints.enrollWrapper)).toMatchObject({
    referralCodes: 'OKAFOR-PATIENT',
    data: {
      finalSubmission: '1',
      userInfo: {
        userId: 'zoe@mail.test',
        birthDate: 'Mar 7, 1950',
        virtualUserId: named(platform, 'Zoe Abbott')[0].id,
        sites: [{ siteId: '7', siteName: 'Harbour Street' }],
      },
    },
  });
  expect(world.mailbox.sent).toMatchObject([{ to: 'zoe@mail.test' }]);
  // The setting for prefilling was switched on above, and the submission must say no all the same.
  expect(world.enrolmentSubmissions).toMatchObject([{ allowPrefilling: 'no' }]);

  // The same person is entered once more, now with an MRN. The open invitation has to stop this
  // attempt, so the form is left without saving.
  await beginNewPatient(page, 'Zoe Abbott', '03/07/1950', { ...reach, MRN: 'MR-9' });
  await button(page, 'Submit').click();
  await closeMessage(page, 'Open invitations: 1');
  await button(page, 'Back').click();
  await answerAlert(page, 'Leave without saving');

  await beginNewPatient(page, 'Ravi Menon', '06/01/1976', { "Patient's email": 'r@mail.test' });
  await button(page, 'Submit').click();
  await page.getByRole('radio', { name: /Ravi Menon/ }).check();
  await expectAccessible(page);
  // A radio button is checked but not confirmed. Escape must drop that choice, so the next Submit
  // asks about the duplicate again.
  await page.keyboard.press('Escape');
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await button(page, 'Submit').click();
  await pickDuplicate(page, /Ravi Menon.*Virtual patient/);
  // The picked record must not replace the address that the user has typed.
  await expect(field(page, "Patient's email")).toHaveValue('r@mail.test');
  await submit(page, 'This patient will be invited');
  await closeMessage(page, 'registered and invited');
  // Ravi's virtual record 136 is reused: there is still one person of that name, and the
  // invitation points to him.
  expect(named(platform, 'Ravi Menon')).toHaveLength(1);
  expect(world.invitations.at(-1)).toMatchObject({ virtualUserId: 136 });
});

test('whose record is there without an invitation is not taken for invited', async ({
  page,
  platform,
}) => {
  const { faults, world } = platform;
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  await beginNewPatient(page, 'Zoe Abbott', '03/07/1950', { "Patient's email": 'zoe@mail.test' });
  // Three attempts follow. The first loses the reply to saving the record, the second the reply to
  // the enrolment, and the third meets no fault. A record that exists must not be read as a sent
  // invitation, nor may a retry create another record.
  faults.loseReply(ApiEndpoints.saveVirtualUser);
  await submit(page, 'Zoe Abbott');
  await closeMessage(page, "the invitation hasn't gone out yet");

  faults.loseReply(ApiEndpoints.enrollWrapper);
  await submit(page, 'will be invited');
  await closeMessage(page, "the invitation hasn't gone out yet");
  expect(world.invitations).toEqual([]);

  await submit(page, 'will be invited');
  await closeMessage(page, 'The patient was invited');
  expect(named(platform, 'Zoe Abbott')).toHaveLength(1);
  expect(world.mailbox.sent).toMatchObject([{ to: 'zoe@mail.test' }]);
});

test('a virtual patient from the search is saved only with her record, and keeps it', async ({
  page,
  platform,
}) => {
  // Object.assign returns the record it was given, so irene stays the platform's own object and
  // shows later what the invitation did to it.
  const irene = Object.assign(platform.world.person(137), { userTagIds: [601] });
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  const outage = platform.faults.fail('getPatientDetails', 500);
  // This fault is never ended, unlike the one before it. The tags can't be loaded during the whole
  // test, and tag 601 must still be on the record at the end.
  platform.faults.fail(ApiEndpoints.getUserTags, 500);
  await openFromSearch(page, 'Irene', 'Invite patient');
  await expect(button(page, 'Try again')).toBeVisible();
  // Saving without the loaded record could overwrite what the form doesn't know, so Submit stays
  // disabled until Try again succeeds.
  await expect(button(page, 'Submit')).toBeDisabled();
  outage.end();
  await button(page, 'Try again').click();
  await submit(page, 'Irene Kowalski has no account yet');
  await closeMessage(page, 'registered and invited');

  expect(irene).toMatchObject({ siteIds: [9], userTagIds: [601], optedOutOf: ['email', 'sms'] });
  expect(platform.world.invitations).toMatchObject([{ virtualUserId: 137 }]);
  // The invitation began in the search, so it ends there and not on an empty form.
  await expect(page).toHaveURL('/user/search-patients');
});

test('who is typed over a deleted patient gets nothing of theirs', async ({ page, platform }) => {
  const [peter] = named(platform, 'Peter Whitcomb');
  // Peter gets a mobile number and a ZIP code so that anything carried over to Paula would show up
  // in the last check.
  Object.assign(peter, { mobile: '+12125550177', zip: '10009' });
  switchOn(platform.world, ConfigKeys.makeMrnFieldMandatoryInPatientInvite);
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  await openFromSearch(page, 'Peter', 'Invite patient');
  await chooseSite(page, 'Eastgate');
  // The refusal comes after the deletion was confirmed and keeps the form open with Peter's
  // details in it, which is the state that Paula is then typed over.
  const refusal = platform.faults.fail(ApiEndpoints.prescribe, 200, {});
  await submit(page, 'Peter Whitcomb will be deleted');
  await closeMessage(page, "We couldn't send the invitation");
  refusal.end();
  await fillPatient(page, 'Paula Abbott', '01/02/1980', { "Patient's email": 'paula@mail.test' });
  await button(page, 'Submit').click();
  // The MRN is mandatory here, so this message shows that Peter's MRN was not kept for Paula.
  await closeMessage(page, 'Please enter the MRN.');
  await fill(page, { MRN: 'MR-7' });
  await submit(page, 'Paula Abbott');
  await closeMessage(page, 'invited');
  // The two undefined values matter: Paula typed neither a number nor a ZIP code, so Peter's must
  // not appear.
  const own = { username: 'paula@mail.test', mobile: undefined, zip: undefined, mrn: 'MR-7' };
  expect(named(platform, 'Paula Abbott')).toMatchObject([own]);
});

test('a patient of a linked branch is deleted only when an invitation can follow', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  const [peter] = named(platform, 'Peter Whitcomb');
  // splice(0) empties the platform's list in place and hands back the codes, which are restored
  // further down.
  const codes = world.referralCodes.splice(0);
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  await openFromSearch(page, 'Peter', 'Invite patient');
  await chooseSite(page, 'Eastgate');
  await submit(page, 'The account of Peter Whitcomb will be deleted');
  await closeMessage(page, 'no referral code');
  // The user has confirmed the deletion, yet no call went out. The referral code must be looked up
  // first, since deleting first would cost Peter his account with no invitation to replace it.
  expect(platform.received(ApiEndpoints.deleteUser)).toEqual([]);

  world.referralCodes = codes;
  // The status 0 inside a reply with HTTP status 200 is the refusal that the form has to notice.
  const refusal = platform.faults.fail(ApiEndpoints.deleteUser, 200, { status: 0 });
  await submit(page, 'Peter Whitcomb will be deleted');
  // The s flag lets the dot match line breaks, as the two parts of the message may stand on
  // different lines.
  await closeMessage(page, /couldn't delete the earlier account.*has an account/s);
  refusal.end();

  // After the failed deletion Peter is chosen from the list again, so the second invitation starts
  // from a new hand-over, with the site chosen anew.
  await button(page, /Peter Whitcomb/).click();
  await button(page, 'Invite patient').click();
  await chooseSite(page, 'Eastgate');
  await submit(page, 'Peter Whitcomb will be deleted');
  await closeMessage(page, 'registered and invited');
  await expect(page).toHaveURL('/user/search-patients');
  // Ionic can keep earlier pages in the DOM, so just the visible list is counted.
  await expect(page.locator('app-patients-list:visible')).toHaveCount(1);
  await expect(button(page, /Peter Whitcomb/)).toHaveCount(1);
  expect(world.invitations).toMatchObject([{ email: 'peter.whitcomb@mail.test' }]);

  await signOut(page);
  await expect(page).toHaveURL('/login');
  await page.goto(linksIn(world.mailbox.sent.at(-1)!)[0]);
  await page.getByLabel('New password').fill('Quiet-Harbor7');
  await button(page, 'Save').click();
  await page.getByRole('link', { name: 'Sign in' }).click();
  await signInHere(page, { username: 'peter.whitcomb@mail.test', password: 'Quiet-Harbor7' });
  await expect(page.getByText('Welcome, Peter')).toBeVisible();
  // peter is the object taken before the deletion and supplies the expected values. The lookup by
  // name must find one record that agrees with it in these fields but belongs to site 9, the newly
  // chosen one.
  const { dateOfBirth, mrn, zip, roleName, group } = peter;
  expect(named(platform, 'Peter Whitcomb')).toMatchObject([
    { dateOfBirth, mrn, zip, roleName, group, siteIds: [9] },
  ]);
});

test('a listed contact is invited, a new one comes with a new patient, an enrolled one is linked', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  // The clone is the state that Nora's record is compared with after her daughter's invitation.
  const nora = structuredClone(world.person(103));
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  await openFromSearch(page, 'Nora', 'Invite alternate contact');
  await button(page, /Sophie Whitaker/).click();
  await expect(field(page, "Patient's first name")).toBeDisabled();
  await button(page, 'Next').click();
  await expect(field(page, 'Relation')).toHaveValue('Daughter');
  // The form has loaded both people by now, and their user names change behind its back. The
  // chained assignment updates Nora's live record and the clone alike, so the later comparison
  // fails if the old name is written back. Sophie's mail must go to her new address.
  await button(page, 'Next').click();
  // Her new name to sign in with survives the invitation of her daughter.
  nora.username = world.person(103).username = 'nora@new.test';
  named(platform, 'Sophie Whitaker')[0].username = 'sophie@new.test';
  await expect(page.locator('app-review-step')).toContainText(/Nora.*Jan 1, 1960.*Sophie/);
  // The review has to open at its top and not at the scroll position of the previous step.
  await expect(page.getByRole('heading', { name: 'Your entry' })).toBeInViewport();
  await expectAccessible(page);
  await submit(page, 'will be invited');
  await closeMessage(page, 'registered and invited');
  expect(world.person(103)).toMatchObject({ ...nora });
  expect(named(platform, 'Sophie Whitaker')).toHaveLength(1);
  expect(world.mailbox.sent).toMatchObject([{ to: 'sophie@new.test' }]);

  // Stops before the invitation is submitted, because the three calls lead to different outcomes:
  // an address that is refused, a new contact after the correction, and a contact who is enrolled.
  const signUpFor = async (patient: string, email: string) => {
    await beginNewPatient(page, patient, '03/07/1950');
    await toggle(page, 'Sign up an alternate contact').check();
    await button(page, 'Next').click();
    await fill(page, { "Contact's first name": 'Eli', "Contact's last name": 'Ross' });
    await fill(page, { "Contact's email": email });
    await button(page, 'Next').click();
  };
  await page.goto('/user/invite');
  await signUpFor('Zoe Abbott', 'ann.lee@larkfield.test');
  // The address belongs to an existing user. Closing the alert leaves the contact step open with
  // the name still in it.
  await answerAlert(page, 'Close');
  await fill(page, { "Contact's email": 'eli@mail.test' });
  await button(page, 'Next').click();
  await submit(page, 'will be invited');
  await closeMessage(page, 'remaining details');
  const [zoe] = named(platform, 'Zoe Abbott');
  // Eli's record must refer to the id of Zoe's, so the patient has to be saved before the contact.
  expect(named(platform, 'Eli Ross')).toMatchObject([{ patientIds: [zoe.id] }]);

  await signUpFor('Yan Abbott', 'elena.santos@mail.test');
  // The reply is lost once, and the same submission is then repeated for the same patient and
  // contact.
  platform.faults.loseReply(ApiEndpoints.createAlternateContact);
  await submit(page, 'enrolled already');
  await closeMessage(page, "the invitation hasn't gone out yet");
  await submit(page, 'enrolled already');
  await closeMessage(page, 'remaining details');
  const [yan] = named(platform, 'Yan Abbott');
  expect(world.linkRequests.at(-1)).toMatchObject({ patientId: yan.id, contactId: 151 });
  expect(world.mailbox.sent.at(-1)).toMatchObject({ to: 'elena.santos@mail.test' });
  // An enrolled contact is asked, not linked at once: there is a request for Yan, but her own list
  // still holds patient 61 alone until she answers.
  expect(world.person(151).patientIds).toEqual([61]);
  expect(platform.received(ApiEndpoints.prescribe)).toEqual([]);
});

test("a caregiver is signed up without a change to the patient's record", async ({
  page,
  platform,
}) => {
  const { world } = platform;
  world.tenant.config[ConfigKeys.defaultPatientsWorkflow] = 'caregiver';
  switchOn(world, ConfigKeys.enableMultiAdmissions);
  // The number is set on the live record first and then cloned. Its prefix is not the +1 that
  // typed numbers get, so a rewrite by the form would show in the comparison.
  const henry = structuredClone(Object.assign(world.person(104), { mobile: '+445550101234' }));
  const signUp = async (email: string) => {
    await openFromSearch(page, 'Henry', 'Invite caregiver');
    await button(page, 'Next').click();
    // The caregiver step has no field for the relation, unlike the one for alternate contacts.
    await expect(field(page, 'Relation')).toHaveCount(0);
    await fill(page, { "Caregiver's first name": 'Cal', "Caregiver's last name": 'Moss' });
    await fill(page, { "Caregiver's email": email });
    await button(page, 'Next').click();
  };
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  await signUp('cal@mail.test');
  await submit(page, 'This caregiver will be invited');
  await closeMessage(page, 'The caregiver was invited');
  expect(world.person(104)).toMatchObject({ ...henry });
  expect(world.invitations).toMatchObject([{ userType: 'caregiver', patientId: 104 }]);

  await signUp('elena.santos@mail.test');
  await submit(page, 'This caregiver is enrolled already');
  await closeMessage(page, 'The caregiver was invited');
  expect(world.linkRequests).toMatchObject([{ patientId: 104, contactId: 151 }]);
  // One save for two sign-ups: the new caregiver needed a record, while the enrolled one and the
  // patient needed none.
  expect(platform.received(ApiEndpoints.saveVirtualUser)).toHaveLength(1);
});

test('a hand-over ends with its page, and Cancel leads back only to where it began', async ({
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'scheduler', '/user/add');
  await openFromSearch(page, 'Nora', 'Edit Patient');
  await submit(page, 'will be saved', 'Save patient details');
  await closeMessage(page, 'The patient was updated.');
  // A locator is looked up anew at each use, so this one keeps working after the page has been
  // left and reopened.
  const sophie = page.getByRole('listitem').filter({ hasText: 'Sophie' });
  const inviteSophie = async () => {
    // The exact name keeps out buttons whose names merely contain the word Invite.
    await sophie.getByRole('button', { name: 'Invite', exact: true }).click();
    await answerAlert(page, 'Invite');
  };
  await inviteSophie();
  await expect(field(page, "Patient's first name")).toHaveValue('Nora');
  await page.locator('app-patient-step').getByRole('button', { name: 'Cancel' }).click();
  // Cancel leads back to the list of contacts where the hand-over began, not to the search or an
  // empty form.
  await expect(page).toHaveURL('/user/add/alternate-lists');
  await expect(sophie).toBeVisible();

  // A tag that is saved with one contact's invitation is still there for the next one.
  await inviteSophie();
  await chooseTag(page, 'Fall risk');
  await button(page, 'Next').click();
  await expect(field(page, 'Relation')).toHaveValue('Daughter');
  await button(page, 'Next').click();
  await submit(page, 'will be invited');
  await closeMessage(page, 'registered and invited');
  await inviteSophie();
  await expect(button(page, 'Remove the tag Fall risk')).toBeVisible();

  // Peter would be deleted by his invitation; the next person's must know nothing of him.
  await page.goto('/user/invite');
  await openFromSearch(page, 'Peter', 'Invite patient');
  await expect(field(page, "Patient's first name")).toHaveValue('Peter');
  // Leaving the Patient tab must end the hand-over. Coming back gives a form in which Zoe is a new
  // patient with nothing to delete.
  await openTab(page, 'Staff');
  await openTab(page, 'Patient');
  await beginNewPatient(page, 'Zoe Abbott', '03/07/1950', { "Patient's email": 'zoe@mail.test' });
  await submit(page, 'This patient will be invited');
  await closeMessage(page, 'remaining details');
  // Peter came from the search but Zoe did not, so her invitation ends on the form itself.
  await expect(page).toHaveURL('/user/invite');
  expect(platform.received(ApiEndpoints.deleteUser)).toEqual([]);
});
