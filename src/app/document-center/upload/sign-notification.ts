/*
 * Builds the socket event that tells the server about a request and emits it. The caller supplies
 * the request, whom to notify and the optional details; the environment, the API version and the
 * sender's tenant are added here.
 */
import { Service, inject } from '@angular/core';
import { environment } from '../../../environments/environment';
import { localConfig } from '../../core/config/local-config';
import { SocketEvents } from '../../core/constants/socket-events';
import { isPresent } from '../../core/helpers/blank';
import { SocketService } from '../../core/socket/socket-service';
import { SharedService } from '../../core/state/shared-service';
import type { SignNotificationPayload } from './sign-notification.events';

/**
 * Null is accepted besides undefined, so a caller can hand over a list that may be missing.
 */
type NotifyList = SignNotificationPayload['notifyOnSubmitSignatureUsers'] | null;

export interface SignNews extends Pick<
  SignNotificationPayload,
  | 'user'
  | 'signed'
  | 'workflow'
  | 'documentId'
  | 'signatureStatus'
  | 'previousSignatureStatus'
  | 'signedOn'
> {
  request: SignNotificationPayload['notificationMessageData'];
  /** Sent in the form in which they are given; the roles only when there are no users. */
  notify: { users?: NotifyList; roles?: NotifyList };
}

/** Announces a request, so that the worklists of its people follow at once. */
@Service()
export class SignNotification {
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);

  send({ request, notify: { users, roles }, ...fields }: SignNews): void {
    const sender = this.shared.userData();
    // Users win over roles, and when neither is present the spread of false adds no key. Without
    // user data the tenant fields are undefined, but the event is still emitted.
    this.socket.emitEvent(SocketEvents.obtainSignPollingToServer, {
      ...(isPresent(users)
        ? { notifyOnSubmitSignatureUsers: users }
        : isPresent(roles) && { notifyOnSubmitSignatureRoles: roles }),
      environment: environment.alias,
      serverBaseUrl: environment.apiServer,
      apiVersion: localConfig.apiVersion,
      notificationMessageData: request,
      tenantId: sender?.tenantId,
      tenantName: sender?.tenantName,
      ...fields,
    });
  }
}
