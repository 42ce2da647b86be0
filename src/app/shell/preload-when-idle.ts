import { Service } from '@angular/core';
import { PreloadingStrategy, Route } from '@angular/router';
import { EMPTY, Observable, catchError, switchMap, timer } from 'rxjs';

/** Long enough for the first page to have loaded what it needs itself. */
const headStart = 3000;

/** Fetches every area in the background, so that later navigations need not wait for a download. */
@Service()
export class PreloadWhenIdle implements PreloadingStrategy {
  private readonly firstPageIsUp = timer(headStart);

  preload(_route: Route, load: () => Observable<unknown>): Observable<unknown> {
    return this.firstPageIsUp.pipe(
      switchMap(load),
      // A lost download would end all others for good; the area is fetched again when it is opened.
      catchError(() => EMPTY),
    );
  }
}
