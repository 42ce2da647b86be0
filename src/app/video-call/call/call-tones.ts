/*
 * Plays the sounds of a call by name, so that callers needn't know files, ids or the platform.
 * Each name is looked up in `tones` and handed to the one player chosen at creation.
 */
import { Service, inject } from '@angular/core';
import { VideoConstants } from '../../core/constants/video-constants';
import { PlatformInfo } from '../../core/device/platform-info';
import { Sounds } from '../../core/device/sounds';
import { BrowserTonePlayer, PhoneTonePlayer, TonePlayer } from '../../core/device/tone-players';

const { audios, audioUniqueKey } = VideoConstants;

/**
 * `ring` and `calling` loop, so whoever starts them must also see to it that they are stopped.
 */
const tones = {
  ring: { id: audioUniqueKey.videoCall, file: audios.videoCall, loops: true },
  nobodyOnline: { id: audioUniqueKey.noUser, file: audios.noUser, loops: false },
  noAnswer: { id: audioUniqueKey.busyUser, file: audios.busy, loops: false },
  calling: { id: audioUniqueKey.forCallPlay, file: audios.callTone, loops: true },
};

export type ToneName = keyof typeof tones;

@Service()
export class CallTones {
  /**
   * The native player is given the whole list up front; `Sounds` is injected for the browser only.
   */
  private readonly player: TonePlayer = inject(PlatformInfo).isNative
    ? new PhoneTonePlayer(Object.values(tones))
    : new BrowserTonePlayer(inject(Sounds));

  preload(): Promise<void> {
    return this.player.preload();
  }

  playAudio(name: ToneName): void {
    this.player.play(tones[name]);
  }

  stop(name: ToneName): void {
    this.player.stop(tones[name]);
  }

  stopAll(): void {
    this.player.stopAll();
  }
}
