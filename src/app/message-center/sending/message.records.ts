import type { Id } from '../../core/helpers/ids';
import type { ChatPush } from '../../core/push/chat-push';
import type { ThreadTag } from '../store/inbox.records';

/** One outgoing message, on the socket and in the queue. */
export interface ChatMessagePayload {
  /** The local id, the same as `uniqueId`. */
  id: string;
  uniqueId: string;
  chatroomId: string;
  userId: Id;
  /** Markup. */
  data: string;
  /** A value of `messageInputType`. */
  type: string;
  insert: boolean;
  language?: string;
  priorityId?: number;
  mentionedUsers?: readonly Id[];
  repliedTo?: readonly Id[];
  displayName?: string;
  avatar?: string;
  /** Seconds since the epoch, with a fraction. */
  sent?: number;
  insertionStatus?: string;
  /** The server won't take it: it waits for its writer, and is not sent again by itself. */
  failed?: boolean;
  /** Why the server won't take it. Markup. */
  problem?: string;
  /** Its files are not on the server yet: until then `data` shows them as they are here. */
  upload?: PendingUpload;
  doubleVerificationStatus?: Id | boolean;
  /** The notification that the server sends for this message. */
  pushData?: { message: string; pushDeepLink: object; [field: string]: unknown };
  firstUserMessageFromChatroom?: boolean;
  /** What else the server routes by; the app never reads it again. */
  [field: string]: unknown;
}

/** What makes a message of its files once the server has them. */
export interface PendingUpload {
  /** Markup; empty for none. */
  comment: string;
  /** Seconds since the epoch, with a fraction. */
  sent: number;
  /** The notification that the app has to ask for itself. */
  push: Parameters<ChatPush['inviteAndForwardPushNotification']>;
}

/** A line from the system to the members of a room. It has no id, so it is sent once. */
export interface SystemMessagePayload {
  /** Markup. */
  data: string;
  /** Whether the room's history keeps it. */
  insert: boolean;
  /** Without it the system message is for the room that was joined last. */
  chatRoomId?: Id;
  tenantId?: Id;
  tenantName?: string;
  notification?: boolean;
  /** Who has just been brought into the room. */
  notificationToId?: Id | readonly { userid: Id; roomid?: Id; name?: string }[];
  updateMessageFromUnreadCount?: boolean;
  messageType?: Id;
  topic?: string;
}

/** The server's answer to a message. */
export interface MessageReceipt {
  chatroomId?: Id;
  id?: Id;
  sent?: Id;
  /** "duplicate" when the server had the message already; `clientId` names it then. */
  status?: string;
  clientId?: string;
  unique?: string;
  unsendId?: string;
}

/** The server has a message of this user. */
export interface MessageAcknowledgement {
  chatroomId: number;
  /** The local id. */
  uniqueId: string;
  /** The server's id, which the answer to a duplicate may lack. */
  id?: Id;
  sent?: Id;
  isDuplicate: boolean;
}

/** What has become of a message in the queue, other than that the server has it. */
export interface QueueChange {
  chatroomId: number;
  /** The local id. */
  uniqueId: string;
  state: 'sending' | 'notSent' | 'deleted';
  /** Why it was not sent. Markup. */
  problem?: string;
  /** Its markup as it goes out, now that its files are on the server. */
  message?: string;
}

/** A message or a system message as it reaches the connections in its room. */
export interface IncomingMessage {
  chatroomId: Id;
  id: Id;
  uniqueId?: string;
  /** 0 for a system message. */
  userId: Id;
  data: string;
  message?: string;
  avatar?: string;
  time: number;
  priorityId?: number;
  mentionedUsers?: readonly Id[];
  repliedTo?: readonly Id[];
  insertionStatus?: string;
  language?: string;
  /** The room's new subject, on the system message that tells of it. */
  topic?: string;
}

export interface MessageReader {
  userid: Id;
  displayName?: string;
  avatar?: string;
  userType?: Id;
  deliveryTime?: Id | null;
  readTime?: Id | null;
  lastactivity?: number;
}

/** One row of a chat room. */
export interface ChatMessage {
  /** The local id until the server has given it one. */
  id: Id;
  uniqueId?: string;
  /** Markup. */
  message: string;
  /** 0 for a system message. */
  userid: Id;
  displayName?: string;
  avatar?: string;
  /** Seconds since the epoch. */
  sent?: Id;
  sender_time?: Id;
  chatroomId?: Id;
  tenantid?: Id;
  language?: string;
  priorityId?: number;
  mentionedUsers?: readonly Id[];
  showMention?: boolean;
  repliedTo?: readonly Id[];
  readUsers?: readonly MessageReader[];
  /** "false", or the picture of the signature. */
  sign?: string;
  msg_flag?: Id;
  /** 1 unless it was deleted. */
  messageStatus?: number;
  /** The server won't take it. */
  failed?: boolean;
  /** Why it won't. Markup. */
  problem?: string;
  /** Its files are still on their way to the server. */
  uploading?: boolean;
  messageDeletedTime?: string | null;
  tag?: string;
  tagedItems?: readonly ThreadTag[];
}

/** What sending needs to know of a room. */
export interface RoomData {
  createdBy?: Id;
  baseId?: Id;
  messageType?: Id;
  /** Whom the room is about. */
  patient_data?: readonly { userId?: Id; displayName?: string }[] | null;
}

export interface SendOptions {
  messageGroupId?: Id;
  title?: string;
  baseId?: Id;
  messageType?: Id;
  doubleVerificationStatus?: Id | boolean;
  selectedTenantId?: Id;
  patientSiteId?: readonly Id[];
}

export interface JoinRecord {
  user: Id;
  room: string;
  name: string;
  avatar?: string;
  vorabelRole: string;
  patientReminderCheckingType?: string;
  sites?: readonly { id: number }[];
  tenantId: Id;
  tenantKey: string;
  tenantName: string;
  /** JSON text: which part of which app joins. */
  eventSource: string;
}
