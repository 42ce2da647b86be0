import { DOCUMENT, Service, inject } from '@angular/core';
import { Subject } from 'rxjs';
import { isActiveInFrame } from '../helpers/frame-activity';

const activityEvents = ['pointerdown', 'pointermove', 'keydown', 'wheel', 'touchmove'] as const;

/** The browser remembers a key or a tap for a few seconds. */
const frameLookMs = 1000;

/** While a computer sleeps, the browser's timers stand still; a longer one would wake up too late. */
const maxDelayMs = 5000;

/**
 * Notices when nobody uses the app: first a quiet time, then a countdown, then the time-out. All is
 * reckoned by the clock, because browsers slow down or stop the timers of a page out of sight.
 */
@Service()
export class IdleWatch {
  private readonly document = inject(DOCUMENT);

  /** The user did something that put the end off. */
  readonly activity = new Subject<void>();
  /** Somebody came back while the countdown ran. */
  readonly idleEnd = new Subject<void>();
  /** Every second of the countdown: the seconds left. */
  readonly warning = new Subject<number>();
  readonly timeout = new Subject<void>();

  private idle = 0;
  private countdown = 0;
  private deadline = 0;
  private counting = false;
  private timer?: ReturnType<typeof setTimeout>;
  private frameTimer?: ReturnType<typeof setInterval>;

  /**
   * Starts anew, with less than the whole time if some of it has passed. Without a quiet time the
   * countdown begins at once.
   */
  watch(
    idleSeconds: number,
    countdownSeconds: number,
    secondsLeft = Math.max(idleSeconds, 0) + countdownSeconds,
  ): void {
    const cameBack = this.counting;
    this.stop();
    this.idle = Math.max(idleSeconds, 0) * 1000;
    this.countdown = countdownSeconds * 1000;
    this.deadline = Date.now() + secondsLeft * 1000;
    for (const type of activityEvents) {
      this.document.addEventListener(type, this.resetDeadline, { capture: true, passive: true });
    }
    this.frameTimer = setInterval(() => {
      // Focus alone would keep a session alive that its user has walked away from.
      if (isActiveInFrame(this.document)) this.resetDeadline();
    }, frameLookMs);
    this.timer = setTimeout(this.check);
    if (cameBack) this.idleEnd.next();
  }

  stop(): void {
    clearTimeout(this.timer);
    this.clearInterrupts();
    this.counting = false;
  }

  /** From now until the next `watch` no activity puts the end off. */
  clearInterrupts(): void {
    clearInterval(this.frameTimer);
    for (const type of activityEvents) {
      this.document.removeEventListener(type, this.resetDeadline, { capture: true });
    }
  }

  private readonly resetDeadline = (): void => {
    // A page that wakes up hears of the user's return before its timers learn that it is too late.
    if (Date.now() >= this.deadline) {
      this.check();
      return;
    }
    this.activity.next();
    if (this.counting) this.watch(this.idle / 1000, this.countdown / 1000);
    else this.deadline = Date.now() + this.idle + this.countdown;
  };

  private readonly check = (): void => {
    const left = this.deadline - Date.now();
    if (left <= 0) {
      this.stop();
      this.timeout.next();
    } else if (left > this.countdown) {
      this.timer = setTimeout(this.check, Math.min(left - this.countdown, maxDelayMs));
    } else {
      this.counting = true;
      // Before the listeners hear of it: one of them may start or stop the watch.
      this.timer = setTimeout(this.check, left % 1000 || 1000);
      this.warning.next(Math.ceil(left / 1000));
    }
  };
}
