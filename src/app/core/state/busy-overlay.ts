import { DestroyRef, Injector, Service, computed, effect, inject, signal } from '@angular/core';
import { Subject } from 'rxjs';

/** Work that never ends must not lock the app. */
const limitMs = 300_000;

/**
 * A start that leads over several pages: of a session, or of a partner's launch. It begins before
 * the page is known on which it ends.
 */
export type Start = 'session' | 'partner';

interface Work {
  message?: string;
  /** The session on the pages below is over, though this still runs. */
  hidesPages?: boolean;
  /** The user goes on without waiting for it. */
  giveUp?: () => void;
}

/** The veil over the app while the user has to wait. It is up as long as any piece of work runs. */
@Service()
export class BusyOverlay {
  private readonly injector = inject(Injector);

  private readonly running = signal<readonly Work[]>([]);
  private readonly starts = signal<readonly Start[]>([]);
  private readonly leavers = signal(0);
  /** The user goes on without an answer. */
  readonly givenUp = new Subject<void>();
  /** How often the user has done so. */
  private timesGivenUp = 0;

  readonly isBusy = computed(() => this.running().length > 0);
  readonly isStartingSession = computed(() => this.starts().includes('session'));
  readonly isStartingForPartner = computed(() => this.starts().includes('partner'));
  readonly isShown = computed(() => this.isBusy() || this.starts().length > 0);
  readonly hidesPages = computed(() => this.running().some(({ hidesPages }) => hidesPages));
  /** Of the newest work that has one: a translation key or a finished text. */
  readonly message = computed(
    () => this.running().findLast(({ message }) => message)?.message ?? '',
  );

  /** The start and the end of a session are not the user's to leave. */
  readonly mayGiveUp = computed(() => !this.hidesPages() && this.starts().length === 0);
  /** The user wants to leave the page, which waits for the answer. */
  readonly isHoldingLeaver = computed(() => this.leavers() > 0);

  /**
   * Ends the work, and only this. It may be called again, and after the page or session is gone. What
   * the user can give up has no limit: its page still waits, and would have buttons that do nothing.
   */
  begin(given: Work = {}): () => void {
    const work = { ...given };
    const end = () => {
      clearTimeout(limit);
      this.running.update((running) =>
        running.includes(work) ? running.filter((one) => one !== work) : running,
      );
    };
    const limit = given.giveUp ? undefined : setTimeout(end, limitMs);
    this.running.update((running) => [...running, work]);
    return end;
  }

  /**
   * For work that isn't a single request. It ends with nothing as soon as the user goes on without
   * waiting: what follows on it would come late, and until then its button would do nothing. The caller
   * tells the user, or goes on without it.
   */
  during<T>(work: Promise<T>, message?: string): Promise<T | undefined> {
    return new Promise((resolve, reject) => {
      const end = this.begin({ message, giveUp: () => resolve(undefined) });
      work.finally(end).then(resolve, reject);
    });
  }

  /** For the last work of a session. Until it is done, nobody sees a page, nor by a step back. */
  duringSessionEnd<T>(work: Promise<T>, message: string): Promise<T> {
    return work.finally(this.begin({ message, hidesPages: true }));
  }

  beginStart(start: Start): void {
    this.endStart(start);
    this.starts.update((starts) => [...starts, start]);
  }

  /** For the page that stands at the end of the way, and for whatever goes wrong before it. */
  endStart(start: Start): void {
    this.starts.update((starts) => starts.filter((one) => one !== start));
  }

  /**
   * For whoever wants to leave the page: ends once the overlay is down, and those who waited for an
   * answer have dealt with it. False if the user has gone on without the answer.
   */
  async holdLeaver(): Promise<boolean> {
    const before = this.timesGivenUp;
    this.leavers.update((count) => count + 1);
    await new Promise<void>((resolve) => {
      const watch = effect(
        () => {
          if (this.isShown()) return;
          watch.destroy();
          resolve();
        },
        { injector: this.injector },
      );
    });
    this.leavers.update((count) => count - 1);
    return before === this.timesGivenUp;
  }

  /** The user doesn't wait any longer, so what runs ends without an answer. */
  giveUp(): void {
    this.timesGivenUp++;
    const awaited = this.running();
    this.pageLeft();
    awaited.forEach((work) => work.giveUp?.());
    this.givenUp.next();
  }

  /** What a page was busy with must not cover the next one, nor the same one when it is opened again. */
  pageLeft(): void {
    this.running.update((running) => running.filter(({ hidesPages }) => hidesPages));
  }

  sessionEnded(): void {
    this.running.set([]);
    this.starts.set([]);
  }
}

/** Work that goes on from event to event. It can begin anew, and ends at the latest with its owner. */
export interface BusyWork {
  begin: () => void;
  end: () => void;
}

export function injectBusyWork(): BusyWork {
  const overlay = inject(BusyOverlay);
  let endLast = () => {};
  const end = () => endLast();
  inject(DestroyRef).onDestroy(end);
  return {
    begin: () => {
      end();
      endLast = overlay.begin();
    },
    end,
  };
}
