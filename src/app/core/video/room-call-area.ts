import type { Observer } from 'rxjs';
import type { UserData } from '../state/user-data';

type Id = number | string;

/** Where a call takes place at the video service. */
export interface VideoRoomRecord {
  host: string;
  roomEntity: string;
  roomKey: string;
  roomName: string;
  roomPin: string;
}

/** A call is running in a chat room. */
export interface OnGoingVideoCall {
  roomId: Id;
  roomData?: VideoRoomRecord;
}

export interface ConnectRequest extends VideoRoomRecord {
  /** The room's last message that a member wrote. */
  activeMessage?: object;
  token: string;
  displayName: string;
  /** The chat room. */
  resourceId: string;
  sendEvent: boolean;
  users: readonly object[];
  avatarBasePath?: string;
  userData: UserData;
  joinChat: boolean;
  applessVideo: boolean;
  /** Of a call that is joined by a link. */
  chatroomId?: number;
}

/** What a chat room needs of the video area to start a call or join one. */
export interface RoomCallArea {
  onGoingChatroom: string;
  /** The room whose call this user started; empty otherwise. */
  readonly callInitiatedRoomId: string;
  /** The user joins a call that somebody else started. */
  participant: boolean;
  /** The user joins from the chat, not by answering a ring. */
  joinChat: boolean;
  /** The other party joins by a link. */
  isAppLessWorkFlow: boolean;
  videoConnectOption?: ConnectRequest;
  /** For the video plugin of iOS. */
  connectOptions?: { name: string; portal: string; roomKey: string; pin: string };
  /** A request that is pushed here starts the connection. */
  readonly videoConnect: Pick<Observer<ConnectRequest>, 'next'>;

  iosAudioPreLoad(): Promise<void>;
  /** Whether the page's video view could be set up. */
  createVcConnector(): Promise<boolean>;
  /** Rejects when the request failed. */
  videoRoomCreate(chatRoomId: number): Promise<Partial<VideoRoomRecord> | null | undefined>;
  joinVideoCall(reconnect: boolean, withRoom: boolean): void;
}
