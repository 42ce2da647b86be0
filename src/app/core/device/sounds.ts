import { DOCUMENT, Service, inject } from '@angular/core';
import { PlatformInfo } from './platform-info';

const taps = ['click', 'keydown'];

/**
 * The browser's sounds. Safari lets a page play by itself only through what it has opened at a tap,
 * so one context is opened at the first tap and plays them all. It rests while nothing is to be heard.
 */
@Service()
export class Sounds {
  private readonly document = inject(DOCUMENT);
  private readonly isNative = inject(PlatformInfo).isNative;

  private context?: AudioContext;
  private readonly playing = new Set<AudioBufferSourceNode>();

  /** Called once at start. */
  follow(): void {
    if (this.isNative || !('AudioContext' in globalThis)) return;
    // Captured, because some buttons keep their taps to themselves.
    for (const tap of taps) this.document.addEventListener(tap, this.open, { capture: true });
  }

  /** A sound that can't load or play is passed over. The answer ends it. */
  play(address: string, { loops = false } = {}): () => void {
    const ending = new AbortController();
    if ('AudioContext' in globalThis) {
      this.start(address, loops, ending.signal).catch(() => undefined);
    }
    return () => ending.abort();
  }

  private readonly open = async () => {
    this.context ??= new AudioContext();
    // Not every key counts as a tap, and then it waits for the next.
    await this.context.resume();
    for (const tap of taps) this.document.removeEventListener(tap, this.open, { capture: true });
    this.restIfSilent();
  };

  private async start(address: string, loops: boolean, ending: AbortSignal): Promise<void> {
    const context = (this.context ??= new AudioContext());
    const answer = await fetch(address, { signal: ending });
    const buffer = await context.decodeAudioData(await answer.arrayBuffer());
    if (ending.aborted) return;
    const source = new AudioBufferSourceNode(context, { buffer, loop: loops });
    source.connect(context.destination);
    source.start();
    this.playing.add(source);
    void context.resume();
    const end = () => {
      source.stop();
      this.playing.delete(source);
      this.restIfSilent();
    };
    ending.addEventListener('abort', end);
    // Not when it has sounded: on a page that nobody has touched yet, it waits, and would then tell of
    // something long past.
    if (!loops) setTimeout(end, buffer.duration * 1000 + 1000);
  }

  private restIfSilent(): void {
    if (this.playing.size === 0) void this.context?.suspend();
  }
}
