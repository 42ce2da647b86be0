/*
 * Chains both functions: the text before the caret gives a query, and the query picks the members.
 */
import { membersNamed, mentionQuery } from './mention-query';

const members = [{ displayName: 'Ann Lee' }, { displayName: 'Joanna Park' }];

it.each([
  ['@', ['Ann Lee', 'Joanna Park']],
  ['Ask @AN', ['Ann Lee', 'Joanna Park']],
  ['Ask\u00a0@ann\u00a0', ['Ann Lee']],
  ['\u2060@ann le', ['Ann Lee']],
  ['@ann and @zed', []],
  ['ann@', undefined],
  ['Ann', undefined],
])('offers after "%s" %j', (text, expected) => {
  const found = mentionQuery(text);
  expect(found && membersNamed(members, found.query).map((one) => one.displayName)).toEqual(
    expected,
  );
});
