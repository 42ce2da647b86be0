import type { PDFDocument } from '@cantoo/pdf-lib';

export interface SourceFile {
  name: string;
  bytes: Buffer;
}

/** Why an upload can't become a request, in words for its sender. */
export class UploadProblem extends Error {}

const photoPageWidth = 612;
/** Page images are 1700 pixels wide, so more would only make the PDF heavy. */
const photoMaxWidth = 1700;

const signatures = {
  photo: ['ffd8ff', '89504e470d0a1a0a'],
  // The zip of today's office files, and the container of the older ones.
  office: ['504b0304', 'd0cf11e0'],
};

/** One PDF of all the files' pages, in their order. Only the bytes tell what a file is. */
export async function joinFiles(files: SourceFile[]): Promise<{ pdf: Buffer; pageCount: number }> {
  const { PDFDocument } = await import('@cantoo/pdf-lib');
  const joined = await PDFDocument.create();
  for (const file of files) {
    const start = file.bytes.toString('hex', 0, 8);
    const is = (kind: keyof typeof signatures) => signatures[kind].some((s) => start.startsWith(s));
    if (is('photo')) {
      await addPhoto(joined, file);
    } else if (is('office')) {
      throw new UploadProblem(`${file.name} is a Word or Excel file. Please send it as a PDF.`);
    } else if (file.bytes.subarray(0, 1024).includes('%PDF-')) {
      await addPdf(joined, file);
    } else {
      throw new UploadProblem(`${file.name} is not a PDF, JPEG or PNG file.`);
    }
  }
  return { pdf: Buffer.from(await joined.save()), pageCount: joined.getPageCount() };
}

async function addPdf(joined: PDFDocument, { name, bytes }: SourceFile): Promise<void> {
  const { PDFDocument } = await import('@cantoo/pdf-lib');
  const before = joined.getPageCount();
  try {
    // The empty password opens files that only restrict editing.
    const source = await PDFDocument.load(bytes, { password: '' });
    const pages = await joined.copyPages(source, source.getPageIndices());
    pages.forEach((page) => joined.addPage(page));
  } catch (error) {
    throw /password/i.test(String(error))
      ? new UploadProblem(`${name} is protected by a password.`)
      : damaged(name);
  }
  // A file that was cut off loads, without pages.
  if (joined.getPageCount() === before) throw damaged(name);
}

/** Drawn anew, since a PDF knows nothing of the turn that a camera notes in a photo. */
async function addPhoto(joined: PDFDocument, { name, bytes }: SourceFile): Promise<void> {
  const { createCanvas, loadImage } = await import('@napi-rs/canvas');
  const photo = await loadImage(bytes).catch(() => undefined);
  if (!photo?.width || !photo.height) throw damaged(name);
  const width = Math.min(photo.width, photoMaxWidth);
  const canvas = createCanvas(width, Math.ceil((photo.height * width) / photo.width));
  const context = canvas.getContext('2d');
  context.fillStyle = 'white';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.drawImage(photo, 0, 0, canvas.width, canvas.height);
  const image = await joined.embedJpg(new Uint8Array(await canvas.encode('jpeg', 90)));
  const size = { width: photoPageWidth, height: (photo.height * photoPageWidth) / photo.width };
  joined.addPage([size.width, size.height]).drawImage(image, size);
}

function damaged(name: string): UploadProblem {
  return new UploadProblem(`${name} is damaged and can't be opened.`);
}
