import { chromium } from '@playwright/test';
import { startPlatform } from '../../local-platform/start.ts';
import { findBrowser } from '../find-browser.mjs';
import { appBuild, emptyAppBuild, galleryBuild } from '../folders.mjs';
import { measureCalendar } from './calendar.mjs';
import { measureChat, measureDelivery } from './chat.mjs';
import { measureFields } from './fields.mjs';
import { measureLists } from './lists.mjs';
import { coldStart, comparePages } from './pages.mjs';
import { measureLink } from './links.mjs';

const browser = await chromium.launch({ executablePath: findBrowser() });
const [app, emptyApp, gallery] = await Promise.all(
  [appBuild, emptyAppBuild, galleryBuild].map((build) => startPlatform({ build })),
);

const pages = await comparePages(browser, app, emptyApp);
console.table(pages);
console.table(await measureLink(browser, app));
console.table(await measureLists(browser, gallery.url));
console.table(await measureChat(browser, app, pages[coldStart]['empty app']));
console.table(await measureDelivery(browser, app));
console.table(await measureCalendar(browser, app));
console.table(await measureFields(browser, app));

await browser.close();
await Promise.all([app, emptyApp, gallery].map((platform) => platform.close()));
