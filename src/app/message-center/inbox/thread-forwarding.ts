/*
 * Runs the forwarding of one thread and brings the inbox in line with the result. The flow comes
 * first; if it yields nothing, list and push stay untouched. Otherwise the row is either removed
 * or marked as forwarded, and then the recipient is notified.
 */
import { Injectable, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { ChatPush } from '../../core/push/chat-push';
import { TextService } from '../../core/ui/text-service';
import { ForwardFlow } from '../forwarding/forward-flow';
import { InboxThread } from '../store/inbox.records';
import { unreadOf } from '../store/thread-changes';
import { InboxList } from './inbox-list';

const { configFalse, sourceId, sourceCategoryId } = AppConstants;

/** Forwards a thread of the inbox: its row shows the outcome, and the recipient gets a push. */
@Injectable()
export class ThreadForwarding {
  private readonly flow = inject(ForwardFlow);
  private readonly list = inject(InboxList);
  private readonly push = inject(ChatPush);
  private readonly texts = inject(TextService);

  readonly presentForwardModal = oneAtATime(async (thread: InboxThread) => {
    const { chatroomId } = thread;
    // Undefined for a thread without patient info; the flow is started all the same.
    const siteId = thread.patientInfo?.patientSiteId;
    const forwarded = await this.flow.forward({ chatroomId, siteId });
    if (!forwarded) return;

    // Fetched after the wait, so it reflects the list as it is now, and before the removal,
    // because both the unread count and the push still need the row.
    const listed = this.list.find(chatroomId);
    if (forwarded.hasLeft) {
      if (listed) this.list.uncount(unreadOf(listed));
      this.list.remove(chatroomId);
    } else {
      const { messageForwarded } = forwarded;
      // Replaces the row with a copy that differs only in messageForwarded.
      this.list.change(chatroomId, (row) => ({ ...row, messageForwarded }));
    }
    // The thread passed in stands in if the list no longer holds the row.
    this.notify(forwarded.toId, listed ?? thread);
  });

  /**
   * The push concerns the existing room, but is addressed to the recipient through chatRoomOrToId.
   */
  private notify(toId: number | string, thread: InboxThread): void {
    const { chatroomId: roomId, messageType, baseId, createdby, fromName, userid } = thread;
    this.push.inviteAndForwardPushNotification(
      { roomId, messageType, baseId, messageGroupId: thread.message_group_id, createdby },
      { fromName, userid },
      {
        chatRoomOrToId: toId,
        userId: configFalse,
        pushMessage: this.texts.translate('MESSAGES.CHAT_FORWARD_NOTIFICATION'),
        privilegeKey: '',
        showDoubleVerificationStatus: Number(configFalse),
      },
      {
        sourceId: String(sourceId.other),
        sourceCategoryId: sourceCategoryId.userForwardNotificationForRecipient,
      },
    );
  }
}
