/*
 * Holds the one call this device is in and leads it from opening to hang-up. `start` opens the
 * screen, prepares the media and, after a delay, connects and lets an initiator ring the others.
 * Every way out ends in `close`, which resets the shared state; `disconnectVideo` comes before it
 * when the activity log and the other members have to know. Since a call can end during any wait,
 * code that resumes checks `hasEnded` on the call it began with.
 */
import { Service, inject, signal } from '@angular/core';
import { ActivityNames } from '../../core/constants/activity-names';
import { VideoConstants } from '../../core/constants/video-constants';
import { PlatformInfo } from '../../core/device/platform-info';
import type { CallDevice } from '../../core/device/video-plugin';
import { SessionTimeout } from '../../core/session/session-timeout';
import { InAppVideoButton } from '../../core/video/in-app-video-button';
import type { BeforeConnect, ConnectRequest } from '../../core/video/room-call-area';
import type { CallMedia } from '../media/call-media';
import { IosMedia } from '../media/ios-media';
import { WebMedia } from '../media/web-media';
import { Call } from './call';
import { CallActivities } from './call-activities';
import { CallSignals } from './call-signals';
import { CallTones } from './call-tones';
import { VideoRooms } from './video-rooms';
import { WaitingAlert } from './waiting-alert';

/** The call's screen needs this long to be there for the connection. */
const connectDelayMs = 1500;
/**
 * Leaves a moment in which an early answer can still prevent the tone.
 */
const callingToneDelayMs = 100;

/** The call that this device is in, from its start to its end. */
@Service()
export class CurrentCall {
  private readonly activities = inject(CallActivities);
  private readonly formCallButton = inject(InAppVideoButton);
  private readonly rooms = inject(VideoRooms);
  private readonly sessionTimeout = inject(SessionTimeout);
  private readonly signals = inject(CallSignals);
  private readonly tones = inject(CallTones);
  private readonly waitingAlert = inject(WaitingAlert);

  readonly isIosApp = inject(PlatformInfo).platformValue === 'ios';
  readonly media: CallMedia = this.isIosApp ? inject(IosMedia) : inject(WebMedia);

  private readonly current = signal<Call | undefined>(undefined);
  /** While there is one, every ring is answered with "busy". */
  readonly call = this.current.asReadonly();

  /** Shows the call's screen; nothing is connected yet. */
  open(request: ConnectRequest): Call {
    // Hangs up a call that is still open, so two never overlap; without one this does nothing.
    this.disconnectVideo();
    const call = new Call(request);
    this.current.set(call);
    this.sessionTimeout.resetSessionTimeout(false);
    this.media.open(call, {
      ended: (message, { deletesRoom = false } = {}) => {
        if (deletesRoom) this.rooms.deleteRoom(call);
        this.disconnectVideo({ message });
      },
      // Unlike `ended`, this closes without a log entry or a message to the members.
      failed: () => this.close(),
    });
    return call;
  }

  start(
    request: ConnectRequest,
    steps: {
      beforeConnect?: BeforeConnect;
      afterConnect?: (call: Call) => void;
      /** The call is over, because its picture can't be shown. */
      withoutMedia: () => void;
    },
  ): void {
    const call = this.open(request);
    // Preparation starts at once and runs alongside the delay, so the wait is the longer of the
    // two and not their sum.
    const isPrepared = this.media.prepare(call);
    call.after(connectDelayMs, async () => {
      const hasMedia = await isPrepared;
      // The hang-up cancels the timer, but not a callback that is already waiting here. Without
      // this check, and the same one after `beforeConnect`, a call that is over would be connected
      // and would ring the others.
      if (call.hasEnded) return;
      const mayConnect = hasMedia && (!steps.beforeConnect || (await steps.beforeConnect(call)));
      if (call.hasEnded) return;
      // Nobody has been rung yet, so `close` is enough and no reject is sent. `withoutMedia` runs
      // after the device is idle, and only when the picture is the reason; a refusal by
      // `beforeConnect` ends silently.
      if (!mayConnect) {
        this.rooms.deleteRoom(call);
        this.close();
        if (!hasMedia) steps.withoutMedia();
        return;
      }
      this.connect(call);
      steps.afterConnect?.(call);
    });
  }

