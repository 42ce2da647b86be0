/*
 * Types the socket event that announces a sent form and adds it to the shared client protocol by
 * declaration merging.
 */
import type { SocketEvents } from '../../core/constants/socket-events';
import type { Id } from '../../core/helpers/ids';

/** Somebody who is to hear of a form that was sent. */
export interface NotifiedRecipient {
  userid: Id;
  senderId?: Id;
  organizationMasterId?: Id;
  formSendMode?: string;
  applessMode?: Id;
  sentId?: Id;
}

export interface NotifyingSender {
  username?: string;
  displayname?: string;
  userid?: Id;
  roleId?: Id;
  mobile?: unknown;
  countryCode?: unknown;
}

declare module '../../core/socket/socket-protocol' {
  interface ClientEvents {
    [SocketEvents.sendFormsToRecipients]: {
      /**
       * One flat list: any number of recipients, possibly none, and the sender last. Receivers can
       * tell the sender only by that position.
       */
      args: [entries: [...NotifiedRecipient[], NotifyingSender]];
    };
  }
}
