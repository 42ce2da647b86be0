import type { StoredFile } from '../world/file-store';
import { Answer } from './route';

/** A file as its server sends it: to be shown, or as an "attachment" to be saved. */
export function fileAnswer(
  { fileName, contentType, content }: Pick<StoredFile, 'fileName' | 'contentType' | 'content'>,
  disposition: 'inline' | 'attachment' = 'inline',
): Answer {
  return new Answer(200, content, {
    'Content-Type': contentType,
    'Content-Disposition': `${disposition}; filename*=UTF-8''${encodeURIComponent(fileName)}`,
    'X-Content-Type-Options': 'nosniff',
  });
}
