import { DestroyRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { filter } from 'rxjs';
import { RoutePaths } from '../constants/route-paths';
import { latestNavigation } from './latest-navigation';

/** The kit knows a page by this alone, whatever its query. */
export function pathOf(url: string): string {
  return url.split(/[?#]/)[0];
}

/**
 * On iPhones a call is a page of its own. It tells the hooks of the page below whether they run only
 * for the call: what the user has put in there must still be there afterwards.
 */
export function injectIsPausedByCall(): () => boolean {
  const router = inject(Router);
  return () => {
    const navigation = latestNavigation(router);
    return [navigation, navigation?.previousNavigation].some(
      (each) => each?.finalUrl?.toString() === RoutePaths.videoCallPage,
    );
  };
}

/**
 * For the constructor of a page. Pages are used again while they are on the navigation stack, so what
 * belongs to one visit begins here, with the state of the navigation, and not at creation. The way back
 * from a call begins none.
 * @param enter gets a signal that ends once the user has left the page, but not for a call. What waits
 * for an answer asks it before it goes on.
 */
export function onPageEntry<State>(
  enter: (state: Partial<State>, visit: AbortSignal) => void,
): void {
  const router = inject(Router);
  const isPausedByCall = injectIsPausedByCall();
  const opening = router.currentNavigation();
  const ownPath = pathOf(opening?.finalUrl ? router.serializeUrl(opening.finalUrl) : router.url);
  let visit: AbortController | undefined;
  const leave = () => visit?.abort();
  const begin = () => {
    leave();
    visit = new AbortController();
    const navigation = latestNavigation(router);
    enter((navigation?.extras.state ?? {}) as Partial<State>, visit.signal);
  };

  router.events
    .pipe(
      filter((event) => event instanceof NavigationEnd),
      takeUntilDestroyed(),
    )
    .subscribe(({ urlAfterRedirects: url }) => {
      const isStillVisited = visit && !visit.signal.aborted;
      if (pathOf(url) !== ownPath) {
        if (url !== RoutePaths.videoCallPage) leave();
      } else if (!isStillVisited || !isPausedByCall()) begin();
    });
  inject(DestroyRef).onDestroy(leave);
  // At the start of the app the outlet may be drawn only after the first navigation has ended.
  if (!opening) begin();
}
