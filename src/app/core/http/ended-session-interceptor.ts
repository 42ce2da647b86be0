import { HttpInterceptorFn } from '@angular/common/http';
import { inject } from '@angular/core';
import { EMPTY, catchError, takeWhile, throwError } from 'rxjs';
import { ApiEndpoints } from '../constants/api-endpoints';
import { SharedService } from '../state/shared-service';

/**
 * What was asked for in a session that is over reaches nobody any more. The next user on this page
 * would see the last one's data, or be signed out because the last one's token is refused.
 */
export const endedSessionInterceptor: HttpInterceptorFn = (request, next) => {
  const shared = inject(SharedService);
  const session = shared.userData()?.authenticationToken;
  if (!session) return next(request);

  const isOver = () => shared.userData()?.authenticationToken !== session;
  // That the server did not hear of the sign-out is for the user who has just signed out.
  const isSignOut = request.url.endsWith(ApiEndpoints.logout);
  return next(request).pipe(
    takeWhile(() => !isOver()),
    catchError((failure: unknown) => (isOver() && !isSignOut ? EMPTY : throwError(() => failure))),
  );
};
