/*
 * Turns the reason of a failed connection into the next step: try again, end the call or show a
 * message. It keeps no count itself, so WebMedia passes in the retries made so far.
 */
import { VideoConstants } from '../../core/constants/video-constants';

const { maxRetryCount, vidyoFailure } = VideoConstants;

/**
 * The values are translation keys, which WebMedia translates.
 */
const toasts = new Map<string, string>([
  [vidyoFailure.miscLocalError, 'CUSTOM_ERROR.TECHNICAL_LOCAL'],
  [vidyoFailure.miscRemoteError, 'CUSTOM_ERROR.TECHNICAL_REMOTE'],
  [vidyoFailure.miscError, 'CUSTOM_ERROR.SERVICE_LOST'],
  [vidyoFailure.miscErrorDisconnect, 'CUSTOM_ERROR.SERVICE_LOST'],
  [vidyoFailure.connectionLost, 'CUSTOM_ERROR.SERVICE_FAILED'],
  [vidyoFailure.connectionFailed, 'CUSTOM_ERROR.SERVICE_FAILED'],
  [vidyoFailure.connectionTimeout, 'CUSTOM_ERROR.SERVICE_TIMEOUT'],
  [vidyoFailure.noResponse, 'CUSTOM_ERROR.NOT_RESPONDING'],
  [vidyoFailure.terminated, 'CUSTOM_ERROR.CONNECTION_LOST'],
]);

/** What follows a failed attempt to connect. After a message the call stays until the user hangs up. */
export function answerToFailure(
  reason: string,
  retries: number,
): 'retry' | 'disconnect' | { toast: string } {
  // With a limit of 3, the counts 0, 1 and 2 give 'retry' and 3 gives 'disconnect'.
  if (reason === vidyoFailure.invalidToken) return retries < maxRetryCount ? 'retry' : 'disconnect';
  if (reason === vidyoFailure.invalidResourceId) return 'disconnect';
  return { toast: toasts.get(reason) ?? 'ERROR_MESSAGES.SOMETHING_WENT_WRONG' };
}
