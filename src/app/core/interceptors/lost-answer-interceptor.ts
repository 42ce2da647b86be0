import { HttpErrorResponse, HttpInterceptorFn, HttpResponse } from '@angular/common/http';
import { inject } from '@angular/core';
import { tap } from 'rxjs';
import { changesSomething } from '../http/changes-something';
import { hasNoAnswer } from '../http/request-failure';
import { SharedService } from '../state/shared-service';

/**
 * A change without an answer may have been made. What is open may be out of date then, and is loaded
 * anew as soon as the servers answer again.
 */
export const lostAnswerInterceptor: HttpInterceptorFn = (request, next) => {
  const shared = inject(SharedService);
  return next(request).pipe(
    tap({
      next: (event) => {
        if (!(event instanceof HttpResponse) || !shared.isAnswerLost()) return;
        shared.isAnswerLost.set(false);
        shared.outdated.next();
      },
      error: (failure: unknown) => {
        if (
          failure instanceof HttpErrorResponse &&
          hasNoAnswer(failure) &&
          changesSomething(request)
        )
          shared.isAnswerLost.set(true);
      },
    }),
  );
};
