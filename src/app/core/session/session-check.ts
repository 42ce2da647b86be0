import { Service, inject } from '@angular/core';
import { SocketService } from '../socket/socket-service';
import { SharedService } from '../state/shared-service';
import { TenantSettings } from '../state/tenant-settings';
import { LogoutService } from './logout-service';
import { SessionService, sessionGone } from './session-service';

/**
 * Finds out why the socket server refuses the token: it may be in trouble itself, or the session is
 * over, and then nothing else would tell the user of an open chat.
 */
@Service()
export class SessionCheck {
  private readonly logout = inject(LogoutService);
  private readonly session = inject(SessionService);
  private readonly settings = inject(TenantSettings);
  private readonly socket = inject(SocketService);

  /** The servers said that the session lasts, or are being asked. */
  private readonly isSettled = inject(SharedService).ofSession(false);

  follow(): void {
    this.socket.socketStatusUpdated.subscribe(() => this.isSettled.set(false));
    this.socket.tokenRefused.subscribe(() => void this.ask());
  }

  private async ask(): Promise<void> {
    if (this.isSettled()) return;
    this.isSettled.set(true);
    try {
      const quietly = { loader: false, skipErrorHandling: true };
      const { status } = await this.session.getSessionData(false, quietly);
      // On one of these answers the interceptor has signed the user out already.
      if (!sessionGone.includes(status) || !this.settings.isUserLoggedIn()) return;
      this.logout.forceLogout('MESSAGES.SESSION_ENDED');
    } catch {
      // Nobody knows yet: the next refusal asks again.
      this.isSettled.set(false);
    }
  }
}
