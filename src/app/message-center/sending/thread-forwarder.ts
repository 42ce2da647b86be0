/*
 * Posts the forwarding request and turns its outcome into side effects. On success the room gets a
 * system message, the user who forwarded gets a push and a toast, and the activity is tracked. On
 * a refusal the activity is tracked as failed and an error message is shown. A request that errors
 * ends early, before either branch.
 */
import { Service, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { StartConstants } from '../../core/constants/start-constants';
import { escapeHtml } from '../../core/helpers/escape-html';
import type { Id } from '../../core/helpers/ids';
import { HttpService } from '../../core/http/http-service';
import { OutgoingPush } from '../../core/push/outgoing-push';
import { SharedService } from '../../core/state/shared-service';
import { UserData } from '../../core/state/user-data';
import { CommonService } from '../../core/ui/common-service';
import { TextService } from '../../core/ui/text-service';
import { MessageSender } from './message-sender';

export interface ForwardData {
  /** A value of `messageForwardingBehaviourOptions`. */
  rerouteBehaviour: string;
  toId: Id;
  chatroomId: Id;
  /** The name of the one who gets the thread. */
  forwardUser: string;
}

export interface ForwardResult {
  success: boolean;
  invitedUserInfo: { displayName?: string; userId?: Id };
}

/**
 * Each field is optional, so forward reads the reply with optional chaining and has a default text
 * for both outcomes.
 */
interface ForwardReply {
  success?: boolean;
  data?: {
    invitedUsersInfo?: ForwardResult['invitedUserInfo'][];
    invitedMessage?: string;
    error?: { message?: string };
  };
}

/** Hands a thread to a colleague, and tells the room and the user how it went. */
@Service()
export class ThreadForwarder {
  private readonly activity = inject(ActivityService);
  private readonly common = inject(CommonService);
  private readonly http = inject(HttpService);
  private readonly push = inject(OutgoingPush);
  private readonly sender = inject(MessageSender);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);

  /** Nothing when the request failed, of which the user has been told. */
  async forward(data: ForwardData): Promise<ForwardResult | undefined> {
    const { rerouteBehaviour, toId, chatroomId, forwardUser } = data;
    // An error becomes undefined, while a null body stays null. The difference matters below:
    // undefined ends the method quietly, null goes on to the failure branch and its default
    // message.
    const reply = await firstValueFrom(
      this.http.doPost<ForwardReply | null>({
        endpoint: ApiEndpoints.rerouteMessage,
        contentType: 'form',
        parseToString: true,
        payload: { rerouteBehaviour, toId, chatroomId },
      }),
    ).catch(() => undefined);
    // Read after the wait, since the user data may be gone by then, and without it there is no
    // sender to name.
    const user = this.shared.userData();
    if (reply === undefined || !user) return undefined;

    // The last entry counts: of two invited users, the second. A missing or empty list gives an
    // empty object, so displayName is then undefined.
    const invitedUserInfo = reply?.data?.invitedUsersInfo?.at(-1) ?? {};
    if (reply?.success) {
      // An empty display name also falls back to the name that the caller passed, which ?? would
      // not do.
      this.announce(data, user, invitedUserInfo.displayName || forwardUser);
      const from = { fromUser: user.displayName, fromUserId: user.userId, forwardUserId: toId };
      this.track(data, ActivityNames.reRouteChatSessionDes, from);
      const message = reply.data?.invitedMessage || 'SUCCESS_MESSAGES.MESSAGE_FORWARDED';
      this.common.showToast({ message, color: 'success' });
    } else {
      this.track(data, ActivityNames.reRouteChatSessionFailedDes);
      const message = reply?.data?.error?.message || 'ERROR_MESSAGES.MEMBER_ALREADY_EXISTS_FORWARD';
      this.common.showMessage(message, { isFailure: true });
    }
    return { success: Boolean(reply?.success), invitedUserInfo };
  }

  /**
   * Names are escaped before they go into the room's text. The push is not awaited, so a slow one
   * does not hold up the toast.
   */
  private announce({ chatroomId, toId }: ForwardData, user: UserData, toName: string): void {
    this.sender.sendSystemMessage({
      tenantId: user.tenantId,
      tenantName: user.tenantName,
      data: this.texts.translate('MESSAGES.CHAT_FORWARD_SOCKET_MSG', {
        fromName: escapeHtml(user.displayName),
        forwardedToName: escapeHtml(toName),
      }),
      insert: false,
      chatRoomId: String(chatroomId),
      notificationToId: toId,
      updateMessageFromUnreadCount: true,
    });
    // The push goes to the forwarding user's own id, not to toId, and its link points to the
    // forwarded room.
    const targetName = AppConstants.pushNotificationGroupChatTarget;
    this.push
      .sentPushNotification({
        chatRoomOrToId: user.userId,
        userId: AppConstants.configFalse,
        message: this.texts.translate('MESSAGES.YOUR_CHAT_SESSION_HAS_BEEN_FORWARDED'),
        pushDeepLink: {
          state: StartConstants.deepLinkingStates.groupChat,
          stateParams: { targetID: String(chatroomId), targetName },
        },
        source: {
          sourceId: String(AppConstants.sourceId.other),
          sourceCategoryId: AppConstants.sourceCategoryId.userForwardNotificationForInitiator,
        },
      })
      .catch(() => undefined); // The thread is forwarded all the same.
  }

  /**
   * The extra fields are spread first, so forwardUser and chatroomId win over entries of the same
   * name. A failed forward passes none, and its record holds just these two.
   */
  private track({ forwardUser, chatroomId }: ForwardData, desConstant: string, more = {}): void {
    this.activity.trackActivity({
      type: ActivityNames.messaging,
      name: ActivityNames.reRouteChatSession,
      des: { data: { ...more, forwardUser, chatroomId }, desConstant },
      linkageId: chatroomId,
    });
  }
}
