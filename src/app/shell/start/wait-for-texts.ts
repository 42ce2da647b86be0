import { inject } from '@angular/core';
import { Route } from '@angular/router';
import { TextService } from '../../core/ui/text-service';

/** The login page starts on its own few texts; every other page needs all of them. */
export function waitForTexts(route: Route): Route {
  if (route.path === 'login' || route.redirectTo) return route;
  return { ...route, resolve: { ...route.resolve, texts: () => inject(TextService).load() } };
}
