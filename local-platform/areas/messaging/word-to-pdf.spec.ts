/*
 * Runs `asPdf` on a small Word file kept here as base64, once whole and once cut short, and
 * searches the resulting PDF as latin1 text.
 */
import { asPdf } from './word-to-pdf';

/** "Flush & clamp" in two runs, then fifty paragraphs "Next step". */
const docx = Buffer.from(
  'UEsDBBQAAAAIAJdyml2w7YZCTwAAAGcGAAARAAAAd29yZC9kb2N1bWVudC54bWyzKbdKyk+ptLMptyoAEUUgosTOLa' +
    'e0OENBLTG3wFrBRh8kAiKLkFQk5wAlUaT0oUYUQBT4pVaUKBSXpCIpGpUelR6VHpUelR4p0vrQ6gUAUEsDBBQAAAAI' +
    'AJdyml0AAAAAAgAAAAAAAAAcAAAAd29yZC9fcmVscy9kb2N1bWVudC54bWwucmVscwMAUEsBAhQDFAAAAAgAl3KaXb' +
    'DthkJPAAAAZwYAABEAAAAAAAAAAAAAAIABAAAAAHdvcmQvZG9jdW1lbnQueG1sUEsBAhQDFAAAAAgAl3KaXQAAAAAC' +
    'AAAAAAAAABwAAAAAAAAAAAAAAIABfgAAAHdvcmQvX3JlbHMvZG9jdW1lbnQueG1sLnJlbHNQSwUGAAAAAAIAAgCJAA' +
    'AAugAAAAAA',
  'base64',
);

const converted = (content: Buffer) =>
  asPdf({ fileName: 'Line care.docx', content }).content.toString('latin1');

it('gives the paragraphs of a Word file on as many pages as they need', () => {
  const pdf = converted(docx);
  expect(pdf).toContain('(Flush & clamp)');
  expect(pdf.match(/Next step/g)).toHaveLength(50);
  // The 51 paragraphs take a line each, and a page holds 42, so a second page is needed.
  expect(pdf).toContain('/Count 2');
});

it('gives the name of a file that it cannot read', () => {
  // The first 60 bytes lack the archive's directory, so no text is found and the file's name takes
  // its place.
  expect(converted(docx.subarray(0, 60))).toContain('(Line care.docx)');
});
