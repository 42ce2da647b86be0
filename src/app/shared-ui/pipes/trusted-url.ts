export const emptyPage = 'about:blank';

/**
 * An address that may be shown in a frame. One such as "javascript:..." would run with the reader's
 * session, so what is neither of the web nor a file at hand becomes an empty page.
 */
export function trustedUrl(address: string | null | undefined): string {
  // Read as the browser will read it: it skips blanks and line breaks within the scheme.
  const url =
    address && URL.canParse(address, document.baseURI) && new URL(address, document.baseURI);
  if (!url) return emptyPage;
  // On phones the app's own pages have a scheme of their own.
  const own = new URL(document.baseURI).protocol;
  const isTrusted =
    ['http:', 'https:', 'blob:', own].includes(url.protocol) ||
    /^data:application\/pdf[;,]/i.test(url.href);
  return isTrusted ? address : emptyPage;
}
