import { Service, inject } from '@angular/core';
import { Subject } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { VideoConstants } from '../../core/constants/video-constants';
import { escapeHtml } from '../../core/helpers/escape-html';
import { SessionTimeout } from '../../core/session/session-timeout';
import { SharedService } from '../../core/state/shared-service';
import { Questions } from '../../core/ui/questions';
import { TextService } from '../../core/ui/text-service';
import { InAppVideoButton } from '../../core/video/in-app-video-button';
import type { VideoRingPayload } from '../video-call.events';
import { CallActivities } from './call-activities';
import { CallSignals } from './call-signals';
import { CallTones } from './call-tones';

const { conformNotify, ringWaitTime, videoClass } = VideoConstants;

/** The ring that waits for the user's answer: its alert, its tone and its time. */
@Service()
export class IncomingRing {
  private readonly activities = inject(CallActivities);
  /** On phones an open form lies over the app and its alert. */
  private readonly formCallButton = inject(InAppVideoButton);
  private readonly questions = inject(Questions);
  private readonly sessionTimeout = inject(SessionTimeout);
  private readonly signals = inject(CallSignals);
  private readonly texts = inject(TextService);
  private readonly tones = inject(CallTones);

  /** Whoever starts the call ends the ring. */
  readonly accepted = new Subject<VideoRingPayload>();

  private ring?: VideoRingPayload;
  private ringTimer?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(SharedService).videoInappResponse.subscribe((pressed) => {
      if (this.ring) this.onAnswer(this.ring, pressed === AppConstants.acceptCall);
    });
  }

  get videoChatData(): VideoRingPayload | undefined {
    return this.ring;
  }

  /** A ring takes the place of the one before it. */
  async show(ring: VideoRingPayload): Promise<void> {
    this.ring = ring;
    this.questions.withdraw(conformNotify);
    this.sessionTimeout.keepSession();
    this.tones.playAudio('ring');
    clearTimeout(this.ringTimer);
    this.ringTimer = setTimeout(() => this.ringNotificationClose(ring), ringWaitTime);

    const header = this.texts.translate('VIDEO_MESSAGES.INCOMING_CALL', {
      fromUserName: ring.from,
    });
    this.formCallButton.showNotice(escapeHtml(header));
    let answer = await this.ask(header);
    // Something else may have closed all that was open, and the caller still waits.
    while (!answer && this.ring === ring) answer = await this.ask(header);
    if (this.ring === ring) this.onAnswer(ring, answer === 'accept');
  }

  /** The user has answered on another device, and may still do so here. */
  silence(): void {
    clearTimeout(this.ringTimer);
    this.tones.stopAll();
  }

  end(): void {
    if (!this.ring) return;
    this.ring = undefined;
    this.silence();
    this.questions.withdraw(conformNotify);
    this.formCallButton.hideNotice();
  }

  private onAnswer(ring: VideoRingPayload, isAccepted: boolean): void {
    if (isAccepted) return this.accepted.next(ring);
    this.signals.turnDown(ring, VideoConstants.user);
    this.activities.track('videoReject', ring.roomId);
    this.end();
  }

  private ringNotificationClose(ring: VideoRingPayload): void {
    this.signals.turnDown(ring, VideoConstants.notAccept);
    this.end();
  }

  private ask(header: string): Promise<'accept' | 'reject' | undefined> {
    return this.questions.ask({
      header,
      choices: [
        { text: 'BUTTONS.ACCEPT', answer: 'accept', cssClass: videoClass.success },
        { text: 'BUTTONS.REJECT', answer: 'reject', cssClass: videoClass.danger },
      ],
      cssClass: videoClass.conformCallNotify,
      id: conformNotify,
      mustBeAnswered: true,
      isUrgent: true,
    });
  }
}
