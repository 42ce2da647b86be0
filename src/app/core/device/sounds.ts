import { DOCUMENT, Service, inject } from '@angular/core';
import { atEachTap } from '../helpers/at-each-tap';
import { IdleTime } from '../helpers/idle-time';
import { PlatformInfo } from './platform-info';

/**
 * The first tap often opens a page, which would come later if the device started its sound meanwhile.
 * Safari allows the start for a second after the tap, and other browsers ever after.
 */
const openingMs = 900;

/**
 * The browser's sounds. Safari lets a page play by itself only through what has started at a tap, so
 * one context starts at the first tap and plays them all. It rests while nothing is to be heard.
 */
@Service()
export class Sounds {
  private readonly document = inject(DOCUMENT);
  private readonly isNative = inject(PlatformInfo).isNative;
  private readonly idle = inject(IdleTime);

  private context?: AudioContext;
  private playing = 0;

  /** Called once at start. */
  follow(): void {
    if (this.isNative || !('AudioContext' in globalThis)) return;
    // To open one stops a slow phone for so long that the first tap would be felt.
    void this.idle.next().then(() => {
      this.open();
      this.restIfSilent();
    });
    const start = async () => {
      // Not every key counts as a tap, and then it waits for the next.
      await this.open().resume();
      end();
      this.restIfSilent();
    };
    const end = atEachTap(this.document, () => setTimeout(start, openingMs));
  }

  /** A sound that can't load or play is passed over. The answer ends it. */
  play(address: string, { loops = false } = {}): () => void {
    const ending = new AbortController();
    void this.playUntil(ending.signal, address, loops);
    return () => ending.abort();
  }

  private async playUntil(ending: AbortSignal, address: string, loops: boolean): Promise<void> {
    this.playing++;
    try {
      const context = this.open();
      void context.resume();
      await (await import('./play-sound')).playSound(context, address, loops, ending);
    } catch {
      // The user has seen what it was to announce.
    }
    this.playing--;
    this.restIfSilent();
  }

  private open(): AudioContext {
    return (this.context ??= new AudioContext());
  }

  private restIfSilent(): void {
    if (this.playing === 0) void this.context?.suspend();
  }
}
