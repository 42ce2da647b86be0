import { Service } from '@angular/core';
import { PreloadingStrategy, Route } from '@angular/router';
import { EMPTY, Observable, catchError, switchMap, timer } from 'rxjs';

/** Leaves a slow phone to its first page. What can wait for it begins when this emits. */
export const preloadDelay = timer(3000);

/** Fetches every area in the background, so that later navigations need not wait for a download. */
@Service()
export class PreloadWhenIdle implements PreloadingStrategy {
  preload(_route: Route, load: () => Observable<unknown>): Observable<unknown> {
    return preloadDelay.pipe(
      switchMap(load),
      // A lost download would end all others for good; the area is fetched again when it is opened.
      catchError(() => EMPTY),
    );
  }
}
