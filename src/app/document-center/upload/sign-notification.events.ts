import type { SocketEvents } from '../../core/constants/socket-events';
import type { Id } from '../../core/helpers/ids';

/** Tells the socket server that a request was sent, signed or filed. */
export interface SignNotificationPayload {
  /** The request, as the server has just answered with it. */
  notificationMessageData: { id: Id };
  /** Lists of ids, or a text of them joined by commas. */
  notifyOnSubmitSignatureUsers?: readonly Id[] | string;
  notifyOnSubmitSignatureRoles?: readonly Id[] | string;
  environment: string;
  serverBaseUrl: string;
  apiVersion: string;
  tenantId?: Id;
  tenantName?: string;
  /** Who is to be told besides. */
  user?: Id | readonly Id[];
  signed?: boolean;
  /** Set when the recipient gets a link. */
  workflow?: string;
  documentId?: Id;
  signatureStatus?: string;
  previousSignatureStatus?: string;
  signedOn?: number | null;
}

declare module '../../core/socket/socket-protocol' {
  interface ClientEvents {
    [SocketEvents.obtainSignPollingToServer]: { args: [SignNotificationPayload] };
  }
}
