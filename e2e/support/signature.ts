/*
 * Draws by pressing the mouse, hovering over further points of the pad, and letting go; positions
 * count from the pad's corner.
 */
import type { Page } from '@playwright/test';

/** Draws a stroke on the open signature pad. */
export async function drawSignature(page: Page): Promise<void> {
  const pad = page.locator('#sign-pad');
  await pad.hover({ position: { x: 30, y: 120 } });
  await page.mouse.down();
  await pad.hover({ position: { x: 90, y: 40 } });
  await pad.hover({ position: { x: 150, y: 130 } });
  await pad.hover({ position: { x: 220, y: 60 } });
  await page.mouse.up();
}
