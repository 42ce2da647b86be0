/** A line of a page, placed in points from the top left of a US letter sheet. */
export interface PdfLine {
  text: string;
  top: number;
  left?: number;
  size?: number;
}

/** A PDF of plain Latin text. It is written by hand, so that seeds need no PDF library. */
export function textPdf(pages: PdfLine[][]): Buffer {
  const pageId = (index: number) => 3 + index * 2;
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Kids [${pages.map((_, index) => `${pageId(index)} 0 R`).join(' ')}]` +
      ` /Count ${pages.length} >>`,
    ...pages.flatMap((lines, index) => {
      const drawing = lines.map(drawLine).join('\n');
      return [
        `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 612 792] /Contents ${pageId(index) + 1} 0 R` +
          ' /Resources << /Font << /F1 << /Type /Font /Subtype /Type1 /BaseFont /Helvetica' +
          ' /Encoding /WinAnsiEncoding >> >> >> >>',
        `<< /Length ${drawing.length} >>\nstream\n${drawing}\nendstream`,
      ];
    }),
  ];
  let file = '%PDF-1.4\n';
  const places = objects.map((object, index) => {
    const place = String(file.length).padStart(10, '0');
    file += `${index + 1} 0 obj\n${object}\nendobj\n`;
    return `${place} 00000 n \n`;
  });
  const size = objects.length + 1;
  const table = `xref\n0 ${size}\n0000000000 65535 f \n${places.join('')}`;
  const end = `trailer\n<< /Size ${size} /Root 1 0 R >>\nstartxref\n${file.length}\n%%EOF\n`;
  return Buffer.from(file + table + end, 'latin1');
}

function drawLine({ text, top, left = 72, size = 11 }: PdfLine): string {
  return `BT /F1 ${size} Tf ${left} ${792 - top} Td (${text.replace(/[\\()]/g, '\\$&')}) Tj ET`;
}

/** A page with one line on it, for whatever the servers keep as a document. */
export function onePagePdf(title: string): Buffer {
  return textPdf([[{ text: title, top: 72, size: 24 }]]);
}

/** A demo document with this title, as the file store takes it. */
export function pdfFile(title: string) {
  return { fileName: `${title}.pdf`, contentType: 'application/pdf', content: onePagePdf(title) };
}
