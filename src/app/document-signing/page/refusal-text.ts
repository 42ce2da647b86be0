import { GraphqlError } from '../../core/graphql/graphql-client';
import { escapeHtml } from '../../core/helpers/escape-html';
import type { CommonService } from '../../core/ui/common-service';

/** What the server said when it refused a call; nothing for any other failure. */
export function refusalText(error: unknown): string | undefined {
  return error instanceof GraphqlError ? error.errors[0]?.message : undefined;
}

export function showFailure(common: CommonService, error?: unknown): void {
  // That the connection is lost passes by, and with it the reason.
  if (!navigator.onLine) return common.showMessage('ERROR_MESSAGES.NOT_SENT_OFFLINE');
  const words = refusalText(error);
  common.showMessage(
    words ? escapeHtml(words) : common.getTranslateData('ERROR_MESSAGES.SOMETHING_WENT_WRONG'),
  );
}
