/*
 * Checks mayActForSeveral against users who differ in group, role and the two lists of patients.
 */
import type { UserData } from '../state/user-data';
import { mayActForSeveral } from './acts-for-several';

const [lily, max] = [{ userId: 105 }, { userId: 106 }];

// An empty list is passed over, so the two entries of associated_user count, even a bare {}.
// Without any list the length is undefined, which is not 1, so the link's session gives true.
it.each<[string, Partial<UserData>, boolean]>([
  ['a patient', { group: '3', roleName: 'Patient', alternate_contact_patient: [] }, false],
  ['a nurse', { group: '2', roleName: 'Nurse' }, false],
  ['a mother of one', { group: '3', alternate_contact_patient: [max] }, false],
  ['a mother of two', { group: '3', alternate_contact_patient: [lily, max] }, true],
  [
    'a mother of two, by the other list',
    { group: '3', alternate_contact_patient: [], associated_user: [{ userid: 105 }, {}] },
    true,
  ],
  ['a mother with a link', { group: '3', roleName: 'Caregiver' }, true],
])('tells for whom %s acts: %s', (_who, user, expected) => {
  expect(mayActForSeveral(user as UserData)).toBe(expected);
});
