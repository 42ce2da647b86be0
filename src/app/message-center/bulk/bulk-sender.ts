/*
 * Takes a bulk message through its checks, the upload of its files, the request, and what follows
 * a success: the message to the user, the activity log, the thread store, the socket and the push.
 * Callers await `mayBeSent` before `send`, because `send` does not validate or ask again. Each
 * step of `send` needs the one before: the tags of the uploaded files go into the request, and the
 * rows of the reply tell whom to notify. A failed push leaves the result at true.
 */
import { Service, inject } from '@angular/core';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { SocketEvents } from '../../core/constants/socket-events';
import { OutgoingPush } from '../../core/push/outgoing-push';
import { SocketService } from '../../core/socket/socket-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { Questions } from '../../core/ui/questions';
import { TextService } from '../../core/ui/text-service';
import { ChatUploads } from '../attachments/chat-uploads';
import { ThreadStore } from '../store/thread-store';
import { BulkClient } from './bulk-client';
import { BulkMessage, deepLink, oneRowPerUser, validateMessageForm } from './bulk-message';
import { BulkSendReply, BulkSendReplyRow } from './bulk.records';

/** Takes a broadcast or masked message from its checks to its recipients' notifications. */
@Service()
export class BulkSender {
  private readonly activity = inject(ActivityService);
  private readonly client = inject(BulkClient);
  private readonly common = inject(CommonService);
  private readonly questions = inject(Questions);
  private readonly failure = inject(Failures);
  private readonly push = inject(OutgoingPush);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);
  private readonly store = inject(ThreadStore);
  private readonly texts = inject(TextService);
  private readonly uploads = inject(ChatUploads);

  /** Whether nothing is missing, and the user stands by a masked message. */
  async mayBeSent(bulk: BulkMessage): Promise<boolean> {
    const { settings } = this;
    // Also to those who have one site, which they can take back too.
    const offersSites =
      settings.isEnableConfig(ConfigKeys.enableMultiSite) && settings.getSites().length > 0;
    const missing = validateMessageForm(bulk, offersSites);
    if (missing) this.common.showMessage(missing);
    // The question comes last, so nobody is asked to confirm a message that is incomplete. A
    // broadcast is not confirmed at all.
    return !missing && (bulk.kind === 'broadcast' || (await this.maskedMessageConfirmation()));
  }

  /** Whether the server has the message. If not, the user has been told why. */
  async send(bulk: BulkMessage): Promise<boolean> {
    const attachmentStr = await this.postFileUpload(bulk.files);
    // Compared with undefined on purpose: an empty string is the regular outcome for a message
    // without files, and a plain falsy check would stop all of those.
    if (attachmentStr === undefined) return false;
    const reply = await this.failure.answerOf(this.client.sendBulkMessage(bulk, attachmentStr));
    if (!reply) return false;
    // A reply without a `success` field is accepted if its `data` is an array. An empty array
    // counts as sent too, with nobody to notify.
    if (reply.success === false || !Array.isArray(reply.data)) {
      // The more deeply nested message is preferred, and the outer one stands in when it is
      // missing.
      this.failure.show(reply.status?.message ?? reply.message);
      return false;
    }
    this.report(bulk, reply);
    // The report gets the reply as it came, but the notifications get one row per user, or
    // somebody with two chosen tags would be notified twice.
    this.notify(bulk, oneRowPerUser(reply.data));
    return true;
  }

  private maskedMessageConfirmation(): Promise<boolean> {
    return this.questions.ask({
      message: 'MESSAGES.MASKED_MESSAGE_CONFIRMATION',
      deed: 'BUTTONS.SEND',
    });
  }

  /** The files' tags, or nothing when one of them has not arrived. */
  private async postFileUpload(files: readonly File[]): Promise<string | undefined> {
    if (files.length === 0) return '';
    const outcome = await this.uploads.upload(files, 'message');
    // Only a refusal is announced here. Any status but `uploaded` ends in undefined, and so stops
    // the sending before the request.
    if (outcome.status === 'refused') this.common.showMessage(outcome.message);
    return outcome.status === 'uploaded'
      ? outcome.tags.map(({ message }) => message).join('')
      : undefined;
  }

  /**
   * Tells the user of the success and logs the activity. For a broadcast the log gets the whole
   * reply as JSON, for a masked message the chosen ids and the chat room of the first row.
   */
  private report({ kind, recipients }: BulkMessage, reply: BulkSendReply): void {
    const {
      communication: type,
      messageBroadcast,
      messageBroadcastDes,
      maskedMessage,
      maskedMessageDes,
    } = ActivityNames;
    const displayName = this.shared.userData()?.displayName;
    if (kind === 'broadcast') {
      this.common.showMessage('SUCCESS_MESSAGES.SUCCESS_BROADCAST_MESSAGE');
      const data = { displayName, recipients: JSON.stringify(reply) };
      this.activity.trackActivity({
        type,
        name: messageBroadcast,
        des: { data, desConstant: messageBroadcastDes },
      });
    } else {
      this.common.showMessage('SUCCESS_MESSAGES.SUCCESS_MASKED_MESSAGE');
      const recipientList = recipients.map(({ id }) => String(id));
      // The optional steps matter: the reply's `data` may be an empty array, and the chat room is
      // then undefined.
      const data = { chatroomId: reply.data?.[0]?.chatroom_id, displayName, recipientList };
      this.activity.trackActivity({
        type,
        name: maskedMessage,
        des: { data, desConstant: maskedMessageDes },
      });
    }
  }

  private notify(bulk: BulkMessage, sentRecipients: BulkSendReplyRow[]): void {
    const [first] = sentRecipients;
    // The first row speaks for all: its flag decides whether anybody is notified, and its chat
    // room becomes the target of the deep link. `Number` accepts both 1 and '1'; a missing flag
    // becomes NaN, which is not 1, so the notifications go out.
    if (!first || Number(first.configurationNotEnabled) === 1) return;
    // The store needs a real chat room, so a row that lacks either id is left out of it. The
    // message id is passed on for a masked message only. Socket and push go ahead in both cases.
    if (first.chatroom_id && first.message_id) {
      this.store.addNewChatFromAPI(
        String(first.chatroom_id),
        bulk.kind === 'masked' ? first.message_id : undefined,
      );
    }
    this.socket.emitEvent(SocketEvents.userPollingtoServer, sentRecipients);
    // Not awaited, so `send` resolves without waiting for the push. The `catch` below keeps a
    // failure from becoming an unhandled rejection.
    this.push
      .sentPushNotification({
        chatRoomOrToId: sentRecipients,
        userId: '0',
        message: this.texts.translate('MESSAGES.NOTIFICATION_MESSAGE'),
        pushDeepLink: deepLink(bulk, first, this.shared.userData() ?? undefined),
        source: {
          sourceId: String(AppConstants.sourceId.message),
          sourceCategoryId: AppConstants.sourceCategoryId.messageSendNotification,
        },
      })
      // The message is sent all the same, and the interceptor has told of the failure.
      .catch(() => undefined);
  }
}
