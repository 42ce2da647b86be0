/** The texts that the interceptor composes for callers speak of status codes, not to users. */
const technicalText = /^Error( Code)?: /;

/** The server's own words about a failure, or a general text where it has none for users. */
export function textForUsers(error: unknown): string {
  return wordsOf(error) || 'ERROR_MESSAGES.SOMETHING_WENT_WRONG';
}

function wordsOf(error: unknown): string | undefined {
  if (typeof error === 'string') return technicalText.test(error) ? undefined : error.trim();
  if (!error || error instanceof Error) return undefined;
  const body = error as {
    customerMessages?: string[];
    data?: { errors?: { message?: string }[] };
    message?: string;
  };
  return body.customerMessages?.[0] || body.data?.errors?.[0]?.message || body.message;
}
