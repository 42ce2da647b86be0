import { Service, inject } from '@angular/core';
import { InboxService } from '../../core/inbox/inbox-service';
import { AppSocketEvents } from '../../core/socket/app-socket-events';
import { SocketService } from '../../core/socket/socket-service';
import { SharedService } from '../../core/state/shared-service';

/** Keeps the signed-in user announced at the socket server, however often the connection is lost. */
@Service()
export class LiveConnection {
  private readonly inbox = inject(InboxService);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);
  private readonly socketEvents = inject(AppSocketEvents);

  follow(): void {
    if (!this.socket.status) this.socket.connectSocket();
    this.socket.socketStatusUpdated.subscribe(() => {
      if (this.socket.status) this.rejoin();
      else this.shared.loaderMessage.set('');
    });
  }

  private rejoin(): void {
    const user = this.shared.userData();
    if (!user) return;
    // A sign-in that just happened has sent what was waiting by itself.
    if (!this.socket.socketInit && !user.appLessSession) {
      this.inbox.updateDeliveryMessages();
      this.inbox.resendAllFailedMessages();
    }
    this.socketEvents.joinAppSocket();
    this.socket.socketInit = false;
  }
}
