import { NEVER, Observable, catchError, concatWith, firstValueFrom, of } from 'rxjs';

/**
 * Nothing after a failure: the page words its own outcome. Once the session has ended, a request ends
 * without either, and nobody is to hear of it.
 */
export function answerOrNothing<Answer>(request: Observable<Answer>): Promise<Answer | undefined> {
  return firstValueFrom(
    request.pipe(
      concatWith(NEVER),
      catchError(() => of(undefined)),
    ),
  );
}
