import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { filter } from 'rxjs';
import { RoutePaths } from '../constants/route-paths';
import { latestNavigation } from './latest-navigation';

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
 * For the constructor of a page whose URL names no record. Such a page is used again while it is on
 * the navigation stack, so it has to hear the state of every navigation to it, not only the first.
 * The way back from a call is none.
 */
export function onPageEntry<State>(enter: (state: Partial<State>) => void): void {
  const router = inject(Router);
  const isPausedByCall = injectIsPausedByCall();
  const opening = router.currentNavigation();
  const ownUrl = opening?.finalUrl ? router.serializeUrl(opening.finalUrl) : router.url;
  const tell = () => {
    const navigation = latestNavigation(router);
    enter((navigation?.extras.state ?? {}) as Partial<State>);
  };

  router.events
    .pipe(
      filter((event) => event instanceof NavigationEnd && event.urlAfterRedirects === ownUrl),
      filter(() => !isPausedByCall()),
      takeUntilDestroyed(),
    )
    .subscribe(tell);
  // At the start of the app the outlet may be drawn only after the first navigation has ended.
  if (!opening) tell();
}
