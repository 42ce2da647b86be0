import { Injectable, inject } from '@angular/core';
import { AppConstants, MessagePriority } from '../../core/constants/app-constants';
import { ChatPush } from '../../core/push/chat-push';
import type { PushSource } from '../../core/push/outgoing-push';
import { SharedService } from '../../core/state/shared-service';
import { TextService } from '../../core/ui/text-service';
import { RoomHistory } from '../history/room-history';
import { Room } from '../page/room';
import { Urgency } from '../reply-window/urgency';

export interface RoomPushOptions {
  /** The people to notify, in place of the room's members. */
  target?: unknown;
  /** A value of `chatRoomActionType`. */
  action?: string;
  priority?: MessagePriority;
  source?: PushSource;
}

const { sourceId, sourceCategoryId } = AppConstants;

type PushRequest = Parameters<ChatPush['inviteAndForwardPushNotification']>;

/** Notifications about this room that the app has to ask for itself; a text brings its own. */
@Injectable()
export class RoomPush {
  private readonly chatPush = inject(ChatPush);
  private readonly history = inject(RoomHistory);
  private readonly urgency = inject(Urgency);
  private readonly room = inject(Room);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);

  /** For a message that went out without a notification. */
  tellOfMessage(): void {
    this.chatPush.inviteAndForwardPushNotification(...this.messageRequest());
  }

  sentPushNotification(pushMessage: string, options: RoomPushOptions = {}): void {
    this.chatPush.inviteAndForwardPushNotification(...this.requestFor(pushMessage, options));
  }

  /** That there is a new message. */
  messageRequest(priority?: MessagePriority): PushRequest {
    return this.requestFor(this.texts.translate('MESSAGES.NOTIFICATION_MESSAGE'), {
      priority,
      source: {
        sourceId: String(sourceId.message),
        sourceCategoryId: sourceCategoryId.messageSendNotification,
      },
    });
  }

  /** What the notification says as things stand now, for one that may go out later. */
  requestFor(pushMessage: string, options: RoomPushOptions = {}): PushRequest {
    const { room } = this;
    const { target = room.roomId, action, priority = MessagePriority.NORMAL, source } = options;
    const user = this.shared.userData();
    const last = this.history.getLastMessage();
    // Who is brought into a chat is told about its last message, not about who brought them.
    const sender = action
      ? { fromName: last?.displayName, userid: String(last?.userid ?? '') }
      : { fromName: user?.displayName, userid: user?.userId };
    return [
      {
        roomId: room.roomId,
        messageType: room.messageType(),
        baseId: room.baseId(),
        messageGroupId: room.messageGroupId(),
        createdby: room.createdUser(),
        selectedTenantId: String(last?.tenantid ?? ''),
        priorityId: priority,
      },
      sender,
      {
        chatRoomOrToId: target,
        userId: action ? AppConstants.configFalse : room.currentUser,
        pushMessage,
        privilegeKey: '',
        showDoubleVerificationStatus: this.urgency.showDoubleVerificationStatus(),
      },
      source,
    ];
  }
}
