import { readFileSync } from 'node:fs';
import { expect, type Page } from '@playwright/test';

/** Its runner for Playwright would load the library twice for each check, which takes a second. */
const library = readFileSync('node_modules/axe-core/axe.min.js', 'utf8');
declare const axe: typeof import('axe-core');

/** What the kit is about to fade in or out: it stands still for some frames before. */
const fading = [
  '.ion-page-invisible',
  '[data-opening]',
  ':is(ion-modal, ion-popover, ion-alert, ion-action-sheet)[style*="pointer-events: none"]',
].join();

/**
 * Fails on what axe rates serious or critical on the screen as it is now. Findings inside the
 * shadow roots of the controls kit are left out: the app can't mend them.
 */
export async function expectAccessible(page: Page): Promise<void> {
  // Toasts and messages come and go by timers of their own, and could fade in the middle of the check.
  await page.addStyleTag({
    content: `
      ion-toast::part(wrapper) { opacity: 1 !important; }
      app-common-message { opacity: 1 !important; animation: none !important; }`,
  });
  // First: it takes a while, in which something could begin to fade in.
  if (!(await page.evaluate(() => 'axe' in globalThis))) await page.evaluate(library);
  // Contrast is measured wrongly while something fades in. Spinners never end.
  await page.waitForFunction(
    (soon) =>
      !document.querySelector(soon) &&
      document
        .getAnimations()
        .every(
          (each) =>
            each.playState !== 'running' || each.effect?.getTiming().iterations === Infinity,
        ),
    fading,
  );
  const { violations } = await page.evaluate(() =>
    axe.run({ resultTypes: ['violations'], iframes: false }),
  );
  const findings = violations.flatMap(({ id, nodes }) =>
    nodes
      .filter(({ impact }) => impact === 'serious' || impact === 'critical')
      .filter(({ target }) => !target.some(Array.isArray))
      .map(({ html, failureSummary }) => `${id}: ${html}\n${failureSummary}`),
  );
  expect(findings, 'Accessibility findings').toEqual([]);
}
