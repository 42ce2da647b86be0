/*
 * Checks that a quick second tap, which comes when the overlay under the first is already closing,
 * does not land on the page behind it. A probe inside the page finds out which element lies at the
 * tapped place, since a tap sent from outside would come too late or too early.
 */
import { button } from '../support/controls';
import { Phone } from '../support/phone';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';

/** Whether a second tap at the place of the next one would hit the page, while the overlay goes. */
const secondTap = `({ hitsPage: new Promise((found) => {
  addEventListener('click', ({ clientX, clientY }) => {
    // A busy machine begins to close the overlay so late that the first tap would count as long past.
    const tappedAt = performance.now();
    performance.now = () => tappedAt;
    const look = () => {
      delete performance.now;
      found(document.elementFromPoint(clientX, clientY).closest('ion-router-outlet, ion-menu') !== null);
    };
    for (const kind of ['Alert', 'ActionSheet', 'Modal'])
      addEventListener('ion' + kind + 'WillDismiss', () => setTimeout(look, 100), { once: true });
  }, { once: true, capture: true });
}) })`;

test('a second quick tap on an answer does not reach the page below', async ({
  page,
  platform,
}) => {
  const phone = await Phone.hold(page, 'android');
  await openSignedIn(page, platform, 'nurse');
  // A question of the start page would go with it.
  await expect(page.getByText('Welcome, Ann')).toBeVisible();
  await phone.pressBack();
  // A bare promise would be waited for here, before the tap that settles it. Wrapped in an object
  // it comes back at once, with the listener already in place.
  const tap = await page.evaluateHandle<{ hitsPage: Promise<boolean> }>(secondTap);
  await page.getByRole('button', { name: 'Cancel', exact: true }).click();
  // Settles 100 ms after the overlay has begun to close.
  expect(await tap.evaluate(({ hitsPage }) => hitsPage)).toBe(false);
  expect(phone.asked('App', 'exitApp')).toHaveLength(0);
  // The page can be used again.
  await page.getByRole('button', { name: 'Education' }).click();
  await expect(page).toHaveURL(/education/);
});

test('nor does one on the way out of a long wait', async ({ page, platform }) => {
  await openSignedIn(page, platform, 'nurse', '/user/profile');
  await page.getByLabel('Display name').fill('Ann, your nurse');
  // The answer is never released, so the wait lasts until the user is offered a way out.
  platform.faults.hold('updateUser');
  await button(page, 'Update').click();
  // Click and look happen in one go inside the page, so the shield has to be there the moment the
  // click has been handled.
  const hit = await button(page, 'Go on without waiting').evaluate((wayOut: HTMLElement) => {
    wayOut.click();
    return document.elementFromPoint(innerWidth / 2, innerHeight / 2)?.className;
  });
  expect(hit).toBe('tap-shield');
  await expect(page.locator('app-common-message')).toContainText('may have worked already');
});
