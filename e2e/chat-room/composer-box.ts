/*
 * Steps for writing a message: filling the box, sending, and attaching made-up files through the
 * page's file chooser.
 */
import type { FileChooser, Page } from '@playwright/test';

export const messageBox = (page: Page) => page.getByRole('textbox', { name: 'Your message' });

/**
 * Exact, since names such as "Send them as links" begin with the same word.
 */
export function tapSend(page: Page): Promise<void> {
  return page.getByRole('button', { name: 'Send', exact: true }).click();
}

export async function writeMessage(page: Page, text: string): Promise<void> {
  await messageBox(page).fill(text);
  await tapSend(page);
}

export async function chooseFromMenu(page: Page, entry: string): Promise<void> {
  await page.getByRole('button', { name: 'Add to the message' }).click();
  await page.locator('app-attachment-menu').getByRole('button', { name: entry }).click();
}

const png = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
);

export async function openFileChooser(page: Page): Promise<FileChooser> {
  // The wait starts before the tap and is awaited after it, so the chooser can't open unnoticed.
  const chooser = page.waitForEvent('filechooser');
  await chooseFromMenu(page, 'File');
  return chooser;
}

/** Names that end in ".png" are pictures, the others PDFs. */
export const filesNamed = (...names: string[]) =>
  names.map((name) =>
    name.endsWith('.png')
      ? { name, mimeType: 'image/png', buffer: png }
      : { name, mimeType: 'application/pdf', buffer: Buffer.from('%PDF-1.4') },
  );

export async function attachFiles(page: Page, ...names: string[]): Promise<void> {
  const chooser = await openFileChooser(page);
  await chooser.setFiles(filesNamed(...names));
}

/** They are being stored for a moment after Send. A reload in it would ask, and then lose them. */
export async function untilFilesAreKept(page: Page): Promise<void> {
  // `dispatchEvent` returns false as long as a listener cancels the event, which is how a page
  // asks before it is left. The function is repeated until nothing objects.
  await page.waitForFunction(() => dispatchEvent(new Event('beforeunload', { cancelable: true })));
}
