import { Service } from '@angular/core';
import { EmptyError } from 'rxjs';

/** The texts that the interceptor composes for callers speak of status codes, not to users. */
const technicalText = /^Error( Code)?: /;

/** A request ends without an answer when its user has signed out; it is nothing to the next one. */
const isOfEndedSession = (error: unknown) => error instanceof EmptyError;

/** The last stop of failed calls. It never throws: callers go on with what they have. */
@Service()
export class ErrorReporter {
  /**
   * The interceptor has told the user and the activity log about failed requests, and hands over
   * texts and server records. An `Error` it has not seen: a fault of the app, or a GraphQL answer
   * that carries errors.
   */
  errorHandler(error: unknown): void {
    if (error instanceof Error && !isOfEndedSession(error)) console.error(error);
  }

  /** Has `show` tell the server's own words, or a general text where it has none for users. */
  handleErrorWithToast(error: unknown, show: (text: string) => void): void {
    if (isOfEndedSession(error)) return;
    show(textForUsers(error) || 'ERROR_MESSAGES.SOMETHING_WENT_WRONG');
  }
}

function textForUsers(error: unknown): string | undefined {
  if (typeof error === 'string') return technicalText.test(error) ? undefined : error.trim();
  if (!error || error instanceof Error) return undefined;
  const body = error as {
    customerMessages?: string[];
    data?: { errors?: { message?: string }[] };
    message?: string;
  };
  return body.customerMessages?.[0] || body.data?.errors?.[0]?.message || body.message;
}
