import { HttpContextToken, HttpErrorResponse, HttpInterceptorFn } from '@angular/common/http';
import { retry, throwError, timer } from 'rxjs';
import { hasNoAnswer } from '../http/request-failure';

/** The server answers a repeat of the request like the first one, and does nothing twice. */
export const MAY_BE_REPEATED = new HttpContextToken(() => false);

const repeats = 2;
const pauseMs = 1000;

/** An answer that was lost on its way is asked for again, before anybody hears of a failure. */
export const repeatInterceptor: HttpInterceptorFn = (request, next) => {
  if (!request.context.get(MAY_BE_REPEATED)) return next(request);
  const delay = (failure: unknown) =>
    failure instanceof HttpErrorResponse && hasNoAnswer(failure)
      ? timer(pauseMs)
      : throwError(() => failure);
  return next(request).pipe(retry({ count: repeats, delay }));
};
