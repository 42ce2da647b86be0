/*
 * Defines the staff draft, its empty state and the two checks made on it. The password rule stands
 * alone for live validation and is also used in the list of missing fields, where it applies only
 * if a strong password is needed.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { isBlank } from '../../core/helpers/blank';
import { PersonDraft, Placement, emptyPerson } from '../fields/person-draft';
import { Missing, isUnreachable, missingName, missingSite } from '../fields/required-fields';

export interface StaffDraft extends PersonDraft, Placement {
  roleId: string;
  homeSiteIds: number[];
  staffId: string;
  zipCode: string;
  createPassword: boolean;
  password: string;
  confirmPassword: string;
}

/**
 * The lists are new on each call, except siteIds, which is the caller's own array.
 */
export function emptyStaff(siteIds: number[]): StaffDraft {
  return {
    ...emptyPerson,
    siteIds,
    homeSiteIds: [],
    tags: [],
    roleId: '',
    staffId: '',
    zipCode: '',
    createPassword: false,
    password: '',
    confirmPassword: '',
  };
}

/** The identity service's rule. It waits for the names, which a password must not contain. */
export function passwordValidator({
  password,
  userName,
  firstName,
  lastName,
}: StaffDraft): boolean {
  if ([userName, firstName, lastName].some(isBlank)) return true;
  // Empty parts are dropped because each password contains the empty string: a double space in a
  // name would otherwise forbid them all.
  const forbidden = [
    ...userName.split(AppConstants.usernameDelimitersPattern),
    ...`${firstName} ${lastName}`.split(' '),
  ].filter(Boolean);
  return (
    password.length >= 9 &&
    AppConstants.validationPattern.oktaPasswordPattern.test(password) &&
    !forbidden.some((word) => password.toLowerCase().includes(word.toLowerCase()))
  );
}

export function missingOfStaff(
  staff: StaffDraft,
  needs: Record<'site' | 'staffId' | 'strongPassword', boolean>,
): Missing {
  // The password entries exist only while createPassword is on, so a draft without a password is
  // not held up by them.
  return {
    ...missingSite(staff, needs.site),
    role: !staff.roleId,
    ...missingName(staff),
    staffId: needs.staffId && isBlank(staff.staffId),
    contact: isUnreachable(staff),
    ...(staff.createPassword && {
      userId: isBlank(staff.userName),
      password: isBlank(staff.password),
      passwordRule: needs.strongPassword && !passwordValidator(staff),
      confirmPassword: staff.confirmPassword !== staff.password,
    }),
  };
}
