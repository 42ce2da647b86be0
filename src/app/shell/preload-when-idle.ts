import { Service, inject } from '@angular/core';
import { PreloadingStrategy, Route } from '@angular/router';
import {
  EMPTY,
  Observable,
  Subject,
  catchError,
  firstValueFrom,
  switchMap,
  take,
  timer,
} from 'rxjs';
import { SESSION_FEATURES } from '../core/areas/session-feature';
import { IdleTime } from '../core/helpers/idle-time';
import { SOCKET_CLIENT } from '../core/socket/socket-client';

/** Leaves a slow phone to its first page. What can wait for it begins when this emits. */
export const preloadDelay = timer(3000);

interface Waiting {
  fetch(): unknown;
  goOn?(): void;
}

/** Not every browser can be told to, nor do the types know of it. */
function savesData(): boolean {
  const { connection } = navigator as { connection?: { saveData?: boolean } };
  return !!connection?.saveData;
}

/**
 * Fetches every area in the background, so that later navigations need not wait for a download.
 * Running an area's code blocks the page for a moment, so it takes one route at a time, and none
 * while the user types.
 */
@Service()
export class PreloadWhenIdle implements PreloadingStrategy {
  private readonly idle = inject(IdleTime);

  /** What a sign-in starts beside the home page. */
  private readonly sessionCode: Waiting[] = [
    ...inject(SESSION_FEATURES),
    inject(SOCKET_CLIENT),
    () => import('./menu/side-menu-component'),
  ].map((fetch) => ({ fetch }));
  private readonly started = firstValueFrom(preloadDelay);
  private readonly waiting: Waiting[] = [];
  private readonly emptied = new Subject<void>();
  private isLoading = false;

  /** Emits when all is loaded. */
  readonly done = this.emptied.pipe(take(1));

  preload(route: Route, load: () => Observable<unknown>): Observable<unknown> {
    // An area that is never opened would cost data for nothing.
    if (savesData() && route.path !== 'home') return EMPTY;
    return new Observable<void>((turn) => {
      const goOn = () => {
        turn.next();
        turn.complete();
      };
      // The router's own loading ends only with the routes below, which wait in this queue too.
      const fetch = () => Promise.all([route.loadChildren?.(), route.loadComponent?.()]);
      this.waiting.push({ fetch, goOn });
      if (route.path === 'home') this.waiting.push(...this.sessionCode);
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
      await Promise.allSettled([next.fetch()]);
      next.goOn?.();
    }
    this.isLoading = false;
    this.emptied.next();
  }
}
