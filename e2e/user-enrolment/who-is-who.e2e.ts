/*
 * Checks how people are told apart or recognised when names, addresses and numbers overlap.
 * Contacts, patients, staff, caregivers and partners are entered through the pages for adding and
 * inviting, often twice with one detail changed. Each test then reads the platform's world to see
 * how many records and invitations came of it. Contacts that a test needs beforehand are put into
 * that world directly, before signing in.
 */
import { addContact } from '../../local-platform/world/builders';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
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
  field,
  fill,
  fillPatient,
  named,
  openFromSearch,
  pickDuplicate,
  submit,
} from './forms';

test('a contact who is a patient too gets a record of her own', async ({ page, platform }) => {
  const { world } = platform;
  // The constant assertion keeps 'none' as a literal type; otherwise it would widen to string when
  // the object is spread into the contact below.
  const number = { account: 'none', mobile: '+12125550166' } as const;
  const ivy = addContact(world, [world.person(103)], { firstName: 'Ivy', lastName: 'Moss' });
  Object.assign(ivy, { account: 'none', username: 'ivy@mail.test' });
  const eve = { ...number, firstName: 'Eve', lastName: 'Moss', username: '' };
  // Ivy can be reached by e-mail and Eve by mobile number alone, so both ways of matching a new
  // patient with a contact are tried.
  const contacts = [ivy, addContact(world, [world.person(103)], eve)];
  // A deep copy, since the contacts are live records that the pages could change, and the last
  // line checks that they did not.
  const before = structuredClone(contacts);

  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  await beginNewPatient(page, 'Ivy Moss', '03/07/1980', { "Patient's email": 'ivy@mail.test' });
  await submit(page, 'This patient will be invited');
  await closeMessage(page, 'remaining details');
  // The contact was there first and is skipped; the invitation must belong to the second Ivy Moss,
  // who is the patient.
  const [, patient] = named(platform, 'Ivy Moss');
  expect(world.invitations).toMatchObject([{ virtualUserId: patient.id }]);

  await page.goto('/user/add');
  await button(page, 'Add patient').click();
  await chooseSite(page, 'Harbour Street');
  const reach = { "Patient's mobile number": '2125550166' };
  await fillPatient(page, 'Eve Moss', '03/07/1982', reach);
  await submit(page, 'will be added', 'Save patient details');
  await closeMessage(page, 'The patient was added.');
  // The contact with her own role comes first, then the new patient: two records under one name.
  expect(named(platform, 'Eve Moss')).toMatchObject([{}, { roleName: 'Patient' }]);
  expect(contacts).toEqual(before);
});

test('an invitation goes to the typed address, and ends the one to a mistyped one', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  const [wrong, right] = ['zoe@mial.test', 'zoe@mail.test'];
  await beginNewPatient(page, 'Zoe Abbott', '03/07/1950', { "Patient's email": wrong });
  await submit(page, wrong);
  await closeMessage(page, 'remaining details');
  await beginNewPatient(page, 'Zoe Abbott', '03/07/1950', { "Patient's email": right });
  await button(page, 'Submit').click();
  // Name and birth date match the patient of the first round, so she is offered. Picking her must
  // not bring the mistyped address back into the form.
  await pickDuplicate(page, /Zoe Abbott/);
  await expect(field(page, "Patient's email")).toHaveValue(right);
  await submit(page, right);
  await closeMessage(page, 'remaining details');
  const zoe = { username: right };
  // One entry in each list means that the record was corrected instead of doubled, and that the
  // invitation to the mistyped address is gone.
  expect(named(platform, 'Zoe Abbott')).toMatchObject([zoe]);
  expect(world.invitations).toMatchObject([{ email: right }]);

  await openTab(page, 'Staff');
  // The same correction for a colleague, but with nobody to pick: the second submission goes
  // straight to the question that shows the new address.
  for (const email of ['uma@larkfeild.test', 'uma@larkfield.test']) {
    await chooseSites(page, 'Eastgate');
    await chooseRole(page, 'Nurse');
    await fill(page, { 'First name': 'Uma', 'Last name': 'Reed', Email: email });
    await submit(page, email);
    await closeMessage(page, 'The staff was invited');
  }
  expect(named(platform, 'Uma Reed')).toMatchObject([{ username: 'uma@larkfield.test' }]);
  // Zoe's invitation is still first, so replacing Uma's did not touch that of another person.
  expect(world.invitations).toMatchObject([{ email: right }, { email: 'uma@larkfield.test' }]);
});

