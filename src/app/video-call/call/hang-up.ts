import { Service, inject } from '@angular/core';
import { Router } from '@angular/router';
import { VideoConstants } from '../../core/constants/video-constants';
import { PlatformInfo } from '../../core/device/platform-info';
import { LogoutService } from '../../core/session/logout-service';
import { SharedService } from '../../core/state/shared-service';
import type { UserData } from '../../core/state/user-data';
import { Questions } from '../../core/ui/questions';
import { VideoCallLink } from '../../core/video/video-call-link';
import { CurrentCall } from './current-call';

/** The red button. For a guest it also ends the session, which was for this call alone. */
@Service()
export class HangUp {
  private readonly current = inject(CurrentCall);
  private readonly link = inject(VideoCallLink);
  private readonly logout = inject(LogoutService);
  private readonly platform = inject(PlatformInfo);
  private readonly questions = inject(Questions);
  private readonly router = inject(Router);
  private readonly shared = inject(SharedService);

  async disconnect(): Promise<void> {
    const user = this.shared.userData();
    if (user?.appLessSession) {
      const message = 'VIDEO_MESSAGES.CANCEL_MESSAGE_APPLESS';
      if (!(await this.questions.ask({ message, deed: 'BUTTONS.LEAVE_CALL' }))) return;
      this.disconnectApplessClient();
      // The server expects this action at her leaving too.
      this.reportGuest(user);
      return;
    }
    this.current.endVideoCall();
    this.current.disconnectVideo();
  }

  /** The guest stays on the link's page: she has no use for the login page. */
  disconnectApplessClient(): void {
    this.current.disconnectVideo();
    // A phone app can't be closed like a tab, so its owner must be able to go on.
    if (!this.platform.isNative) this.router.dispose();
    this.logout.logout(false);
  }

  reportGuest({ userId, authenticationToken }: UserData): void {
    this.link.updateToAppLessVideo({
      action: VideoConstants.sendAppLessAction.participantJoin,
      userid: userId,
      token: authenticationToken,
    });
  }
}
