import { Service, inject } from '@angular/core';
import { coreTexts } from '../config/core-texts';
import { AppConstants, MessagePriority } from '../constants/app-constants';
import { SocketEvents } from '../constants/socket-events';
import type { Id } from '../helpers/ids';
import { SocketService } from '../socket/socket-service';
import { SharedService } from '../state/shared-service';
import { PushDeepLink } from './deep-link-target';
import { OutgoingNotification, OutgoingPush, PushSource } from './outgoing-push';

/** What a notification about a chat says of its room. */
export interface PushRoom {
  roomId: Id;
  createdby?: Id;
  messageType?: Id;
  baseId?: Id;
  messageGroupId?: Id;
  selectedTenantId?: Id;
  priorityId?: MessagePriority;
}

/** A patient's message as the inbox holds it. */
export interface ReviewedMessage {
  chatroomid?: Id;
  chatroom_id?: Id;
  userid: Id;
  /** Seconds since 1970. */
  sent: number;
  fromName?: string;
  messageType?: Id;
  baseId?: Id;
  message_group_id?: Id;
  createdby?: Id;
}

export interface ChatNotification extends Pick<
  OutgoingNotification,
  'chatRoomOrToId' | 'userId' | 'privilegeKey' | 'showDoubleVerificationStatus'
> {
  pushMessage: string;
}

const { configFalse, defaultFlagValue, sourceId, sourceCategoryId } = AppConstants;

/** Notifications that open a chat room on the devices of those who get them. */
@Service()
export class ChatPush {
  private readonly outgoing = inject(OutgoingPush);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);

  /** Tells a patient that staff is reading the message, unless somebody had read it before. */
  confirmReviewPushNotification(message: ReviewedMessage): void {
    const { userid, sent } = message;
    const roomId = message.chatroomid ?? message.chatroom_id ?? '';
    this.socket.emitEvent(
      SocketEvents.confirmReviewPushNotification,
      { chatRoomId: roomId, messageUserId: userid },
      (time: unknown, isToBeTold: unknown) => {
        if (!isToBeTold || !(Number(time) < Number(sent))) return;
        this.send({
          chatRoomOrToId: userid,
          userId: '0',
          message: coreTexts.yourMessageIsGettingReviewed,
          pushDeepLink: toRoom(roomId, {
            sent,
            messageType: message.messageType ?? 0,
            baseId: message.baseId ?? 0,
            userid,
            fromName: `"${message.fromName ?? ''}"`,
            message_group_id: message.message_group_id ?? 0,
            createdby: message.createdby ?? 0,
          }),
          source: {
            sourceId: String(sourceId.message),
            sourceCategoryId: sourceCategoryId.staffReviewingPatientMessage,
          },
        });
      },
    );
  }

  /** @param message further fields of the chat message, such as its sender */
  inviteAndForwardPushNotification(
    room: PushRoom,
    message: Readonly<Record<string, unknown>>,
    { pushMessage, ...notification }: ChatNotification,
    source: PushSource = {},
  ): void {
    const user = this.shared.userData();
    const link = toRoom(room.roomId, {
      sent: Date.now() / 1000,
      messageType: room.messageType || configFalse,
      baseId: room.baseId || defaultFlagValue,
      ...message,
      message_group_id: String(room.messageGroupId || configFalse),
      createdby: room.createdby,
      chatroomid: String(room.roomId),
      msg_flag: defaultFlagValue,
      msg_flag_data_id: null,
      prev_msg_flag: defaultFlagValue,
      selectedTenantId: room.selectedTenantId || '',
      priorityId: room.priorityId || MessagePriority.NORMAL,
    });
    const pushDeepLink = { ...link, tenantId: user?.tenantId, tenantName: user?.tenantName };
    this.send({ ...notification, message: pushMessage, pushDeepLink, source });
  }

  /** The chat goes on whether or not the others hear of it; the user was told of the failure. */
  private send(notification: OutgoingNotification): void {
    this.outgoing.sentPushNotification(notification).catch(() => undefined);
  }
}

function toRoom(roomId: Id, activeMessage: PushDeepLink['activeMessage']): PushDeepLink {
  return {
    state: AppConstants.deepLinkingStates.groupChat,
    stateParams: {
      targetID: String(roomId),
      targetName: AppConstants.pushNotificationGroupChatTarget,
    },
    activeMessage,
  };
}
