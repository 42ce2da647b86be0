import { Service, inject } from '@angular/core';
import { SocketService } from '../socket/socket-service';
import { SharedService } from '../state/shared-service';
import { TenantSettings } from '../state/tenant-settings';
import { LogoutService } from './logout-service';
import { SessionService, sessionGone } from './session-service';

/** While the socket server stays in trouble, the session may end as well. */
const intervalMs = 60_000;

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

  /** Until then a refusal is no news: the servers are being asked, or said that the session lasts. */
  private readonly asksAgainAt = inject(SharedService).ofSession(0);

  follow(): void {
    this.socket.socketStatusUpdated.subscribe(() => this.asksAgainAt.set(0));
    this.socket.tokenRefused.subscribe(() => void this.ask());
  }

  private async ask(): Promise<void> {
    if (Date.now() < this.asksAgainAt()) return;
    this.asksAgainAt.set(Date.now() + intervalMs);
    try {
      const quietly = { loader: false, skipErrorHandling: true };
      const { status } = await this.session.getSessionData(false, quietly);
      // On one of these answers the interceptor has signed the user out already.
      if (!sessionGone.includes(status) || !this.settings.isUserLoggedIn()) return;
      this.logout.endGoneSession();
    } catch {
      // Nobody knows yet: the next refusal asks again.
      this.asksAgainAt.set(0);
    }
  }
}
