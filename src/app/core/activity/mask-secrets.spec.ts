/*
 * Runs maskSecrets over JSON, form text, addresses and messages that mix them, then over texts it
 * must not touch, and last over a record.
 */
import { describe, expect, it } from 'vitest';
import { maskSecrets } from './mask-secrets';

/**
 * Quote, backslash, comma, brackets and "&" could each end the value too early and let the rest of
 * the secret through.
 */
const secret = 'S3cr"et\\, } ]&';
const login = { userName: 'ann', password: secret, zipcode: 5 };
const masked = { userName: 'ann', password: '***', zipcode: 5 };
const json = JSON.stringify;

describe('secrets in texts', () => {
  // Each level of nesting adds backslashes before the quotes: none, one, then three. Numbers,
  // null, objects and values that are cut off must be replaced as well.
  it.each([
    [json(login), json(masked)],
    [json({ a: [{ b: login }] }), json({ a: [{ b: masked }] })],
    [json({ body: json(login) }), json({ body: json(masked) })],
    [json({ body: json({ body: json(login) }) }), json({ body: json({ body: json(masked) }) })],
    ['{"otp":123456,"code" : null,"id":7}', '{"otp":"***","code" : "***","id":7}'],
    ['{"token":{"value":"]}","n":[1]},"id":7}', '{"token":"***","id":7}'],
    ['{"id":7,"newPassword":"cut of', '{"id":7,"newPassword":"***"'],
    ['userName=ann&password=a%26b&x=1', 'userName=ann&password=***&x=1'],
    [
      `data=${encodeURIComponent(json(login))}&x=%20`,
      `data=${encodeURIComponent(json(masked))}&x=%20`,
    ],
    [
      'https://a.test/login?token=abc&page=2#id_token=x.y.z',
      'https://a.test/login?token=***&page=2#id_token=***',
    ],
    ['/go?to=https%3A%2F%2Fa.test%2F%3Fcode%3Dabc', '/go?to=https%3A%2F%2Fa.test%2F%3Fcode%3D***'],
    [json('failed:\ntoken=abc'), json('failed:\ntoken=***')],
    [
      `Http failure for https://a.test/x?sessionId=abc: 401 with {"accessKey":"abc"}`,
      `Http failure for https://a.test/x?sessionId=*** 401 with {"accessKey":"***"}`,
    ],
  ])('%s', (text, expected) => {
    expect(maskSecrets(text)).toBe(expected);
  });
});

// Names count only as a whole, so zipcode and statusCode stay. "token" as a value has no colon
// after it, and %zz is no percent code.
it.each([
  'zipcode=12345&statusCode=404',
  '{"tokenType":"a","errorCode":5,"type":"token"}',
  '100% of the code is fine: %zz',
  '',
])('leaves %j alone', (text) => {
  expect(maskSecrets(text)).toBe(text);
});

it('masks a copy of a record', () => {
  const record = { data: json(login), list: [{ otp: 1 }] };
  expect(maskSecrets(record)).toEqual({ data: json(masked), list: [{ otp: '***' }] });
  expect(record.list[0].otp).toBe(1);
  // Has to return before the JSON round trip, since JSON.parse can't read undefined.
  expect(maskSecrets(undefined)).toBeUndefined();
});
