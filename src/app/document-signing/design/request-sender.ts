import { Injectable, inject } from '@angular/core';
import { firstValueFrom, map } from 'rxjs';
import { environment } from '../../../environments/environment';
import { localConfig } from '../../core/config/local-config';
import { ActivityNames } from '../../core/constants/activity-names';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { ServerPaths } from '../../core/constants/server-paths';
import { SocketEvents } from '../../core/constants/socket-events';
import { GraphqlService } from '../../core/graphql/graphql-service';
import { HttpService } from '../../core/http/http-service';
import { untold } from '../../core/interceptors/app-http-interceptor';
import { SocketService } from '../../core/socket/socket-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { Failures } from '../../core/ui/failures';
import { TextService } from '../../core/ui/text-service';
import {
  SignNotification,
  type DesignViewState,
  type SignatureRequest,
} from '../../document-center';
import { DocumentActivities } from '../page/document-activities';
import { showFailure } from '../page/refusal-text';
import { SingleSending } from '../page/single-sending';
import { StoredRequest } from '../page/stored-request';
import { notifiedOfSend } from '../signing/who-is-notified';
import type { ReminderSettings, SignaturePaletteInput } from '../wire.records';
import type { Design } from './signers';

type Folder = DesignViewState['folder'];
type SentRequest = SignatureRequest & { crossTenant?: number | string };

/** Sends the placed fields, announces the new request and has its recipient reminded. */
@Injectable()
export class RequestSender {
  private readonly activities = inject(DocumentActivities);
  private readonly failures = inject(Failures);
  private readonly graphql = inject(GraphqlService);
  private readonly http = inject(HttpService);
  private readonly notification = inject(SignNotification);
  private readonly sending = inject(SingleSending);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);
  private readonly stored = inject(StoredRequest);
  private readonly tenant = inject(TenantSettings);
  private readonly texts = inject(TextService);

  /** The id of the sent request, or nothing when the server did not take the fields. */
  async send(
    folder: Folder,
    design: Design,
    fields: SignaturePaletteInput[],
  ): Promise<number | undefined> {
    const reply = await this.complete(folder, fields);
    const actualFileName = folder.selectedFileDetails.documentDisplayText;
    // A failed attempt is tracked too, under the same activity name but with the error
    // description.
    const description = reply ? ActivityNames.sendDocumentDes : ActivityNames.documentSendErrorDes;
    // A design holds a recipient only if its type asks for one, hence the empty strings.
    const data = {
      actualFileName,
      recipient: design.recipient?.userName ?? '',
      recipientId: design.recipient?.userId ?? '',
      obtainSignature: design.type.obtainSignature,
    };
    if (reply) this.announce(reply, design, folder.vorabelInteractionChannnel);
    this.activities.track(ActivityNames.sendDocument, description, data, actualFileName);
    return reply?.id;
  }

  private async complete(
    { document, selectedFileDetails }: Folder,
    fields: SignaturePaletteInput[],
  ): Promise<SentRequest | undefined> {
    // The mutation may answer with null instead of a request, which send() treats like a failure,
    // though no message is shown for it here.
    const call = this.graphql.completeDocumentSignatureRequest<SentRequest | null>(
      Number(document.id),
      fields,
      selectedFileDetails.isFileFromGallery,
      untold,
    );
    const reply = call.pipe(map(({ data }) => data.completeDocumentSignatureRequest));
    try {
      // The await is needed inside the try: without it a rejection would pass the catch and reach
      // the caller of send(). findSent() goes along as a way to look the request up again by the
      // document's id.
      return await this.sending.send(fields, reply, () => this.findSent(document));
    } catch (error) {
      showFailure(this.failures, error);
      return undefined;
    }
  }

  /** Only a request that the server has taken has fields. */
  private async findSent({ id }: SignatureRequest): Promise<SentRequest | undefined> {
    const request = await firstValueFrom(this.stored.fetch(id));
    // An absent or empty list of fields means that the request was not taken, and a cancelled
    // request does not count as sent either.
    return request?.document.signaturePalette?.length && !request.cancelledOn ? request : undefined;
  }

  private announce(reply: SentRequest, design: Design, channel: string): void {
    const isLink = channel === AppConstants.magicLink;
    const { notifyOnSubmitSignatureUsers: users, notifyOnSubmitSignatureRoles: roles } = reply;
    const notified = notifiedOfSend(design, isLink);
    this.notification.send({ request: reply, notify: { users, roles }, ...notified });
    // Both must hold: the request goes out as a magic link, and the tenant has the appless model
    // switched on.
    const isAppless = isLink && this.tenant.isEnableConfig(ConfigKeys.enableApplessModel);
    const otherData = this.reminderSettings(reply, isAppless);
    const recipient = reply.signatureByUsers;
    // A type that still waits for the sender's approval gets no socket event, but the HTTP call
    // below is made in either case, with the same settings.
    if (!reply.type?.allowPendingApproveSignature) {
      this.socket.emitEvent(SocketEvents.reminderForDocument, recipient, otherData);
    }
    this.reminderForDocument({ recipient, otherData });
  }

  private reminderForDocument(payload: { recipient: object; otherData: ReminderSettings }): void {
    const endpoint = ApiEndpoints.initiateDocumentReminder;
    // Nothing waits for this call, so send() can return the id before the reminder has been
    // answered.
    this.http
      .doPost({ endpoint, payload, contentType: 'json', loader: false, skipErrorHandling: true })
      // The request is on its way, whatever becomes of its reminders.
      .subscribe({ error: () => undefined });
  }

  /**
   * Gathers tenant settings, the sender's data and server addresses for both reminder channels.
   * docTenantId is the request's crossTenant if that converts to a number other than 0, so '12' is
   * taken as it stands, while 0, '' or undefined gives way to the user's own tenant. When
   * isAppless is false, the spread at the end adds no keys.
   */
  private reminderSettings(reply: SentRequest, isAppless: boolean): ReminderSettings {
    const user = this.shared.userData();
    const setting = (key: string) => this.tenant.getConfigValue(key);
    // A time that is not set is parsed from '' and becomes NaN, which JSON writes as null.
    return {
      patientReminderTime: parseInt(setting(ConfigKeys.patientReminderTime) ?? '', 10),
      patientReminderTypes: setting(ConfigKeys.patientReminderTypes),
      messageReplyTimeout: parseInt(setting(ConfigKeys.messageReplyTimeout) ?? '', 10),
      docId: reply.id,
      senderName: user?.displayName,
      senderId: user?.userId,
      tenantId: user?.tenantId,
      tenantName: user?.tenantName,
      serverBaseUrl: environment.apiServer,
      apiVersion: localConfig.apiVersion,
      message: this.texts.translate('MESSAGES.UNREAD_SIGNATURE_REQUEST', {
        displayName: this.activities.displayName,
      }),
      cmisServerBaseUrl: environment.cmisApiBaseUrl
        .replace(ServerPaths.cmisAPI, '')
        .replace(ServerPaths.https, ''),
      documentId: reply.id,
      organizationId: user?.['tenantCmisId'],
      signDocReminderType: setting(ConfigKeys.patientReminderCheckingType),
      environment: environment.alias,
      docTenantId: Number(reply.crossTenant) ? reply.crossTenant : user?.tenantId,
      ...(isAppless && {
        docSendMode: AppConstants.appless,
        applessDevices: AppConstants.applessDevices,
      }),
    };
  }
}
