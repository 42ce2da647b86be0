import { Service, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { escapeHtml } from '../../core/helpers/escape-html';
import { HttpService } from '../../core/http/http-service';
import { toldIfUnanswered, untold } from '../../core/interceptors/app-http-interceptor';
import { SharedService } from '../../core/state/shared-service';
import { TextService } from '../../core/ui/text-service';
import { AttachmentTag } from './attachment-markup';
import { AttachmentMarkupService } from './attachment-markup-service';
import { checkFiles } from './file-checks';
import { ChatFileUploadResult } from './upload.records';

export type UploadOutcome =
  | { status: 'uploaded'; tags: AttachmentTag[] }
  /** `message` is markup for `showMessage`, and names the file. */
  | { status: 'refused'; message: string }
  /** The request itself failed. Unless this was a chat's upload, the user has been told. */
  | { status: 'failed' | 'unreachable' };

/** The interceptor's word for no answer, or for that of a gate whose server is away. */
const isAway = (error: unknown) => /^Error Code: (0|502|503|504),/.test(String(error));

/** Takes the files of a message to the server. */
@Service()
export class ChatUploads {
  private readonly builder = inject(AttachmentMarkupService);
  private readonly http = inject(HttpService);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);

  readonly checkFiles = checkFiles;

  /**
   * All files or none: a message must not go out without one of them.
   * @param page "chat" sends each file's `id` along
   */
  async upload(
    files: readonly (File | { e: File; id?: string })[],
    page: 'chat' | 'message',
  ): Promise<UploadOutcome> {
    let status: 'failed' | 'unreachable' = 'failed';
    const reply = await firstValueFrom(
      this.http.fileUpload<ChatFileUploadResult[] | null>({
        endpoint: ApiEndpoints.messageFileUpload,
        payload: files,
        field: 'file[]',
        id: this.shared.userData()?.userId,
        page,
        multiple: true,
        // In a chat the message itself says how it fares, and nobody waits for it.
        loader: page !== 'chat',
        context:
          page === 'chat' ? untold : toldIfUnanswered('ERROR_MESSAGES.NOT_SENT_WITHOUT_FILE'),
      }),
    ).catch((error: unknown) => {
      if (isAway(error) || !navigator.onLine) status = 'unreachable';
    });
    if (reply === undefined) return { status };

    const tags: AttachmentTag[] = [];
    for (const [index, entry] of files.entries()) {
      const file = 'e' in entry ? entry.e : entry;
      const { success, msg, view = '', fileViewAPI } = reply?.[index] ?? {};
      if (!success || !msg) return { status: 'refused', message: this.refusal(file, msg) };
      const url = fileViewAPI || this.builder.constructFileUrl(view, msg);
      const mime = file.type || this.builder.getMimeTypeFromView(view, msg);
      tags.push(this.builder.fileFormatTypeTofileTag(url, msg, mime));
    }
    return { status: 'uploaded', tags };
  }

  private refusal(file: File, reason: string | undefined): string {
    return this.texts.translate('ERROR_MESSAGES.FILE_REFUSED', {
      fileName: escapeHtml(file.name),
      reason: escapeHtml(reason || this.texts.translate('ERROR_MESSAGES.SOMETHING_WENT_WRONG')),
    });
  }
}
