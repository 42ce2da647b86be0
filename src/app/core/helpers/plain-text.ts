/** What a reader sees of the markup. A parsed document runs no script and loads no picture. */
export function plainText(markup: string): string {
  if (!/[<&]/.test(markup)) return markup;
  const { body } = new DOMParser().parseFromString(markup, 'text/html');
  // Who is mentioned in a message stands there as a button while it is written.
  for (const input of body.querySelectorAll<HTMLInputElement>('input[type=button]'))
    input.replaceWith(input.value);
  return body.textContent;
}

/** The same, with the lines of a message as they were written. */
export function plainLines(markup: string): string {
  const lines = markup.replace(/<(br|div|p)\b/gi, '\n$&').replace(/<\/(div|p)>(?=[^<])/gi, '$&\n');
  return plainText(lines).trim();
}
