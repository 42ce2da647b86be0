/** What a reader sees of the markup. A parsed document runs no script and loads no picture. */
export function plainText(markup: string): string {
  if (!/[<&]/.test(markup)) return markup;
  return new DOMParser().parseFromString(markup, 'text/html').body.textContent;
}

/** The same, with the lines of a message as they were written. */
export function plainLines(markup: string): string {
  const lines = markup.replace(/<(br|div|p)\b/gi, '\n$&').replace(/<\/(div|p)>(?=[^<])/gi, '$&\n');
  return plainText(lines).trim();
}
