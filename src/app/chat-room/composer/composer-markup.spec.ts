/*
 * Checks the composer's markup functions from end to end: chips and quotes are built by the real
 * helpers, sent through formatMessage and read back by the functions that extract ids. Expected
 * values are exact markup, so a change in how elements are serialised shows up here too.
 */
import {
  formatMessage,
  getMentionedUsers,
  getRepliedTo,
  isBlankMessage,
  mentionChip,
  replyQuote,
  withEmoji,
} from './composer-markup';

/**
 * The name survives outerHTML because a button input keeps its value in the attribute.
 */
const chip = (userId: number, displayName = 'Ann Lee') =>
  mentionChip({ userId, displayName }).outerHTML;
const quote = (id: number, message: string, displayName = 'Maria') =>
  replyQuote({ id: String(id), message, displayName, sent: 1_700_000_000 }, 'Remove');

describe('the composed markup', () => {
  it.each([
    [chip(34, '"><b>Ann'), '<span class="mention" attr.data-target="34">"&gt;&lt;b&gt;Ann</span>'],
    ['one\r\n<div>two &lt;\nthree</div>', 'one<br><div>two &lt;<br>three</div>'],
    ['0.9%20 ml %3Cb%3E', '0.9%20 ml %3Cb%3E'],
    [
      'one<div><br></div><div>two<br></div><div><br></div>\n&nbsp;',
      'one<div><br></div><div>two</div>',
    ],
    ['one<div><img></div><div><br></div>', 'one<div><img></div>'],
  ])('sends %s', (composed, sent) => {
    expect(formatMessage(composed)).toBe(sent);
  });

  it('calls a member as often as she is named, but not from within a quote', () => {
    const quoted = quote(7, formatMessage(chip(36)));
    // Message 7 is quoted twice but listed once, while member 34 is listed twice; member 36 stands
    // only inside the quote and drops out.
    const sent = formatMessage(`${chip(34)} ${quoted}${quote(9, 'b')}${quoted}${chip(34)}`);
    expect(getMentionedUsers(sent)).toEqual([34, 34]);
    expect(getRepliedTo(sent)).toEqual([7, 9]);
    expect(sent).not.toContain('close');
  });

  it('quotes a message without its own quote, and nothing that could run', () => {
    // The surplus closing tags try to end the new quote early.
    const earlier = formatMessage(
      `${quote(7, 'older')}caf\u00c3\u00a9</div></div><img src=x onerror=run()>`,
    );
    const markup = quote(8, earlier, '<img src=y>');
    expect(getRepliedTo(markup)).toEqual([8]);
    expect(markup).toContain('<div class="callout-message">café<img src="x"></div>');
    expect(markup).toContain('<small>&lt;img src=y&gt;</small>');
  });

  // A closing break gives way to the emoji; a quote at the end is never written into.
  it.each([
    ['<br>', '👍'],
    ['a<div>b</div>', 'a<div>b👍</div>'],
    ['a<div><br></div>', 'a<div>👍</div>'],
    ['<div class="callout-content">a</div>', '<div class="callout-content">a</div>👍'],
  ])('puts an emoji behind %s', (markup, expected) => {
    expect(withEmoji(markup, '👍')).toBe(expected);
  });

  // A chip has no text, yet counts as content.
  it.each([
    ['', true],
    ['<div><br></div>&nbsp; \u2060', true],
    [chip(34), false],
    ['<br>0', false],
  ])('takes "%s" for blank: %s', (markup, expected) => {
    expect(isBlankMessage(markup)).toBe(expected);
  });
});
