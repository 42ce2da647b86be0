import { Service, effect, inject, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ResolveEnd, Router } from '@angular/router';
import { filter } from 'rxjs';
import { BusyOverlay } from '../state/busy-overlay';
import type { Overlay } from './overlay-kit';

interface Alert {
  id?: string;
  text: string;
  create: () => Promise<Overlay>;
  /** It only tells something, which is news also after its page was left. */
  isNotice: boolean;
  /** A ringing call can't wait for its turn. It opens above whatever is there. */
  isUrgent: boolean;
}

interface Entry extends Alert {
  /** The move to another page during which it was asked for. */
  move?: number;
  /** Whoever asked hears that it is over, also if it never opened. */
  close: () => void;
  isOver: boolean;
  fail: (error: unknown) => void;
  /** Once it is on the screen. */
  overlay?: Promise<Overlay>;
}

/**
 * Shows one alert after the other. If a new one took the place of another, a tap that was meant for
 * the first would answer the second.
 */
@Service()
export class AlertQueue {
  private readonly busy = inject(BusyOverlay);
  private readonly router = inject(Router);

  private waiting: readonly Entry[] = [];
  private open: readonly Entry[] = [];

  constructor() {
    effect(() => {
      this.busy.isShown();
      this.router.currentNavigation();
      untracked(() => this.openNext());
    });
    this.router.events
      .pipe(
        filter((event) => event instanceof ResolveEnd),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.dropQuestions());
  }

  /** Resolves as the alert begins to close, or once its page is left before it could open. */
  show(alert: Alert): Promise<void> {
    const move = this.router.currentNavigation()?.id;
    // Many people tap twice, and the second tap asks what the first has asked. A call rings without one.
    const isOfTap = !alert.isNotice && !alert.isUrgent;
    const isAsked = (one: Entry) => !one.isOver && one.text === alert.text && one.move === move;
    if (isOfTap && [...this.waiting, ...this.open].some(isAsked)) return Promise.resolve();
    return new Promise((resolve, fail) => {
      const close = () => {
        entry.isOver = true;
        resolve();
      };
      const entry: Entry = { ...alert, move, isOver: false, close, fail };
      this.waiting = [...this.waiting, entry];
      this.openNext();
    });
  }

  /** Also one that still waits, or is on its way to the screen. */
  withdraw(id: string): void {
    this.drop((entry) => entry.id === id);
    for (const { overlay } of this.open.filter((entry) => entry.id === id))
      void overlay?.then((one) => one.dismiss());
  }

  /** Those that wait on a page that ends. */
  dropQuestions(): void {
    this.drop(({ isNotice }) => !isNotice);
  }

  private drop(isMeant: (entry: Entry) => boolean): void {
    const dropped = this.waiting.filter(isMeant);
    this.waiting = this.waiting.filter((one) => !isMeant(one));
    for (const { close } of dropped) close();
  }

  private openNext(): void {
    const next = this.waiting.find((entry) => this.mayOpen(entry));
    if (!next) return;
    this.waiting = this.waiting.filter((one) => one !== next);
    this.open = [...this.open, next];
    void this.present(next);
  }

  private mayOpen({ isUrgent, move }: Entry): boolean {
    if (isUrgent) return true;
    // Under the busy overlay nobody could answer, and a page that is being left asks nothing more.
    const isLeaving = (this.router.currentNavigation()?.id ?? move) !== move;
    return !isLeaving && !this.busy.isShown() && this.open.every((one) => one.isUrgent);
  }

  private async present(entry: Entry): Promise<void> {
    const alert = entry.create();
    // Listened for before it is presented: it may be closed while it is still coming up.
    const isClosing = alert.then((overlay) => overlay.onWillDismiss());
    const isGone = alert.then((overlay) => overlay.onDidDismiss());
    entry.overlay = alert.then(async (overlay) => {
      await overlay.present();
      return overlay;
    });
    try {
      await Promise.all([entry.overlay, isClosing.then(entry.close), isGone]);
    } catch (error) {
      entry.fail(error);
    }
    this.open = this.open.filter((one) => one !== entry);
    this.openNext();
  }
}
