/*
 * Receives the socket's call events and carries out what they mean for this device. Rings go to
 * `takeRing`, which shows them or answers "busy"; the events in `eventNames` go through
 * `outcomeOf`, a function without side effects, and `takeEvent` then applies its outcome to the
 * current call, the ring, the tones and the toasts. Two events skip both and are passed straight
 * on through subjects.
 */
import { Service, inject } from '@angular/core';
import { Subject } from 'rxjs';
import { ActivityNames } from '../../core/constants/activity-names';
import { SocketEvents } from '../../core/constants/socket-events';
import { escapeHtml } from '../../core/helpers/escape-html';
import { SocketService } from '../../core/socket/socket-service';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { TextService } from '../../core/ui/text-service';
import { VideoCallLink } from '../../core/video/video-call-link';
import type { VideoRingPayload } from '../video-call.events';
import { CallActivities } from './call-activities';
import { CallSignals } from './call-signals';
import { CallTones } from './call-tones';
import { CurrentCall } from './current-call';
import { IncomingRing } from './incoming-ring';
import { type CallEvent, type Outcome, outcomeOf } from './event-outcome';
import { WaitingAlert } from './waiting-alert';

const eventNames: readonly CallEvent['name'][] = [
  SocketEvents.userBusy,
  SocketEvents.userAccpetYourCall,
  SocketEvents.userJoinedToRoom,
  SocketEvents.userJoinedToVideoChat,
  SocketEvents.videoChatRejectFromUser,
  SocketEvents.allUsersNotAccept,
  SocketEvents.userLeftRoom,
  SocketEvents.exitVideoChat,
];

/** The only listener to the socket's call events: an event has one, so others hear from this. */
@Service()
export class CallListener {
  private readonly activities = inject(CallActivities);
  private readonly common = inject(CommonService);
  private readonly current = inject(CurrentCall);
  private readonly link = inject(VideoCallLink);
  private readonly ring = inject(IncomingRing);
  private readonly shared = inject(SharedService);
  private readonly signals = inject(CallSignals);
  private readonly socket = inject(SocketService);
  private readonly texts = inject(TextService);
  private readonly tones = inject(CallTones);
  private readonly waitingAlert = inject(WaitingAlert);

  readonly applessLinkAlreadyInUse = new Subject<void>();

  /** May be repeated: each subscription replaces its forerunner. */
  listen(): void {
    const { link, socket } = this;
    socket
      .subscribeEvent(SocketEvents.videoChatToUser, this)
      .subscribe(([ring]) => this.takeRing(ring));
    socket
      .subscribeEvent(SocketEvents.onGoingVideoCall, this)
      .subscribe(([call]) => link.onGoingVideoCall.next(call));
    socket
      .subscribeEvent(SocketEvents.applessLinkAlreadyInUse, this)
      .subscribe(() => this.applessLinkAlreadyInUse.next());
    for (const name of eventNames) {
      // An event without a payload becomes an empty object, so `outcomeOf` can read its fields as
      // undefined instead of failing.
      socket
        .subscribeEvent(name, this)
        .subscribe(([data]) => this.takeEvent({ name, data: data ?? {} } as CallEvent));
    }
  }

  private takeRing(ring: VideoRingPayload): void {
    if (!this.current.call()) {
      // The device is idle, so the media start loading while the user is still deciding about the
      // ring.
      this.current.media.load();
      return void this.ring.show(ring);
    }
    // Already in a call: the ring isn't shown, and its caller is told that this user is busy.
    this.tones.stopAll();
    this.signals.busy(ring);
  }

  /**
   * The call and the ring are read before anything changes, so the whole outcome is judged against
   * one situation. The steps below then run in a fixed order, with the hang-up near the end
   * because it clears the current call.
   */
  private takeEvent(event: CallEvent): void {
    const call = this.current.call();
    const { toast, hasCompany, alone, ring, hangUp, endedRoomId } = outcomeOf(event, {
      ownId: this.shared.userData()?.userId,
      callRoomId: call?.roomId,
      ringRoomId: this.ring.videoChatData?.roomId,
    });

    // Kept by name even when no toast follows; a missing name is stored as an empty string.
    if (event.name === SocketEvents.userLeftRoom) call?.leavers.add(event.data.userName ?? '');
    if (toast) this.showToast(toast);
    // The outcome's word is the name of the method to call, `silence` or `end`.
    if (ring) this.ring[ring]();
    // Also stops a calling tone that is scheduled but hasn't begun: `connect` checks this flag
    // before it plays one.
    if (call && (hasCompany || alone)) call.isRinging = false;
    if (hasCompany) {
      this.waitingAlert.close();
      this.tones.stopAll();
    }
    if (alone?.tone) this.tones.playAudio(alone.tone);
    // Not awaited, since it lasts until the user answers the question.
    if (alone) void this.current.showVideoAlert(alone.title);
    if (call && hangUp === 'endedByInitiator') {
      const { endvideoChat, endVideoChatDes } = ActivityNames;
      // Must be set before `disconnectVideo` below, which reads it to choose the text for the
      // activity log.
      call.initiatorEnd = true;
      this.activities.trackAs(endvideoChat, endVideoChatDes, call.roomId, event.data);
    }
    if (hangUp) this.current.disconnectVideo();
    // Announced even when this device wasn't in that call, so that others can drop a room whose
    // call is over.
    if (endedRoomId) this.link.videoCallEndByInitiator.next({ chatroomId: endedRoomId });
    if (event.name === SocketEvents.exitVideoChat) this.link.exitVideoChat.next();
  }

  private showToast({ text, names, warns }: NonNullable<Outcome['toast']>): void {
    // Names come from other people's profiles and go into the toast's message, so markup in them
    // is escaped first. A null name becomes an empty string.
    const escaped = Object.entries(names).map(([key, name]) => [key, escapeHtml(name ?? '')]);
    this.common.showToast({
      message: this.texts.translate(text, Object.fromEntries(escaped)),
      color: warns ? 'warning' : 'success',
    });
  }
}
