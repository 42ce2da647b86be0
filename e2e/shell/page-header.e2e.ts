/*
 * Checks two things that lie over a nurse's pages: the notices opened from the header, and the
 * tutorials in the phone's in-app browser. The first test keeps one page open while the platform
 * goes down and comes back, and reads the status notice after each change. The second prepares the
 * tenant's settings and a simulated phone before it signs in, then plays the in-app browser's part
 * itself: it fires its events, answers its scripts and reads which calls the app has made.
 */
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { Phone } from '../support/phone';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';

test('the header tells whether the connection stands, and makes way for it', async ({
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'nurse');
  const opener = page.getByRole('button', { name: 'Help center' });
  await opener.hover();
  await expect(opener).toHaveAttribute('title', 'Help center');
  await opener.click();
  const help = page.getByText('The help center opens here.');
  await expect(help).toBeVisible();
  await expect(page.locator('#help-center')).toHaveAttribute('data-told', /userType:staff/);

  await page.getByRole('button', { name: "You're connected" }).click();
  // The filter has to match during the outage too, so the notice must keep its 'Last connected at'
  // line whichever state it tells.
  const status = page.getByRole('status').filter({ hasText: 'Last connected at' });
  await expect(status).toContainText("You're connected");
  await expect(help).toBeHidden();

  platform.goDown();
  await expect(status).toContainText("We're trying to reconnect you.");
  // A click in the page's corner must leave the notice open, since the same one has to tell of the
  // return.
  await page.mouse.click(5, 5);
  platform.comeBack();
  await expect(status).toContainText("You're connected");
  await page.getByRole('button', { name: 'Close', exact: true }).click();
  await expect(status).toBeHidden();
});

test('tutorials lie over the phone app until the user takes the way back in them', async ({
  page,
  platform,
}) => {
  const address = 'https://learn.example.org/';
  Object.assign(platform.world.tenant.config, {
    [ConfigKeys.showTalentlmsTutorial]: '1',
    [ConfigKeys.talentlmsUrl]: address,
    [ConfigKeys.talentlmsIdpId]: 'idp',
  });
  let isAskedToClose = false;
  const phone = await Phone.hold(page, 'ios', {
    InAppBrowser: {
      // The flag is read at each call, so the test can change the answer while the app keeps
      // asking: null at first, then the text 'true', and that just for scripts that contain
      // getItem.
      executeScript: ({ code }: { code: string }) =>
        code.includes('getItem') && isAskedToClose ? 'true' : null,
    },
  });
  await openSignedIn(page, platform, 'nurse');
  await page.getByRole('button', { name: 'Tutorials' }).click();
  await expect
    .poll(() => phone.asked('InAppBrowser', 'open'))
    .toEqual([expect.objectContaining({ url: address })]);
  await phone.fire('InAppBrowser', 'loadstop', { url: address });
  await expect.poll(() => phone.asked('InAppBrowser', 'insertCSS')).toHaveLength(1);
  const scripts = () => phone.asked<{ code: string }>('InAppBrowser', 'executeScript');
  await expect.poll(() => scripts().at(-1)?.code).toContain('getItem');
  // This means something because a getItem script has been seen by now: the app has asked, got
  // null and left the browser open.
  expect(phone.asked('InAppBrowser', 'close')).toEqual([]);

  isAskedToClose = true;
  await expect.poll(() => phone.asked('InAppBrowser', 'close')).toHaveLength(1);
  await expect
    .poll(() => platform.world.activities.map((activity) => activity['activityDescription']))
    .toContainEqual(expect.stringContaining('User closed TLMS browser'));
});
