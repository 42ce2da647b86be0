import { Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { delay, fromEvent, interval, merge } from 'rxjs';
import {
  activityMemoryMs,
  isActiveInFrame,
  isFocusInFrame,
} from '../../core/helpers/frame-activity';

const lookIntervalMs = 500;
/** A dialog that closes gives the focus back to the frame. */
const focusReturnMs = 1000;

/**
 * Whether the form page in the frame may hold answers that no server has. The page tells nothing of
 * its fields, so whoever has typed or tapped in it counts as having filled something in.
 */
@Injectable()
export class FrameInput {
  private isTouched = false;
  /** When the user last did something else than filling in the form. */
  private elsewhereAt = -Infinity;

  constructor() {
    merge(...['pointerdown', 'keydown'].map((type) => fromEvent(document, type, { capture: true })))
      .pipe(takeUntilDestroyed())
      .subscribe(() => (this.elsewhereAt = performance.now()));
    // The window loses the focus to the frame at the first tap in it, and knows where just after.
    fromEvent(window, 'blur')
      .pipe(delay(0), takeUntilDestroyed())
      .subscribe(() => {
        if (isFocusInFrame(document) && this.isElsewhereOver(focusReturnMs)) this.touch();
      });
    interval(lookIntervalMs)
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        if (isActiveInFrame(document) && this.isElsewhereOver(activityMemoryMs)) this.touch();
      });
  }

  isUnsaved(): boolean {
    return this.isTouched;
  }

  markSaved(): void {
    this.isTouched = false;
    this.elsewhereAt = performance.now();
  }

  /** For a new page in the frame. */
  reset(): void {
    this.isTouched = false;
    this.elsewhereAt = -Infinity;
  }

  private isElsewhereOver(ms: number): boolean {
    return performance.now() - this.elsewhereAt >= ms;
  }

  private touch(): void {
    if (this.isTouched) return;
    this.isTouched = true;
    // Which the frame's page keeps to itself, and Back has to be prepared for.
    document.activeElement?.dispatchEvent(new Event('input', { bubbles: true }));
  }
}
