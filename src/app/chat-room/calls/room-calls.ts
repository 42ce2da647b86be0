/*
 * Follows the video calls announced for this room and leads a tap into the running call or a new
 * one. Events from VideoCallLink set joinChat and videoCallRoomData, from which offer() and
 * goToVideoChat() work out whether to join or start. A tap first prepares the video area, then
 * checks the members and asks for the channel if a new call needs it, and finally passes a
 * snapshot of the room to CallSetup.
 */
import { Injectable, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { TenantSettings } from '../../core/state/tenant-settings';
import { type Attempt, Attempts } from '../../core/ui/attempts';
import { Failures } from '../../core/ui/failures';
import type { OnGoingVideoCall, VideoRoomRecord } from '../../core/video/room-call-area';
import { VideoCallLink } from '../../core/video/video-call-link';
import { ChannelQuestion } from '../../shared-ui/channel-question/channel-question';
import { RoomHistory } from '../history/room-history';
import { RoomMembers } from '../members/room-members';
import { Room } from '../page/room';
import { RoomSwitches } from '../page/room-switches';
import { CallSetup } from './call-setup';

/** Whether a call runs in this room, and the way into it or into a new one. */
@Injectable()
export class RoomCalls {
  private readonly attempts = inject(Attempts);
  private readonly channels = inject(ChannelQuestion);
  private readonly failure = inject(Failures);
  private readonly history = inject(RoomHistory);
  private readonly link = inject(VideoCallLink);
  private readonly members = inject(RoomMembers);
  private readonly room = inject(Room);
  private readonly settings = inject(TenantSettings);
  private readonly setup = inject(CallSetup);
  private readonly switches = inject(RoomSwitches);

  private readonly joinChat = signal(false);
  private videoCallRoomData?: VideoRoomRecord;

  /**
   * A running call can be joined even where starting one is switched off or the room is one-way.
   */
  readonly offer = computed(() => {
    if (this.joinChat()) return 'join';
    return this.switches.showVideoCallFeature && !this.room.isOneWay() ? 'start' : undefined;
  });

  constructor() {
    // Events carry the id as a number or as text; Number() makes "7" and 7 the same room.
    const isHere = (id: unknown) => Number(id) === this.room.roomId;
    this.link.onGoingVideoCall
      .pipe(
        filter(({ roomId }) => isHere(roomId)),
        takeUntilDestroyed(),
      )
      .subscribe((call) => this.takeRunningCall(call));
    this.link.videoCallEndByInitiator
      .pipe(
        filter(({ chatroomId }) => isHere(chatroomId)),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.forgetCall());
    // Not filtered by room: leaving any video chat clears the state here.
    this.link.exitVideoChat.pipe(takeUntilDestroyed()).subscribe(() => this.forgetCall());
  }

  async goToVideoChat(): Promise<void> {
    // Taken before the first await, so that it belongs to this tap and not to whatever the user
    // does during the waits.
    const attempt = this.attempts.current();
    // Phones play sounds only if they were loaded right at a tap. A call works without them.
    const preparation = this.link.area.call((area) => {
      area.loadScript();
      return area.iosAudioPreLoad();
    });
    await preparation.catch(() => undefined);
    // A call without its members would ring nobody.
    if (!this.joinChat() && !(await this.members.areKnown())) return;
    // Read again after the waits, since a call may have begun meanwhile; joining one needs no
    // choice of channel.
    const asks =
      !this.joinChat() && this.settings.isEnableConfig(ConfigKeys.enableApplessVideoChat);
    if (!asks) return this.connect(attempt, false);
    const isEnrolled = this.members.chatWithUserType() === AppConstants.enrolledUser;
    const channel = await this.channels.ask(
      'MESSAGES.VIDEO_CHAT_INITIATE',
      isEnrolled ? undefined : ['link'],
    );
    // Without an answer no call is started.
    if (channel) await this.connect(attempt, channel === 'link');
  }

  /**
   * Both routes out of goToVideoChat() share this one guard, so a double tap starts a single call.
   */
  private readonly connect = oneAtATime(async (attempt: Attempt, applessVideo: boolean) => {
    const running = this.joinChat() ? this.videoCallRoomData : undefined;
    // Without its key nobody gets into a call.
    if (this.joinChat() && !running) return this.failure.show();
    // Members and last message are read here, after any question has been answered, and go along
    // as they are at this moment.
    const call = {
      attempt,
      roomId: this.room.roomId,
      activeMessage: this.history.getLastMessage(),
      users: this.members.roomUsers(),
      applessVideo,
      running,
    };
    await this.link.area
      .call((area) => this.setup.connectVideo(area, call))
      .catch(() => this.failure.show());
  });

  private takeRunningCall({ roomId, roomData }: OnGoingVideoCall): void {
    // An event without room data keeps the record already known, so the key isn't lost.
    this.videoCallRoomData = roomData ?? this.videoCallRoomData;
    // A call begun from here isn't one to join: with "7" as the initiated room and 7 in the event,
    // joinChat becomes false. If the area isn't loaded, the comparison is with undefined and the
    // call counts as somebody else's.
    this.joinChat.set(this.link.area.loaded()?.callInitiatedRoomId !== String(roomId));
  }

  private forgetCall(): void {
    this.joinChat.set(false);
    // Cleared along with the flag, or a later event without data would bring back the key of the
    // ended call.
    this.videoCallRoomData = undefined;
  }
}
