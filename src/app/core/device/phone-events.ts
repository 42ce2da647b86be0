import { Observable, share } from 'rxjs';
import { PlatformInfo } from './platform-info';

/**
 * Events of a phone plugin. Outside the phone app none of them happens, so nothing is loaded for
 * them. Shared, because the phone hands the event that started the app to its first listener only.
 *
 * `listen` must not return a plugin from a promise: a plugin answers to every name, "then" among
 * them, so the promise would wait for it without end.
 */
export function phoneEvents<T>(
  platform: PlatformInfo,
  listen: (next: (value: T) => void) => Promise<unknown>,
): Observable<T> {
  return new Observable<T>((subscriber) => {
    if (!platform.isNative) return;
    listen((value) => subscriber.next(value)).catch((error) => subscriber.error(error));
  }).pipe(share());
}