  togglePrivacy(device: CallDevice): void {
    const call = this.call();
    if (!call) return;
    // True means muted: the signals start as false, so the first toggle gives true and is logged
    // as muted.
    const privacy = !call.privacy[device]();
    call.privacy[device].set(privacy);
    this.activities.track(device === 'camera' ? 'toggleVideoMute' : 'toggleMute', call.roomId, {
      comment: privacy ? VideoConstants.muted : VideoConstants.unMuted,
    });
    this.media.setPrivacy(device, privacy);
  }

  /** The user is alone in the call. */
  async showVideoAlert(title: string): Promise<void> {
    // Remembered before the question, because by the time of the answer the call may have ended
    // and another may have begun.
    const call = this.call();
    const answer = await this.waitingAlert.ask(title);
    if (!answer || !call || call.hasEnded) return;
    // Waiting on keeps the call and merely silences the calling tone.
    if (answer === 'wait') return this.tones.stop('calling');
    call.initiatorEnd = true;
    // Has to come before `disconnectVideo`, which clears the current call that `endVideoCall`
    // reads.
    if (this.isIosApp) this.endVideoCall();
    this.disconnectVideo();
  }

  /** What an initiator's hang-up does for everybody. */
  endVideoCall(): void {
    const call = this.call();
    // Covers both a participant and no call at all, as the role is then undefined.
    if (call?.role !== VideoConstants.initiator) return;
    this.rooms.deleteRoom(call);
    this.rooms.expireLink(call);
    if (this.isIosApp) this.activities.track('videoChatEnd', call.roomId);
  }

  /** Hangs up. `message` is what the activity log is to say of it. */
  disconnectVideo({ message }: { message?: string } = {}): void {
    const call = this.call();
    // A second hang-up finds no call and does nothing, so the members get one reject per call.
    if (!call) return;
    if (!this.isIosApp) {
      const { endvideoChat, initiatorDisconnectDes, disconnectDes } = ActivityNames;
      // A given message wins, then the text for an ending by the initiator or by giving up;
      // otherwise the entry names the user and the room.
      const text = message ?? (call.initiatorEnd ? initiatorDisconnectDes : undefined);
      if (text) this.activities.trackText(endvideoChat, text, call.roomId);
      else this.activities.trackAs(endvideoChat, disconnectDes, call.roomId);
    }
    this.signals.videoCallReject(call);
    this.close();
  }

  private connect(call: Call): void {
    const { initiateVideoChat, joiningVideoChat, joiningVideoChatDes } = ActivityNames;
    const isInitiator = call.role === VideoConstants.initiator;
    const [name, type] = isInitiator
      ? [initiateVideoChat, VideoConstants.initiated]
      : [joiningVideoChat, VideoConstants.joinViaNotification];
    this.activities.trackAs(name, joiningVideoChatDes, call.roomId, { type });
    if (isInitiator) {
      this.signals.ring(call);
      call.after(callingToneDelayMs, () => {
        // Asked again after the delay: if somebody has joined meanwhile, or the server has said
        // that nobody will, the tone stays off.
        if (call.isRinging) this.tones.playAudio('calling');
      });
    }
    call.phase.set('connecting');
    this.media.connect(call);
  }

  /** Makes the device idle again, without a word to the others. */
  private close(): void {
    const call = this.call();
    if (!call) return;
    // Comes first so that pending timers are cancelled and waiting code sees the end before the
    // rest is taken down.
    call.end();
    this.current.set(undefined);
    this.media.close(call);
    this.waitingAlert.close();
    this.tones.stopAll();
    this.formCallButton.showForm();
    this.sessionTimeout.resetSessionTimeout();
  }
}
