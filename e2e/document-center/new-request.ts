import type { FileChooser, Locator, Page } from '@playwright/test';
import type { SignatureRequest } from '../../local-platform/areas/documents/requests';
import type { RunningPlatform } from '../../local-platform/start';
import { onePagePdf } from '../../local-platform/world/pdf';
import { openSignedIn } from '../support/session';
import { expect } from '../support/test';

/** The nurse picks a type, which opens the source sheet. */
export async function startRequest(page: Page, platform: RunningPlatform, typeName: string) {
  await openSignedIn(page, platform, 'nurse', '/document-center/request-signature');
  await page.getByRole('button', { name: typeName, exact: true }).click();
}

export function pdfNamed(name: string) {
  return { name, mimeType: 'application/pdf', buffer: onePagePdf(name) };
}

/** In the sheet that asks where the document comes from. */
export async function tapSource(page: Page, source: string): Promise<void> {
  // While the sheet slides in, its buttons move away under the click.
  const lastButton = page.locator('ion-action-sheet button').last();
  await expect(lastButton).toBeInViewport({ ratio: 1 });
  await page.locator(source).click();
}

/** From the open source sheet, by way of whatever chooser comes before the file dialog. */
export async function pickFiles(page: Page, names: string[], chooseFirst?: () => Promise<void>) {
  // It opens with the last tap, and waiting for it from the first one on could take too long.
  const dialogs: FileChooser[] = [];
  page.once('filechooser', (dialog) => dialogs.push(dialog));
  await tapSource(page, '#action-gallery');
  await chooseFirst?.();
  await expect.poll(() => dialogs).toHaveLength(1);
  await dialogs[0].setFiles(names.map(pdfNamed));
  await expect(page.locator('ion-action-sheet, ion-modal')).toHaveCount(0);
}

export function topModal(page: Page): Locator {
  return page.locator('ion-modal').last();
}

/** The request that was created last, once the design view has it. */
export async function designedRequest(
  page: Page,
  platform: RunningPlatform,
): Promise<SignatureRequest | undefined> {
  await expect(page).toHaveURL('/document-center/view-document');
  return platform.world.signatureRequests.at(-1);
}

export async function chooseFirstSite(page: Page): Promise<void> {
  await topModal(page).locator('#site-dropdown').click();
  await topModal(page).getByRole('checkbox').first().click();
}

export async function search(page: Page, text: string): Promise<void> {
  await topModal(page).locator('#search-recipients').fill(text);
  await topModal(page).locator('#staffroles-search').click();
}

/** Opens the chooser of a field of the form, and takes a row. */
export async function choose(
  page: Page,
  field: string,
  row: string,
  search?: string,
): Promise<void> {
  await page.locator(`#select-${field}`).click();
  const modal = topModal(page);
  if (search) {
    await modal.getByRole('searchbox').fill(search);
    await modal.getByRole('button', { name: 'Search', exact: true }).click();
  }
  await modal.getByText(row).first().click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
}
