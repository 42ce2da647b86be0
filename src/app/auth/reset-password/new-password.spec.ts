/*
 * Checks two separate things: which message a pair of typed passwords earns first and at which
 * field, and how the identity service's policy judges a password against the user's own names. The
 * first table builds a real signal form from the schema and stubs the policy's answer. The second
 * calls the policy function directly, without a form.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { form } from '@angular/forms/signals';
import { meetsOktaPolicy } from '../../core/session/password-policy';
import { newPasswordSchema } from './new-password';

const ann = { username: 'ann.lee@clinic.test', firstName: 'Annika', secondName: 'Lee' };

// The row of spaces is longer than eight characters, so only the rule on missing text can catch
// it. 'seven77' has seven characters and no repetition, yet the error at the password must come
// first.
it.each([
  ['', '', true, 'FILL_ALL_THE_FIELDS', 'password'],
  ['         ', '         ', true, 'FILL_ALL_THE_FIELDS', 'password'],
  ['seven77', '', true, 'PASSWORD_LENGTH_ERROR', 'password'],
  ['eight888', '', true, 'FILL_ALL_THE_FIELDS', 'confirmPassword'],
  ['eight888', 'other', false, 'PASSWORD_REQUIREMENTS', 'password'],
  ['eight888', 'Eight888', true, 'PASSWORD_MISMATCH', 'confirmPassword'],
  ['eight888', 'eight888', true, undefined, undefined],
])(
  '%j, repeated as %j and allowed: %s, gives %s',
  (password, confirmPassword, isAllowed, text, field) => {
    const rules = newPasswordSchema(() => isAllowed);
    // Signal forms inject what they need, so the form has to be created inside an injection
    // context.
    const typed = TestBed.runInInjectionContext(() =>
      form(signal({ password, confirmPassword }), rules),
    );
    const [error] = typed().errorSummary();
    // Messages are keys such as 'VALIDATION_MESSAGES.PASSWORD_MISMATCH', and the table holds the
    // part after the dot. In the last row there is no error, so both expectations compare
    // undefined with undefined.
    expect(error?.message?.split('.')[1]).toBe(text);
    expect(error?.fieldTree().keyInParent()).toBe(field);
  },
);

// 'Quiet-H7' has eight characters and fails, while 'Quiet-Ha7' has nine and passes.
// 'Sleepy-Harbor7' fails because it contains "lee", the second name, in any case of letters. Blank
// names must be skipped, since an empty string is part of every password.
it.each([
  ['Quiet-Harbor7', ann, true],
  ['Quiet-H7', ann, false],
  ['Quiet-Ha7', ann, true],
  ['quiet-harbor7', ann, false],
  ['QuietHarbor7', ann, false],
  ['My-aNNIKa-77', ann, false],
  ['Sleepy-Harbor7', ann, false],
  ['X-ann.LEE@clinic.test-7', ann, false],
  ['Quiet-Harbor7', { ...ann, firstName: '', secondName: ' ' }, true],
  ['Quiet-Harbor7', {}, true],
])('judges %j at the identity service: %o, %j', (password, user, expected) => {
  expect(meetsOktaPolicy(password, user)).toBe(expected);
});
