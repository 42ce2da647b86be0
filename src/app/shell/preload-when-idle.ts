import { Service, inject } from '@angular/core';
import { PreloadingStrategy, Route } from '@angular/router';
import {
  EMPTY,
  Observable,
  Subject,
  catchError,
  firstValueFrom,
  race,
  switchMap,
  take,
  timer,
} from 'rxjs';
import { IdleTime } from '../core/helpers/idle-time';

/** Leaves a slow phone to its first page. What can wait for it begins when this emits. */
export const preloadDelay = timer(3000);

const longestWaitMs = 30_000;

interface Waiting {
  route: Route;
  goOn(): void;
}

/**
 * Fetches every area in the background, so that later navigations need not wait for a download.
 * Running an area's code blocks the page for a moment, so it takes one route at a time, and none
 * while the user types.
 */
@Service()
export class PreloadWhenIdle implements PreloadingStrategy {
  private readonly idle = inject(IdleTime);

  private readonly started = firstValueFrom(preloadDelay);
  private readonly waiting: Waiting[] = [];
  private readonly emptied = new Subject<void>();
  private isLoading = false;

  /** Emits when all is loaded, or when that has been put off for long. */
  readonly done = race(this.emptied, timer(longestWaitMs)).pipe(take(1));

  preload(route: Route, load: () => Observable<unknown>): Observable<unknown> {
    return new Observable<void>((turn) => {
      const goOn = () => {
        turn.next();
        turn.complete();
      };
      this.waiting.push({ route, goOn });
      void this.loadInTurn();
    }).pipe(
      switchMap(load),
      // A lost download would end all others for good; the area is fetched again when it is opened.
      catchError(() => EMPTY),
    );
  }

  private async loadInTurn(): Promise<void> {
    if (this.isLoading) return;
    this.isLoading = true;
    await this.started;
    for (;;) {
      await this.idle.next();
      const next = this.waiting.shift();
      if (!next) break;
      const { route, goOn } = next;
      // The router's own loading ends only with the routes below, which wait in this queue too.
      await Promise.allSettled([route.loadChildren?.(), route.loadComponent?.()]);
      goOn();
    }
    this.isLoading = false;
    this.emptied.next();
  }
}
