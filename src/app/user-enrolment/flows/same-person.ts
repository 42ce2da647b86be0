import { AppConstants } from '../../core/constants/app-constants';
import { formatCalendarDay } from '../../core/helpers/dates';
import type { DuplicateUser } from '../enrolment.records';

/** Colleagues and contacts have no date of birth. */
export interface Identity {
  firstName: string;
  lastName: string;
  dob?: string;
}

export function identityOf({
  firstname = '',
  lastname = '',
  dob,
}: Partial<DuplicateUser>): Identity {
  return { firstName: firstname, lastName: lastname, dob: formatCalendarDay(dob) };
}

/** How the checks name a patient. */
export function byBirthDate({ firstName: firstname, lastName: lastname, dob }: Identity) {
  return { firstname, lastname, dob: formatCalendarDay(dob, AppConstants.dateFormat.dmy) };
}

export function isBornOnOtherDay(dob?: string | null, otherDob?: string | null): boolean {
  const [day, otherDay] = [formatCalendarDay(dob), formatCalendarDay(otherDob)];
  return !!day && !!otherDay && day !== otherDay;
}

/** Undefined where only the user can tell a correction from the next person. */
export function isSamePerson(one: Identity, other: Identity): boolean | undefined {
  const isNamed = nameOf(one) === nameOf(other);
  return isNamed === isBornOnOtherDay(one.dob, other.dob) ? undefined : isNamed;
}

function nameOf({ firstName, lastName }: Identity): string {
  return `${firstName.trim()} ${lastName.trim()}`.toLowerCase();
}
