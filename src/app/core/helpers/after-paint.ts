import { type Signal, signal } from '@angular/core';

/** Resolves when the frame that is being prepared has reached the screen. */
export function nextPaint(): Promise<void> {
  return new Promise((painted) => requestAnimationFrame(() => setTimeout(painted)));
}

/** Holds back the lower part of a page, so that what people look at first need not wait for it. */
export class AfterPaint {
  private readonly due = signal(false);

  readonly isDue: Signal<boolean> = this.due.asReadonly();

  /** Call it when the first part is complete. */
  start(): void {
    void nextPaint().then(() => this.due.set(true));
  }
}
