/*
 * Drives the invitation form for staff and partners in a real browser and then compares what the
 * page reports with what the local platform recorded. The tests sign in as the scheduler at
 * /user/invite and fill the form through shared helpers. Steps inside a test build on one another:
 * a refused attempt or a picked duplicate leaves state behind that the following attempt has to
 * reuse or forget. Faults are set on an endpoint before the step that meets them and ended before
 * the retry, so moving such a pair changes what is being tested.
 */
import { addStaff } from '../../local-platform/world/builders';
import { linksIn } from '../../local-platform/world/mailbox';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import { expectAccessible } from '../support/accessibility';
import { closeMessage } from '../support/alerts';
import { button, openTab } from '../support/controls';
import { openSignedIn } from '../support/session';
import { signInHere, signOut } from '../support/sign-in';
import { expect, test } from '../support/test';
import {
  chooseRole,
  chooseSites,
  field,
  fill,
  lastBody,
  named,
  pickDuplicate,
  submit,
  toggle,
} from './forms';

test('staff are invited, and a picked user has no part in the next invitation', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  const north = { branchId: world.linkedBranches[0].id, siteIds: [], lastName: 'North' };
  // The first name contains markup on purpose. The confirmation expected below holds the literal
  // tags, so the name must be shown as text and not rendered.
  addStaff(world, { ...north, firstName: '<b>Nia</b>', username: 'nia@north.test' });
  // Fills in all but the staff ID. The e-mail address serves as user name because of the toggle,
  // which is why Uma can sign in with it at the end.
  const enter = async (email: string) => {
    await chooseSites(page, 'Eastgate');
    await chooseRole(page, 'Nurse');
    await toggle(page, 'Sign in with the email address').check();
    await fill(page, { 'First name': 'Uma', 'Last name': 'Reed', Email: email });
  };
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  await openTab(page, 'Staff');
  await enter('nia@north.test');
  await button(page, 'Submit').click();
  // The typed name is Uma Reed, so it is the address that leads to the enrolled North.
  await pickDuplicate(page, /North.*Enrolled \(Staff\)/);
  await submit(page, 'The account of <b>Nia</b> North will be deleted');
  await closeMessage(page, 'The staff was invited');
  const nia = { roleName: 'Nurse', siteIds: [9], account: 'none' };
  // Comparing with a one-element array also fixes the length: the enrolled account is gone and a
  // single record without an account stands at the address, at site 9, which is Eastgate.
  expect(world.peopleAt('nia@north.test')).toMatchObject([nia]);

  await enter('uma@larkfield.test');
  await fill(page, { 'Staff ID': 'S-9' });
  // The reply has status 200 but an empty body, so the form has to judge the outcome by the
  // content and not by the status.
  const refusal = platform.faults.fail(ApiEndpoints.prescribe, 200, {});
  await submit(page, 'This staff will be invited');
  await closeMessage(page, "We couldn't send the invitation");
  refusal.end();
  // The one submission is the first invitation; the refused one must not have added a second.
  expect(world.enrolmentSubmissions).toHaveLength(1);

  // The first try has left a virtual user, who is nobody else's duplicate.
  await submit(page, 'This staff will be invited');
  await closeMessage(page, 'The staff was invited');
  // The rest element collects further people called Uma Reed. It is empty only if the retry used
  // the record that the refused attempt had saved.
  const [uma, ...twins] = named(platform, 'Uma Reed');
  expect(twins).toEqual([]);
  expect(world.invitations.at(-1)).toMatchObject({ userType: 'staff', virtualUserId: uma.id });
  // The single deletion is that of the picked user. A pick remembered into Uma's invitation would
  // have led to another.
  expect(platform.received(ApiEndpoints.deleteUser)).toHaveLength(1);

  await signOut(page);
  await expect(page).toHaveURL('/login');
  await page.goto(linksIn(world.mailbox.sent.at(-1)!)[0]);
  await page.getByLabel('New password').fill('Quiet-Harbor7');
  await button(page, 'Save').click();
  await page.getByRole('link', { name: 'Sign in' }).click();
  await signInHere(page, { username: 'uma@larkfield.test', password: 'Quiet-Harbor7' });
  await expect(page.getByText('Welcome, Uma')).toBeVisible();
});

