/*
 * Checks the message keys by purpose and edition: an invitation changes only the first paragraph,
 * the edition by clinic only has a single text, and deletion reads the same in both editions
 * tried.
 */
import { signUpEditions } from '../../core/config/theme-features';
import { sheetTexts } from './sign-up-component';

const { byInvitation, byClinicOnly } = signUpEditions;

it.each([
  [false, 'health.vorabel.app', ['SIGN_UP_MESSAGE1', 'SIGN_UP_MESSAGE2']],
  [false, byInvitation, ['SIGN_UP_MESSAGE4', 'SIGN_UP_MESSAGE2']],
  [false, byClinicOnly, ['SIGN_UP_MESSAGE3']],
  [true, 'health.vorabel.app', ['DELETE_ACCOUNT_MESSAGE']],
  [true, byInvitation, ['DELETE_ACCOUNT_MESSAGE']],
])('deleting an account: %j, in the edition %s', (isDeleteAccount, edition, expected) => {
  const keys = expected.map((key) => `MESSAGES.${key}`);
  expect(sheetTexts(isDeleteAccount, edition)).toEqual(keys);
});
