import { GraphqlError } from '../../core/graphql/graphql-client';
import type { Failures } from '../../core/ui/failures';

/** What the server said when it refused a call; nothing for any other failure. */
export function refusalText(error: unknown): string | undefined {
  return error instanceof GraphqlError ? error.errors[0]?.message : undefined;
}

export function showFailure(failures: Failures, error?: unknown): void {
  // That the connection is lost passes by, and with it the reason.
  failures.show(navigator.onLine ? refusalText(error) : 'ERROR_MESSAGES.NOT_SENT_OFFLINE');
}
