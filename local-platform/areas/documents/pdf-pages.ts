import { dirname, join } from 'node:path';

import type { PageViewport, PDFPageProxy } from 'pdfjs-dist';

/** Every page image fits within this many pixels. */
const largest = { width: 1700, height: 4400 };

/** A page as a PNG. Fields are placed in the pixels of this picture. */
export function drawPage(pdf: Buffer, pageNumber: number): Promise<Buffer> {
  return withPages(pdf, async (getPage) => {
    const { createCanvas } = await import('@napi-rs/canvas');
    const page = await getPage(pageNumber);
    const viewport = viewportOf(page);
    const size = [viewport.width, viewport.height].map((side) => Math.max(1, Math.round(side)));
    const canvas = createCanvas(size[0], size[1]);
    await page.render({ canvas: canvas as never, viewport }).promise;
    return canvas.encode('png');
  });
}

/** For each page, what turns the pixels of its picture back into points of the PDF. */
export function pageViewports(pdf: Buffer): Promise<PageViewport[]> {
  return withPages(pdf, (getPage, length) =>
    Promise.all(Array.from({ length }, (_, index) => getPage(index + 1).then(viewportOf))),
  );
}

function viewportOf(page: PDFPageProxy): PageViewport {
  const { width, height } = page.getViewport({ scale: 1 });
  return page.getViewport({ scale: Math.min(largest.width / width, largest.height / height) });
}

async function withPages<T>(
  pdf: Buffer,
  use: (getPage: (pageNumber: number) => Promise<PDFPageProxy>, count: number) => Promise<T>,
): Promise<T> {
  // Loading takes a second, which only those should pay who draw.
  const { getDocument } = await import('pdfjs-dist/legacy/build/pdf.mjs');
  const home = dirname(require.resolve('pdfjs-dist/package.json'));
  const loading = getDocument({
    // The reader takes over the memory that it is given.
    data: new Uint8Array(pdf),
    standardFontDataUrl: join(home, 'standard_fonts/'),
    cMapUrl: join(home, 'cmaps/'),
    wasmUrl: join(home, 'wasm/'),
    verbosity: 0,
  });
  try {
    const document = await loading.promise;
    return await use((pageNumber) => document.getPage(pageNumber), document.numPages);
  } finally {
    await loading.destroy();
  }
}
