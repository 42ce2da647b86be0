import { EmptyError } from 'rxjs';

/**
 * For the console. The interceptor has noted in the activity log what requests failed with, and hands
 * over texts and server records. An `Error` it has not seen: a fault of the app, or a GraphQL answer
 * that carries errors.
 */
export function logError(error: unknown): void {
  if (error instanceof Error && !isOfEndedSession(error)) console.error(error);
}

/** A request ends without an answer when its user has signed out; it is nothing to the next one. */
export function isOfEndedSession(error: unknown): boolean {
  return error instanceof EmptyError;
}
