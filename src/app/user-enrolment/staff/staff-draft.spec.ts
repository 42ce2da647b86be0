/*
 * Checks the password rule and the order in which missing staff fields are reported. The first
 * test varies the password and the names around it; the second fills in one draft step by step and
 * expects the next message each time.
 */
import { firstMissing } from '../fields/required-fields';
import { StaffDraft, emptyStaff, missingOfStaff, passwordValidator } from './staff-draft';

const names = { firstName: 'Mary Jo', lastName: 'Reed', userName: 'nurse.one@lark.test' };

// 'Winter-19' has exactly the nine characters needed and 'Winter-1' is one short. JO and Lark fail
// as parts of the first name and the user name, whatever their case. The blank last name suspends
// the rule, so even 'weak' passes.
it.each([
  ['Winter-19', {}, true],
  ['Winter-1', {}, false],
  ['winter-1999', {}, false],
  ['Winter-JO-19', {}, false],
  ['Winter-Lark-19', {}, false],
  ['weak', { lastName: ' ' }, true],
])('the password %s with %j passes: %s', (password, own, passes) => {
  expect(passwordValidator({ ...emptyStaff([]), ...names, ...own, password })).toBe(passes);
});

it('asks for what is missing from the top down', () => {
  const answers: [string, Partial<StaffDraft>][] = [
    ['SITE_REQUIRED', { siteIds: [7] }],
    ['ROLE_REQUIRED', { roleId: '2' }],
    ['FIRST_NAME_REQUIRED', { firstName: 'Uma' }],
    ['LAST_NAME_REQUIRED', { lastName: 'Reed' }],
    ['STAFF_ID_REQUIRED', { staffId: 'S-1' }],
    ['EMAIL_OR_PHONE_REQUIRED', { mobile: '5550100100' }],
    ['REQUIRED_USERNAME', { userName: 'uma@lark.test' }],
    ['PASSWORD_VALIDATION_REQUIRED', { password: 'weak' }],
    ['PASSWORD_REQUIREMENTS', { password: 'Winter-19' }],
    ['PASSWORD_CONFIRMATION_REQUIRED', { confirmPassword: 'Winter-19' }],
  ];
  // A last name of spaces has to be asked for like an empty one.
  const staff = { ...emptyStaff([]), createPassword: true, lastName: '  ' };
  const asked = (strongPassword = true) =>
    firstMissing(missingOfStaff(staff, { site: true, staffId: true, strongPassword }))?.key;
  for (const [key, answer] of answers) {
    // Asked before the answer is applied, so the array order is itself the expected order.
    expect(asked()).toBe(`VALIDATION_MESSAGES.${key}`);
    Object.assign(staff, answer);
  }
  expect(asked()).toBeUndefined();
  Object.assign(staff, { password: 'weak', confirmPassword: 'weak' });
  expect(asked(false)).toBeUndefined();
});
