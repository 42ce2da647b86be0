import type { Page } from '@playwright/test';
import { galleryBuild } from '../../scripts/folders.mjs';
import { expect, test as base } from './test';

export { expect };

/** As `test` of ./test, with the gallery of shared pieces in place of the app. */
export const test = base.extend({ build: galleryBuild });

/** What a page of the gallery offers. */
interface Gallery {
  set(inputs: Record<string, unknown>): void;
  events: [output: string, value: unknown][];
}
declare const gallery: Gallery;

/** Opens one state of a piece, such as "data-list/forms" or "data-list/forms?as=patient". */
export async function openPiece(page: Page, address: string): Promise<void> {
  await page.goto(`/gallery/${address}`);
  await page.waitForFunction(() => 'gallery' in globalThis);
}

export function setInputs(page: Page, inputs: Record<string, unknown>): Promise<void> {
  return page.evaluate((values) => gallery.set(values), inputs);
}

/** What the piece has emitted, oldest first. */
export function emitted(page: Page): Promise<Gallery['events']> {
  return page.evaluate(() => gallery.events);
}
