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
 * What the user does with the form page in the frame. An older page tells nothing of its fields, so
 * whoever has typed or tapped in it counts as having filled something in. Nor does the app see when
 * such a page was told to save: what is typed while it does so counts as saved.
 */
@Injectable()
export class FrameInput {
  /** The page's own word, which is exact. */
  private isToldUnsaved?: boolean;
  private isTouched = false;
  private touchedAt = -Infinity;
  /** When the page began to submit, or was last done with it. */
  private submittedAt = -Infinity;
  private isSubmitting = false;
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

  /** Whether the page may hold answers that no server has. */
  isUnsaved(): boolean {
    return this.isToldUnsaved ?? this.isTouched;
  }

  takeWord(isUnsaved: boolean): void {
    this.isToldUnsaved = isUnsaved;
    if (isUnsaved) announceInput();
  }

  /** Whether the page was submitted last thing. After a refusal the user goes on filling it in. */
  isSubmitted(): boolean {
    const isUntouched = this.touchedAt < this.submittedAt + activityMemoryMs + lookIntervalMs;
    return this.isSubmitting || isUntouched;
  }

  /** Whether the page was submitted at all, successfully or not. */
  wasSubmitted(): boolean {
    return this.submittedAt !== -Infinity;
  }

  markSubmitting(isSubmitting: boolean): void {
    this.isSubmitting = isSubmitting;
    this.submittedAt = performance.now();
  }

  markSaved(): void {
    this.isTouched = false;
    this.elsewhereAt = performance.now();
  }

  /** For a new page in the frame. */
  reset(): void {
    this.isToldUnsaved = undefined;
    this.isTouched = false;
    this.isSubmitting = false;
    this.submittedAt = -Infinity;
    this.elsewhereAt = -Infinity;
  }

  private isElsewhereOver(ms: number): boolean {
    return performance.now() - this.elsewhereAt >= ms;
  }

  private touch(): void {
    this.touchedAt = performance.now();
    if (this.isTouched) return;
    this.isTouched = true;
    announceInput();
  }
}

/** The frame's page keeps the event to itself, and Back has to be prepared for it. */
function announceInput(): void {
  document.activeElement?.dispatchEvent(new Event('input', { bubbles: true }));
}
