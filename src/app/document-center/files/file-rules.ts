import { AppConstants } from '../../core/constants/app-constants';
import { decodeOrKeep } from '../../core/helpers/decode-percent';
import { extensionOf, formatNames } from '../../core/helpers/files';
import { containsHtmlTag } from '../../core/helpers/text';

const { checkSpace, maxFileLength, maxFileSize, maxFileUploadSize } = AppConstants;

export type FileSource =
  | typeof AppConstants.docSourceCam
  | typeof AppConstants.docSourceScan
  | typeof AppConstants.docSourceGallery
  | typeof AppConstants.docSourceiCloud;

/** A file that the user picked and that was accepted. */
export interface PickedFile {
  e: File;
  /** As it is shown. */
  name: string;
  size: number;
  type: string;
  /** The kind of file, which names its icon. */
  extension: string;
}

/** What to tell the user. */
export interface Problem {
  key: string;
  params?: Record<string, number | string>;
}

const tooLarge: Problem = { key: 'ERROR_MESSAGES.FILE_UPLOADSIZE', params: { maxFileSize } };

/** Phones hand over some names as they stand in a URL. */
export function decodedName({ name }: Pick<File, 'name'>): string {
  return name.includes(checkSpace) ? decodeOrKeep(name) : name;
}

export function beforeFirstDot(name: string): string {
  return name.split('.')[0];
}

/** The whole name when it has no dot. */
export function afterLastDot(name: string): string {
  return name.slice(name.lastIndexOf('.') + 1);
}

export function totalFileSize(files: readonly Pick<File, 'size'>[]): number {
  return files.reduce((sum, { size }) => sum + size, 0);
}

/** @param first which is named when both the size and the format are wrong */
export function problemOfFile(
  file: Pick<File, 'name' | 'size'>,
  formats: readonly string[],
  first: 'size' | 'format',
): Problem | undefined {
  const name = decodedName(file);
  const isAllowed = formats.includes(extensionOf(name));
  if (file.size > maxFileUploadSize && (isAllowed || first === 'size')) return tooLarge;
  if (!isAllowed) {
    return { key: 'ERROR_MESSAGES.FILE_FORMAT', params: { formats: formatNames(formats) } };
  }
  return containsHtmlTag(name) ? { key: 'ERROR_MESSAGES.ERROR_MSG_INVALID_INPUT' } : undefined;
}

/** Asked once before a pick, which may therefore overshoot the limit. */
export function problemOfAdding(held: readonly unknown[]): Problem | undefined {
  return held.length >= maxFileLength
    ? { key: 'ERROR_MESSAGES.MAX_FILE_LENGTH', params: { maxFileLength } }
    : undefined;
}

export function problemOfSending(files: readonly Pick<File, 'size'>[]): Problem | undefined {
  const removeCount = files.length - maxFileLength;
  if (removeCount > 0) {
    return { key: 'ERROR_MESSAGES.MAX_FILE_LENGTH_FINISH', params: { maxFileLength, removeCount } };
  }
  return totalFileSize(files) > maxFileUploadSize ? tooLarge : undefined;
}
