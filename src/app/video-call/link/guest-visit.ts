import {
  DOCUMENT,
  DestroyRef,
  Injectable,
  computed,
  effect,
  inject,
  signal,
  untracked,
} from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { first } from 'rxjs';
import { ServerConfigService } from '../../core/server-config/server-config-service';
import { AppConstants } from '../../core/constants/app-constants';
import { VideoConstants } from '../../core/constants/video-constants';
import { PlatformInfo } from '../../core/device/platform-info';
import { parseJsonDeep } from '../../core/helpers/json';
import { LogoutService } from '../../core/session/logout-service';
import { SharedService } from '../../core/state/shared-service';
import type { UserData } from '../../core/state/user-data';
import { CommonService } from '../../core/ui/common-service';
import { Questions } from '../../core/ui/questions';
import type { VideoRoomRecord } from '../../core/video/room-call-area';
import { VideoCallLink } from '../../core/video/video-call-link';
import { MessageSender } from '../../message-center';
import type { CallPhase } from '../call/call';
import { CallListener } from '../call/call-listener';
import { CurrentCall } from '../call/current-call';
import { HangUp } from '../call/hang-up';
import { VideoTokens } from '../media/video-tokens';
import { VideoCallService } from '../video-call-service';
import { GuestSession } from './guest-session';
import { type VerifiedVideoLink, VideoLinkClient } from './video-link-client';

const expiryDelayMs = 1000;

/** A guest's way from a link into its call, and out again. */
@Injectable()
export class GuestVisit {
  private readonly calls = inject(VideoCallService);
  private readonly client = inject(VideoLinkClient);
  private readonly common = inject(CommonService);
  private readonly config = toObservable(inject(ServerConfigService).appConfig);
  private readonly destroyRef = inject(DestroyRef);
  private readonly hangUp = inject(HangUp);
  private readonly questions = inject(Questions);
  private readonly sender = inject(MessageSender);
  private readonly session = inject(GuestSession);
  private readonly shared = inject(SharedService);
  private readonly tokens = inject(VideoTokens);
  private readonly window = inject(DOCUMENT).defaultView!;
  private readonly isIosApp = inject(PlatformInfo).platformValue === 'ios';

  /** Of the call that she is in or has just left. */
  private phase?: CallPhase;
  private readonly endedText = signal('');
  /** A translation key once the meeting is over for her. */
  readonly meetingEndedText = this.endedText.asReadonly();
  private readonly secondTry = signal<(() => void) | undefined>(undefined);
  /** Other failures are tried again by themselves. Here only her own tap may open her camera. */
  readonly mayComeBack = signal(false);
  /** Repeats the step towards the call that has failed. */
  readonly retry = computed(() => (this.endedText() ? undefined : this.secondTry()));

  constructor() {
    inject(CallListener)
      .applessLinkAlreadyInUse.pipe(takeUntilDestroyed())
      .subscribe(() => {
        this.tell('applessLinkAlreadyInUse');
        // The other device may be about to leave: it can be one that this guest has just closed.
        this.offerWayBack();
      });
    inject(VideoCallLink)
      .exitVideoChat.pipe(takeUntilDestroyed())
      .subscribe(() => {
        this.end();
        this.hangUp.disconnectApplessClient();
        this.common.showMessage('VIDEO_MESSAGES.MEETING_END_APPLESS');
      });
    inject(LogoutService)
      .ended.pipe(takeUntilDestroyed())
      .subscribe(() => {
        if (this.endedText()) this.end();
        else this.callEnded();
      });
    const { call } = inject(CurrentCall);
    effect(() => {
      const phase = call()?.phase();
      if (phase) this.phase = phase;
      // The call has closed without a word, as when the video service lets her in no more.
      else if (this.phase && !untracked(() => this.endedText() || this.secondTry()))
        this.callEnded();
    });
  }

  async open(token: string): Promise<void> {
    this.secondTry.set(undefined);
    const { userData, data = {} } = (await this.client.verify(token)) ?? {};
    if (this.destroyRef.destroyed) return;
    if (!userData) return this.secondTry.set(() => void this.open(token));
    const guest = { ...userData, userName: userData.username, appLessSession: true };
    this.shared.disableSideMenu.set(true);
    this.destroyRef.onDestroy(() => this.shared.disableSideMenu.set(false));
    this.session.open(guest);

    if (String(data.status) === AppConstants.videoCallSessionExpiredStatus) {
      this.tell('videoApplessExpiry');
      setTimeout(() => this.leaveExpired(), expiryDelayMs);
      return;
    }
    const roomId = Number(data.chat_room);
    if (!roomId) return;
    this.sender.roomJoined$
      .pipe(
        first((join) => join.accepted && join.roomId === roomId),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(() => void this.startVideo(roomId, guest, data));
    this.sender.enterRoom(roomId, AppConstants.eventSourceComponent.applessVideo);
  }

  startAgain(): void {
    this.window.location.reload();
  }

  /** A call that has failed tells her to hang up and try again. */
  private callEnded(): void {
    if (this.phase && this.phase !== 'connected') this.offerWayBack();
    else this.end();
  }

  private offerWayBack(): void {
    this.endedText.set('VIDEO_MESSAGES.CALL_NOT_OPENED');
    this.mayComeBack.set(true);
  }

  private end(): void {
    this.endedText.set('VIDEO_MESSAGES.MEETING_END_CLOSE_APPLESS');
    this.mayComeBack.set(false);
  }

  private async startVideo(
    roomId: number,
    guest: UserData,
    link: NonNullable<VerifiedVideoLink['data']>,
  ): Promise<void> {
    const retry = () => void this.startVideo(roomId, guest, link);
    this.secondTry.set(undefined);
    if (!this.calls.checkVideoPluginLoaded()) this.tell('videoApplessMessage');
    // Should it come too late, the video service's refusal brings a new one.
    void this.tokens.renew(VideoConstants.generateVidyoSource);
    if (this.isIosApp) return;
    this.calls.loadScript();
    const chatroomUsersList = await this.client.members(roomId, guest);
    if (!chatroomUsersList) return this.secondTry.set(retry);
    // The meeting may have ended meanwhile.
    if (this.endedText()) return;
    this.calls.acceptCall(
      {
        roomId: String(roomId),
        roomData: parseJsonDeep<VideoRoomRecord>(link.roomData) || undefined,
        chatroomUsersList,
        activeMessage: link.activeMessage,
      },
      {
        joined: () => this.hangUp.reportGuest(guest),
        failed: () => this.secondTry.set(retry),
      },
    );
  }

  private leaveExpired(): void {
    this.hangUp.disconnectApplessClient();
    this.endedText.set('VIDEO_MESSAGES.MEETING_EXPIRED');
    void this.questions.ask({
      header: 'VIDEO_MESSAGES.LEAVE_MEETING',
      message: 'VIDEO_MESSAGES.MEETING_EXPIRED',
      choices: [{ text: 'BUTTONS.CLOSE', answer: true }],
    });
  }

  /** In the server's words, which a new device may still be waiting for. */
  private tell(
    what: 'videoApplessExpiry' | 'videoApplessMessage' | 'applessLinkAlreadyInUse',
  ): void {
    const known = this.config.pipe(first((config) => config !== undefined));
    known.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(({ [what]: text }) => {
      // To wait is no failure, and what says so would lie over the call until it is tapped.
      if (text) this.common.showMessage(text, { isFailure: what !== 'videoApplessMessage' });
    });
  }
}
