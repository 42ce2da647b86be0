import type { PushWire } from '../constants/push-wire';
import type { SocketEvents } from '../constants/socket-events';
import type { Id } from '../helpers/ids';
import type { ConfigUpdate } from './config-update';
import type { WebPushNotification } from './web-push-notification';

// What travels over the socket, for the app and the local platform alike. An area adds its events
// in a file "*.events.ts" of its own, with `declare module` on this one.

/** What the server sends: the arguments of each event. */
export interface ServerEvents {
  [SocketEvents.messagePolling]: [event?: MessagePollingEvent];
  [SocketEvents.pdgParticipantUpdate]: unknown[];
  [SocketEvents.formPolling]: unknown[];
  [SocketEvents.obtainSignPolling]: [change?: DocumentPollingEvent | null];
  [SocketEvents.updateConfigPolling]: [update?: ConfigUpdate];
  [SocketEvents.pushNotifyToUser]: [notification?: WebPushNotification];
}

/** What the app emits: the arguments of each event, and those of its acknowledgement if it has one. */
export interface ClientEvents {
  [SocketEvents.isConnected]: { args: []; ack: [] };
  [SocketEvents.hello]: { args: [{ connectionFrom: string }] };
  [SocketEvents.joinToApp]: {
    args: [{ user: Id; name?: string; tenantId?: Id }];
    ack: [status: string, activityId: Id, userId: Id, clientId?: string];
  };
  [SocketEvents.forseDisconnect]: { args: [{ tenantId?: Id }] };
  [SocketEvents.messagePollingAck]: { args: [MessagePollingAck] };
  [SocketEvents.confirmReviewPushNotification]: {
    args: [{ chatRoomId: Id; messageUserId?: Id }];
    ack: [time: Id, isToBeTold: boolean];
  };
  [PushWire.sendEmailNotification]: { args: [EmailNotification] };
}

export type ServerEvent = keyof ServerEvents;
export type ClientEvent = keyof ClientEvents;

export type ArgsOf<Name extends ClientEvent> = ClientEvents[Name]['args'];
export type AckOf<Name extends ClientEvent> = ClientEvents[Name] extends {
  ack: infer Values extends unknown[];
}
  ? Values
  : never;

/** An event's arguments, and after them a callback if the server acknowledges it. */
export type Emission<Name extends ClientEvent> =
  | ArgsOf<Name>
  | ([AckOf<Name>] extends [never]
      ? never
      : [...ArgsOf<Name>, acknowledged: (...values: AckOf<Name>) => void]);

export interface MessagePollingEvent {
  args?: MessagePollingArgs;
}

export interface MessagePollingArgs {
  chatroomId?: Id;
  messageId?: Id;
  type?: string;
  pdgUpdate?: unknown;
  chatThreadType?: string;
  /** What a phone shows of the message. */
  localpushData?: { soundname: string; message: string; pushDeepLink?: object };
}

export interface MessagePollingAck {
  userid?: Id;
  displayName?: string;
  chatroomId: Id;
  messageId: Id;
  type: string;
  uniqueDeviceId: string;
}

export interface DocumentPollingEvent {
  message?: string;
  signatureStatus?: string;
  documentId?: number | string;
  notifyOnSubmit?: unknown;
}

export interface EmailNotification {
  /** A chat room, one person or several. */
  chatRoomOrToId: unknown;
  userId: unknown;
  message: string;
  senderName?: string;
  tenantId?: Id;
  subject: string;
  roleId?: Id;
}
