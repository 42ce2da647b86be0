import { signal } from '@angular/core';
import { VideoConstants } from '../../core/constants/video-constants';
import type { CallMember, ConnectRequest } from '../../core/video/room-call-area';

/** "starting" lasts until the others are told; "disconnected" is an end that the service made. */
export type CallPhase = 'starting' | 'connecting' | 'connected' | 'disconnected';

/** One call of this device, from its screen to the hang-up. Nothing of it passes into the next. */
export class Call {
  readonly phase = signal<CallPhase>('starting');
  readonly privacy = { microphone: signal(false), camera: signal(false) };
  /** The band in the middle of the screen: a key or a text, or nothing once there is a picture. */
  readonly connectionMessage = signal('VIDEO_MESSAGES.CONNECTING');
  readonly iosVideoCallStatus = signal('');

  /** The initiator ended it, or the user gave up waiting. */
  initiatorEnd = false;
  /** Nobody has joined yet, nor has the server said that nobody will. */
  isRinging = true;
  /** Names of members who have hung up: the video service's participants have no ids of ours. */
  readonly leavers = new Set<string>();
  vidyoCallRetryCount: number = VideoConstants.videoRetryCount;
  iosReconnect = 0;

  private readonly timers: ReturnType<typeof setTimeout>[] = [];
  private ended = false;

  constructor(readonly request: ConnectRequest) {}

  get roomId(): string {
    return this.request.resourceId;
  }

  get role(): 'initiator' | 'participant' {
    return this.request.joinChat ? VideoConstants.participant : VideoConstants.initiator;
  }

  /** Whom an initiator rings. Somebody who is in a room by name and by role has two rows. */
  get chtRoomUsers(): CallMember[] {
    const { joinChat, users, userData } = this.request;
    const byId = new Map(users.map((user) => [Number(user.userId), user]));
    byId.delete(Number(userData.userId));
    return joinChat ? [] : [...byId.values()];
  }

  /** Whatever was awaited for this call looks here before it goes on. */
  get hasEnded(): boolean {
    return this.ended;
  }

  /** A timer that the hang-up cancels. */
  after(delayMs: number, run: () => void): void {
    this.timers.push(setTimeout(run, delayMs));
  }

  end(): void {
    this.ended = true;
    this.timers.forEach((timer) => clearTimeout(timer));
  }
}
