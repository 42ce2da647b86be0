import { Service, inject } from '@angular/core';
import type { SessionFeature } from '../core/areas/session-feature';
import { VideoConstants } from '../core/constants/video-constants';
import { parseJsonDeep } from '../core/helpers/json';
import { LogoutService } from '../core/session/logout-service';
import { SharedService } from '../core/state/shared-service';
import { CommonService } from '../core/ui/common-service';
import type { BeforeConnect, ConnectRequest, VideoRoomRecord } from '../core/video/room-call-area';
import { type VideoCallArea, VideoCallLink } from '../core/video/video-call-link';
import { CallListener } from './call/call-listener';
import { CallSignals } from './call/call-signals';
import { CallTones } from './call/call-tones';
import { CurrentCall } from './call/current-call';
import { IncomingRing } from './call/incoming-ring';
import { VideoRooms } from './call/video-rooms';
import { IosMedia } from './media/ios-media';
import { WebMedia } from './media/web-media';
import type { VideoRingPayload } from './video-call.events';

/** What of a ring it takes to join its call. A link gives the same. */
export type Invitation = Pick<
  VideoRingPayload,
  'roomId' | 'roomData' | 'chatroomUsersList' | 'activeMessage'
>;

/** What the answer to an invitation leads to. */
interface AnswerSteps {
  joined?: () => void;
  /** The call is over, because its picture can't be shown. */
  failed: () => void;
}

/** Video calls as the rest of the app sees them. */
@Service()
export class VideoCallService implements VideoCallArea, SessionFeature {
  private readonly common = inject(CommonService);
  private readonly current = inject(CurrentCall);
  private readonly link = inject(VideoCallLink);
  private readonly listener = inject(CallListener);
  private readonly ring = inject(IncomingRing);
  private readonly rooms = inject(VideoRooms);
  private readonly shared = inject(SharedService);
  private readonly signals = inject(CallSignals);
  private readonly tones = inject(CallTones);

  constructor() {
    this.ring.accepted.subscribe((ring) => {
      const failed = () => {
        this.signals.turnDown(ring, VideoConstants.notAccept);
        this.tellFailure();
      };
      this.acceptCall(ring, { failed });
    });
    inject(LogoutService).ending.subscribe(() => this.endAll());
  }

  get callInitiatedRoomId(): string {
    const call = this.current.call();
    return call?.role === VideoConstants.initiator ? call.roomId : '';
  }

  /** A link lets another user in without a sign-out. */
  sessionStarted(): void {
    this.endAll();
    // The overlay follows the link's hold on this area, however the session began.
    this.link.callAllFunction();
  }

  socketConnected(): void {
    this.callAllFunction();
    // The server knows a call by its connections. It says so if the call is over by now.
    const call = this.current.call();
    if (call && call.phase() !== 'starting') this.signals.joinVideoCall(call, true);
  }

  callAllFunction(): void {
    this.listener.listen();
  }

  videoConnectEvents(): void {
    if (this.current.media instanceof IosMedia) this.current.media.initIosVideoCall();
  }

  /** The video service's script itself waits for the first call. */
  init(platform: string, { maxParticipants }: { maxParticipants: number }): void {
    const { media } = this.current;
    if (platform === VideoConstants.vidyo && media instanceof WebMedia && !media.hasMadeConnector) {
      media.maxMembers = maxParticipants;
    }
  }

  checkVideoPluginLoaded(): boolean {
    return this.current.media instanceof WebMedia && this.current.media.hasMadeConnector;
  }

  iosAudioPreLoad(): Promise<void> {
    return this.tones.preload();
  }

  loadScript(): void {
    this.current.media.load();
  }

  videoRoomCreate(chatRoomId: number): Promise<Partial<VideoRoomRecord> | null> {
    return this.rooms.create(chatRoomId);
  }

  videoRoomDelete(room: VideoRoomRecord): void {
    this.rooms.giveBack(room);
  }

  videoConnect(request: ConnectRequest, beforeConnect?: BeforeConnect): void {
    // A ring may have come while the chat room prepared this call.
    const ring = this.ring.videoChatData;
    const isSameCall = request.joinChat && String(ring?.roomId) === request.resourceId;
    if (ring && !isSameCall) this.signals.busy(ring);
    this.ring.end();
    this.current.start(request, {
      beforeConnect,
      afterConnect: (call) => {
        if (!request.joinChat) return;
        this.signals.joinVideoCall(call, false);
        this.signals.joinVideoCall(call, true);
      },
      withoutMedia: () => this.tellFailure(),
    });
  }

  acceptCall(
    { roomId, roomData, chatroomUsersList, activeMessage }: Invitation,
    steps: AnswerSteps,
  ): void {
    const userData = this.shared.userData();
    this.ring.end();
    if (!userData) return;
    const request: ConnectRequest = {
      ...(roomData as VideoRoomRecord),
      resourceId: String(roomId),
      users: chatroomUsersList ?? [],
      activeMessage: parseJsonDeep<object>(activeMessage) || undefined,
      userData,
      joinChat: true,
      applessVideo: false,
    };
    if (request.roomKey && request.roomName) {
      this.current.start(request, {
        afterConnect: (call) => {
          this.signals.joinVideoCall(call, false, true);
          steps.joined?.();
        },
        withoutMedia: steps.failed,
      });
      return;
    }
    this.common.showMessage('MESSAGES.VIDEO_CREATION_FAILED');
    // The iOS app would have no button to hang up with.
    if (!this.current.isIosApp) this.current.open(request);
  }

  private tellFailure(): void {
    this.common.showMessage('ERROR_MESSAGES.SOMETHING_WENT_WRONG');
  }

  private endAll(): void {
    this.ring.end();
    this.current.disconnectVideo();
  }
}
