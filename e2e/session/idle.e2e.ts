/*
 * Lets a signed-in nurse sit idle on a simulated clock and checks the question about it, the
 * answer that extends the session, and the notice on the login page once nobody answers.
 */
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { expectAccessible } from '../support/accessibility';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';

test('an unused session is counted down, may go on, and ends', async ({ page, platform }) => {
  // Ten minutes less a warning of 300 seconds puts the question at five: hidden at 3:00, there at
  // 5:10.
  Object.assign(platform.world.tenant.config, {
    [ConfigKeys.sessionTimeout]: '10',
    [ConfigKeys.sessionTimeoutWarning]: '300',
  });
  await page.clock.install();
  await openSignedIn(page, platform, 'nurse');
  await expect(page.getByRole('button', { name: 'Menu' })).toBeVisible();
  const question = page.getByText('Are you still there?');

  // The clock goes on by itself too, so there has to be room on both sides.
  await page.clock.runFor('03:00');
  await expect(question).toBeHidden();
  await page.clock.runFor('02:10');
  await expect(question).toContainText(/\d\smin\s\d+\ssec/);
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Stay signed in' }).click();
  await expect(question).toBeHidden();

  // The click starts the count anew. From the old start this would be 8:10, with the question
  // open. 7:10 later it is 10:10 since the click, past the limit.
  await page.clock.runFor('03:00');
  await expect(question).toBeHidden();
  await page.clock.runFor('07:10');
  await expect(page).toHaveURL('/login');
  await expect(page.getByRole('alert')).toContainText("the app wasn't used for a while");
  await expect(question).toBeHidden();
});
