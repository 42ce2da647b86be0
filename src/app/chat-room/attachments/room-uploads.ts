/*
 * Sends a message with attachments in two stages while its row is already visible in the history.
 * send() adds that row, freezes the message as an Upload and starts fileUpload(), which waits for
 * the server and then delivers, parks or gives back the message. Parked uploads wait in the
 * refused list until the room is joined again or the page is destroyed. The shared drafts.uploads
 * set holds an upload from the start until it is delivered or given back, and the row's id ties
 * all stages together.
 */
import { DestroyRef, Injectable, inject } from '@angular/core';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants, MessagePriority } from '../../core/constants/app-constants';
import { createMessageUniqueId } from '../../core/helpers/ids';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { ChatUploads, MessageCenterService } from '../../message-center';
import { RoomChannel } from '../channel/room-channel';
import { RoomDrafts } from '../composer/room-drafts';
import { RoomHistory } from '../history/room-history';
import { Room } from '../page/room';
import { ReplyWindow } from '../reply-window/reply-window';
import type { AttachmentPreview } from './attached-files';
import { RoomPush } from './room-push';

export interface AttachmentMessage {
  files: readonly AttachmentPreview[];
  /** Markup; empty for none. */
  comment: string;
  priority: MessagePriority;
  /** The files did not reach the server, and the message goes back to its writer. */
  onFailure(): void;
}

/** A message as it was at the tap on Send; nothing that happens afterwards changes it. */
interface Upload extends AttachmentMessage {
  id: string;
  session: number;
  showDoubleVerificationStatus: number;
}

const { attachmentStartTag, attachmentEndTag, sourceId, sourceCategoryId } = AppConstants;

/** Sends messages with files: first the files, then the message. An upload outlives its page. */
@Injectable()
export class RoomUploads {
  private readonly activity = inject(ActivityService);
  private readonly common = inject(CommonService);
  private readonly drafts = inject(RoomDrafts);
  private readonly history = inject(RoomHistory);
  private readonly messageCenterService = inject(MessageCenterService);
  private readonly push = inject(RoomPush);
  private readonly replyWindow = inject(ReplyWindow);
  private readonly room = inject(Room);
  private readonly shared = inject(SharedService);
  private readonly uploads = inject(ChatUploads);

  /** They are tried again at the next join. */
  private readonly refused: Upload[] = [];
  /**
   * Decides what a refusal means: a retry while the page is open, otherwise a return to the
   * writer.
   */
  private isPageOpen = true;

  constructor() {
    inject(RoomChannel).joined$.subscribe(() => this.failedMessageResend());
    inject(DestroyRef).onDestroy(() => {
      this.isPageOpen = false;
      // No further join will be handled for this page, so waiting uploads are handed back now.
      // Uploads still running are not touched and settle in fileUpload().
      this.refused.splice(0).forEach((upload) => this.giveBack(upload));
    });
  }

  send(message: AttachmentMessage): void {
    const { roomId, currentUser } = this.room;
    const user = this.shared.userData();
    // The same id serves for the row, the upload and the message finally sent, so later steps can
    // find the row again.
    const id = createMessageUniqueId(roomId, currentUser);
    // Until the server has supplied its tags, the row shows each file's local markup; a file
    // without any counts as an empty text.
    const previews = message.files.map(({ markup = '' }) => markup);
    this.history.add({
      id,
      message: attachmentText(previews, message.comment),
      userid: currentUser,
      displayName: user?.displayName,
      avatar: user?.profileImageUrl,
      priorityId: message.priority,
      uploading: true,
    });
    // The session is noted now, so that fileUpload() can tell after its wait whether one has ended
    // in between.
    const upload = {
      ...message,
      id,
      session: this.shared.endedSessions,
      showDoubleVerificationStatus: this.replyWindow.showDoubleVerificationStatus(),
    };
    this.drafts.uploads.add(upload);
    void this.fileUpload(upload);
  }

  /**
   * Taken out of the shared set before the callback runs, so onFailure() no longer finds it among
   * the pending uploads.
   */
  private giveBack(upload: Upload): void {
    this.drafts.uploads.delete(upload);
    upload.onFailure();
  }

  private failedMessageResend(): void {
    // splice(0) empties the list before the retries start. A second join during a retry therefore
    // can't start the same upload twice, and a new refusal can put it back.
    this.refused.splice(0).forEach((upload) => void this.fileUpload(upload));
  }

  private async fileUpload(upload: Upload): Promise<void> {
    const entries = upload.files.map(({ id, file }) => ({ id, e: file }));
    const outcome = await this.uploads.upload(entries, 'chat');
    // It would go out under the name of whoever has signed in since.
    if (upload.session !== this.shared.endedSessions) return;

    if (outcome.status === 'uploaded') {
      const tags = outcome.tags.map(({ message }) => message);
      // Builds the text anew from the server's tags, in place of the local previews that the row
      // has shown so far.
      this.sendMessageWithAttachment(upload, attachmentText(tags, upload.comment));
      this.drafts.uploads.delete(upload);
    } else if (outcome.status === 'refused') {
      // A parked upload keeps its row, still marked as uploading, because a retry under the same
      // id will complete it. After the page has closed there is no join to wait for.
      if (this.isPageOpen) this.refused.push(upload);
      else this.giveBack(upload);
      this.common.showMessage(outcome.message);
    } else {
      // This outcome is not retried, so the row has to go; otherwise it would stay marked as
      // uploading while the writer has the message back.
      this.history.removeRow(upload.id);
      this.giveBack(upload);
      this.common.showToast({
        message: 'ERROR_MESSAGES.FILE_UPLOAD_FAILED_SEND_AGAIN',
        color: 'danger',
      });
    }
  }

  private sendMessageWithAttachment(upload: Upload, data: string): void {
    const { id, priority, showDoubleVerificationStatus } = upload;
    const { room } = this;
    // Updates the row added by send() instead of adding another. It comes before sendAttachment(),
    // so the history passed there is read after the change.
    this.history.updateRow(id, { message: data, uploading: false });
    this.messageCenterService.sendAttachment(
      { id, chatroomId: room.roomId, data, priorityId: priority },
      room.selectedMessageData(),
      this.history.chatMessages() ?? [],
    );
    this.push.sentPushNotification(this.common.getTranslateData('MESSAGES.NOTIFICATION_MESSAGE'), {
      priority,
      showDoubleVerificationStatus,
      source: {
        sourceId: String(sourceId.message),
        sourceCategoryId: sourceCategoryId.messageSendNotification,
      },
    });
    this.activity.trackActivity({
      type: ActivityNames.communication,
      name: ActivityNames.fileUpload,
      des: ActivityNames.fileUploadDes,
    });
  }
}

/** Other clients split the text at its breaks, so their places and the blanks stay as they are. */
function attachmentText(fileTags: readonly string[], comment: string): string {
  // Each file has a break before it, the first one too. Tags A and B with the comment "hi" give:
  // break, A, break, B, blank, break, blank, start tag, " hi ", end tag.
  const files = fileTags.map((tag) => AppConstants.break + tag).join('');
  // An empty comment stays empty, without the two blanks, so the start and end tags then touch.
  const words = comment && ` ${comment} `;
  return `${files} ${AppConstants.break} ${attachmentStartTag}${words}${attachmentEndTag}`;
}
