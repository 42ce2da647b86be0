/*
 * Keeps the files chosen for the next message of a room, and prepares what their previews show.
 * Choosing sorts the files into accepted ones and problems; each accepted file enters the list at
 * once and gets its picture and markup later. The list is a signal held by the room's drafts, and
 * every change here replaces the array.
 */
import { Injectable, inject } from '@angular/core';
import { ServerConfigService } from '../../core/server-config/server-config-service';
import { AppConstants } from '../../core/constants/app-constants';
import { escapeHtml } from '../../core/helpers/escape-html';
import { readAsDataUrl } from '../../core/helpers/files';
import { createMessageUniqueId } from '../../core/helpers/ids';
import { CommonService } from '../../core/ui/common-service';
import { Questions } from '../../core/ui/questions';
import { TextService } from '../../core/ui/text-service';
import { AttachmentMarkupService } from '../../message-center';
import { RoomDrafts } from '../composer/room-drafts';
import { Room } from '../page/room';
import { sortChosenFiles } from './chosen-files';

export interface AttachmentPreview {
  id: string;
  file: File;
  fileName: string;
  ext: ReturnType<CommonService['getFileType']>;
  /** A picture as a data URL, once it is read. */
  data?: string;
  /** How the file shows in its row during the upload. */
  markup?: string;
}

/** The files that will go with the next message. */
@Injectable()
export class AttachedFiles {
  private readonly builder = inject(AttachmentMarkupService);
  private readonly common = inject(CommonService);
  private readonly questions = inject(Questions);
  private readonly config = inject(ServerConfigService);
  private readonly room = inject(Room);
  private readonly texts = inject(TextService);

  /**
   * The signal comes from RoomDrafts by room id, so the files belong to the room's draft and not
   * to this object.
   */
  private readonly previews = inject(RoomDrafts).of(this.room.roomId).files;
  /** In the order of choice. */
  readonly filesInMemory = this.previews.asReadonly();

  selectedFile(chosen: readonly File[]): void {
    const formats = this.config.appConfig()?.configurations?.allowedFileFormat;
    // The number of files already attached goes in too, so that the check can count them along
    // with the new ones.
    const { accepted, problems } = sortChosenFiles(chosen, this.previews().length, formats);
    accepted.forEach((file) => void this.attach(file));
    // In one message, since each would take the place of the one before.
    const texts = problems.map(({ key, params = {} }) =>
      escapeHtml(this.texts.translate(key, params)),
    );
    // The texts were escaped one by one, because the separator between them is markup that has to
    // stay intact.
    if (texts.length > 0) this.common.showMessage(texts.join(AppConstants.break));
  }

  async removeFileFromArray({ id }: AttachmentPreview): Promise<void> {
    const isSure = await this.questions.ask({
      message: 'MESSAGES.REMOVE_ATTACHMENT',
      deed: 'BUTTONS.REMOVE',
    });
    // Filters the list as it is after the question, by id, so files added meanwhile stay.
    if (isSure) this.previews.update((all) => all.filter((one) => one.id !== id));
  }

  /**
   * Works in two steps: the entry appears at once, then gains its preview. Everything before the
   * wait runs in the same turn, so if A and B are chosen together the list reads A, B even when B
   * is ready first.
   */
  private async attach(file: File): Promise<void> {
    const id = createMessageUniqueId(this.room.roomId, this.room.currentUser);
    const ext = this.common.getFileType(file.type);
    this.previews.update((all) => [...all, { id, file, fileName: file.name, ext }]);

    // Only the listed kinds of file are read into memory as data URLs; others keep data undefined.
    const isPicture = AppConstants.checkFileExtensionType.some((kind) => kind === ext);
    const [data, markup] = await Promise.all([
      // The upload reads it again, and tells if it can't.
      isPicture ? readAsDataUrl(file).catch(() => undefined) : undefined,
      this.builder.previewTag(file),
    ]);
    // Finds the entry by id in the current list. If the user has removed the file meanwhile,
    // nothing matches and it does not come back.
    this.previews.update((all) =>
      all.map((one) => (one.id === id ? { ...one, data, markup } : one)),
    );
  }
}
