/**
 * The address when a browser would open it over the web, else nothing. Addresses come from links and
 * messages, and one such as "javascript:..." would run inside the app.
 */
export function webAddress(text: unknown): string | undefined {
  if (typeof text !== 'string' || !text.trim() || !URL.canParse(text, document.baseURI)) {
    return undefined;
  }
  // Read as the browser will read it: it skips blanks and line breaks within the scheme.
  const { protocol, href } = new URL(text, document.baseURI);
  return protocol === 'http:' || protocol === 'https:' ? href : undefined;
}