test('each caregiver is invited once for each patient', async ({ page, platform }) => {
  const { world } = platform;
  world.tenant.config[ConfigKeys.defaultPatientsWorkflow] = 'caregiver';
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  // Both rounds type the same caregiver for the same patient. The first creates the invitation and
  // the second is told of it, which leaves one at the end.
  for (const outcome of ['The caregiver was invited', 'This person was invited already.']) {
    await page.goto('/user/invite');
    await openFromSearch(page, 'Henry', 'Invite caregiver');
    await button(page, 'Next').click();
    await fill(page, { "Caregiver's first name": 'Cal', "Caregiver's last name": 'Moss' });
    await fill(page, { "Caregiver's email": 'moss@mail.test' });
    await button(page, 'Next').click();
    await submit(page, 'This caregiver will be invited');
    await closeMessage(page, outcome);
  }
  expect(world.invitations).toHaveLength(1);
});

test('a contact of two patients is what she is to each of them', async ({ page, platform }) => {
  const { world } = platform;
  // Anna starts as the mother of patient 103 and has both an address and a number. The later steps
  // type only the number, so the address shows whether she was recognised.
  const anna = addContact(world, [world.person(103)], {
    ...{ firstName: 'Anna', lastName: 'Moss', username: 'anna@mail.test', account: 'none' },
    mobile: '+12125550166',
    contact: { relation: 'Mother', externalId: '', status: 'active' },
  });
  // A locator is evaluated at each use, so this one finds Anna's row in whichever patient's list
  // is open.
  const row = page.getByRole('listitem').filter({ hasText: 'Anna Moss' });
  // The list of contacts is reached by saving the patient, so the details are submitted unchanged
  // just to get there.
  const openContacts = async (patient: string) => {
    await page.goto('/user/add');
    await openFromSearch(page, patient, 'Edit Patient');
    await submit(page, 'will be saved', 'Save patient details');
    await closeMessage(page, 'The patient was updated.');
    await expect(page).toHaveURL('/user/add/alternate-lists');
  };
  await openSignedIn(page, platform, 'scheduler', '/user/add');
  await openContacts('Aisha');
  await page.locator('#alt-add-btn').click();
  await answerAlert(page, 'Add alternate contact');
  await fill(page, {
    "Contact's first name": 'Anna',
    "Contact's last name": 'Moss',
    "Contact's mobile number": '2125550166',
    Relation: 'Aunt',
  });
  await submit(page, 'will be saved');
  await closeMessage(page, 'was added to');
  // Typing 2125550166 found the contact stored with +12125550166. She keeps her address and now
  // belongs to both patients, 103 and 109.
  expect(anna).toMatchObject({ username: 'anna@mail.test', patientIds: [103, 109] });
  await row.getByRole('button', { name: 'Delete', exact: true }).click();
  await answerAlert(page, 'Delete');
  await closeMessage(page, 'is now deleted');
  await expect(row).toHaveCount(0);

  // Neither the relation 'Aunt' nor the deletion, both made at the other patient, may show here:
  // Anna is still listed, with her address, and is still the mother.
  await openContacts('Nora');
  await expect(row).toContainText('anna@mail.test');
  await row.getByRole('button', { name: 'Invite', exact: true }).click();
  await answerAlert(page, 'Invite');
  await button(page, 'Next').click();
  await expect(field(page, 'Relation')).toHaveValue('Mother');
});

test('partners may share a name, and a corrected name makes nobody twice', async ({
  page,
  platform,
}) => {
  const enter = async (first: string, mobile: string) => {
    await chooseRole(page, 'Provider');
    await chooseSites(page, 'Eastgate');
    const name = { "Provider's first name": first, "Provider's last name": 'Lund' };
    await fill(page, { ...name, 'Mobile number': mobile });
  };
  await openSignedIn(page, platform, 'scheduler', '/user/add');
  await openTab(page, 'Partner');
  // The second Pia Lund has another number. The page asks about the shared name but lets her be
  // added, so two records are right here.
  for (const [mobile, question] of [
    ['2125550188', 'will be added'],
    ['2125550189', 'A partner named Pia Lund is here already.'],
  ]) {
    await enter('Pia', mobile);
    await submit(page, question);
    await closeMessage(page, 'The partner was added.');
  }
  expect(named(platform, 'Pia Lund')).toHaveLength(2);

  await page.goto('/user/invite');
  await openTab(page, 'Partner');
  await enter('Oen', '2125550187');
  const outage = platform.faults.fail(ApiEndpoints.enrollWrapper, 500);
  await submit(page, 'will be invited');
  // The outage may end only after the request has met it; ended sooner, the invitation could
  // succeed and there would be nothing to repeat.
  await expect.poll(() => platform.received(ApiEndpoints.enrollWrapper)).toHaveLength(1);
  outage.end();
  await fill(page, { "Provider's first name": 'Owen' });
  // The failed attempt left a record behind, so the corrected name is put as a change to that
  // person before the invitation is confirmed.
  await submit(page, 'Oen Lund becomes Owen Lund');
  await agreeTo(page, 'will be invited');
  await closeMessage(page, 'The partner was invited');
  // An empty list for the old name and one entry for the new one show a renamed record, not a
  // second one.
  expect([named(platform, 'Oen Lund'), named(platform, 'Owen Lund')]).toMatchObject([[], [{}]]);
});
