/*
 * Draws the marks of each field into a copy of the original PDF. Field boxes and marks are in
 * pixels of the page image with y running down, so positions go through the page's viewport and
 * lengths are divided by its scale.
 */
import { readFile } from 'node:fs/promises';

import { pageViewports } from '../documents/pdf-pages';
import type { PlacedField } from '../documents/requests';
import { fontPath, marksOf, strokeWidth, type Spot } from './marks';

/** The original with these fields drawn in, each where its box lies on the page's image. */
export async function stampPdf(
  original: Buffer,
  fields: PlacedField[],
  isCrossed: boolean,
): Promise<Buffer> {
  // Loaded on the first stamping rather than at start; later calls get the modules already loaded.
  const { PDFDocument, LineCapStyle } = await import('@cantoo/pdf-lib');
  const pdf = await PDFDocument.load(original, { password: '' });
  pdf.registerFontkit((await import('fontkit')) as never);
  // Subsetting embeds only the glyphs that are used.
  const font = await pdf.embedFont(await readFile(fontPath), { subset: true });
  const viewports = await pageViewports(original);

  for (const field of fields) {
    const page = pdf.getPage(field.signatureDocumentPageNumber - 1);
    const viewport = viewports[field.signatureDocumentPageNumber - 1];
    const { scale } = viewport;
    const rotate = page.getRotation();
    const point = ([left, top]: Spot) => {
      const [x, y] = viewport.convertToPdfPoint(
        field.horizontalSpaceLeft + left,
        field.verticalSpaceTop + top,
      ) as Spot;
      return { x, y };
    };

    // Measured with the font that draws the text, or the fitted size would be wrong.
    const marks = marksOf(field, isCrossed, (text) => font.widthOfTextAtSize(text, 1));
    if (marks.picture) {
      const image = await pdf.embedPng(marks.picture);
      const { width, height } = image.scaleToFit(
        field.signaturePaletteWidth,
        field.signaturePaletteHeight,
      );
      const size = { width: width / scale, height: height / scale };
      // An image is anchored at its lower left corner, hence the point one image height below the
      // box's top. The page's rotation keeps it upright.
      page.drawImage(image, { ...point([0, height]), ...size, rotate });
    }
    for (const [from, to] of marks.strokes) {
      const look = { thickness: strokeWidth / scale, lineCap: LineCapStyle.Projecting };
      page.drawLine({ start: point(from), end: point(to), ...look });
    }
    for (const { text, at, size } of marks.lines) {
      page.drawText(text, { ...point(at), size: size / scale, font, rotate });
    }
  }
  return Buffer.from(await pdf.save());
}
