/*
 * Signs in each demo account in turn, opens what its tiles and menu entries lead to and checks the
 * pages it reaches. A page has arrived when the sign listed for its path is visible, no request is
 * open and no overlay is left. A failed expectation stops the test at once, while page errors,
 * console errors and raw texts gather in `problems`, which the test compares with an empty list at
 * the end. The listeners are attached in the constructor, so a tour has to be created before the
 * sign-in, or it would miss what happens there.
 */
import type { Locator, Page, Request } from '@playwright/test';
import { fillDemo } from '../../local-platform/demo';
import type { AccountName } from '../../local-platform/platform';
import { demoAccounts } from '../../local-platform/world/people';
import { expectAccessible } from '../support/accessibility';
import { button } from '../support/controls';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';

const worklistLinks = 'ion-content li > a';

/** What shows that a page has arrived with something in it. A list must have rows. */
const signs: [path: RegExp, sign: string][] = [
  [/^\/home$/, 'nav:not(:has(.awaited)) .tile'],
  [/^\/message-center\/messages\//, 'app-thread-row'],
  [/^\/message-center\/send-bulk-messages\//, 'ion-content app-field'],
  [/^\/(form|document|delivery)-center$/, worklistLinks],
  [/^\/(form|document|delivery|education)-center\//, 'app-data-list li'],
  [/^\/schedule-center\//, '.calendar-entry'],
  [/^\/patient-activity\/listing$/, 'ion-content li'],
  [/^\/(user\/|support$)/, 'ion-content app-field'],
];

/**
 * Joined by commas into one CSS selector list, so a single count of zero rules out all of them.
 */
const overlays = [
  ...['.start-loader', 'app-loader .veil', 'app-skeleton-loader', 'ion-menu.show-menu'],
  ...['ion-alert', 'ion-toast', 'ion-loading', 'ion-popover', 'ion-modal', 'ion-action-sheet'],
].join();

/** Walks through the app as one user, and looks at every page on the way. */
class Tour {
  readonly problems: string[] = [];
  /**
   * Paths without their query, so a page visited twice counts once towards `leastPages`.
   */
  readonly seen = new Set<string>();

  /**
   * Holds the request objects, not their URLs, so two calls to the same address are waited for
   * separately.
   */
  private readonly waiting = new Set<Request>();
  private readonly pages: Locator;
  private readonly menu: Locator;

  constructor(private readonly page: Page) {
    this.pages = page.locator('ion-router-outlet > .ion-page:not(.ion-page-hidden)');
    this.menu = page.locator('ion-menu');
    // The path is read when the problem comes in, so a late error is put down to the page open by
    // then.
    const report = (problem: string) => this.problems.push(`${this.path}: ${problem}`);
    page.on('pageerror', (error) => report(error.message));
    // Among them are the framework's own errors and every answer with an error status.
    page.on('console', (line) => {
      if (line.type() === 'error') report(`${line.text()} ${line.location().url}`);
    });
    page.on('request', (request) => this.waiting.add(request));
    page.on('requestfinished', (request) => this.waiting.delete(request));
    // A failed request has to leave the set too, or `untilSettled` would wait for it until the
    // timeout.
    page.on('requestfailed', (request) => this.waiting.delete(request));
  }

  private get path(): string {
    return new URL(this.page.url()).pathname;
  }

  /**
   * The sign comes first: before it shows, the page may not have sent its requests yet, and
   * `untilSettled` would pass too early.
   */
  async inspect(): Promise<void> {
    // The first matching pattern wins: `/form-center` takes the worklist links,
    // `/form-center/pending-forms` the rows of `app-data-list`.
    const [, sign] = signs.find(([path]) => path.test(this.path)) ?? [];
    if (!sign) throw new Error(`Nothing says what ${this.path} should show`);
    await expect(this.pages.locator(`${sign} >> visible=true`), this.path).not.toHaveCount(0);
    await this.untilSettled();
    await expect(this.page.locator(`${overlays} >> visible=true`), this.path).toHaveCount(0);
    await this.readTexts(this.pages);
    if (!this.seen.has(this.path)) await expectAccessible(this.page);
    this.seen.add(this.path);
  }

  async openTiles(): Promise<void> {
    await this.openEach(this.pages.locator('.tile'));
  }

  async openMenuEntries(): Promise<void> {
    const entries = this.menu.locator('li > button:not(.section)');
    // They are drawn only in the app's first idle moment.
    await expect(entries).not.toHaveCount(0);
    const labels = (await entries.allTextContents()).map((label) => label.trim());
    for (const label of labels.filter((one) => !['Home', 'Sign out'].includes(one))) {
      const entry = await this.findInMenu(label);
      if (label === 'New message') await this.openChooser(entry);
      else await this.open(entry);
      if (/^\/(form|document|delivery)-center$/.test(this.path)) {
        await this.openEach(this.pages.locator(worklistLinks));
      }
    }
    await this.open(await this.findInMenu('Home'));
  }

  private async findInMenu(label: string): Promise<Locator> {
    await button(this.pages, 'Menu').click();
    // Starts from the page, not the menu, because Playwright looks for a `has` locator inside the
    // outer match, and no `li` contains the menu.
    const entry = this.page.locator('button:not(.section)', {
      has: this.page.getByText(label, { exact: true }),
    });
    const section = this.menu.locator('li', { has: entry }).locator('> .section');
    // An entry outside any section finds no `.section` beside it, and nothing needs unfolding.
    if (await section.count()) await section.click();
    await this.readTexts(this.menu);
    return this.menu.locator(entry);
  }

  private async openEach(ways: Locator): Promise<void> {
    // `all()` does not wait, so the list must have been inspected before. Each way is looked up by
    // its place again when clicked, which is why the tour returns to the same list after each.
    for (const way of await ways.all()) {
      await this.open(way);
      await this.leaveBy(() => this.page.goBack());
      await this.inspect();
    }
  }

  private async open(way: Locator): Promise<void> {
    await this.leaveBy(() => way.click());
    await this.inspect();
  }

  private async openChooser(entry: Locator): Promise<void> {
    const chooser = this.page.locator('ion-modal >> visible=true');
    await entry.click();
    // A modal takes the focus when its animation has ended.
    await expect(chooser).toBeFocused();
    await this.untilSettled();
    await this.readTexts(chooser);
    await button(chooser, /^(Back|Close)$/).click();
    await this.inspect();
  }

  /** The page that is left could pass for the next one, so it has to be gone first. */
  private async leaveBy(step: () => Promise<unknown>): Promise<void> {
    // A handle stays with this very element, whereas the locator would find the new page after the
    // step. An element removed from the document counts as hidden as well.
    const left = await this.pages.last().elementHandle();
    await step();
    await left?.waitForElementState('hidden');
    await expect(this.pages.last().locator('h1'), this.path).toBeFocused();
    await expect(this.page, this.path).toHaveTitle(/\w – Vorabel$/);
  }

  private async untilSettled(): Promise<void> {
    const unfinished = () => [...this.waiting].map((request) => request.url());
    await expect.poll(unfinished, { message: this.path, intervals: [50] }).toEqual([]);
  }

  /** Also what only screen readers get. */
  private async readTexts(part: Locator): Promise<void> {
    // Finds untranslated keys such as `LABELS.SAVE`, unfilled `{{` and empty values printed as
    // words; `A.B` passes, as each side needs two characters.
    const raw = /\b[A-Z][A-Z_]+\.[A-Z][A-Z_]+|\{\{|\b(undefined|null|NaN|Invalid [dD]ate)\b/g;
    const texts = await part.last().ariaSnapshot();
    this.problems.push(...(texts.match(raw) ?? []).map((text) => `${this.path} shows ${text}`));
  }
}

/** So that an empty menu passes for no tour. */
const leastPages: Record<AccountName, number> = {
  nurse: 20,
  scheduler: 22,
  patient: 17,
  caregiver: 17,
  father: 17,
  partner: 16,
};

for (const account of Object.keys(demoAccounts) as AccountName[]) {
  test(`the ${account} opens all that the tiles and the menu offer`, async ({ page, platform }) => {
    test.slow();
    fillDemo(platform);
    // Sliding pages and menus would take half of the time.
    await page.addInitScript(() =>
      Object.assign(window, { Ionic: { config: { animated: false } } }),
    );
    const tour = new Tour(page);
    await openSignedIn(page, platform, account);
    await tour.inspect();
    await tour.openTiles();
    await tour.openMenuEntries();
    expect(tour.problems).toEqual([]);
    expect(tour.seen.size).toBeGreaterThanOrEqual(leastPages[account]);
  });
}
