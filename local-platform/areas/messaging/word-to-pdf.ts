/*
 * Turns a Word file into a plain PDF of its text. `zipEntry` unpacks the document's XML,
 * `paragraphsOf` strips it to one string a paragraph, and `asPdf` wraps these into lines and
 * pages. Any failure on the way yields no paragraphs, and then the PDF shows the file's name.
 */
import { inflateRawSync } from 'node:zlib';

import type { StoredFile } from '../../world/file-store';
import { pdfFile, textPdf } from '../../world/pdf';

const [linesPerPage, lineHeight, margin] = [42, 15, 72];
/**
 * Breaks before white space, at 85 characters at most. A word of 200 characters is cut into 85, 85
 * and 30.
 */
const oneLine = /\S.{0,84}(?=\s|$)|\S{85}/g;
const maxTextBytes = 5_000_000;
const entities: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'" };

/** The text of a .docx, without its layout and pictures. Of any other file, only the name. */
export function asPdf({ fileName, content }: Pick<StoredFile, 'fileName' | 'content'>) {
  // An empty paragraph matches nothing and becomes an empty string, which keeps it as a blank
  // line.
  const lines = paragraphsOf(content).flatMap((text) => text.match(oneLine) ?? ['']);
  if (!lines.some(Boolean)) return pdfFile(fileName);
  const pages = Array.from({ length: Math.ceil(lines.length / linesPerPage) }, (_, page) =>
    lines
      .slice(page * linesPerPage, (page + 1) * linesPerPage)
      .map((text, place) => ({ text, top: margin + place * lineHeight })),
  );
  return { ...pdfFile(fileName), content: textPdf(pages) };
}

function paragraphsOf(content: Uint8Array): string[] {
  try {
    return zipEntry(Buffer.from(content), 'word/document.xml')
      .split(/<\/w:p>|<w:br\/>/)
      .map((xml) =>
        xml
          .replaceAll('<w:tab/>', ' ')
          .replace(/<[^<>]*>/g, '')
          .replace(/&(\w+);/g, (entity, name: string) => entities[name] ?? entity)
          .replace(/[‘’]/g, "'")
          // The PDF's font has Latin letters only.
          .replace(/[^\s -~¡-ÿ]/gu, '?')
          .replace(/\s+/g, ' '),
      );
  } catch {
    return [];
  }
}

/** By the archive's directory, which lies at its end. Throws when there is no such entry. */
function zipEntry(zip: Buffer, name: string): string {
  // The name also stands before the data itself, hence the search from the end. In the directory
  // it follows 46 bytes of fixed fields.
  const entry = zip.lastIndexOf(name) - 46;
  if (zip.toString('latin1', entry, entry + 4) !== 'PK\x01\x02') throw new Error(`No ${name}.`);
  const header = zip.readUInt32LE(entry + 42);
  const start = header + 30 + zip.readUInt16LE(header + 26) + zip.readUInt16LE(header + 28);
  const bytes = zip.subarray(start, start + zip.readUInt32LE(entry + 20));
  const isDeflated = zip.readUInt16LE(entry + 10) === 8;
  return (isDeflated ? inflateRawSync(bytes, { maxOutputLength: maxTextBytes }) : bytes).toString();
}
