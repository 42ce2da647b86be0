/*
 * Checks that people who share an address stay separate people, and that the same colleague is not
 * entered twice. The first test gives a child the address of a parent, once when adding and once
 * when inviting, and compares the parents' records with copies taken at the start. The second
 * sends the same staff details repeatedly and expects the existing person to be offered or the
 * addition to be refused. Both act through the pages and then read the outcome from the platform's
 * world.
 */
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { answerAlert, closeMessage } from '../support/alerts';
import { button, openTab } from '../support/controls';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import {
  chooseRole,
  chooseSite,
  chooseSites,
  field,
  fill,
  fillPatient,
  named,
  submit,
} from './forms';

const save = 'Save patient details';

test('a child is added and invited at the address of a parent, whose record stays as it is', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  // These have to be copies: the last line compares them with the live records, and a reference
  // would be equal to itself whatever had changed.
  const [maria, ravi] = [structuredClone(world.person(61)), structuredClone(world.person(136))];
  const atHers = { "Patient's email": maria.username };
  await openSignedIn(page, platform, 'scheduler', '/user/add');
  await button(page, 'Add patient').click();
  await chooseSite(page, 'Harbour Street');
  await fillPatient(page, 'Leo Santos', '02/03/2015', atHers);

  // A server that goes by the address alone: the next step would give Leo's contact to Maria.
  const already = { status: 1, already: true, userId: maria.id };
  // The reply has status 200, so the page cannot tell from the HTTP status that something is
  // wrong. It has to notice that the body names somebody who was there before, and stop before the
  // step for the contact.
  const mistake = platform.faults.fail(ApiEndpoints.saveVirtualUser, 200, already);
  await submit(page, 'will be added', save);
  await closeMessage(page, 'Nobody was added');
  await expect(page.getByRole('searchbox')).toBeVisible();
  mistake.end();

  await button(page, 'Add patient').click();
  await chooseSite(page, 'Harbour Street');
  await fillPatient(page, 'Leo Santos', '02/03/2015', atHers);
  await submit(page, 'will be added', save);
  await closeMessage(page, 'The patient was added.');
  await fill(page, {
    "Contact's first name": 'Maria',
    "Contact's last name": 'Santos',
    "Contact's email": maria.username,
    Relation: 'Mother',
  });
  await submit(page, 'contact will be added');
  await closeMessage(page, 'Maria Santos is a patient here');
  // The address typed before stays in the form, so Luis is accepted at the very address with which
  // Maria was turned down. Only the name and the relation differ.
  await fill(page, { "Contact's first name": 'Luis', Relation: 'Father' });
  await submit(page, 'contact will be added');
  await closeMessage(page, 'was added to');
  const [leo] = named(platform, 'Leo Santos');
  expect(named(platform, 'Luis Santos')).toMatchObject([{ patientIds: [leo.id] }]);

  await page.goto('/user/invite');
  await button(page, 'Invite patient').click();
  await chooseSite(page, 'Harbour Street');
  // He has his father's name too, and no record number yet.
  await fillPatient(page, 'Ravi Menon', '06/01/2011', { "Patient's email": ravi.username });
  await submit(page, 'This patient will be invited');
  await closeMessage(page, 'remaining details');
  // The father comes first under this name, so the son is the second entry.
  const [, son] = named(platform, 'Ravi Menon');
  expect(son.dateOfBirth).toBe('06/01/2011');
  // A single invitation in the whole world also shows that adding Leo and Luis invited neither of
  // them.
  expect(world.invitations).toMatchObject([{ virtualUserId: son.id, email: ravi.username }]);
  expect([world.person(61), world.person(136)]).toEqual([maria, ravi]);
});

test('a colleague is invited and added only once', async ({ page, platform }) => {
  // The spread comes last, so a caller can replace the defaults: passing 'First name': 'Vic'
  // enters Vic Reed instead of Uma Reed.
  const enter = async (reach: Record<string, string>) => {
    await chooseSites(page, 'Eastgate');
    await chooseRole(page, 'Nurse');
    await fill(page, { 'First name': 'Uma', 'Last name': 'Reed', ...reach });
  };
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  await openTab(page, 'Staff');
  await enter({ Email: 'uma@larkfield.test' });
  await submit(page, 'This staff will be invited');
  await closeMessage(page, 'The staff was invited');
  await enter({ Email: 'uma@larkfield.test' });
  await expect(field(page, 'User name')).toHaveValue('uma@larkfield.test');
  await button(page, 'Submit').click();
  await page.getByRole('radio', { name: /Uma Reed/ }).waitFor();
  // Seeing Uma offered as a choice is enough here; the dialog is left without picking her.
  await page.keyboard.press('Escape');

  await page.goto('/user/add');
  await openTab(page, 'Staff');
  // Both rounds enter the same details, and only the expected message differs.
  for (const outcome of ['was added', 'Nobody was added']) {
    await enter({ 'First name': 'Vic', 'Mobile number': '2125550177' });
    await button(page, 'Submit').click();
    await answerAlert(page, 'Save');
    await closeMessage(page, outcome);
  }
  expect(named(platform, 'Vic Reed')).toHaveLength(1);
});
