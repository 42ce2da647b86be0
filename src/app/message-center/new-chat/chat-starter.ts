/*
 * Takes a complete chat choice to an open chat page. existingRoom decides the way: a room the user
 * is in is used at once, one they are not in is joined first, and without a room one is created.
 * Both requests end in roomIdOf, which gives a room id, or undefined after a failure. The choice
 * must lack nothing, because getChatRoomPayload reads its parts without checking them.
 */
import { DestroyRef, Service, inject } from '@angular/core';
import { Observable, tap } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { RoutePaths } from '../../core/constants/route-paths';
import type { Id } from '../../core/helpers/ids';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { pathSegment } from '../../core/helpers/path-segment';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { TextService } from '../../core/ui/text-service';
import { ChatChoice, existingRoom, getChatRoomPayload } from './chat-choice';
import { NewChatClient } from './new-chat-client';
import { CreateChatRoomPayload, RoomReply } from './new-chat.records';

/** Joins or creates the room of a complete choice, and opens it. */
@Service()
export class ChatStarter {
  private readonly activity = inject(ActivityService);
  private readonly client = inject(NewChatClient);
  private readonly common = inject(CommonService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly failure = inject(Failures);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);

  /**
   * Two overlapping runs could each create a room for the same choice, hence oneAtATime. The
   * chooser is dismissed even when no room came of it; only the redirect depends on the id.
   */
  readonly start = oneAtATime(async (choice: ChatChoice) => {
    const roomId = await this.roomFor(choice);
    // The user has closed the chooser, and does something else by now.
    if (this.destroyRef.destroyed) return;
    this.common.dismissModal();
    if (roomId) this.redirectToChatRoom(roomId);
  });

  redirectToChatRoom(roomId: Id): void {
    // The shared id is set before navigation begins, and as a number: a reply with '7' stores 7.
    this.shared.roomID.set(Number(roomId));
    this.common.redirectToPage(`${RoutePaths.chatRoom}/${pathSegment(roomId)}`);
  }

  private async roomFor(choice: ChatChoice): Promise<Id | undefined> {
    // For example, a group with room 7 and isParticipant '0' leads to addUserToMessageGroup(7,
    // 'messageGroup'). With '1' no request is made at all.
    const room = existingRoom(choice, this.settings.isMultiAdmissionsEnabled);
    if (!room) return this.createChatRoom(getChatRoomPayload(choice, this.texts));
    if (!room.mustJoin) return room.roomId;
    return this.roomIdOf(this.client.addUserToMessageGroup(room.roomId, choice.kind));
  }

  private async createChatRoom(payload: CreateChatRoomPayload): Promise<Id | undefined> {
    // Kept aside for the activity log, because roomIdOf returns nothing but an id. Both callbacks
    // fill it, as a refusal can arrive as an ordinary reply as well as an error.
    let refusal: unknown;
    const chatroomId = await this.roomIdOf(
      this.client.createChatRoom(payload).pipe(
        tap({
          next: (reply) => (refusal = reply?.data),
          error: (error: RoomReply | undefined) => (refusal = error?.data?.errors),
        }),
      ),
    );
    const { messaging, startChatSession, startChatSessionDes, startChatSessionFailDes } =
      ActivityNames;
    // Success and failure are both logged, and also when the chooser was closed meanwhile, since
    // `start` checks that only afterwards. JSON.stringify gives undefined for an undefined
    // refusal, which the fallback turns into an empty text.
    this.activity.trackActivity({
      type: messaging,
      name: startChatSession,
      des: {
        data: {
          chatroomId,
          activityContent: payload.chatWith,
          details: JSON.stringify(chatroomId ? payload.data : refusal) ?? '',
        },
        desConstant: chatroomId ? startChatSessionDes : startChatSessionFailDes,
      },
      linkageId: chatroomId,
    });
    return chatroomId;
  }

  /** Without a room the user has been told why. */
  private async roomIdOf(request: Observable<RoomReply | null>): Promise<Id | undefined> {
    const reply = await this.failure.answerOf(request);
    // Success without a room id is not enough: it falls through to the failure message below.
    if (reply?.success && reply.data?.roomId) return reply.data.roomId;
    // The first error's message comes before the general status message. A null reply shows
    // nothing at this point.
    if (reply) this.failure.show(reply.data?.errors?.[0]?.message ?? reply.status?.message);
    return undefined;
  }
}
