/*
 * Drives the form that tells people their forgotten user name, from the login page or its own
 * address, against the local platform. A test prepares the account or a failing lookup, chooses
 * who is asking, fills in the fields for that choice and looks up. Success is checked on the page
 * and in the platform's records, where the mail must carry the user name and the query just the
 * details given. A failed lookup must leave what was typed in place.
 */
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { expectAccessible } from '../support/accessibility';
import { closeMessage } from '../support/alerts';
import { pickDaysOfMonth } from '../support/date-picker';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';

test('a patient is found by date of birth', async ({ page, platform }) => {
  const maria = platform.account('patient');
  maria.dateOfBirth = '03/07/2026';
  // The date picker is given just a day, so the clock decides month and year: day 7 in March 2026
  // gives 03/07/2026, the date set on the account above.
  await page.clock.setFixedTime('2026-03-20T12:00:00');
  await page.goto('/login');
  await page.getByRole('button', { name: 'Forgot your user name?' }).click();
  const kind = page.getByLabel('Tell us who you are');
  await expect(kind).toBeVisible();
  const lookUp = page.getByRole('button', { name: 'Look up' });
  await expect(lookUp).toBeHidden();

  await kind.selectOption('Patient');
  await page.getByLabel('First name').fill('Maria');
  const lastName = page.getByLabel('Last name');
  await lastName.fill('Santos');
  // Both names are filled in, so the missing date of birth is what keeps the button disabled.
  await expect(lookUp).toBeDisabled();
  await pickDaysOfMonth(page.getByRole('button', { name: 'Date of birth' }), 7);
  await expect(page.getByLabel('Date of birth')).toContainText('03/07/2026');
  // While the button is disabled, "Enter" does nothing.
  await expect(lookUp).toBeEnabled();
  await lastName.press('Enter');

  await expect(page.getByText('We found you')).toBeVisible();
  await expect(lastName).toHaveValue('Santos');
  expect(platform.world.mailbox.sent.at(-1)?.text).toContain(maria.username);
});

test('others are found by email or mobile number', async ({ page, platform }) => {
  const nurse = platform.account('nurse');
  // The literal is built before it is assigned, so email receives the old user name. With the two
  // now different, the mail's text has to hold the user name and not just the address it goes to.
  Object.assign(nurse, { username: 'lee@mail.test', email: nurse.username });
  await page.goto('/forgot-username');
  const kind = page.getByLabel('Tell us who you are');
  await kind.selectOption('Patient');
  await page.getByLabel('First name').fill('Maria');
  // Switching the kind must empty the fields, or details typed for a patient would go out with the
  // other lookup.
  await kind.selectOption('Other');
  await expect(page.getByLabel('First name')).toHaveValue('');

  await page.getByLabel('First name').fill('Ann');
  await page.getByLabel('Last name').fill('Lee');
  const mobile = page.getByLabel('Mobile number');
  const lookUp = page.getByRole('button', { name: 'Look up' });
  await mobile.fill('(212) 555-0134');
  await expect(lookUp).toBeEnabled();
  await mobile.press('Enter');
  await closeMessage(page, 'We found you');
  // Emptied so that the second lookup goes by email alone; the query checked below must not have a
  // mobile property.
  await mobile.fill('');

  const email = page.getByLabel('Email');
  await email.fill('ann.lee@larkfield');
  await email.blur();
  await expect(page.getByRole('alert')).toContainText('name@example.com');
  await expectAccessible(page);
  await email.fill('ann.lee@larkfield.test');
  await expect(lookUp).toBeEnabled();
  await email.press('Enter');
  await expect(page.getByText('We found you')).toBeVisible();

  const [mail] = platform.world.mailbox.sent.slice(-1);
  expect(mail).toMatchObject({ to: nurse.email, text: expect.stringContaining(nurse.username) });

  // Calls are recorded in order: the mobile lookup came first, with (212) 555-0134 reduced to
  // 2125550134.
  const [byMobile, byEmail] = platform.received(ApiEndpoints.userLookupEndpoint);
  expect(byMobile.query).toMatchObject({ firstName: 'Ann', mobile: '2125550134' });
  expect(byMobile.query).not.toHaveProperty('email');
  expect(byEmail.query).toMatchObject({ email: 'ann.lee%40larkfield.test' });
  expect(byEmail.query).not.toHaveProperty('mobile');
});

for (const [what, status, text] of [
  ['nobody with these details', undefined, 'We found nobody with these details.'],
  ['a server in trouble', 500, 'The local platform was told'],
  ['an empty answer', 204, 'Something went wrong'],
  ['an answer without a word', 200, 'Something went wrong'],
] as const) {
  test(`${what} leaves the form for another try`, async ({ page, platform }) => {
    // Without a status the real lookup runs and finds nobody called Lea. The 204 and 200 rows pass
    // an empty object as the answer, while 500 passes no body.
    if (status)
      platform.faults.fail(ApiEndpoints.userLookupEndpoint, status, status < 300 ? {} : undefined);
    await page.goto('/forgot-username');
    await page.getByLabel('Tell us who you are').selectOption('Other');
    await page.getByLabel('First name').fill('Ann');
    await page.getByLabel('Last name').fill('Lea');
    await page.getByLabel('Mobile number').fill('2125550134');
    await page.getByRole('button', { name: 'Look up' }).click();

    await expectToast(page, text);
    await expect(page.getByLabel('Last name')).toHaveValue('Lea');
  });
}
