import type { CallDevice } from '../../core/device/video-plugin';
import type { Call } from '../call/call';

/** How the media end a call by themselves. Neither is called once the call has ended. */
export interface MediaEvents {
  /** Hang up, with this text in the activity log. */
  ended(message: string, options?: { deletesRoom?: boolean }): void;
  /** Go idle without a word to the others. */
  failed(): void;
}

/** Picture and sound of a call, and the screen that shows them. */
export interface CallMedia {
  /** Before each call; false when there can be none. */
  prepare(): Promise<boolean>;
  open(call: Call, events: MediaEvents): void;
  connect(call: Call): void;
  setPrivacy(device: CallDevice, privacy: boolean): void;
  cycleCamera(): void;
  /** Switches camera and microphone off, however far the call had come. */
  close(call: Call): void;
}
