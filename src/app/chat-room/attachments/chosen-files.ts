/*
 * Splits one choice of files into those to attach and a list of problems to show. The configured
 * extensions are applied first, then checkFiles() judges what is left by size, format and the
 * number already attached. Each kind of problem yields at most one message, however many files it
 * concerns.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { extensionOf, formatNames } from '../../core/helpers/files';
import { checkFiles } from '../../message-center';

const { allowedBulkMessageFileTypes, maxFileLength, maxFileSize } = AppConstants;

export interface ChoiceProblem {
  key: string;
  params?: Record<string, string | number>;
}

const tooMany = { key: 'ERROR_MESSAGES.MAX_FILE_LENGTH', params: { maxFileLength } };

/**
 * Which files of one choice are attached, and what the user is told of the others.
 * @param allowedFileFormat extensions to which the app's configuration narrows the usual ones
 */
export function sortChosenFiles(
  chosen: readonly File[],
  attachedCount: number,
  allowedFileFormat?: readonly string[],
): { accepted: File[]; problems: ChoiceProblem[] } {
  // A choice that is too large by itself is dropped whole. With a limit of ten, eleven files give
  // none, while three files beside nine attached go on and one is taken.
  if (chosen.length > maxFileLength) return { accepted: [], problems: [tooMany] };
  // No list allows everything; an empty list allows nothing.
  const isAllowed = ({ name }: File) => allowedFileFormat?.includes(extensionOf(name)) ?? true;
  const formats = formatNames(
    allowedBulkMessageFileTypes.filter((type) => allowedFileFormat?.includes(type) ?? true),
  );
  const refused = chosen.filter((file) => !isAllowed(file));
  const checked = checkFiles(chosen.filter(isAllowed), attachedCount);
  const errorFileName = refused.map(({ name }) => name).join(',');
  // The order of these rows is the order in which the messages are returned.
  const found: [File[], ChoiceProblem][] = [
    [checked.tooLarge, { key: 'ERROR_MESSAGES.FILE_UPLOADSIZE', params: { maxFileSize } }],
    [checked.unsupported, { key: 'ERROR_MESSAGES.FILE_FORMAT', params: { formats } }],
    [checked.tooMany, tooMany],
    [refused, { key: 'ERROR_MESSAGES.FILE_TYPE_NOT_ALLOWED', params: { errorFileName, formats } }],
  ];
  const problems = found.filter(([files]) => files.length > 0).map(([, problem]) => problem);
  return { accepted: checked.accepted, problems };
}
