import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { filter } from 'rxjs';

/**
 * For the constructor of a page whose URL names no record. Such a page is used again while it is on
 * the navigation stack, so it has to hear the state of every navigation to it, not only the first.
 */
export function onPageEntry<State>(enter: (state: Partial<State>) => void): void {
  const router = inject(Router);
  const opening = router.currentNavigation();
  const ownUrl = opening?.finalUrl ? router.serializeUrl(opening.finalUrl) : router.url;
  const tell = () => {
    const navigation = router.currentNavigation() ?? router.lastSuccessfulNavigation();
    enter((navigation?.extras.state ?? {}) as Partial<State>);
  };

  router.events
    .pipe(
      filter((event) => event instanceof NavigationEnd && event.urlAfterRedirects === ownUrl),
      takeUntilDestroyed(),
    )
    .subscribe(tell);
  // At the start of the app the outlet may be drawn only after the first navigation has ended.
  if (!opening) tell();
}
