import type { Page } from '@playwright/test';
import { dateField, typeCode } from '../appless/link-steps';
import { button, openMenu } from '../support/controls';
import { expect } from '../support/test';

/** Goes to an entry of the side menu, by way of its section if it has one. */
export async function openFromMenu(page: Page, entry: string, section?: string): Promise<void> {
  const menu = await openMenu(page);
  const named = (name: string) => menu.getByRole('button', { name, exact: true });
  if (section && (await named(section).getAttribute('aria-expanded')) !== 'true') {
    await named(section).click();
  }
  await named(entry).click();
  await expect(menu).toBeHidden();
}

/** One person's mail, as she reads it on the mailbox page. */
export class Inbox {
  constructor(
    private readonly page: Page,
    private readonly address: string,
  ) {}

  mails(text: string) {
    return this.page
      .getByRole('article')
      .filter({ hasText: this.address })
      .filter({ hasText: text });
  }

  /** Opens the newest such mail's first link in a tab; by key, since new mail moves the list. */
  async follow(text: string): Promise<Page> {
    const [tab] = await Promise.all([
      this.page.context().waitForEvent('page'),
      this.mails(text).first().getByRole('link').first().press('Enter'),
    ]);
    return tab;
  }

  async copyCodeTo(tab: Page): Promise<void> {
    const mail = await this.mails('Your code').locator('p').innerText();
    await typeCode(tab, () => /\d{6}/.exec(mail)![0]);
  }
}

export async function giveBirthDate(tab: Page, born: string): Promise<void> {
  await dateField(tab).fill(born);
  await button(tab, 'Verify').click();
}
