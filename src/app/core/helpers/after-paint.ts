import { type Signal, signal } from '@angular/core';

/** Lets a frame that has just been drawn reach the screen. */
const paintTimeMs = 50;

/** Holds back the lower part of a page, so that what people look at first need not wait for it. */
export class AfterPaint {
  private readonly due = signal(false);

  readonly isDue: Signal<boolean> = this.due.asReadonly();

  /** Call it when the first part is complete. */
  start(): void {
    setTimeout(() => this.due.set(true), paintTimeMs);
  }
}
