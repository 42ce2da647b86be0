import {
  type Event,
  type Navigation,
  NavigationCancel,
  NavigationCancellationCode,
  NavigationEnd,
  NavigationError,
  type Router,
} from '@angular/router';

/** The navigation that is under way, else the one that led to the page on the screen. */
export function latestNavigation(router: Router): Navigation | null {
  return router.currentNavigation() ?? router.lastSuccessfulNavigation();
}

/** Whether the user has arrived, or stays. Not at a redirect, or when another navigation takes over. */
export function endsNavigation(event: Event): boolean {
  const isRefused =
    event instanceof NavigationCancel && event.code === NavigationCancellationCode.GuardRejected;
  return isRefused || event instanceof NavigationEnd || event instanceof NavigationError;
}
