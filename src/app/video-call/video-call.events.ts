/*
 * Gives the socket traffic of video calls its types, without any code at run time. What the server
 * reports about a call is gathered in one map from event name to payload, turned into argument
 * lists for listeners, and merged into the socket protocol's server events. What the client sends
 * is merged into the protocol's client events, with its payload as the one argument.
 */
import type { SocketEvents } from '../core/constants/socket-events';
import type { Id } from '../core/helpers/ids';
import type { CallMember, OnGoingVideoCall, VideoRoomRecord } from '../core/video/room-call-area';

export interface VideoRingPayload {
  reconnect: boolean;
  /** The members but for the caller. */
  users: readonly CallMember[];
  roomId: string;
  from: string;
  fromId: string;
  tenantId: string;
  tenantName: string;
  heading: string;
  /** JSON text of the room's last message. */
  activeMessage?: string;
  chatroomUsersList: readonly CallMember[];
  roomData?: Partial<VideoRoomRecord> | null;
  applessVideo: boolean;
}

export interface VideoRejectPayload {
  /** The caller when a ring is turned down, the sender when leaving. */
  initiator: Id;
  rejectUser: Id | null;
  RejectUserName: string | null;
  action: 'user' | 'notAccept' | 'initiator' | 'participant';
  roomId: string;
  users?: readonly CallMember[];
}

/**
 * Only `action` is certain to be there, and it may also be "endcall", which the client's own
 * payload can't carry. A listener has to allow for a missing room, initiator or user list.
 */
export interface VideoRejectEvent extends Partial<Omit<VideoRejectPayload, 'action'>> {
  action: VideoRejectPayload['action'] | 'endcall';
  initiatorName?: string;
}

export interface VideoJoinPayload {
  joineeId: string;
  joineeName: string;
  roomId?: string;
  reconnect?: false;
}

export interface VideoBusyPayload {
  busyUserId: Id;
  busyUserName: string;
  roomId: string;
  fromId: string;
}

/** What the server says about a call that rings or runs. */
export interface CallEventPayloads {
  [SocketEvents.userBusy]: Pick<VideoBusyPayload, 'busyUserName'>;
  [SocketEvents.userAccpetYourCall]: { roomId?: Id };
  [SocketEvents.userJoinedToRoom]: VideoJoinPayload;
  [SocketEvents.userJoinedToVideoChat]: VideoJoinPayload;
  [SocketEvents.videoChatRejectFromUser]: VideoRejectEvent;
  [SocketEvents.allUsersNotAccept]: { callStatus?: string; roomId?: Id };
  /** `participents` are those still in the call, beside the recipient. */
  [SocketEvents.userLeftRoom]: { userId: Id; userName: string; participents: Id; roomId?: Id };
  [SocketEvents.exitVideoChat]: { roomId?: Id };
}

/**
 * Wraps a payload as an argument list of one optional element, so a listener gets `undefined` as a
 * possible event and has to check before it reads a field.
 */
type CallServerEvents = { [Name in keyof CallEventPayloads]: [event?: CallEventPayloads[Name]] };

declare module '../core/socket/socket-protocol' {
  // An interface can extend the mapped type because its keys are known. The three events below
  // stand apart because their arguments aren't optional, or there are none.
  interface ServerEvents extends CallServerEvents {
    [SocketEvents.videoChatToUser]: [ring: VideoRingPayload];
    [SocketEvents.onGoingVideoCall]: [call: OnGoingVideoCall];
    [SocketEvents.applessLinkAlreadyInUse]: [];
  }

  interface ClientEvents {
    [SocketEvents.videoChatInitiate]: { args: [ring: VideoRingPayload] };
    [SocketEvents.videoChatReject]: { args: [event: VideoRejectPayload] };
    [SocketEvents.videoChatJoin]: { args: [event: VideoJoinPayload] };
    [SocketEvents.busyUser]: { args: [event: VideoBusyPayload] };
  }
}
