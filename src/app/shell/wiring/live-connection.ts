import { Service, inject } from '@angular/core';
import { AppSocketEvents } from '../../core/session/app-socket-events';
import { SessionCheck } from '../../core/session/session-check';
import { SocketService } from '../../core/socket/socket-service';
import { SharedService } from '../../core/state/shared-service';
import { SessionFeatures } from './session-features';

/** Keeps the signed-in user announced at the socket server, however often the connection is lost. */
@Service()
export class LiveConnection {
  private readonly check = inject(SessionCheck);
  private readonly features = inject(SessionFeatures);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);
  private readonly socketEvents = inject(AppSocketEvents);

  private statusChanges = 0;

  follow(): void {
    this.check.follow();
    // A stored token that could not be asked for opens none: the next user would speak through it.
    if (this.shared.userData() && !this.socket.status) this.socket.connectSocket();
    this.socket.socketStatusUpdated.subscribe(() => {
      const change = ++this.statusChanges;
      if (this.socket.status) void this.rejoin(change);
    });
  }

  private async rejoin(change: number): Promise<void> {
    // The server sends nothing before the user is announced, so no event finds its listener missing.
    const features = await this.features.start();
    if (!this.shared.userData() || change !== this.statusChanges) return;
    features.forEach((feature) => feature.socketConnected?.());
    this.socketEvents.joinAppSocket();
    this.socket.socketInit = false;
  }
}
