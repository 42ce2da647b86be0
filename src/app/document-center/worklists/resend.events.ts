/*
 * Describes the message about a resent request and adds its event to the socket's typed client
 * events.
 */
import type { SocketEvents } from '../../core/constants/socket-events';
import type { Id } from '../../core/helpers/ids';

/** Tells the socket server that a request was sent once more. */
export interface ResendSystemMessage {
  notifyOnSubmitSignatureUsers?: string[];
  notifyOnSubmitSignatureRoles?: string[];
  environment: string;
  serverBaseUrl: string;
  apiVersion: string;
  documentId: Id;
  createdOn: number;
  ownerId: number;
  notifyUsers: { userId: Id; displayName: string }[];
  workflow: string;
}

/**
 * Merges into the ClientEvents interface, so the event takes exactly one argument, a
 * ResendSystemMessage.
 */
declare module '../../core/socket/socket-protocol' {
  interface ClientEvents {
    [SocketEvents.obtainSignResendPollingToServer]: { args: [ResendSystemMessage] };
  }
}
