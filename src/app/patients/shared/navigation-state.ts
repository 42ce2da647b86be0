import { Signal, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { GuardsCheckEnd, Router } from '@angular/router';
import { filter, map } from 'rxjs';

/**
 * What the page was last opened with. A page whose URL names no patient is used again while it is on
 * the navigation stack, so reading the state once would show the earlier patient. A return without
 * state changes nothing.
 * @param key a field without which the state is not meant for this page
 */
export function injectNavigationState<State extends object>(
  key: keyof State & string,
): Signal<State | undefined> {
  const router = inject(Router);
  const read = () => {
    const state = router.currentNavigation()?.extras.state;
    return state?.[key] ? (state as State) : undefined;
  };
  const ownPath = pathOf(router.currentNavigation()?.finalUrl?.toString() ?? router.url);
  const states = router.events.pipe(
    filter((event) => event instanceof GuardsCheckEnd),
    filter((event) => event.shouldActivate && pathOf(event.urlAfterRedirects) === ownPath),
    map(read),
    filter((state) => state !== undefined),
  );
  return toSignal(states, { initialValue: read() });
}

function pathOf(url: string): string | undefined {
  return url.split(/[?#]/)[0];
}
