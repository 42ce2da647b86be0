/*
 * Derives a MIME type from a file name's extension and sorts MIME types into images, videos, audio
 * and PDF. The table is built once for the module, and the checks work on the MIME string alone,
 * so nothing is remembered about a file.
 */
import { Service } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { extensionOf } from '../../core/helpers/files';

/**
 * The old and the new Office formats share one type here: a `docx` file is given the same as a
 * `doc` file.
 */
const word = 'application/msword';
const excel = 'application/vnd.ms-excel';
const powerPoint = 'application/vnd.ms-powerpoint';

export const unknownMimeType = 'application/octet-stream';

const mimeTypes = new Map(
  Object.entries({
    jpg: 'image/jpeg',
    jpeg: 'image/jpeg',
    png: 'image/png',
    gif: 'image/gif',
    webp: 'image/webp',
    doc: word,
    docx: word,
    xls: excel,
    xlsx: excel,
    ppt: powerPoint,
    pptx: powerPoint,
    pdf: 'application/pdf',
    mp3: 'audio/mpeg',
    wav: 'audio/wav',
    mp4: 'video/mp4',
    webm: 'video/webm',
  }),
);

/** Tells the kinds of attached files apart. */
@Service()
export class FileUploadService {
  getMimeTypeFromFileName(fileName: string): string {
    // A name without a dot skips the table, so a file called just `pdf` is of unknown type. An
    // extension that the table lacks gives undefined and ends at the same fallback.
    return (fileName.includes('.') && mimeTypes.get(extensionOf(fileName))) || unknownMimeType;
  }

  isImageFile(mime: string): boolean {
    return mime.startsWith('image/');
  }

  isVideoFile(mime: string): boolean {
    return mime.startsWith('video/');
  }

  isAudioFile(mime: string): boolean {
    return mime.startsWith('audio/');
  }

  isPdfFile(mime: string): boolean {
    return AppConstants.mimePdf.some((one) => one === mime);
  }
}
