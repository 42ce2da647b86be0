import { defineConfig } from '@playwright/test';
import { findBrowser } from './scripts/find-browser.mjs';
import { testResults } from './scripts/folders.mjs';

/** For one answer or one change of the page; enough for a machine that is busy with other things. */
const timeoutMs = 30_000;

export default defineConfig({
  testDir: 'e2e',
  testMatch: '**/*.e2e.ts',
  // Emptied at each start, so it must not hold the reports of other tests.
  outputDir: `${testResults}/traces`,
  fullyParallel: true,
  forbidOnly: !!process.env['CI'],
  workers: '100%',
  // Each step has a limit of its own, so a long test only has to end.
  timeout: 10 * timeoutMs,
  expect: { timeout: timeoutMs },
  reporter: [['list']],
  // The longest tests begin first, or most workers would wait for the last of them.
  projects: [
    { name: 'journeys', testDir: 'e2e/whole' },
    { name: 'areas', testIgnore: 'whole/**' },
  ],
  use: {
    actionTimeout: timeoutMs,
    viewport: { width: 390, height: 844 },
    // It would fetch the whole app in each test; a test about it allows it for itself.
    serviceWorkers: 'block',
    launchOptions: {
      executablePath: findBrowser(),
      args: [
        '--disable-background-networking',
        '--disable-component-update',
        '--disable-sync',
        '--disable-quic',
        // Without a graphics card, imitating one costs more than drawing plainly.
        '--disable-gpu',
        '--disable-software-rasterizer',
      ],
    },
  },
});
