import { Observable, catchError, firstValueFrom, of } from 'rxjs';

/** Nothing after a failure, which the interceptor has reported; the page words its own outcome. */
export function answerOrNothing<Answer>(request: Observable<Answer>): Promise<Answer | undefined> {
  return firstValueFrom(request.pipe(catchError(() => of(undefined))));
}
