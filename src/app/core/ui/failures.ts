import { Injector, Service, effect, inject } from '@angular/core';
import { Observable, firstValueFrom, from } from 'rxjs';
import { escapeHtml } from '../helpers/escape-html';
import { isOfEndedSession, logError } from '../http/log-error';
import { isUnanswered } from '../http/request-failure';
import { textForUsers } from '../http/text-for-users';
import { SharedService } from '../state/shared-service';
import { type Attempt, Attempts } from './attempts';
import { CommonService } from './common-service';

/** So long the page may take to find out what became of a request whose answer was lost. */
const findingOutMs = 2000;
const doubtId = 'in-doubt';

/** Sees to it that the user hears of what has failed, and only once. */
@Service()
export class Failures {
  private readonly attempts = inject(Attempts);
  private readonly common = inject(CommonService);
  private readonly injector = inject(Injector);
  private readonly shared = inject(SharedService);

  /** Ends what was begun when the last answer was lost. */
  private endDoubt = () => {};

  /**
   * The request's answer, or nothing after a failure. An empty answer is one.
   * @param isDone reads from the page's signals whether what was asked for has been done. Then a lost
   * answer isn't told, or no longer. The request must be `untold`, or the interceptor tells it.
   */
  async answerOf<T>(
    request: Observable<T | null> | Promise<T | null>,
    isDone?: () => boolean,
  ): Promise<T | undefined> {
    const attempt = this.attempts.current();
    if (isDone) this.endDoubt();
    try {
      const answer = await firstValueFrom(from(request));
      if (answer === null) this.show(undefined, attempt);
      return answer ?? undefined;
    } catch (error) {
      if (isDone && isUnanswered(error)) this.tellUntil(isDone, attempt);
      else this.tell(error, attempt);
      return undefined;
    }
  }

  /** What a request threw. */
  tell(error: unknown, attempt?: Attempt): void {
    if (isOfEndedSession(error)) return;
    logError(error);
    // What the interceptor hands over as a text, it has told already unless it has left that to others.
    const text =
      typeof error === 'string' ? this.shared.untoldFailures.get(error) : textForUsers(error);
    if (text) this.show(text, attempt);
  }

  /** A server's own words or a translation key; a general text without either. */
  show(text?: string, attempt?: Attempt): void {
    const message = text ? escapeHtml(text) : 'ERROR_MESSAGES.SOMETHING_WENT_WRONG';
    this.common.showMessage(message, { isFailure: true, attempt });
  }

  private tellUntil(isDone: () => boolean, attempt: Attempt): void {
    const message = 'ERROR_MESSAGES.MAY_HAVE_WORKED';
    const telling = setTimeout(
      () => this.common.showMessage(message, { id: doubtId, isFailure: true, attempt }),
      findingOutMs,
    );
    const watch = effect(() => isDone() && this.endDoubt(), { injector: this.injector });
    this.endDoubt = () => {
      clearTimeout(telling);
      watch.destroy();
      this.common.dismissPopover(doubtId);
    };
  }
}
