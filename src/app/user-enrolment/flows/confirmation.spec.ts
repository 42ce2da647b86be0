/*
 * Checks which question `showConfirmation` asks and whether it names the chosen user for deletion.
 * Each row holds the changes to a sample duplicate, whether the invitation came from the search,
 * the expected message key and whether a deletion is expected.
 */
import type { DuplicateUser } from '../enrolment.records';
import { showConfirmation } from './confirmation';
import { duplicate, invitation } from './testing';

const plain = 'MESSAGES.GOING_TO_INVITE_USER_WITH_SITE';
const reinvite = 'MESSAGES.WANT_TO_DELETE_AND_REINVITE';

// The tests run as tenant 5, so `tenantid: 6` makes the user one of another tenant. Undefined in
// the first column means that nobody was chosen.
it.each<[Partial<DuplicateUser> | undefined, boolean, string, boolean]>([
  [undefined, true, plain, false],
  [{}, false, plain, false],
  [{}, true, 'MESSAGES.CONVERT_VIRTUAL_PATIENT_TO_REAL', false],
  [{ tenantid: 6 }, false, 'MESSAGES.CONVERT_VIRTUAL_PATIENT_TO_REAL', false],
  [{ user: 'Real', username: 'other@mail.test' }, true, plain, false],
  [{ user: 'Real' }, false, reinvite, true],
  [{ user: 'Real', username: 'other@mail.test', tenantid: 6 }, false, reinvite, true],
  [{ user: 'Real', grp: 2 }, false, 'MESSAGES.CONVERT_USER_TO_ANOTHER_USER', true],
])('with the chosen user %j, from the search: %s, asks %s', (user, fromSearch, key, deletes) => {
  const inviteUserDetails = user && duplicate(user);
  const { question, toDelete } = showConfirmation(
    invitation({ inviteUserDetails, searchPatientInvite: fromSearch }),
    { appName: 'Care', tenantId: 5 },
  );
  expect(question.key).toBe(key);
  // `toBe` compares by identity: the chosen object itself must come back, not a copy.
  expect(toDelete).toBe(deletes ? inviteUserDetails : undefined);
});
