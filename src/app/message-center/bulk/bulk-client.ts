/*
 * Loads the possible recipients of a bulk message and posts the finished one. Both fetches turn
 * the server's rows into `Recipient` objects, so that the list handles tags, roles and users
 * alike. For sending, the kind of the message decides on the request body and the endpoint, and
 * the markup service combines the body with the uploaded files' tags.
 */
import { Service, inject } from '@angular/core';
import { Observable, forkJoin, map } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { PlatformInfo } from '../../core/device/platform-info';
import { HttpService } from '../../core/http/http-service';
import { toldIfUnanswered } from '../../core/interceptors/app-http-interceptor';
import { accessSecurityFields } from '../../core/people/access-security';
import { SharedService } from '../../core/state/shared-service';
import { AttachmentMarkupService } from '../attachments/attachment-markup-service';
import { BulkMessage, broadcastRequest, maskedRequest } from './bulk-message';
import { BroadcastRecipientRow, BulkSendReply, MaskedRecipientUser } from './bulk.records';
import { Recipient, fromTagOrRole, fromUser } from './recipients';

/** The requests of broadcast and masked messages. */
@Service()
export class BulkClient {
  private readonly builder = inject(AttachmentMarkupService);
  private readonly http = inject(HttpService);
  private readonly platform = inject(PlatformInfo);
  private readonly shared = inject(SharedService);

  /** The tags, then the roles. */
  fetchTags(): Observable<Recipient[]> {
    const lists = [ApiEndpoints.getActiveTags, ApiEndpoints.getActiveUserRoles].map((endpoint) =>
      this.http.doGet<BroadcastRecipientRow[] | null>({ endpoint }),
    );
    // `forkJoin` emits once, when both requests have completed, and in the order of the endpoints,
    // whichever answers first. If one of them fails, the whole fetch fails, so a list with only
    // tags or only roles is not taken for complete. A null answer counts as an empty list.
    return forkJoin(lists).pipe(
      map((both) => both.flatMap((rows) => rows ?? []).map(fromTagOrRole)),
    );
  }

  fetchMaskedRecipients(siteIds: readonly number[]): Observable<Recipient[]> {
    const user = this.shared.userData();
    // Without user data the roles are undefined and the request still goes out. Sites travel as
    // one string: 3 and 7 become `3,7`.
    const request = this.http.doGet<MaskedRecipientUser[] | null>({
      endpoint: ApiEndpoints.getMaskedRecipients,
      extraParams: {
        status: AppConstants.notRejected,
        siteIds: siteIds.join(','),
        recipientRoles: user?.config?.[ConfigKeys.maskedDiscussionRecipientRoles],
        ...accessSecurityFields(user),
      },
    });
    return request.pipe(map((rows) => (rows ?? []).map(fromUser)));
  }

  sendBulkMessage(bulk: BulkMessage, attachmentStr: string): Observable<BulkSendReply | null> {
    const { language } = navigator;
    const isBroadcast = bulk.kind === 'broadcast';
    const sender = {
      platform: this.platform.platformValue,
      tenantId: this.shared.userData()?.tenantId,
      language,
    };
    // A broadcast needs only the language of the sender's details; a masked message carries the
    // platform as well, and the tenant if it has files.
    const request = isBroadcast ? broadcastRequest(bulk, language) : maskedRequest(bulk, sender);
    return this.http.doPost({
      endpoint: isBroadcast ? ApiEndpoints.broadcastMessage : ApiEndpoints.maskedMessage,
      payload: this.builder.sendMessageWithAttachment(attachmentStr, request, bulk.kind),
      contentType: 'json',
      // The server would write to everybody once more.
      context: toldIfUnanswered('ERROR_MESSAGES.BULK_MAY_BE_SENT'),
    });
  }
}
