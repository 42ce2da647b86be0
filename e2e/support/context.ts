import type { BrowserContext } from '@playwright/test';
import { startClockBeforePages } from './clock';
import { holdClicksOnOpeningOverlays } from './overlays';
import { saveData } from './preloading';
import { skipStartStacks } from './start-stacks';
import { noteToasts } from './toasts';

/** What every context needs. The one of the test has it; one that a test makes itself does not. */
export async function prepareContext(context: BrowserContext): Promise<void> {
  startClockBeforePages(context);
  await holdClicksOnOpeningOverlays(context);
  await skipStartStacks(context);
  await saveData(context);
  await noteToasts(context);
}
