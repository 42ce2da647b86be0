import { type Locator, expect } from '@playwright/test';

/**
 * A modal's content is there before it slides in, and stands still meanwhile. A click at that moment
 * is pressed on one row and released on another.
 */
export async function untilPresented(modal: Locator): Promise<void> {
  await expect(modal.locator('.modal-wrapper')).toHaveCSS('opacity', '1');
}
