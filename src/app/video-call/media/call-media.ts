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
  /** Fetches ahead what the next call needs. */
  load(): void;
  /** Shows the call's screen. */
  open(call: Call, events: MediaEvents): void;
  /** Between the two, with the screen shown; false when there can be no picture. */
  prepare(call: Call): Promise<boolean>;
  connect(call: Call): void;
  setPrivacy(device: CallDevice, privacy: boolean): void;
  cycleCamera(): void;
  /** Switches camera and microphone off, however far the call had come. */
  close(call: Call): void;
}
