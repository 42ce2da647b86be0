import type { SocketEvents } from '../core/constants/socket-events';
import type { Id } from '../core/helpers/ids';
import type {
  ChatMessagePayload,
  IncomingMessage,
  JoinRecord,
  MessageReader,
  MessageReceipt,
  SystemMessagePayload,
} from './sending/message.records';
import type { ThreadTag } from './store/inbox.records';

/** Tags came to a thread or to one of its messages, or one was taken off. */
export interface TagChange {
  action?: string;
  inboxTags?: readonly ThreadTag[];
  removedInboxTagId?: Id;
  messageTags?: readonly ThreadTag[];
  removedMessageTagId?: Id;
}

/** A message was deleted or restored. */
export interface DeleteStatus {
  chatroomId?: Id;
  messageId?: Id;
  isChildThread?: boolean;
  parentChatRoomId?: Id;
}

export interface NewThreadAck {
  userid?: Id;
  displayName?: string;
  chatroomId: string;
  messageId: Id;
  status: string;
}

declare module '../core/socket/socket-protocol' {
  interface MessagePollingArgs {
    /** The masked room, when the message is in one of its reply threads. */
    baseId?: Id;
    meessageFromMaskedChild?: boolean;
    message?: string;
    sentTime?: Id;
    priorityId?: Id;
    mentionedUsers?: readonly Id[] | string;
    removeChatroomFromListOnPolling?: boolean;
    customData?: TagChange;
  }

  interface ServerEvents {
    [SocketEvents.updateChatMessageDeleteStatus]: [status?: DeleteStatus];
    [SocketEvents.userMessage]: [message: IncomingMessage, senderName: string];
    [SocketEvents.updateUserMessage]: [receipt: MessageReceipt];
    [SocketEvents.userTyping]: [text: string | false];
    /** When another member last read the room, in seconds. */
    [SocketEvents.lastUserActivity]: [time: number];
    /** All readers of the message `id`, or without it one who has read everything. */
    [SocketEvents.updateUserMessageReadStatus]: [
      status:
        | { chatroomId?: Id; id: Id; readUsers: MessageReader[] }
        | { chatroomId?: Id; id?: undefined; readUsers: MessageReader },
    ];
  }

  interface ClientEvents {
    /** The answer is "true" for a member. */
    [SocketEvents.joinToChatroom]: { args: [record: JoinRecord]; ack: [answer: string] };
    [SocketEvents.leaveChatRoom]: { args: [roomId: Id] };
    /** An answer with a `status` is a refusal. */
    [SocketEvents.userMessagetoServer]: {
      args: [message: ChatMessagePayload | SystemMessagePayload];
      ack: [answer?: { status?: unknown }];
    };
    [SocketEvents.typing]: { args: [text: string | false] };
    [SocketEvents.messagePollingNewThreadAck]: { args: [NewThreadAck] };
  }
}
