/*
 * Supplies specs with a clinic, a duplicate and an invitation that are complete by default. The
 * builders spread the caller's fields last, so a test names only what matters to it.
 */
import type { DuplicateUser, UserInfo } from '../enrolment.records';
import { emptyPerson } from '../fields/person-draft';
import type { Invitation } from './invitation';
import { Clinic, enrolmentRecord, userInfoOf } from './requests';

export const clinic: Clinic = {
  sites: [
    { id: 7, name: 'Harbour' },
    { id: 9, name: 'Eastgate' },
  ],
  forcesPartial: false,
  hasAlternateContacts: true,
  patientSystemId: 1,
  staffSystemId: 2,
  registrationToken: 'reg',
  now: '2026-12-26 10:00:00',
};

/** A virtual patient of the own branch, whose id is 5. */
export function duplicate(fields: Partial<DuplicateUser> = {}): DuplicateUser {
  const person = { userid: '40', username: 'zoe@mail.test', displayname: 'Zoe Abbott' };
  return { ...person, tenantid: '5', grp: '3', user: 'Virtual', ...fields };
}

/** A patient's full invitation. */
export function invitation(
  fields: Partial<Invitation> = {},
  info: Partial<UserInfo> = {},
): Invitation {
  // There is an address but no mobile number; the invitation counts as full because
  // enrolmentRecord is told so below, not because the fields were checked.
  const userInfo = userInfoOf({ ...emptyPerson, email: 'zoe@mail.test' }, 'patient', clinic);
  return {
    currentInviteTab: 'patient',
    registerUserData: enrolmentRecord(true, { ...userInfo, ...info }),
    ...fields,
  };
}