test('a partner is invited in the role that shows, and a provider delegates to staff', async ({
  page,
  platform,
}) => {
  // Without a second argument the provider is Pia Lund. The test relies on that default for the
  // delegation and looks her up by this name afterwards.
  const enterProvider = async (email: string, [first, last] = ['Pia', 'Lund']) => {
    await chooseRole(page, 'Provider');
    await chooseSites(page, 'Eastgate');
    await fill(page, { "Provider's first name": first, "Provider's last name": last });
    await fill(page, { 'Mobile number': '2125550188', "Partner's email": email });
  };
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  await openTab(page, 'Partner');
  await enterProvider('colin.frey@larkfield.test', ['Colin', 'Frey']);
  await button(page, 'Submit').click();
  await pickDuplicate(page, /Colin Frey/);
  await closeMessage(page, "A virtual staff user can't be invited as partner.");
  // The refused pick leaves the form as it was, so role, site and mobile number still stand and
  // just the name and address are replaced.
  await fill(page, {
    "Provider's first name": 'Rita',
    "Provider's last name": 'Gomez',
    "Partner's email": 'rita.gomez@aldermoor.test',
  });
  await button(page, 'Submit').click();
  await pickDuplicate(page, /Rita Gomez/);
  // The label has changed from Provider to Partner: picking Rita switched the role that the form
  // shows. The request checked below must carry that role and her id 85, not the Provider chosen
  // at first.
  await expect(field(page, "Partner's first name")).toHaveValue('Rita');
  await submit(page, 'This partner will be invited');
  await closeMessage(page, 'The partner was registered and invited');
  await expect(page.locator('app-invite-partner')).toBeFocused();
  expect(lastBody(platform, ApiEndpoints.prescribe)).toMatchObject({
    userInfo: { tenantRoleId: '20', staffRole: 'Partner', virtualUserId: 85 },
  });
  // The socket event travels apart from the reply that brings the success message, so it is polled
  // for instead of read once.
  await expect
    .poll(() => platform.receivedEvents(SocketEvents.enrollmentUserLogin))
    .toHaveLength(1);

  await enterProvider('pia@lund.test');
  await toggle(page, /on behalf of the Provider/).check();
  await toggle(page, 'Invite the provider too').check();
  await expectAccessible(page);
  await button(page, 'Next').click();
  // With the segment bar gone, the user can't switch to another tab halfway through the steps. The
  // tabs are back once the invitation is done.
  await expect(page.locator('app-segment-bar')).toHaveCount(0);
  await chooseRole(page, 'Practice manager');
  await fill(page, {
    "Delegated staff member's first name": 'Dev',
    "Delegated staff member's last name": 'Shah',
    'Mobile number': '2125550177',
    Email: 'ann.lee@larkfield.test',
  });
  await expectAccessible(page);
  await button(page, 'Next').click();
  // The address belongs to an existing user, so Next keeps the user on this step and correcting
  // the address is enough.
  await closeMessage(page, 'Somebody with these details is a user already.');
  await fill(page, { Email: 'dev@lund.test' });
  // Going back and forth must lose nothing: the site is still there on the first step, and the
  // corrected address on the second.
  await button(page, 'Previous').click();
  await expect(button(page, /^Sites \*/)).toContainText('Eastgate');
  await button(page, 'Next').click();
  await expect(field(page, 'Email')).toHaveValue('dev@lund.test');
  await button(page, 'Next').click();
  await expect(page.locator('app-review-step')).toContainText(/Pia.*pia@lund.test.*Dev.*dev@lund/);
  await submit(page, 'This partner will be invited');
  await closeMessage(page, 'The partner was registered and invited.');

  const [pia] = named(platform, 'Pia Lund');
  // The first entry is Rita's invitation from earlier in this test. Of the two new ones the staff
  // member's comes first, and both point to Pia's record, one as delegator and one as the invited
  // user.
  expect(platform.world.invitations.slice(1)).toMatchObject([
    { userType: 'delegatee', email: 'dev@lund.test', delegatorId: pia.id },
    { userType: 'delegator', email: 'pia@lund.test', virtualUserId: pia.id },
  ]);
  await expect(page.getByRole('tab')).toHaveCount(3);
  await expect(page.getByRole('textbox')).toHaveCount(0);
});

test('a provider delegates to staff though no role could be loaded at first', async ({
  page,
  platform,
}) => {
  const role = page.getByRole('combobox', { name: 'Role' });
  const outage = platform.faults.fail(ApiEndpoints.getTenantRolesByPrivilege, 500);
  // The second step loads its roles through a call of its own, so it gets a separate outage that
  // lasts until that step is open.
  const laterOutage = platform.faults.fail('getDelegatedStaffRole', 500);
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  await openTab(page, 'Partner');
  await closeMessage(page, 'The local platform was told');
  outage.end();
  // Nothing is reloaded between the outage and the choice; returning to the field has to be enough
  // to get the roles. The same holds on the second step.
  await role.focus();
  await chooseRole(page, 'Provider');
  await toggle(page, /on behalf of the Provider/).check();
  await chooseSites(page, 'Eastgate');
  await fill(page, { "Provider's first name": 'Pia', "Provider's last name": 'Lund' });
  await fill(page, { 'Mobile number': '2125550188', "Partner's email": 'pia@lund.test' });
  await button(page, 'Next').click();
  await expect(page.locator('app-delegatee-step')).toBeVisible();
  laterOutage.end();
  await role.focus();
  await chooseRole(page, 'Practice manager');
});
