import { chromium } from '@playwright/test';
import { startPlatform } from '../../local-platform/start.ts';
import { findBrowser } from '../find-browser.mjs';
import { appBuild, emptyAppBuild, galleryBuild } from '../folders.mjs';
import { measureLists } from './lists.mjs';
import { comparePages } from './pages.mjs';

const browser = await chromium.launch({ executablePath: findBrowser() });
const [app, emptyApp, gallery] = await Promise.all(
  [appBuild, emptyAppBuild, galleryBuild].map((build) => startPlatform({ build })),
);

console.table(await comparePages(browser, app, emptyApp));
console.table(await measureLists(browser, gallery.url));

await browser.close();
await Promise.all([app, emptyApp, gallery].map((platform) => platform.close()));
