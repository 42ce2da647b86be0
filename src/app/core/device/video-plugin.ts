/*
 * Gives typed access to the native plugin registered as "VidyoPlatform". Calls go out through its
 * methods, while news of the call comes back as events to a listener, so that listener has to be
 * added before `connect`.
 */
import { Service } from '@angular/core';
import { registerPlugin } from '@capacitor/core';

export interface ConferenceOptions {
  portal: string;
  roomKey: string;
  pin: string;
  name: string;
  maxParticipants: number;
  logLevel: string;
  debug: boolean;
}

export interface ConferenceEvent {
  type: 'init' | 'connected' | 'disconnected' | 'failed' | 'participant';
  reason?: string;
}

export type CallDevice = 'camera' | 'microphone';

interface Conference {
  addListener(
    name: 'VidyoEventCallback',
    listener: (event: ConferenceEvent) => void,
  ): Promise<unknown>;
  openConference(options: ConferenceOptions): Promise<void>;
  /** The outcome comes as an event. */
  connect(): Promise<void>;
  disconnect(): Promise<void>;
  closeConference(): Promise<void>;
  setPrivacy(options: { device: CallDevice; privacy: boolean }): Promise<void>;
  cycleCamera(): Promise<void>;
}

/** The iOS app's video plugin, which draws a call underneath the web view. */
@Service()
export class VideoPlugin {
  /**
   * Pass this on as a field, not as the result of a promise: it answers to "then" too, and
   * awaiting it would never end.
   */
  readonly conference = registerPlugin<Conference>('VidyoPlatform');
}
