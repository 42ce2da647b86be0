import { DestroyRef, Service, inject, signal } from '@angular/core';
import { messageTexts } from '../../core/config/message-texts';
import { AppConstants } from '../../core/constants/app-constants';
import { MessagePriority } from '../../core/constants/chat-enumerations';
import { escapeHtml } from '../../core/helpers/escape-html';
import { CommonService } from '../../core/ui/common-service';
import { TextService } from '../../core/ui/text-service';
import { checkFiles } from '../attachments/file-checks';

const nothing = { subject: '', message: '' };

/** What has been written. Each kind of message is a page of its own, and the draft goes along. */
@Service()
export class BulkDraft {
  private readonly common = inject(CommonService);
  private readonly texts = inject(TextService);
  private readonly chosenFiles = signal<readonly File[]>([]);
  private pageCount = 0;

  readonly written = signal(nothing);
  readonly priority = signal<MessagePriority>(MessagePriority.NORMAL);
  readonly files = this.chosenFiles.asReadonly();

  /** The draft ends with the last page that shows it, and so at a sign-out. */
  keepFor(page: DestroyRef): void {
    this.pageCount++;
    page.onDestroy(() => {
      if (--this.pageCount === 0) this.clear();
    });
  }

  addFiles(picked: readonly File[]): void {
    const { maxFileLength } = AppConstants;
    const { accepted, tooLarge, unsupported, tooMany } = checkFiles(picked, this.files().length);
    this.chosenFiles.update((files) => [...files, ...accepted]);
    const naming = (text: string) => (file: File) =>
      text.replaceAll('{{filename}}', () => escapeHtml(file.name));
    // In one message, since a second would take the place of the first.
    const lines = [
      ...tooLarge.map(naming(messageTexts.broadcastLargeFile)),
      ...unsupported.map(naming(messageTexts.broadcastUnsupportedFiles)),
    ];
    if (tooMany.length > 0 && accepted.length === 0) {
      lines.push(this.texts.translate('ERROR_MESSAGES.MAX_FILE_LENGTH', { maxFileLength }));
    }
    if (lines.length > 0) this.common.showMessage(lines.join(AppConstants.break));
  }

  removeFile(index: number): void {
    this.chosenFiles.update((files) => files.filter((_, place) => place !== index));
  }

  hasContent(): boolean {
    const { subject, message } = this.written();
    return Boolean(subject || message) || this.files().length > 0;
  }

  clear(): void {
    this.written.set(nothing);
    this.priority.set(MessagePriority.NORMAL);
    this.chosenFiles.set([]);
  }
}
