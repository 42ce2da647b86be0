import { Observable, firstValueFrom, fromEvent, takeUntil } from 'rxjs';

/** The first answer, or nothing once the page is left, which also cancels the request. */
export function whileStaying<T>(request: Observable<T>, stay: AbortSignal): Promise<T | undefined> {
  const left = fromEvent(stay, 'abort');
  return firstValueFrom(request.pipe(takeUntil(left)), { defaultValue: undefined });
}
