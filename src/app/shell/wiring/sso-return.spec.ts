/*
 * Checks `readSsoReturn` with a token, a code, an email and none of them. The token `a-b_c` comes
 * back as `a+b/c`, from the URL-safe alphabet to plain base64.
 */
import { readSsoReturn } from './sso-return';

it.each([
  ['vorabel://sso#id_token=a-b_c&state=s', { code: 'a+b/c', scheme: '' }],
  ['vorabel://sso/?code=4%2F0Ad&state=s', { code: '4/0Ad', scheme: 'vorabel://sso' }],
  [
    'vorabel://sso?email=ann%40larkfield.test',
    { code: '', scheme: '', email: 'ann@larkfield.test' },
  ],
])('reads %s', (url, expected) => {
  expect(readSsoReturn(url)).toEqual({ ...expected, url });
});

it('finds no sign-in in the address of a visit', () => {
  expect(readSsoReturn('vorabel://open?type=visit&visitKey=55')).toEqual({});
});
