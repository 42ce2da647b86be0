import { meetsOktaPolicy } from '../../core/session/password-policy';
import { problemOf } from './new-password';

const ann = { username: 'ann.lee@clinic.test', firstName: 'Annika', secondName: 'Lee' };

it.each([
  ['', '', 'FILL_ALL_THE_FIELDS', 'password'],
  ['         ', '         ', 'FILL_ALL_THE_FIELDS', 'password'],
  ['seven77', '', 'PASSWORD_LENGTH_ERROR', 'password'],
  ['eight888', '', 'FILL_ALL_THE_FIELDS', 'confirmPassword'],
  ['eight888', 'Eight888', 'PASSWORD_MISMATCH', 'confirmPassword'],
])('refuses %j with %j: %s', (password, confirmPassword, text, field) => {
  const problem = problemOf({ password, confirmPassword }, () => true);
  expect(problem).toEqual({ text: `VALIDATION_MESSAGES.${text}`, field });
});

it('asks the rules of the identity service before it compares the two', () => {
  const typed = { password: 'eight888', confirmPassword: 'other' };
  expect(problemOf(typed, () => false)?.text).toBe('VALIDATION_MESSAGES.PASSWORD_REQUIREMENTS');
});

it('takes eight characters, typed twice', () => {
  const typed = { password: 'eight888', confirmPassword: 'eight888' };
  expect(problemOf(typed, () => true)).toBeUndefined();
});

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
