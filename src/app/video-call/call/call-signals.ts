/*
 * Builds and sends the socket messages by which a call is started, joined, left, turned down or
 * answered with "busy". A call that this device is in supplies its own data, whereas `turnDown`
 * and `busy` work from the ring and the signed-in user, as no `Call` exists for a ring. An
 * initiator's ring is backed by a push notification whose deep link is put together in
 * `linkToRoom`.
 */
import { Service, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { SocketEvents } from '../../core/constants/socket-events';
import type { PushDeepLink } from '../../core/push/deep-link-target';
import { OutgoingPush } from '../../core/push/outgoing-push';
import { SocketService } from '../../core/socket/socket-service';
import { SharedService } from '../../core/state/shared-service';
import { TextService } from '../../core/ui/text-service';
import type { ConnectRequest } from '../../core/video/room-call-area';
import type { VideoRingPayload } from '../video-call.events';
import type { Call } from './call';
import { CallActivities } from './call-activities';

/** What this device tells the other members about a call. */
@Service()
export class CallSignals {
  private readonly activities = inject(CallActivities);
  private readonly push = inject(OutgoingPush);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);
  private readonly texts = inject(TextService);

  ring(call: Call): void {
    const { request } = call;
    const { host, roomKey, roomName, roomPin, roomEntity, userData } = request;
    // With nobody to ring, neither the socket event nor the push is sent.
    if (!request.users.length) return;
    this.socket.emitEvent(SocketEvents.videoChatInitiate, {
      reconnect: false,
      users: call.chtRoomUsers,
      roomId: call.roomId,
      from: userData.displayName,
      fromId: String(userData.userId),
      tenantId: String(userData.tenantId),
      tenantName: userData.tenantName,
      heading: '',
      activeMessage: JSON.stringify(request.activeMessage),
      chatroomUsersList: request.users,
      roomData: { host, roomKey, roomName, roomPin, roomEntity },
      applessVideo: request.applessVideo,
    });
    // A call with `applessVideo` is announced over the socket alone.
    if (!request.applessVideo) this.notify(call);
  }

  /** Without a room the server takes the chat room that this connection joined last. */
  joinVideoCall({ request, roomId }: Call, reconnect: boolean, withRoom = false): void {
    this.socket.emitEvent(SocketEvents.videoChatJoin, {
      joineeId: String(request.userData.userId),
      joineeName: request.userData.displayName,
      ...((withRoom || reconnect) && { roomId }),
      ...(reconnect && { reconnect: false }),
    });
    this.activities.track('videoAccept', roomId);
  }

  /** The event of leaving. */
  videoCallReject(call: Call): void {
    // `action` carries the role: `outcomeOfReject` treats 'initiator' as the end of the call,
    // while 'participant' has no case there and changes nothing. `users` is an empty list for a
    // participant, because `chtRoomUsers` is.
    this.socket.emitEvent(SocketEvents.videoChatReject, {
      initiator: call.request.userData.userId,
      rejectUser: null,
      RejectUserName: null,
      action: call.role,
      roomId: call.roomId,
      users: call.chtRoomUsers,
    });
  }

  /**
   * Here `initiator` is the caller from the ring and the signed-in user is the one rejecting,
   * unlike in `videoCallReject`. The receiving side shows a different toast for each `action`:
   * 'user' for a reject, 'notAccept' for a ring left unanswered.
   */
  turnDown({ fromId, roomId }: VideoRingPayload, action: 'user' | 'notAccept'): void {
    const user = this.shared.userData();
    if (!user) return;
    this.socket.emitEvent(SocketEvents.videoChatReject, {
      initiator: fromId,
      rejectUser: user.userId,
      RejectUserName: user.displayName,
      action,
      roomId: String(roomId),
    });
  }

  busy({ fromId, roomId }: VideoRingPayload): void {
    const user = this.shared.userData();
    // After a sign-out there is no user to name as busy, so nothing is sent.
    if (!user) return;
    const who = { busyUserId: user.userId, busyUserName: user.displayName };
    this.socket.emitEvent(SocketEvents.busyUser, { ...who, roomId, fromId });
  }

  /**
   * Addresses the members from `chtRoomUsers`, which leaves out the caller and lists each user id
   * once. The push isn't awaited, so the call goes on without it.
   */
  private notify({ request, chtRoomUsers }: Call): void {
    const { tenantName } = request.userData;
    this.push
      .sentPushNotification({
        chatRoomOrToId: chtRoomUsers.map(({ userId }) => ({ userid: userId })),
        userId: '0',
        message: this.texts.translate('VIDEO_MESSAGES.VIDEO_PUSH_NOTIFICATION', { tenantName }),
        pushDeepLink: linkToRoom(request),
        source: {
          sourceId: String(AppConstants.sourceId.message),
          sourceCategoryId: AppConstants.sourceCategoryId.videoCallNotification,
        },
      })
      .catch(() => undefined); // Whoever has the app open is rung all the same.
  }
}

function linkToRoom({ activeMessage, resourceId, userData }: ConnectRequest): PushDeepLink {
  // Copied into a loose record so that its fields can be read by name; an absent message gives an
  // empty record and the defaults below.
  const last: Record<string, unknown> = { ...activeMessage };
  // Missing ids become 0. The heading needs both a group id and a group name: id 12 with the name
  // 'Ward' gives 'Ward', while id 0 or a missing name gives an empty string.
  return {
    state: AppConstants.deepLinkingStates.groupChat,
    stateParams: { targetID: resourceId, targetName: AppConstants.pushNotificationGroupChatTarget },
    activeMessage: {
      sent: last['sent'],
      messageType: last['messageType'] || 0,
      baseId: last['baseId'] || 0,
      userid: userData.userId,
      fromName: userData.displayName,
      message_group_id: last['message_group_id'] || 0,
      createdby: last['createdby'] || 0,
      chatWithHeading: (last['message_group_id'] && last['groupName']) || '',
    },
  };
}
