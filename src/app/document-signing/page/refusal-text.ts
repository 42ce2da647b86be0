import { GraphqlError } from '../../core/graphql/graphql-client';
import { isUnanswered } from '../../core/http/request-failure';
import type { Failures } from '../../core/ui/failures';

/** What the server said when it refused a call; nothing for any other failure. */
export function refusalText(error: unknown): string | undefined {
  return error instanceof GraphqlError ? error.errors[0]?.message : undefined;
}

export function showFailure(failures: Failures, error?: unknown): void {
  // That the connection is lost passes by, and with it the reason.
  if (!navigator.onLine) failures.show('ERROR_MESSAGES.NOT_SENT_OFFLINE');
  else if (isUnanswered(error)) showDoubt(failures);
  else failures.show(refusalText(error));
}

/** The next try finds out whether it has arrived. */
export function showDoubt(failures: Failures): void {
  failures.show('ERROR_MESSAGES.DOCUMENT_MAY_BE_SENT');
}
