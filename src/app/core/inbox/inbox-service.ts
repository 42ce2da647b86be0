import { Service, inject } from '@angular/core';
import { StartEndpoints } from '../constants/start-endpoints';
import { StartConstants } from '../constants/start-constants';
import { SocketEvents } from '../constants/socket-events';
import { isBlank } from '../helpers/blank';
import { HttpService } from '../http/http-service';
import { logError } from '../http/log-error';
import { SocketService } from '../socket/socket-service';
import { FormCounts } from '../state/shared-events';
import { SharedService } from '../state/shared-service';

interface CountsReply {
  messages?: number | string;
  forms?: Partial<Record<keyof FormCounts, number | string>>;
}

const { countTypes } = StartConstants;

/** The numbers of unread messages and of forms, which every page may show. */
@Service()
export class InboxService {
  private readonly http = inject(HttpService);
  private readonly socket = inject(SocketService);
  private readonly shared = inject(SharedService);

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
      .doGet<CountsReply | null>({
        endpoint: StartEndpoints.messageFormCount,
        extraParams: { type },
        loader: false,
        // Most follow what others do, on any page, where a failure would come out of nowhere. The home
        // page, which asks for all, says itself that it has failed.
        skipErrorHandling: isPolling || type !== countTypes.forms,
      })
      .subscribe({
        next: (counts) => {
          this.countsFailed.set(isBlank(counts));
          if (isBlank(counts)) return;
          const { messages, forms } = counts;
          if (messages !== undefined && isNewest('messages')) {
            this.shared.messageCount.set(Number(messages));
          }
          if (forms && isNewest('forms')) this.keepFormCounts(forms);
          this.shared.messageFormCountUpdated.next({ countType: type, isPolling });
        },
        error: (error: unknown) => {
          this.countsFailed.set(true);
          logError(error);
        },
      });
  }

  enableFormPolling(): void {
    this.socket
      .subscribeEvent(SocketEvents.formPolling, this)
      .subscribe(() => this.getMessageFormCounts(countTypes.forms, true));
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
}
