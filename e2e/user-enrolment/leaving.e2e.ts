/*
 * Drives the invitation forms as a signed-in scheduler and checks when leaving them asks about
 * unsaved input. The first test walks a patient invitation forward to the review and back to its
 * first step, where going further would lose the input. The second fills in a provider and gives
 * them up twice in one session. Both end by leaving emptied or closed forms, so a question left
 * open would fail them.
 */
import { answerAlert } from '../support/alerts';
import { button, openTab } from '../support/controls';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import { expectKept, leaveUnasked } from '../support/unsaved-input';
import { chooseRole, chooseSite, chooseSites, field, fill, fillPatient, toggle } from './forms';

test('Back leads through the steps of an invitation, keeps them, and asks at the first', async ({
  page,
  platform,
}) => {
  const patientName = field(page, "Patient's first name");
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  await button(page, 'Invite patient').click();
  await expect(patientName).toBeVisible();
  // Nothing has been typed yet, so going back must close the form without a question.
  await leaveUnasked(page, 'back', '/user/invite');

  await button(page, 'Invite patient').click();
  await chooseSite(page, 'Harbour Street');
  await fillPatient(page, 'Zoe Abbott', '03/07/1950');
  await toggle(page, 'Sign up an alternate contact').check();
  await button(page, 'Next').click();
  await fill(page, { "Contact's first name": 'Eli', "Contact's last name": 'Ross' });
  await fill(page, { "Contact's email": 'eli@mail.test' });
  await button(page, 'Next').click();
  await expect(page.locator('app-review-step')).toContainText('Eli');

  // Going back between steps loses nothing, so no question may come. The values checked after each
  // move show that the earlier step was kept rather than built afresh.
  await leaveUnasked(page, 'back', '/user/invite');
  await expect(field(page, "Contact's first name")).toHaveValue('Eli');
  await leaveUnasked(page, 'arrow', '/user/invite');
  await expect(patientName).toHaveValue('Zoe');

  await expectKept(page, ['back', 'arrow', 'menu']);
  await button(page.locator('app-patient-step'), 'Cancel').click();
  await answerAlert(page, 'Keep editing');
  // Changing the tab would drop the form as Cancel does. After "Keep editing" the selected tab
  // must still be Patient, with Zoe in the field.
  await openTab(page, 'Staff');
  await answerAlert(page, 'Keep editing');
  await expect(page.getByRole('tab', { selected: true })).toHaveText('Patient');
  await expect(patientName).toHaveValue('Zoe');

  await button(page, 'Back').click();
  await answerAlert(page, 'Leave without saving');
  await expect(button(page, 'Invite patient')).toBeVisible();
  await expect(page).toHaveURL('/user/invite');
});

test('a provider and their staff are given up only after a question, each time', async ({
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'scheduler', '/user/invite');
  await openTab(page, 'Partner');
  // The second round shows that the answer given for Pia isn't remembered for Kim.
  for (const name of ['Pia', 'Kim']) {
    await chooseRole(page, 'Provider');
    await chooseSites(page, 'Eastgate');
    await fill(page, { "Provider's first name": name, "Provider's last name": 'Lund' });
    await fill(page, { 'Mobile number': '2125550188', "Partner's email": 'pia@lund.test' });
    await toggle(page, /on behalf of the Provider/).check();
    await button(page, 'Next').click();
    const cancel = button(page.locator('app-delegatee-step'), 'Cancel');
    await cancel.click();
    await answerAlert(page, 'Keep editing');
    await cancel.click();
    await answerAlert(page, 'Leave without saving');
    // No text box is left once the form is given up, so the next round starts again from the
    // choice of a role.
    await expect(page.getByRole('textbox')).toHaveCount(0);
  }
  await leaveUnasked(page, 'menu', '/home');
});
