/*
 * Covers both kinds of quotes, text that already holds an entity, zero and null.
 */
import { escapeHtml } from './escape-html';

it.each([
  [`<img src=x onerror="go('1')">`, '&lt;img src=x onerror=&quot;go(&#39;1&#39;)&quot;&gt;'],
  ['R&amp;D', 'R&amp;amp;D'],
  [0, '0'],
  [null, ''],
])('escapes %j', (value, expected) => {
  expect(escapeHtml(value)).toBe(expected);
});
