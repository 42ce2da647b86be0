import { HttpInterceptorFn } from '@angular/common/http';
import { inject } from '@angular/core';
import { EMPTY, catchError, filter, throwError } from 'rxjs';
import { StartEndpoints } from '../constants/start-endpoints';
import { SharedService } from '../state/shared-service';

/** The session's token travels in one of these. */
const tokenHeaders = ['Authentication-Token', 'Authorization', 'authorizationtoken'];

/**
 * What was asked for with the token of a session that is over reaches nobody any more. The next user
 * on this page would see the last one's data, or be signed out because the last one's token is
 * refused. Its stream ends empty, so that nobody is left waiting.
 */
export const endedSessionInterceptor: HttpInterceptorFn = (request, next) => {
  if (!tokenHeaders.some((name) => request.headers.get(name))) return next(request);
  const shared = inject(SharedService);
  const before = shared.endedSessions;
  const isOver = () => shared.endedSessions !== before;
  // That the server did not hear of the sign-out is for the user who has just signed out.
  const isSignOut = request.url.endsWith(StartEndpoints.logout);
  return next(request).pipe(
    filter(() => !isOver()),
    catchError((failure: unknown) => (isOver() && !isSignOut ? EMPTY : throwError(() => failure))),
  );
};
