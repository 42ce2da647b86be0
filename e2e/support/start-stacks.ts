import type { Page } from '@playwright/test';

/**
 * Lets the app start as quickly as for its users. Its framework makes two `Error` constants while the
 * main file runs, and with a debugger attached, as here, their stacks make Chromium parse all of that
 * file a second time. Errors after the start keep their stacks.
 */
export async function skipStartStacks(target: Pick<Page, 'addInitScript'>): Promise<void> {
  await target.addInitScript(() => {
    const { stackTraceLimit } = Error;
    Reflect.deleteProperty(Error, 'stackTraceLimit');
    document.addEventListener('DOMContentLoaded', () => {
      Error.stackTraceLimit = stackTraceLimit;
    });
  });
}
