import { NEVER, Observable, catchError, concatWith, firstValueFrom, of, throwError } from 'rxjs';
import { isUnanswered } from '../core/http/request-failure';
import type { VisitAnswer } from '../schedule-center';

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

/** Stands for the answer to a change that the server may have made. */
export const lostAnswer: VisitAnswer<never> = { success: false };

/** The same for a change. */
export function replyTo<Data>(
  change: Observable<VisitAnswer<Data>>,
): Promise<VisitAnswer<Data> | undefined> {
  return answerOrNothing(
    change.pipe(
      catchError((error: unknown) =>
        isUnanswered(error) ? of(lostAnswer) : throwError(() => error),
      ),
    ),
  );
}
