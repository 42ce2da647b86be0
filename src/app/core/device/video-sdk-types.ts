// The calls that the app makes of the video service's script. The local platform's stand-in is
// written against the same types.

export interface VideoSdkPage {
  /**
   * Missing until the script has run, so VideoSdk looks for it after loading and rejects if it is
   * not there. `onReady` may run inside the constructor, before the caller holds the new client.
   */
  VidyoClientLib?: { VidyoClient: new (unused: string, onReady: () => void) => VideoClient };
  /**
   * Must be on the window before the script is added, since the script's address names it.
   * VideoSdk's handler returns true for every state, failures included.
   */
  onVidyoClientLoaded?: (status: { state: string }) => boolean;
}

/**
 * VideoSdk makes a new one at each `createClient`, though the script is loaded only once.
 */
export interface VideoClient {
  CreateVidyoConnector(options: ConnectorOptions): Promise<VideoConnector>;
}

export interface ConnectorOptions {
  /** The element into which the call is drawn. */
  viewId: string;
  viewStyle: string;
  remoteParticipants: number;
  logFileFilter: string;
  logFileName: string;
  userData: number;
  constraints: { disableGoogleAnalytics: boolean };
}

export interface VideoParticipant {
  id: string;
  name: string;
}

export interface ParticipantListener {
  onJoined(participant: VideoParticipant): void;
  onLeft(participant: VideoParticipant): void;
  onDynamicChanged(participants: VideoParticipant[]): void;
  /**
   * Tells only that the loudest has changed, not who it is now.
   */
  onLoudestChanged(): void;
}

/**
 * A record over all four names, so a listener must supply each of them, if only as an empty
 * function. They are typed without arguments: a listener learns that something happened, but not
 * to which device.
 */
export type DeviceListener = Record<
  'onAdded' | 'onRemoved' | 'onSelected' | 'onStateUpdated',
  () => void
>;

/** Exactly one of `onSuccess` and `onFailure` is called. Reasons are those of `vidyoFailure`. */
export interface GuestConnection {
  host: string;
  token: string;
  displayName: string;
  roomKey: string;
  roomPin: string;
  onSuccess(): void;
  onFailure(reason: string): void;
  /**
   * Stands outside the either-or of the two above.
   */
  onDisconnected(reason: string): void;
}

export interface VideoConnector {
  SetLocation(position: { latitude: number; longitude: number }): void;
  RegisterLocalCameraEventListener(listener: DeviceListener): void;
  RegisterLocalMicrophoneEventListener(listener: DeviceListener): void;
  RegisterLocalSpeakerEventListener(listener: DeviceListener): void;
  UnregisterLocalCameraEventListener(): void;
  UnregisterLocalMicrophoneEventListener(): void;
  UnregisterLocalSpeakerEventListener(): void;
  /**
   * This and the two remote registrations below answer a promise, so a caller can wait for them
   * and must handle a rejection. The local ones above return nothing.
   */
  RegisterParticipantEventListener(listener: ParticipantListener): Promise<unknown>;
  RegisterRemoteCameraEventListener(listener: DeviceListener): Promise<unknown>;
  RegisterRemoteMicrophoneEventListener(listener: DeviceListener): Promise<unknown>;
  ConnectToRoomAsGuest(connection: GuestConnection): void;
  /**
   * Needs at least one of the two settings; an empty object does not compile.
   */
  SetAdvancedConfiguration(
    settings: { participantLimit: number } | { enableCompositorFixedParticipants: boolean },
  ): void;
  SetMicrophonePrivacy(options: { privacy: boolean }): void;
  SetCameraPrivacy(options: { privacy: boolean }): void;
  CycleCamera(): void;
  HideView(options: { viewId: string }): void;
  Disconnect(): void;
  Disable(): void;
  Destruct(): void;
}
