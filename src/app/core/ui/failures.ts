import { Service, inject } from '@angular/core';
import { Observable, firstValueFrom, from } from 'rxjs';
import { escapeHtml } from '../helpers/escape-html';
import { ErrorReporter } from '../http/error-reporter';
import { SharedService } from '../state/shared-service';
import { type Attempt, Attempts } from './attempts';
import { CommonService } from './common-service';

/** Sees to it that the user hears of what has failed, and only once. */
@Service()
export class Failures {
  private readonly attempts = inject(Attempts);
  private readonly common = inject(CommonService);
  private readonly errors = inject(ErrorReporter);
  private readonly shared = inject(SharedService);

  /** The request's answer, or nothing after a failure. An empty answer is one. */
  async answerOf<T>(request: Observable<T | null> | Promise<T | null>): Promise<T | undefined> {
    const attempt = this.attempts.current();
    try {
      const answer = await firstValueFrom(from(request));
      if (answer === null) this.show(undefined, attempt);
      return answer ?? undefined;
    } catch (error) {
      this.tell(error, attempt);
      return undefined;
    }
  }

  /** What a request threw. */
  tell(error: unknown, attempt?: Attempt): void {
    this.errors.errorHandler(error);
    // What the interceptor hands over as a text it has shown, but for some of the core service's.
    if (typeof error !== 'string' || error === this.shared.untoldFailure())
      this.errors.handleErrorWithToast(error, (text) => this.show(text, attempt));
  }

  /** A server's own words or a translation key; a general text without either. */
  show(text?: string, attempt?: Attempt): void {
    const message = text ? escapeHtml(text) : 'ERROR_MESSAGES.SOMETHING_WENT_WRONG';
    this.common.showMessage(message, { isFailure: true, attempt });
  }
}
