/*
 * Sends the requests behind the inbox's actions and gives each caller a promise of the reply. Most
 * methods go through post or directly to replyTo, which turns the status into a number, so callers
 * can simply test whether it is truthy. The staff count has no status and takes its answer
 * straight from the failure handling. Callers have two outcomes to tell apart: no reply at all,
 * and a reply whose status says no.
 */
import { Service, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { HttpRequestOptions } from '../../core/http/http-request-options';
import { HttpService } from '../../core/http/http-service';
import { Failures } from '../../core/ui/failures';
import { InboxArchiveRequest } from './archive-requests';

/**
 * The status is optional on the wire; once through replyTo it is a number, or NaN if the server
 * sent none.
 */
export interface StatusReply {
  status?: number;
  error?: string;
}

export interface ReadReply extends StatusReply {
  counts?: { messages?: number | string };
  /** Joined by commas. */
  chatroomIds?: string;
}

/**
 * Reports success by a flag of its own, so it doesn't extend the status reply.
 */
export interface StaffCountReply {
  success?: boolean;
  data?: { accessibleUserCount?: number | string };
}

/** The requests of the inbox's actions. No answer means a failure that the user has been told of. */
@Service()
export class ThreadApi {
  private readonly failures = inject(Failures);
  private readonly http = inject(HttpService);

  archive(chatroomId: number, forAllUsers: boolean): Promise<StatusReply | undefined> {
    // Type 2 archives the chat for all its users, type 1 for the current user.
    const payload = { chatroomId: Number(chatroomId), type: forAllUsers ? 2 : 1 };
    return this.replyTo(
      this.http.doPut<StatusReply>({ endpoint: ApiEndpoints.deleteChatroomMessage, payload }),
    );
  }

  archiveMasked(payload: object): Promise<StatusReply | undefined> {
    return this.post({ endpoint: ApiEndpoints.archiveMaskedMessage, payload });
  }

  /**
   * Takes a ready-made request and passes it on unchanged, as the masked calls do.
   */
  archiveAll(payload: InboxArchiveRequest): Promise<StatusReply | undefined> {
    return this.post({ endpoint: ApiEndpoints.archiveInboxItems, payload });
  }

  getStaffUsersCount(chatRoomId: number): Promise<StaffCountReply | undefined> {
    return this.failures.answerOf(
      this.http.doGet<StaffCountReply>({
        endpoint: ApiEndpoints.getChatRoomStaffCount,
        extraParams: { chatRoomId },
      }),
    );
  }

  /**
   * Goes out as a form, unlike the restoring of a masked thread.
   */
  restore(chatroomId: number): Promise<StatusReply | undefined> {
    return this.post({
      endpoint: ApiEndpoints.restoreChatroomMessage,
      payload: { chatroomId },
      contentType: 'form',
      parseToString: true,
    });
  }

  restoreMasked(payload: object): Promise<StatusReply | undefined> {
    return this.post({ endpoint: ApiEndpoints.restoreMaskedMessage, payload });
  }

  /**
   * One endpoint serves both directions; the action type in the payload tells them apart.
   */
  pin(actionType: 'pin' | 'unpin', chatRoomIds: number[]): Promise<StatusReply | undefined> {
    const payload = { actionType, chatRoomIds };
    return this.post({ endpoint: ApiEndpoints.updatePinStatus, payload });
  }

  /** The server wants JSON under the content type of a form. */
  markAsRead(chatroomIds: number[]): Promise<ReadReply | undefined> {
    return this.post({
      endpoint: ApiEndpoints.updateReadStatusMessage,
      payload: { chatroomIds },
      contentType: 'form',
    });
  }

  private post<Reply extends StatusReply>(request: HttpRequestOptions): Promise<Reply | undefined> {
    return this.replyTo(this.http.doPost<Reply>(request));
  }

  private async replyTo<Reply extends StatusReply>(
    request: Observable<Reply>,
  ): Promise<Reply | undefined> {
    // A missing reply is passed on as undefined, not as an object with an empty status. Otherwise
    // a copy is returned: "1" and true both become 1, while a missing status becomes NaN, which is
    // falsy and so counts as a refusal.
    const reply = await this.failures.answerOf(request);
    // Some servers write "1" or true for 1.
    return reply && { ...reply, status: Number(reply.status) };
  }
}
