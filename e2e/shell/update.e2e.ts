/*
 * Builds a second release, puts it out while a patient has a half-written message open, and checks
 * that the page offers a refresh. Each entry of `updates` brings the page to notice the release in
 * its own way; the shared test then accepts, compares build marks and looks for the draft. Signing
 * a document at the end shows that the refreshed app still works beyond the chat.
 */
import { execFile } from 'node:child_process';
import { promisify } from 'node:util';
import type { Page } from '@playwright/test';
import { addRoom } from '../../local-platform/areas/messaging/builders';
import type { RunningPlatform } from '../../local-platform/start';
import { demoAccounts } from '../../local-platform/world/people';
import { messageBox } from '../chat-room/composer-box';
import { enterRoom, leaveRoom } from '../chat-room/room-page';
import {
  confirm,
  requestWith,
  sign,
  withoutSavedSignatures,
} from '../document-signing/document-page';
import { answerAlert, closeMessage, untilMessagesCanShow } from '../support/alerts';
import { button, chooseFromMenu } from '../support/controls';
import { expect, test } from '../support/test';

const { nurse, patient } = demoAccounts;

test.beforeEach(withoutSavedSignatures);

const buildOf = (page: Page) => page.locator('meta[name="build"]').getAttribute('content');

/** The app looks for an update whenever it comes to the front. */
const comeBack = (page: Page) =>
  page.evaluate(() => void document.dispatchEvent(new Event('visibilitychange')));

interface Update {
  what: string;
  serviceWorkers: 'allow' | 'block';
  /** What happens between the release and the moment when the user hears of it. */
  notice(page: Page, platform: RunningPlatform, newer: string): Promise<void>;
}

const updates: Update[] = [
  { what: 'a tab', serviceWorkers: 'allow', notice: comeBack },
  {
    what: 'a tab beside one that has the new version',
    serviceWorkers: 'allow',
    // The second tab must have reached the new build before the first one looks, or this would be
    // no different from the plain tab.
    notice: async (page) => {
      const own = await buildOf(page);
      const second = await page.context().newPage();
      await second.goto('/home');
      await expect(second.getByText('Welcome, Maria')).toBeVisible();
      await expect.poll(() => buildOf(second)).not.toBe(own);
      await comeBack(page);
    },
  },
  {
    what: 'a tab whose files are gone',
    serviceWorkers: 'block',
    // The releases kept go from the old build and `newer` to `newer` twice, so the open page's own
    // files are gone. The click on Emoji then makes it miss one.
    notice: async (page, platform, newer) => {
      platform.release(newer); // The next one: only the last two are kept.
      await button(page, 'Emoji').click();
    },
  },
];

for (const { what, serviceWorkers, notice } of updates) {
  test.describe(what, () => {
    // This is an option of the browser context, so it is set for a group, before the test's page
    // exists.
    test.use({ serviceWorkers });

    test('is told of an update, and keeps what was typed', async ({ build, page, platform }) => {
      const newer = test.info().outputPath('newer');
      await promisify(execFile)('node', ['e2e/support/next-release.mjs', build, newer]);
      requestWith(platform, { name: 'Consent of May' }, [{ fieldForUser: patient }]);
      const room = addRoom(platform.world, { memberIds: [nurse, patient] });
      await enterRoom(page, platform, 'patient', room);
      // Read before the release, as the mark to compare with after the refresh.
      const own = await buildOf(page);
      await messageBox(page).fill('Half a dose');
      await untilMessagesCanShow(page);
      // The controller is null until a worker has taken over the page. With workers blocked this
      // wait would never end.
      if (serviceWorkers === 'allow')
        await page.waitForFunction(() => navigator.serviceWorker.controller);

      platform.release(newer);
      await notice(page, platform, newer);
      await answerAlert(page, 'Refresh now');
      await expect.poll(() => buildOf(page)).not.toBe(own);
      await expect(messageBox(page)).toHaveText('Half a dose');

      await leaveRoom(page);
      await chooseFromMenu(page, 'Documents');
      await page.locator('#pending-documents').click();
      await page.getByText('Consent of May').click();
      await sign(page);
      await confirm(page);
      await closeMessage(page, 'The signed document has been submitted.');
    });
  });
}
