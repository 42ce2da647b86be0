import type { BrowserContext } from '@playwright/test';
import { holdClicksOnOpeningModals } from './overlays';
import { skipStartStacks } from './start-stacks';

/** What every context needs. The one of the test has it; one that a test makes itself does not. */
export async function prepareContext(context: BrowserContext): Promise<void> {
  await holdClicksOnOpeningModals(context);
  await skipStartStacks(context);
}
