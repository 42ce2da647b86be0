/**
 * Reads the servers' encoding of markup and addresses: "%E9" for a character up to U+00FF, "%u2019"
 * for any other. What is not encoded stays, so no text can fail.
 */
export function decodePercent(text: string): string {
  return text.replace(/%(?:u([\da-f]{4})|([\da-f]{2}))/gi, (_, long?: string, short?: string) =>
    String.fromCharCode(parseInt(long ?? short ?? '', 16)),
  );
}

/** Reads UTF-8 as URLs encode it; a text that is not well encoded stays as it is. */
export function decodeOrKeep(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
