/*
 * Keeps the stored list, the picked files and the names marked for removal in separate signals,
 * from which the lists, the errors and the pending changes are computed. `uploadFor` turns pending
 * changes into form data and notes each file in a set shared by the whole module. When a new
 * stored list comes in, `filesLeft` uses that set to drop the picks that have arrived, so a later
 * save doesn't send them twice.
 */
import { Injectable, computed, inject, signal } from '@angular/core';
import { AppConstants } from '../../../core/constants/app-constants';
import { TextService } from '../../../core/ui/text-service';
import { type VisitAttachment, formattedFileName } from '../../../schedule-center';
import { chooseFiles, isTooLarge } from '../rules/file-choice';

export interface PendingFiles {
  readonly files: readonly File[];
  readonly removed: readonly string[];
}

/** The files of the visit page: stored, picked and removed. Nothing is sent before the save. */
@Injectable()
export class VisitAttachments {
  private readonly texts = inject(TextService);

  private readonly storedFiles = signal<readonly VisitAttachment[]>([]);
  private readonly pickedFiles = signal<readonly File[]>([]);
  private readonly attachmentKeysToRemove = signal<readonly string[]>([]);
  private readonly refusedNames = signal<readonly string[]>([]);

  readonly visitFiles = this.pickedFiles.asReadonly();

  readonly savedFiles = computed(() =>
    this.storedFiles()
      .filter(({ name }) => !this.attachmentKeysToRemove().includes(name))
      .map((file) => ({ ...file, formattedFileName: formattedFileName(file) })),
  );

  /**
   * An empty string when no name was refused, which lets `error` go on to the size check.
   */
  readonly fileError = computed(() => {
    const names = this.refusedNames().join(', ');
    return names && this.texts.translate('ERROR_MESSAGES.VISIT_FILE_TYPE_REFUSED', { names });
  });

  /** Stored files alone never block a save, however large they are. */
  readonly fileSizeError = computed(() =>
    this.visitFiles().length && isTooLarge([...this.visitFiles(), ...this.savedFiles()])
      ? this.texts.translate('ERROR_MESSAGES.MAXIMUM_FILE_SIZE', {
          maxFileSize: AppConstants.fileSize,
        })
      : '',
  );

  readonly error = computed(() => this.fileError() || this.fileSizeError());

  readonly pending = computed<PendingFiles>(() => ({
    files: this.visitFiles(),
    removed: this.attachmentKeysToRemove(),
  }));

  readonly hasChanges = computed(
    () => this.pending().files.length > 0 || this.pending().removed.length > 0,
  );

  /**
   * Marks for removal outlast a new stored list; `dropChanges` is what empties them.
   */
  setStored(files: readonly VisitAttachment[]): void {
    this.storedFiles.set(files);
    this.pickedFiles.set(filesLeft(this.pending(), files));
  }

  dropChanges(): void {
    this.pickedFiles.set([]);
    this.attachmentKeysToRemove.set([]);
    this.clearFileError();
  }

  /**
   * A stored file marked for removal is missing from `savedFiles`, so its name no longer counts as
   * taken here. The refused names replace those of the pick before.
   */
  selectFile(picked: readonly File[]): void {
    const { accepted, refused } = chooseFiles(picked, [
      ...this.visitFiles().map(({ name }) => name),
      ...this.savedFiles().map((file) => file.formattedFileName),
    ]);
    this.pickedFiles.update((files) => [...files, ...accepted]);
    this.refusedNames.set(refused);
  }

  clearFileError(): void {
    this.refusedNames.set([]);
  }

  /**
   * Compares the objects, not the names, so a correction with the same name is not removed along
   * with it.
   */
  removeFile(file: File): void {
    this.pickedFiles.update((files) => files.filter((each) => each !== file));
  }

  removeUploadedFile({ name }: VisitAttachment): void {
    this.attachmentKeysToRemove.update((keys) => [...keys, name]);
  }
}

/** A corrected file may have the name and the size of the one before, which is there already. */
const sentFiles = new WeakSet<File>();

/** Without those that an earlier upload has brought there, though nobody waited for its answer. */
export function filesLeft(
  { files, removed }: PendingFiles,
  stored: readonly VisitAttachment[] = [],
): readonly File[] {
  // A stored file due for removal doesn't count as arrived, or its replacement of equal name and
  // size could be dropped unsent.
  const there = stored.filter(({ name }) => !removed.includes(name));
  return files.filter(
    (file) =>
      !sentFiles.has(file) ||
      !there.some((one) => formattedFileName(one) === file.name && Number(one.size) === file.size),
  );
}

/** The upload for one saved visit; nothing when there is nothing to send. */
export function uploadFor(
  visitKey: string,
  { files, removed }: PendingFiles,
): FormData | undefined {
  if (!files.length && !removed.length) return undefined;
  const upload = new FormData();
  for (const file of files) {
    upload.append('visitattachment[]', file, file.name);
    // Noted before any answer comes, so a file whose answer got lost is still recognised in the
    // next stored list.
    sentFiles.add(file);
  }
  upload.append('visit', visitKey);
  upload.append('removeattachment', removed.join(','));
  return upload;
}
