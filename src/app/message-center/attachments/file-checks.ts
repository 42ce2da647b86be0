import { AppConstants } from '../../core/constants/app-constants';
import { extensionOf } from '../../core/helpers/files';

/** The files of one pick by what is to become of them, each list in the order of the pick. */
export interface CheckedFiles {
  accepted: File[];
  tooLarge: File[];
  unsupported: File[];
  /** Nothing is wrong with these, but the message has no room for them. */
  tooMany: File[];
}

const { allowedBulkMessageFileTypes, maxFileLength, maxFileUploadSize } = AppConstants;

/** @param attachedCount how many files the message has already */
export function checkFiles(picked: Iterable<File>, attachedCount: number): CheckedFiles {
  const checked: CheckedFiles = { accepted: [], tooLarge: [], unsupported: [], tooMany: [] };
  for (const file of picked) {
    const isAllowed = allowedBulkMessageFileTypes.some((type) => type === extensionOf(file.name));
    if (file.size > maxFileUploadSize) checked.tooLarge.push(file);
    else if (!isAllowed) checked.unsupported.push(file);
    else if (attachedCount + checked.accepted.length >= maxFileLength) checked.tooMany.push(file);
    else checked.accepted.push(file);
  }
  return checked;
}
