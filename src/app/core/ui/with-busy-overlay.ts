import { WritableSignal } from '@angular/core';
import { MonoTypeOperatorFunction, tap } from 'rxjs';

/** For GraphQL requests, which the interceptor shows no overlay for. */
export function withBusyOverlay<T>(
  isLoading: WritableSignal<boolean>,
): MonoTypeOperatorFunction<T> {
  return tap({ subscribe: () => isLoading.set(true), finalize: () => isLoading.set(false) });
}
