/*
 * Archives or restores a single thread: ask, send the request, check the reply, then update the
 * list. Masked threads have their own requests, built from the thread and the current user.
 * Without a reply nothing more is said, since the user has already been told; a reply with a falsy
 * status shows an error and leaves the row in place. Only after success does the row go, with the
 * unread count brought up to date.
 */
import { Injectable, inject } from '@angular/core';
import { Privileges } from '../../core/constants/privileges';
import { escapeHtml } from '../../core/helpers/escape-html';
import { PermissionService } from '../../core/permissions/permission-service';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { Questions } from '../../core/ui/questions';
import { TextService } from '../../core/ui/text-service';
import { MessageSender } from '../sending/message-sender';
import { InboxThread } from '../store/inbox.records';
import { unreadOf } from '../store/thread-changes';
import { maskedArchiveRequest, maskedRestoreRequest } from './archive-requests';
import { InboxList } from './inbox-list';
import { ThreadApi } from './thread-api';
import { isGeneralMessageOrGroup, isOfKind, unreadHeader } from './thread-rules';

type ArchiveChoice = 'all-user' | 'for-me';

const archiveQuestion = {
  message: 'MESSAGES.GOING_TO_ARCHIVE_THIS_MESSAGE',
  deed: 'BUTTONS.ARCHIVE',
};
const restoreQuestion = {
  message: 'MESSAGES.GOING_TO_RESTORE_THIS_MESSAGE',
  deed: 'BUTTONS.RESTORE',
};

/** Moves one thread into the archive or out of it, once the user has confirmed that. */
@Injectable()
export class ThreadArchive {
  private readonly api = inject(ThreadApi);
  private readonly common = inject(CommonService);
  private readonly questions = inject(Questions);
  private readonly failures = inject(Failures);
  private readonly list = inject(InboxList);
  private readonly permissions = inject(PermissionService);
  private readonly sender = inject(MessageSender);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);

  async archiveChat(thread: InboxThread): Promise<void> {
    const choice = await this.askHowToArchive(thread);
    if (!choice) return;
    const { chatroomId } = thread;
    // The question may stay open for a while, so the listed row is compared with the thread as it
    // was passed in. Asked at 2 unread and now at 3, archiving stops; at 2 or fewer it goes on.
    if (unreadOf(this.list.find(chatroomId)) > unreadOf(thread)) {
      // In the archive nothing would count what the user hasn't read when asked.
      return this.common.showMessage('MESSAGES.MESSAGE_CAME_MEANWHILE');
    }
    const isMasked = isOfKind(thread, 'masked');
    // The choice between all users and oneself matters for unmasked threads only; the masked
    // request doesn't carry it.
    const reply = await (isMasked
      ? this.api.archiveMasked(maskedArchiveRequest(thread, this.user()))
      : this.api.archive(chatroomId, choice === 'all-user'));
    if (!reply) return;
    if (!reply.status) {
      return this.failures.show(isMasked ? reply.error : 'MESSAGES.MESSAGE_ARCHIVED_FAILED');
    }
    this.common.showToast({ message: 'MESSAGES.MESSAGE_ARCHIVED_SUCCESS' });
    if (isMasked) this.tellRoom(chatroomId, 'MESSAGES.ARCHIVED_NO_LONGER_PART_OF_CHAT_MESSAGE');
    // Looked up again after the request, as the unread number may have changed meanwhile. This
    // must precede the removal, after which the row can't be found.
    const listed = this.list.find(chatroomId);
    if (listed) this.list.uncount(unreadOf(listed));
    this.list.remove(chatroomId);
  }

  async restoreChat(thread: InboxThread): Promise<void> {
    if (!(await this.questions.ask(restoreQuestion))) return;
    const reply = await (isOfKind(thread, 'masked')
      ? this.api.restoreMasked(maskedRestoreRequest(thread, this.user()))
      : this.api.restore(thread.chatroomId));
    if (!reply) return;
    if (!reply.status) return this.failures.show(reply.error);
    this.common.showToast({ message: 'MESSAGES.MESSAGE_RESTORED_SUCCESS' });
    this.tellRoom(thread.chatroomId, 'MESSAGES.RESTORED_CHAT_MESSAGE');
    this.list.remove(thread.chatroomId);
    // A restored thread isn't subtracted from the count as an archived one is; the count is
    // refreshed instead.
    this.list.refreshCount();
  }

  /**
   * Settles for whom to archive, or gives undefined if the user declines or the staff count can't
   * be had. Only general messages and groups, and only users with the privilege, get as far as the
   * choice between all and oneself.
   */
  private async askHowToArchive(thread: InboxThread): Promise<ArchiveChoice | undefined> {
    if (
      isGeneralMessageOrGroup(thread.messageCategory) &&
      this.permissions.userHasPermission(Privileges.archiveChatMessagesForAllUser)
    ) {
      const reply = await this.api.getStaffUsersCount(thread.chatroomId);
      // An unsuccessful reply or a missing count gives NaN, which fails the comparison below and
      // is caught by the falsy check, as is 0.
      const staffCount = reply?.success ? Number(reply.data?.accessibleUserCount) : NaN;
      // With 4 staff users the user chooses for whom to archive. With exactly 1 neither branch
      // applies, and the plain question follows.
      if (staffCount > 1) return this.askForWhom(thread, staffCount);
      if (!staffCount) {
        // Without a reply the failure has already been shown, so a second message is avoided.
        if (reply) this.failures.show();
        return undefined;
      }
    }
    const isSure = await this.questions.ask({ ...archiveQuestion, ...unreadHeader([thread]) });
    return isSure ? 'for-me' : undefined;
  }

  /**
   * Here the answer is the choice itself, not a yes or no.
   */
  private askForWhom(thread: InboxThread, staffCount: number): Promise<ArchiveChoice | undefined> {
    const { header, params } = unreadHeader([thread]);
    return this.questions.ask<ArchiveChoice>({
      header,
      message: 'MESSAGES.GOING_TO_ARCHIVE_THIS_MESSAGE_WITH_PATIENT',
      params: {
        ...params,
        chatWith: thread.chatHeading,
        chatWithRole: thread.chatSubHeading,
        staffCount: String(staffCount),
      },
      choices: [
        { text: 'BUTTONS.ARCHIVE_FOR_ALL_USER', answer: 'all-user' },
        { text: 'BUTTONS.ARCHIVE_FOR_ME', answer: 'for-me' },
      ],
      refusal: 'BUTTONS.CANCEL',
    });
  }

  private tellRoom(chatRoomId: number, text: string): void {
    const { displayName, tenantId, tenantName } = this.shared.userData() ?? {};
    // The display name is escaped because it becomes part of the message text, where markup in a
    // name must not take effect.
    this.sender.sendSystemMessage({
      data: this.texts.translate(text, { displayName: escapeHtml(displayName) }),
      notification: true,
      chatRoomId,
      insert: false,
      tenantId,
      tenantName,
    });
  }

  /**
   * Falls back to an empty object, so the request builders get one even without user data.
   */
  private user() {
    return this.shared.userData() ?? {};
  }
}
