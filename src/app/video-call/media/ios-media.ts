import { Service, inject } from '@angular/core';
import { Router } from '@angular/router';
import { ReplaySubject, firstValueFrom, map, of, timeout } from 'rxjs';
import { RoutePaths } from '../../core/constants/route-paths';
import { VideoConstants } from '../../core/constants/video-constants';
import { type CallDevice, type ConferenceEvent, VideoPlugin } from '../../core/device/video-plugin';
import { escapeHtml } from '../../core/helpers/escape-html';
import { CommonService } from '../../core/ui/common-service';
import { NavController } from '../../core/ui/nav-controller';
import type { Call } from '../call/call';
import { CallActivities } from '../call/call-activities';
import type { CallMedia, MediaEvents } from './call-media';

const { vidyoClient, vidyoFailure } = VideoConstants;

/** The native view needs this long to go, before a page may lie over it again. */
const backDelayMs = 1000;

const callPageTimeoutMs = 30_000;

/** Calls in the iOS app: a plugin draws them underneath the call page. */
@Service()
export class IosMedia implements CallMedia {
  private readonly activities = inject(CallActivities);
  private readonly common = inject(CommonService);
  private readonly navCtrl = inject(NavController);
  private readonly plugin = inject(VideoPlugin).conference;
  private readonly router = inject(Router);

  private running?: { call: Call; events: MediaEvents; conferenceOpened: ReplaySubject<void> };
  private isListening = false;
  private backTimer?: ReturnType<typeof setTimeout>;

  initIosVideoCall(): void {
    if (this.isListening) return;
    this.isListening = true;
    this.plugin
      .addListener(vidyoClient.vidyoEventCallback, (event) => this.take(event))
      .catch(() => undefined); // A build without the plugin says so at its first call.
  }

  load(): void {
    // The plugin is part of the app.
  }

  /** The call page may come late, and nobody can connect to a conference that it has yet to open. */
  async prepare(): Promise<boolean> {
    if (!this.running) return true;
    const opened = this.running.conferenceOpened.pipe(map(() => true));
    // A step to another page may have kept it away, and the call would have no button to hang up with.
    return firstValueFrom(
      opened.pipe(timeout({ first: callPageTimeoutMs, with: () => of(false) })),
    );
  }

  open(call: Call, events: MediaEvents): void {
    this.running = { call, events, conferenceOpened: new ReplaySubject<void>(1) };
    this.initIosVideoCall();
    clearTimeout(this.backTimer);
    // The page of the call before may still be there.
    if (this.isOnCallPage()) this.openConference();
    else void this.navCtrl.navigateForward(RoutePaths.videoCallPage);
  }

  /** For the call page, when it is about to be shown. */
  openConference(): void {
    if (!this.running) return;
    const { host, roomKey, roomPin, userData } = this.running.call.request;
    this.failWith(
      this.plugin.openConference({
        portal: host,
        roomKey,
        pin: roomPin,
        name: userData.displayName,
        maxParticipants: VideoConstants.maxParticipants,
        logLevel: VideoConstants.logFileFilterIos,
        debug: false,
      }),
    );
    this.running?.conferenceOpened.next();
  }

  connect(call: Call): void {
    this.failWith(this.plugin.connect());
    call.connectionMessage.set('VIDEO_MESSAGES.WAITING');
  }

  setPrivacy(device: CallDevice, privacy: boolean): void {
    // A call must not go on that sends what its user believes to be off.
    this.failWith(this.plugin.setPrivacy({ device, privacy }));
  }

  cycleCamera(): void {
    this.plugin.cycleCamera().catch(() => undefined);
  }

  close(call: Call): void {
    this.running = undefined;
    const disconnected = call.phase() === 'connected' ? this.plugin.disconnect() : undefined;
    void Promise.allSettled([disconnected]).then(() => this.closeIOSConference());
  }

  private closeIOSConference(): void {
    if (this.running) return; // The next call has the plugin by now.
    this.plugin.closeConference().catch(() => undefined);
    this.backTimer = setTimeout(() => {
      if (this.isOnCallPage()) this.navCtrl.back();
    }, backDelayMs);
  }

  private take({ type, reason = '' }: ConferenceEvent): void {
    if (!this.running) return;
    const { call, events } = this.running;
    call.iosVideoCallStatus.set(type === 'connected' ? 'VIDEO_MESSAGES.CONNECTED' : '');
    switch (type) {
      case 'init':
        this.activities.track('communicationCreated', call.roomId);
        break;
      case 'connected':
        call.phase.set('connected');
        call.connectionMessage.set('');
        break;
      case 'disconnected':
        call.phase.set('disconnected');
        this.disconnected(call, events, reason);
        break;
      case 'failed':
        call.phase.set('disconnected');
        this.activities.track('videoConnectionFail', call.roomId, { reason });
        events.failed();
        this.common.showMessage(`Failed: ${escapeHtml(reason)}`, { isFailure: true });
    }
  }

  /** A lost connection gets one more chance in each call. */
  private disconnected(call: Call, events: MediaEvents, reason: string): void {
    const isLost = reason === vidyoFailure.disConnectReason1;
    if (isLost && ++call.iosReconnect === 1) return this.failWith(this.plugin.connect());
    if (!isLost && reason !== vidyoFailure.disConnectReason4) return;
    events.ended(reason, { deletesRoom: true });
    this.activities.track('videoChatEnd', call.roomId);
  }

  private failWith(step: Promise<void>): void {
    const { running } = this;
    step.catch((error: Error) => {
      if (this.running === running) this.take({ type: 'failed', reason: error.message });
    });
  }

  private isOnCallPage(): boolean {
    return this.router.url === RoutePaths.videoCallPage;
  }
}
