import { Service, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Observable, Subject } from 'rxjs';
import { ApiEndpoints } from '../constants/api-endpoints';
import { StartConstants } from '../constants/start-constants';
import { RoutePaths } from '../constants/route-paths';
import { SocketEvents } from '../constants/socket-events';
import { storageKeys } from '../constants/storage-keys';
import { PlatformInfo } from '../device/platform-info';
import { toNumberArray } from '../helpers/lists';
import { ErrorReporter } from '../http/error-reporter';
import { HttpService } from '../http/http-service';
import { LocalPush } from '../push/local-push';
import type { MessagePollingArgs } from '../socket/socket-protocol';
import { SocketService } from '../socket/socket-service';
import { FormCounts, InboxRow } from '../state/shared-events';
import { SharedService } from '../state/shared-service';
import { ThreadTypeFilter } from './thread-type-filter';

interface CountsReply {
  messages?: number | string;
  forms?: Partial<Record<keyof FormCounts, number | string>>;
}

interface InboxReply {
  data?: { messages?: InboxRow[]; totalUnreadMessagesCount?: number };
}

const { countTypes } = StartConstants;

/**
 * Counts, delivery states and live events of the inbox, as far as every page needs them. The message
 * center, which knows the threads, builds on this.
 */
@Service()
export class InboxService {
  private readonly http = inject(HttpService);
  private readonly socket = inject(SocketService);
  private readonly shared = inject(SharedService);
  private readonly errors = inject(ErrorReporter);
  private readonly localPush = inject(LocalPush);
  private readonly platform = inject(PlatformInfo);
  private readonly router = inject(Router);
  private readonly threadTypes = inject(ThreadTypeFilter);

  /** True when a resend has finished, false when there was nothing to send. */
  readonly FailedMessageResendCompleted = new Subject<boolean>();

  private readonly countsFailed = this.shared.ofSession(false);
  /** The numbers of messages and forms are not the latest: the last request came to nothing. */
  readonly haveCountsFailed = this.countsFailed.asReadonly();

  /** How many requests for counts there were, and which of them each count shown is from. */
  private countRequests = 0;
  private readonly counted = { messages: 0, forms: 0 };

  getMessageFormCounts(type: string = countTypes.all, isPolling = false): void {
    const request = ++this.countRequests;
    // Each message asks anew, and the answers may overtake each other.
    const isNewest = (kind: 'messages' | 'forms') => {
      if (request < this.counted[kind]) return false;
      this.counted[kind] = request;
      return true;
    };
    this.http
      .doGet<CountsReply>({
        endpoint: ApiEndpoints.messageFormCount,
        extraParams: { type },
        loader: false,
      })
      .subscribe({
        next: ({ messages, forms }) => {
          this.countsFailed.set(false);
          if (messages !== undefined && isNewest('messages')) {
            this.shared.messageCount.set(Number(messages));
          }
          if (forms && isNewest('forms')) this.keepFormCounts(forms);
          this.shared.messageFormCountUpdated.next({ countType: type, isPolling });
        },
        error: (error: unknown) => {
          this.countsFailed.set(true);
          this.errors.errorHandler(error);
        },
      });
  }

  /** Brings the inbox up to date after the connection was away, and tells senders what has arrived. */
  updateDeliveryMessages(): void {
    this.fetchInbox().subscribe({
      next: ({ data }) => {
        if (!data) return; // Refused, and by now the user may be signed out.
        this.shared.messageList.set(data.messages ?? []);
        this.shared.messageUnreadCount.set(Math.max(data.totalUnreadMessagesCount ?? 0, 0));
        this.reportDelivery();
        const { url } = this.router;
        if (!url.includes(RoutePaths.archivedMessage)) {
          this.shared.messageListUpdated.next(StartConstants.update);
        }
        if (url.includes(RoutePaths.home)) this.getMessageFormCounts(countTypes.messages);
        this.enableMessageSocket();
      },
      error: (error: unknown) => this.errors.errorHandler(error),
    });
  }

  /** Nothing writes messages yet that could have failed. */
  resendAllFailedMessages(): void {
    this.shared.loaderMessage.set('');
    this.FailedMessageResendCompleted.next(false);
  }

