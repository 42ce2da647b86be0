import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { button } from '../support/controls';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';

// With a mouse, a chat's text box takes the focus from its title a moment later.
test.use({ hasTouch: true, isMobile: true });

test("a new page's title takes the focus once it is there, but from nobody who is busy", async ({
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'nurse', '/message-center/messages/active');
  const title = (name: RegExp) => page.getByRole('heading', { level: 1, name });
  const openChat = () => page.locator('app-thread-row').first().click();
  const hold = () => platform.faults.hold(ApiEndpoints.getChatMessages);

  let slow = hold();
  await openChat();
  await expect(page).toHaveTitle('Chat – Vorabel');
  slow.end();
  await expect(title(/Maria/)).toBeFocused();
  await expect(title(/Maria/)).toHaveCSS('outline-style', 'none');

  await page.goBack();
  await expect(title(/Messages/)).toBeFocused();

  slow = hold();
  await openChat();
  // Until the inbox has gone, both pages have the button.
  await expect(page.locator('app-messages')).toBeHidden();
  const menu = button(page, /^Menu/);
  await menu.focus();
  slow.end();
  await expect(title(/Maria/)).toBeVisible();
  await expect(menu).toBeFocused();

  // The second of them comes while the menu still slides away.
  for (const [entry, heading] of [
    ['My profile', /My profile/],
    ['Home', /Vorabel/],
  ] as const) {
    // The last page is in view a moment longer.
    await page.getByRole('button', { name: /^Menu/ }).last().click();
    const entries = page.getByRole('navigation', { name: 'Menu' });
    await entries.getByText(entry, { exact: true }).click();
    await expect(entries).toBeHidden();
    await expect(title(heading)).toBeFocused();
  }
});
