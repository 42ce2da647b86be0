/*
 * Supplies the link tests with their fixture and the steps they share. The fixture mails the demo
 * links before a test and afterwards fails it if the platform answered any call with 403. Links
 * and codes are read from the local mailbox, and passCheck joins the code, the birth date and the
 * button into one step.
 */
import type { Page } from '@playwright/test';
import { sendDemoLinks } from '../../local-platform/areas/links/demo-links';
import type { RunningPlatform } from '../../local-platform/start';
import { linksIn } from '../../local-platform/world/mailbox';
import { button } from '../support/controls';
import { expect, test as base } from '../support/test';

export { expect };

export const test = base.extend({
  platform: async ({ platform }, use) => {
    sendDemoLinks(platform);
    await use(platform);
    const refused = platform.requests.filter(({ status }) => status === 403);
    expect(
      refused.map(({ path }) => path),
      'Calls that the link does not allow',
    ).toEqual([]);
  },
});

export const born = '07231953';
export const dateField = (page: Page) => page.getByLabel(/(Your|Patient's) date of birth/);

/** The newest link in the mailbox that leads to this path. */
export function linkTo({ world }: RunningPlatform, path: string): string {
  return world.mailbox.sent.flatMap(linksIn).findLast((link) => new URL(link).pathname === path)!;
}

export function codesSent({ world }: RunningPlatform): string[] {
  // A text without a code adds an empty array, which flatMap drops, so the last entry is the
  // newest code.
  return world.mailbox.sent.flatMap(({ text }) => /signing in is (\d{6})/.exec(text)?.[1] ?? []);
}

/** Follows a link from the mailbox, in the same tab. */
export async function openFromMailbox(page: Page, platform: RunningPlatform, path: string) {
  await page.goto(platform.world.links.to('mail'));
  await page.goto(linkTo(platform, path));
}

export async function expectBackToMailbox(page: Page, { world }: RunningPlatform): Promise<void> {
  await page.goBack();
  await expect(page).toHaveURL(world.links.to('mail'));
}

export async function typeCode(page: Page, code: () => string): Promise<void> {
  // The code is asked for after the six boxes are there; read sooner, it might be an older one.
  const boxes = page.locator('app-otp-input input');
  await expect(boxes).toHaveCount(6);
  for (const [index, digit] of [...code()].entries()) await boxes.nth(index).fill(digit);
}

export async function passCheck(page: Page, platform: RunningPlatform, date = born): Promise<void> {
  await typeCode(page, () => codesSent(platform).at(-1)!);
  // An empty date leaves the field as it is.
  if (date) await dateField(page).pressSequentially(date);
  await button(page, 'Verify').click();
}
