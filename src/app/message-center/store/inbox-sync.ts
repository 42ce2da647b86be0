import { Service, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Subscription } from 'rxjs';
import { SessionFeature } from '../../core/areas/session-feature';
import { AppConstants } from '../../core/constants/app-constants';
import { RoutePaths } from '../../core/constants/route-paths';
import { logError } from '../../core/http/log-error';
import { untold } from '../../core/interceptors/app-http-interceptor';
import { SocketService } from '../../core/socket/socket-service';
import { SessionIdleTime } from '../../core/state/session-idle-time';
import { SharedService } from '../../core/state/shared-service';
import { InboxClient } from './inbox-client';
import { InboxEvents } from './inbox-events';
import { ThreadStore } from './thread-store';

/** Fills the thread store when a session begins, and again after each gap in the connection. */
@Service()
export class InboxSync implements SessionFeature {
  private readonly client = inject(InboxClient);
  private readonly events = inject(InboxEvents);
  private readonly idle = inject(SessionIdleTime);
  private readonly router = inject(Router);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);
  private readonly store = inject(ThreadStore);

  private refresh?: Subscription;

  /** A sign-in does not wait for the socket, and the first confirmation need not fetch again. */
  sessionStarted(): void {
    if (this.socket.socketInit) void this.idle.use(() => this.updateDeliveryMessages());
  }

  socketConnected(): void {
    this.events.enableMessageSocket();
    this.events.enablePDGParticipantUpdateSocket();
    if (!this.socket.socketInit) this.updateDeliveryMessages();
  }

  /** Fetches the first page, and tells senders what has arrived. A link opens no inbox. */
  updateDeliveryMessages(): void {
    if (this.shared.userData()?.appLessSession) return;
    this.refresh?.unsubscribe();
    this.refresh = this.client.fetchAllMessages({}, untold).subscribe((page) => {
      if (page.failed) return;
      this.store.setMessageList(page.message);
      this.store.setUnreadTotal(page.totalUnreadMessagesCount);
      this.client.updateDeliveryOrReadStatus([], false).subscribe({ error: logError });
      const { url } = this.router;
      if (!url.includes(RoutePaths.archivedMessage)) {
        this.shared.messageListUpdated.next(AppConstants.update);
      }
      if (url.includes(RoutePaths.home)) this.store.recount();
    });
  }
}
