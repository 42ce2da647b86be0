/*
 * Signs users out and looks at what stays behind: nothing of the last user may reach the next one,
 * and a phone must give up its notifications, browser data and copied files. The first test keeps
 * an answer for the nurse on its way until the patient is signed in. The others hold a phone and
 * read its record of plugin calls or its files. What the start of the app clears by itself is
 * waited for or kept apart, so that the last checks speak of the sign-out.
 */
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { Phone } from '../support/phone';
import { filesIn, leaveFile } from '../support/phone-files';
import { openSignedIn } from '../support/session';
import { signIn, signInHere, signOut } from '../support/sign-in';
import { expect, test } from '../support/test';

test('the next user has nothing to do with the last one', async ({ page, platform }) => {
  // Set before the sign-in, so that the nurse's request for the counts is still open when she
  // leaves. The poll below makes sure that it was sent at all.
  const slow = platform.faults.hold(ApiEndpoints.messageFormCount);
  await signIn(page, platform.account('nurse'));
  await expect(page.getByText('Welcome, Ann')).toBeVisible();
  await expect.poll(() => platform.received(ApiEndpoints.messageFormCount).length).toBeTruthy();
  await signOut(page);
  await expect(page).toHaveURL('/login');
  await signInHere(page, platform.account('patient'));
  await expect(page.getByText('Welcome, Maria')).toBeVisible();

  // The server now refuses the nurse's token, and only hers.
  slow.end();
  await expect(page.getByRole('button', { name: 'Messages' })).toContainText('1 unread');
  // Shows that the refusal of the nurse's old request did not take the patient's session with it.
  await page.reload();
  await expect(page.getByText('Welcome, Maria')).toBeVisible();
});

test('a phone keeps neither notifications nor visits to other sites', async ({
  page,
  platform,
}) => {
  // Biometry is off, since it would sign the nurse in again at once.
  const phone = await Phone.hold(page, 'android', {
    NativeBiometric: { isDataSaved: () => ({ isSaved: false }) },
  });
  await signIn(page, platform.account('nurse'));
  await expect(page).toHaveURL('/home');
  // Counts over the whole test, so the expected number grows: 1 after the start, 2 after the
  // return to the app, 3 after the sign-out.
  const emptied = () => phone.asked('PushNotifications', 'removeAllDeliveredNotifications').length;
  // The start empties the tray, after a while.
  await expect.poll(emptied).toBe(1);
  await phone.pause();
  await phone.resume();
  await expect.poll(emptied).toBe(2);

  await signOut(page);
  await expect(page).toHaveURL('/login');
  await expect.poll(emptied).toBe(3);
  // Arrays must agree in length here too, so exactly one window was opened, and the one call of
  // 'close' below answers it.
  expect(phone.asked('InAppBrowser', 'open')).toMatchObject([
    { features: expect.stringContaining('clearcache=yes') },
  ]);
  expect(phone.asked('InAppBrowser', 'close')).toHaveLength(1);
});

/**
 * The order counts: files() goes through the folders one by one, and toEqual compares the result
 * with kept, which follows the same order.
 */
const folders = ['CACHE', 'EXTERNAL_CACHE', 'EXTERNAL_STORAGE', 'TEMPORARY'];

for (const { system, copies, kept } of [
  {
    system: 'android',
    copies: ['CACHE/photo.2026.jpg', 'CACHE/scans/1.jpg', 'EXTERNAL_CACHE/photo.jpg'],
    kept: ['CACHE/WebView/Default/index', 'EXTERNAL_STORAGE/Download/Care plan.pdf'],
  },
  {
    system: 'ios',
    copies: ['CACHE/9B1D-44F0/Lab results.docx', 'TEMPORARY/photo-1.jpg'],
    // Here the external cache is the folder of the user's documents.
    kept: ['CACHE/health.vorabel.app/Cache.db', 'EXTERNAL_CACHE/Download/Care plan.pdf'],
  },
] as const) {
  test(`${system} keeps no copy of a photo, scan or picked file`, async ({ page, platform }) => {
    const phone = await Phone.hold(page, system, {
      NativeBiometric: { isDataSaved: () => ({ isSaved: false }) },
    });
    const files = () =>
      folders.flatMap((folder) => filesIn(phone, folder).map((path) => `${folder}/${path}`));
    await openSignedIn(page, platform, 'nurse');
    await expect(page.getByText('Welcome, Ann')).toBeVisible();
    // Left only when the welcome shows, so it is the sign-out that has to find them.
    for (const file of [...copies, ...kept]) {
      // 'CACHE/scans/1.jpg' gives the folder 'CACHE' and the path 'scans/1.jpg'. files() joins the
      // two again, so both sides compare in one form.
      const [folder, ...path] = file.split('/');
      leaveFile(phone, folder, path.join('/'));
    }

    await signOut(page);
    await expect(page).toHaveURL('/login');
    await expect.poll(files).toEqual(kept);
  });
}
