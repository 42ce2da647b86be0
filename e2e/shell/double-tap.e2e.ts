import { Phone } from '../support/phone';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';

/** What a second tap at the place of the first one would hit, while the overlay goes. */
const hitBySecondTap = `new Promise((found) => {
  addEventListener('click', ({ clientX, clientY }) => {
    const look = () => found(document.elementFromPoint(clientX, clientY).closest('ion-router-outlet, ion-menu') !== null);
    for (const kind of ['Alert', 'ActionSheet', 'Modal'])
      addEventListener('ion' + kind + 'WillDismiss', () => setTimeout(look, 100), { once: true });
  }, { once: true, capture: true });
})`;

test('a second quick tap on an answer does not reach the page below', async ({
  page,
  platform,
}) => {
  const phone = await Phone.hold(page, 'android');
  await openSignedIn(page, platform, 'nurse');
  // The phone's button is heard once the device is ready.
  await expect(page.getByRole('button', { name: 'Messages' })).toContainText('unread');
  await page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
  const hitsPage = page.evaluate(hitBySecondTap);
  await page.getByRole('button', { name: 'No', exact: true }).click();
  expect(await hitsPage).toBe(false);
  expect(phone.asked('App', 'exitApp')).toHaveLength(0);
  // The page can be used again.
  await page.getByRole('button', { name: 'Education' }).click();
  await expect(page).toHaveURL(/education/);
});
