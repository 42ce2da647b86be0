import type { Id } from '../helpers/ids';
import type { UserData } from '../state/user-data';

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

export interface CallMember {
  userId: Id;
  displayName?: string;
}

export interface ConnectRequest extends VideoRoomRecord {
  /** The room's last message that a member wrote. */
  activeMessage?: object;
  /** The chat room. */
  resourceId: string;
  users: readonly CallMember[];
  userData: UserData;
  /** The user joins a call that somebody else started. */
  joinChat: boolean;
  /** The other party joins by a link. */
  applessVideo: boolean;
}

/** Is handed the call, in which the user may have hung up before its answer. */
export type BeforeConnect = (call: { readonly hasEnded: boolean }) => Promise<boolean>;

/** What a chat room needs of the video area to start a call or join one. */
export interface RoomCallArea {
  /** The room whose call this user started; empty otherwise. */
  readonly callInitiatedRoomId: string;

  iosAudioPreLoad(): Promise<void>;
  /** Fetches the video service's script for a call that is about to start. */
  loadScript(): void;
  /** Rejects when the request failed, of which the user has not been told. */
  videoRoomCreate(chatRoomId: number): Promise<Partial<VideoRoomRecord> | null | undefined>;
  /** Gives back a room in which no call will take place. */
  videoRoomDelete(room: VideoRoomRecord): void;
  /**
   * Shows the call's screen, and connects a moment later unless the user has hung up by then.
   * @param beforeConnect runs at that moment; its false ends the call before anybody is rung
   */
  videoConnect(request: ConnectRequest, beforeConnect?: BeforeConnect): void;
}
