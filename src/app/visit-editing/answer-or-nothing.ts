import { NEVER, Observable, catchError, concatWith, firstValueFrom, of, throwError } from 'rxjs';
import { isUnanswered } from '../core/http/request-failure';
import type { SavedVisit } from '../schedule-center';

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

/** Stands for the answer to a save that the server may have taken. */
export const lostAnswer: SavedVisit = { success: false };

/** The same for a save. */
export function replyTo(save: Observable<SavedVisit>): Promise<SavedVisit | undefined> {
  return answerOrNothing(
    save.pipe(
      catchError((error: unknown) =>
        isUnanswered(error) ? of(lostAnswer) : throwError(() => error),
      ),
    ),
  );
}
