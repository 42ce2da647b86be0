import { computed, signal } from '@angular/core';
import { twoDigits } from './two-digits';

/**
 * The time until a one-time code expires. It goes by the clock: people leave the page to read the
 * code, and browsers slow down the timers of pages in the background.
 */
export class CodeCountdown {
  private readonly secondsLeft = signal<number | undefined>(undefined);
  private timer?: ReturnType<typeof setInterval>;

  /** The time left as mm:ss; empty before the start and after `stop`. */
  readonly text = computed(() => {
    const left = this.secondsLeft();
    return left === undefined ? '' : minutesAndSeconds(left);
  });
  readonly hasEnded = computed(() => this.secondsLeft() === 0);

  /** @param onTick runs each second, for the last time when no time is left */
  start(seconds: number | undefined, onTick?: () => void): void {
    clearInterval(this.timer);
    const total = Math.max(Number(seconds) || 0, 0);
    const end = Date.now() + total * 1000;
    this.secondsLeft.set(total);
    this.timer = setInterval(() => {
      this.secondsLeft.set(Math.max(Math.round((end - Date.now()) / 1000), 0));
      if (this.hasEnded()) clearInterval(this.timer);
      onTick?.();
    }, 1000);
  }

  stop(): void {
    clearInterval(this.timer);
    this.secondsLeft.set(undefined);
  }
}

function minutesAndSeconds(seconds: number): string {
  return `${twoDigits(Math.floor(seconds / 60))}:${twoDigits(seconds % 60)}`;
}