  enableMessageSocket(): void {
    this.socket.subscribeEvent(SocketEvents.messagePolling, this).subscribe(([event]) => {
      const args = event?.args;
      if (args?.pdgUpdate || !this.threadTypes.updateInboxOnThreadTypeFilter(args)) return;
      if (args?.chatroomId) this.shared.hideMessageCount.set(false);
      this.notify(args);
      this.acknowledge(args);
      this.getMessageFormCounts(countTypes.messages, true);
    });
    this.socket
      .subscribeEvent(SocketEvents.updateChatMessageDeleteStatus, this)
      .subscribe((args) => this.shared.messageDeleteRestore.next(args));
  }

  enableFormPolling(): void {
    this.socket
      .subscribeEvent(SocketEvents.formPolling, this)
      .subscribe(() => this.getMessageFormCounts(countTypes.forms, true));
  }

  enablePDGParticipantUpdateSocket(): void {
    this.socket.subscribeEvent(SocketEvents.pdgParticipantUpdate, this).subscribe(() => {
      const { url } = this.router;
      if (url.includes('/message-center/messages') && !url.includes('/chat/')) {
        const source = SocketEvents.pdgParticipantUpdate;
        this.shared.messageListUpdated.next({ refresh: true, source });
      } else {
        this.getMessageFormCounts(countTypes.messages, true);
      }
    });
  }

  private keepFormCounts(forms: NonNullable<CountsReply['forms']>): void {
    const count = (kind: keyof FormCounts) => Number(forms[kind] ?? 0);
    this.shared.formIndividualCounts.set({
      pending: count('pending'),
      completed: count('completed'),
      archived: count('archived'),
      draft: count('draft'),
    });
  }

  private fetchInbox(): Observable<InboxReply> {
    const start = new Date();
    start.setDate(start.getDate() - StartConstants.monthRange.lastMonth);
    start.setHours(0, 0, 0, 0);
    const end = new Date();
    end.setHours(23, 59, 0, 0);
    return this.http.doPost<InboxReply>({
      endpoint: ApiEndpoints.fetchMessages,
      version: StartConstants.apiVersions.apiV5,
      loader: false,
      payload: {
        archived: false,
        page: 1,
        filter: {
          tagIds: [],
          flagId: 0,
          priority: 0,
          mention: false,
          unread: false,
          dateRange: { start: start.toISOString(), end: end.toISOString() },
          searchKeyword: '',
          siteIds: toNumberArray(localStorage.getItem(storageKeys.selectedSites)),
          chatThreadTypes: [],
        },
      },
    });
  }

  private reportDelivery(): void {
    this.http
      .doPost({
        endpoint: ApiEndpoints.updateDeliveryMessage,
        loader: false,
        payload: {
          user_id: this.shared.userData()?.userId,
          chatroom_id: [],
          delivery_time: Math.floor(Date.now() / 1000),
          action: 'all',
        },
      })
      .subscribe({ error: (error: unknown) => this.errors.errorHandler(error) });
  }

  /** Phones get no push for what the open app hears first, so the app puts it into the tray itself. */
  private notify(message: MessagePollingArgs | undefined): void {
    const { chatroomId, messageId, localpushData: push } = message ?? {};
    if (!this.platform.isNative || !chatroomId || !messageId || !push?.pushDeepLink) return;
    // The user's choice of today, perhaps made on another device.
    this.shared.userData.update(
      (user) => user && { ...user, notificationSoundName: push.soundname },
    );
    const userData = JSON.stringify({ pushDeepLink: push.pushDeepLink });
    this.localPush.pushLocalNotification({
      id: messageId,
      data: { ...push, 'user-data': userData },
    });
  }

  private acknowledge(message: MessagePollingArgs | undefined): void {
    const user = this.shared.userData();
    this.socket.emitEvent(SocketEvents.messagePollingAck, {
      userid: user?.userId,
      displayName: user?.displayName,
      chatroomId: message?.chatroomId ?? 0,
      messageId: message?.messageId ?? 0,
      type: message?.type ?? '',
      uniqueDeviceId: this.platform.isNative
        ? (localStorage.getItem(storageKeys.deviceID) ?? '')
        : '',
    });
  }
}
