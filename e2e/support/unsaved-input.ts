import { type Page, expect } from '@playwright/test';
import { answerAlert } from './alerts';
import { leavePage, openMenu } from './controls';

/** The ways off a page that every page has. */
const waysOff = {
  arrow: async (page: Page) => {
    const arrow = page.locator('#footer-back:visible');
    // While pages change places, both have one.
    await expect(arrow).toHaveCount(1);
    await arrow.click();
  },
  back: (page: Page) => page.evaluate(() => history.back()),
  menu: async (page: Page) => {
    await (await openMenu(page)).getByText('Home', { exact: true }).click();
  },
};

type WayOff = keyof typeof waysOff;

/** Tries each way off the page, which asks once, and stays. */
export async function expectKept(page: Page, ways: readonly WayOff[]): Promise<void> {
  const url = page.url();
  for (const way of ways) {
    await waysOff[way](page);
    await expect(page.locator('ion-alert'), `Questions on the way by ${way}`).toHaveCount(1);
    await answerAlert(page, 'Keep editing');
    await expect(page).toHaveURL(url);
  }
}

/** Leaves the page, or a step that has no address of its own, which asks nothing. */
export async function leaveUnasked(page: Page, way: WayOff, url: string): Promise<void> {
  const leave = () => waysOff[way](page);
  const isStep = new URL(page.url()).pathname === url;
  await (isStep ? leave() : leavePage(page, leave));
  await expect(page).toHaveURL(url);
  await expect(page.locator('ion-alert')).toHaveCount(0);
}
