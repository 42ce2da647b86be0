import type { HttpContext } from '@angular/common/http';
import { Service, inject } from '@angular/core';
import { Observable, catchError, map, of } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { storageKeys } from '../../core/constants/storage-keys';
import type { Id } from '../../core/helpers/ids';
import { toNumberArray } from '../../core/helpers/lists';
import { HttpService } from '../../core/http/http-service';
import { untold } from '../../core/interceptors/app-http-interceptor';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { getLocalItem, isVirtualSession } from '../../core/storage/web-storage';
import { TextService } from '../../core/ui/text-service';
import { inboxRequest } from './inbox-request';
import { InboxListQuery, InboxPage, InboxThread, RawThread } from './inbox.records';
import { Viewer, addAdditionalKeyValues } from './thread-display';

interface ListReply {
  success?: boolean;
  data?: { messages?: InboxThread[]; totalUnreadMessagesCount?: Id };
}

export interface SingleThread {
  message: InboxThread;
  baseId?: Id;
  chatThreadType?: string;
}

/** The server's threads and their delivery state. It keeps nothing. */
@Service()
export class InboxClient {
  private readonly http = inject(HttpService);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);

  /** Never fails: a page that did not come is marked as failed. */
  fetchAllMessages(query: InboxListQuery = {}, context?: HttpContext): Observable<InboxPage> {
    return this.post<ListReply | null>(inboxRequest(query, this.selectedSites), context).pipe(
      catchError(() => of(null)),
      map((reply) => ({
        message: (reply?.data?.messages ?? []).map(withNumbers),
        totalUnreadMessagesCount: Number(reply?.data?.totalUnreadMessagesCount) || 0,
        failed: !reply?.data || reply.success === false,
      })),
    );
  }

  /** After news of it. Nothing when the server knows no such thread of this user. */
  fetchThread(chatroomId: Id): Observable<SingleThread | undefined> {
    const query = { filter: { chatroomId: Number(chatroomId) } };
    return this.post<{ success?: boolean; data?: Partial<SingleThread> } | null>(
      query,
      untold,
    ).pipe(
      map((reply) => {
        const thread = reply?.success ? reply.data?.message : undefined;
        return thread?.chatroomId ? { ...reply?.data, message: withNumbers(thread) } : undefined;
      }),
    );
  }

  /**
   * The reply threads of a masked message, newest first and ready to be shown. Whoever opens them
   * hears of a failure from the caller.
   */
  fetchReplyMessagesofMasked(
    chatroomId: Id,
    archived = false,
  ): Observable<{ message: InboxThread[] }> {
    return this.http
      .doGet<{ message?: RawThread[] } | null>({
        endpoint: ApiEndpoints.getMaskedReplyMessages,
        extraParams: { chatroomId, archived },
        loader: false,
        context: untold,
      })
      .pipe(
        map((reply) => ({
          message: addAdditionalKeyValues(reply?.message, this.viewer()).map(withNumbers),
        })),
      );
  }

  /**
   * Nobody has asked for it, so nobody hears if it fails.
   * @param chatroomId an empty list stands for all rooms
   */
  updateDeliveryOrReadStatus(chatroomId: Id | readonly Id[], read = true): Observable<unknown> {
    const now = Math.floor(Date.now() / 1000);
    return this.http.doPost({
      endpoint: ApiEndpoints.updateDeliveryMessage,
      loader: false,
      context: untold,
      payload: {
        user_id: this.shared.userData()?.userId,
        chatroom_id: chatroomId,
        delivery_time: now,
        ...(read ? { read_time: now } : { action: 'all' }),
      },
    });
  }

  /** Nothing when the answer does not say who is in the room. */
  fetchParticipantIds(chatroomId: number): Observable<string[] | undefined> {
    return this.http
      .doGet<{ data?: { allParticipants?: { userId: Id }[] } } | null>({
        endpoint: ApiEndpoints.getRoomUsers,
        extraParams: {
          targetId: chatroomId,
          status: AppConstants.notRejected,
          includeArchivedUsers: false,
        },
        loader: false,
        context: untold,
      })
      .pipe(map((reply) => reply?.data?.allParticipants?.map(({ userId }) => String(userId))));
  }

  /** The sites that the user's lists show unless others are chosen. */
  private get selectedSites(): number[] {
    return isVirtualSession() ? [] : toNumberArray(getLocalItem(storageKeys.selectedSites));
  }

  private post<Reply>(payload: object, context?: HttpContext): Observable<Reply> {
    return this.http.doPost<Reply>({
      endpoint: ApiEndpoints.fetchMessages,
      version: AppConstants.apiVersions.apiV5,
      loader: false,
      payload,
      context,
    });
  }

  private viewer(): Viewer {
    return {
      userId: Number(this.shared.userData()?.userId),
      isPatient: this.settings.loggedUserIsPatient(),
      patientLabel: this.shared.patientLabel(),
      caregiverLabel: this.shared.caregiverLabel(),
      forwardedLabel: this.texts.translate('LABELS.FORWARDED_TO'),
    };
  }
}

const numberFields = [
  'chatroomId',
  'id',
  'baseId',
  'messageType',
  'messageStatus',
  'messageOrder',
  'sent',
  'deliveryTime',
  'unreadCount',
  'maskedUnreadCount',
  'maskedSubCount',
  'chatroomFlag',
  'messageFlag',
  'messagePriorityRead',
  'messageMentionUnread',
  'messageMentionRead',
] as const satisfies (keyof InboxThread)[];

/** The server writes any of its numbers as text now and then. */
function withNumbers(row: InboxThread): InboxThread {
  const asText = numberFields.filter((field) => typeof row[field] === 'string');
  return { ...row, ...Object.fromEntries(asText.map((field) => [field, Number(row[field])])) };
}
