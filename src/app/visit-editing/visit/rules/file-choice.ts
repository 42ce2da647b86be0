import { AppConstants } from '../../../core/constants/app-constants';

export interface FileChoice {
  /** Under names that servers and links can carry. */
  readonly accepted: File[];
  /** The names of those whose type isn't allowed. */
  readonly refused: string[];
}

/** A file whose name is among `takenNames` is left out without a word. */
export function chooseFiles(picked: readonly File[], takenNames: readonly string[]): FileChoice {
  const formats: readonly string[] = AppConstants.visitScheduleAllowedFileFormats;
  const choice: FileChoice = { accepted: [], refused: [] };
  const taken = new Set(takenNames);
  for (const file of picked) {
    const name = file.name.replace(AppConstants.specialChar, '_');
    const extension = /\.([^.]+)$/.exec(name)?.[1].toLowerCase() ?? '';
    if (!formats.includes(extension)) {
      choice.refused.push(file.name);
    } else if (!taken.has(name) && !taken.has(file.name)) {
      taken.add(name);
      choice.accepted.push(new File([file], name, { type: file.type }));
    }
  }
  return choice;
}

export function isTooLarge(files: readonly { size?: number | string }[]): boolean {
  const fileSize = files.reduce((sum, { size }) => sum + (Number(size) || 0), 0);
  return fileSize >= AppConstants.maxFileSizeByte;
}
