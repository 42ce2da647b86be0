/*
 * Checks what counts as use: typing in a form inside a frame, and pressing keys after a return
 * from a hidden tab. Before each test the timeout is set to ten minutes with a warning of 300
 * seconds, so the question is due after five minutes without use. The form tests advance the clock
 * through a DevTools session, while the tab test uses Playwright's own clock calls.
 */
import type { Page } from '@playwright/test';
import type { RunningPlatform } from '../../local-platform/start';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { formFrame, openWorklist, tapRow } from '../form-center/form-page';
import { downloadForm } from '../form-center/lists';
import { untilFramesTakeClicks } from '../support/alerts';
import { Phone } from '../support/phone';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';

const question = (page: Page) => page.getByText('Are you still there?');

test.beforeEach(async ({ page, platform }) => {
  Object.assign(platform.world.tenant.config, {
    [ConfigKeys.sessionTimeout]: '10',
    [ConfigKeys.sessionTimeoutWarning]: '300',
  });
  await page.clock.install();
});

/**
 * The clock without the gesture that Playwright's own calls make in the page, where each counts as a
 * tap of the user.
 */
async function untouchedClock(page: Page) {
  const devTools = await page.context().newCDPSession(page);
  const evaluate = async (expression: string) =>
    (await devTools.send('Runtime.evaluate', { expression, awaitPromise: true })).result.value;
  return {
    // Reaches for Playwright's clock inside the page, which is there because the clock was
    // installed beforehand. 5.2 minutes become 312,000 ms.
    runFor: (minutes: number) =>
      evaluate(`globalThis.__pwClock.controller.runFor(${minutes * 60_000})`),
    /** The browser remembers the last gesture for some seconds. */
    untilHandsOff: () =>
      expect.poll(() => evaluate('navigator.userActivation.isActive')).toBe(false),
  };
}

/**
 * Each entry opens a form and returns a field in its frame; the keys complete the test titles.
 */
const forms = {
  'a form of the forms server': async (page: Page, platform: RunningPlatform) => {
    await openWorklist(page, platform, 'patient', 'pending');
    await tapRow(page, 'Weekly symptom check');
    return formFrame(page).getByLabel('How do you feel?');
  },
  'a downloaded form': async (page: Page, platform: RunningPlatform) => {
    await Phone.hold(page, 'android');
    await openWorklist(page, platform, 'nurse', 'offline');
    await downloadForm(page, 'Home visit note', 'Maria Santos');
    await tapRow(page, 'Home visit note');
    return page.frameLocator('#view-form').getByLabel('Blood pressure');
  },
};

for (const [name, open] of Object.entries(forms)) {
  test(`whoever types in ${name} is not idle, and whoever leaves it is`, async ({
    page,
    platform,
  }) => {
    const field = await open(page, platform);
    await expect(field).toBeVisible();
    await untilFramesTakeClicks(page);
    const clock = await untouchedClock(page);
    await field.click();
    await clock.untilHandsOff();
    // Six minutes pass with a key in each, more than the five that would bring up the question if
    // keys in a frame went unnoticed.
    for (let minute = 0; minute < 6; minute++) {
      await page.keyboard.press('7');
      await clock.runFor(1);
    }
    await expect(question(page)).toBeHidden();
    await expect(field).toHaveValue('777777');

    // The last key still counts as a gesture for a while and could put off the question.
    await clock.untilHandsOff();
    await clock.runFor(5.2);
    await expect(question(page)).toBeVisible();
  });
}

test('whoever has looked at another tab is not idle afterwards', async ({ page, platform }) => {
  await openSignedIn(page, platform, 'nurse');
  await expect(page.getByRole('button', { name: 'Menu' })).toBeVisible();
  // Hidden and then visible again, a minute each. The property stays configurable, as the second
  // round defines it again.
  for (const isHidden of [true, false]) {
    await page.evaluate((hidden) => {
      Object.defineProperty(document, 'hidden', { value: hidden, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    }, isHidden);
    await page.clock.runFor('01:00');
  }
  for (let minute = 0; minute < 6; minute++) {
    await page.keyboard.press('Shift');
    await page.clock.runFor('01:00');
  }
  await expect(question(page)).toBeHidden();
  // The last key came a minute before the loop ended, so this makes 5:10 since then.
  await page.clock.runFor('04:10');
  await expect(question(page)).toBeVisible();
});
