import { chromium } from '@playwright/test';
import { startPlatform } from '../../local-platform/start.ts';
import { findBrowser } from '../find-browser.mjs';
import { galleryBuild } from '../folders.mjs';
import { measureLists } from './lists.mjs';

const browser = await chromium.launch({ executablePath: findBrowser() });
const gallery = await startPlatform({ build: galleryBuild });

console.table(await measureLists(browser, gallery.url));

await browser.close();
await gallery.close();
