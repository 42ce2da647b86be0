/*
 * Checks which actions the menu offers for a message in a given setting, and what plain text comes
 * from a message's markup.
 */
import { toChatMessage } from '../chat-message';
import type { ChatMessageRecord } from '../chat-records';
import { MenuContext, menuActions, textFromHtml } from './menu-rules';

const onPhone = {
  currentUser: 34,
  takesReplies: true,
  enableTagging: true,
  enableSign: true,
  canCopy: true,
};
const broadcastInBrowser = { takesReplies: false, enableTagging: false, canCopy: false };

// Each row changes a message with id 5 by user 34, who is also the current user, so userid 61
// makes it somebody else's. A sign of 'a.png' takes away only 'sign'. The last id is one of a
// message still being sent, which leaves just 'copy' although the message is the user's own.
it.each<[string, ChatMessageRecord, Partial<MenuContext>, string]>([
  ['an own message', {}, {}, 'reply tag sign copy delete'],
  ["another member's", { userid: 61 }, {}, 'reply tag copy'],
  ['a signed one', { sign: 'a.png' }, {}, 'reply tag copy delete'],
  ['an own broadcast', {}, broadcastInBrowser, 'sign delete'],
  ["somebody else's broadcast", { userid: 61 }, broadcastInBrowser, ''],
  ['a deleted one', { messageStatus: 0 }, {}, ''],
  ['one that is still sending', { id: '1001-34-5' }, {}, 'copy'],
])('offers for %s', (_what, row, context, expected) => {
  const message = toChatMessage({ id: 5, userid: 34, ...row });
  expect(menuActions(message, { ...onPhone, ...context }).join(' ')).toBe(expected);
});

it.each([
  [
    '<span class="mention">Ann</span>\u2060&nbsp;5 &lt; 6<br>&amp;lt;<img src="https://a.test/x">',
    'Ann 5 < 6\n&lt;',
  ],
  ['Take 5 ml<div>3 times</div><div><br></div><div>a day</div>', 'Take 5 ml\n3 times\n\na day\n'],
  [
    '<div><div><small>Ann</small><small>09:45</small><div>Caf\u00c3\u00a9</div></div></div>\u2060Thanks',
    'Ann 09:45 \nCafé\nThanks',
  ],
])('copies %j as its reader sees it', (html, expected) => {
  expect(textFromHtml(html)).toBe(expected);
});
