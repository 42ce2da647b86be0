import { HttpContext, HttpErrorResponse, HttpInterceptorFn } from '@angular/common/http';
import { inject } from '@angular/core';
import { Observable, takeLast, tap } from 'rxjs';
import { COMES_LATE, IS_AWAITED, isAwaited } from '../http/awaited';
import { BusyOverlay } from '../state/busy-overlay';
import { CALLER_SHOWS_FAILURE } from './app-http-interceptor';

/** For what the user neither waits for nor hears of, whatever it changes. */
export const unseen = new HttpContext().set(CALLER_SHOWS_FAILURE, true).set(IS_AWAITED, false);

/**
 * Raises the busy overlay for what the user waits for: whatever changes something, and each request
 * that asks for it. Who goes on without waiting gives the answer up, as if the line had been cut. Only
 * what fills the page may still come.
 */
export const overlayInterceptor: HttpInterceptorFn = (request, next) => {
  const sent = next(request.clone({ headers: request.headers.delete('loader') }));
  if (!isAwaited(request)) return sent;

  const overlay = inject(BusyOverlay);
  return new Observable((caller) => {
    const { url } = request;
    const error = new TypeError('Given up by the user');
    const giveUp = () => {
      if (!request.context.get(COMES_LATE))
        caller.error(new HttpErrorResponse({ status: 0, url, error }));
    };
    const end = overlay.begin({ giveUp });
    // Lowered before the caller hears of the answer, who may have a question to ask.
    return sent.pipe(takeLast(1), tap({ next: end, error: end, finalize: end })).subscribe(caller);
  });
};
