/*
 * Works out which required fields of a draft are blank and turns the first of them into a message.
 * The functions that look at a draft return partial maps of flags, which can be spread into one
 * object. `firstMissing` then goes by key order, so the order of spreading decides which field is
 * told first.
 */
import type { AppConstants } from '../../core/constants/app-constants';
import { isBlank } from '../../core/helpers/blank';
import type { UserMessage } from '../flows/invitation';
import type { PersonDraft, Placement } from './person-draft';

export type RequiredField = keyof typeof AppConstants.inviteUserValidationFields | 'passwordRule';

const validationMessages: Readonly<Record<RequiredField, string>> = {
  role: 'VALIDATION_MESSAGES.ROLE_REQUIRED',
  siteId: 'VALIDATION_MESSAGES.SITE_REQUIRED',
  firstName: 'VALIDATION_MESSAGES.FIRST_NAME_REQUIRED',
  lastName: 'VALIDATION_MESSAGES.LAST_NAME_REQUIRED',
  staffId: 'VALIDATION_MESSAGES.STAFF_ID_REQUIRED',
  contact: 'VALIDATION_MESSAGES.EMAIL_OR_PHONE_REQUIRED',
  dob: 'VALIDATION_MESSAGES.DATE_OF_BIRTH_REQUIRED',
  mrnForPatients: 'VALIDATION_MESSAGES.MRN_REQUIRED',
  delegatedRole: 'VALIDATION_MESSAGES.DELEGATED_STAFF_ROLE_REQUIRED',
  password: 'VALIDATION_MESSAGES.PASSWORD_VALIDATION_REQUIRED',
  passwordRule: 'VALIDATION_MESSAGES.PASSWORD_REQUIREMENTS',
  confirmPassword: 'VALIDATION_MESSAGES.PASSWORD_CONFIRMATION_REQUIRED',
  userId: 'VALIDATION_MESSAGES.REQUIRED_USERNAME',
  relation: 'VALIDATION_MESSAGES.REQUIRED_RELATION',
};

/** Whether each field is missing, in the order in which a form asks for them. */
export type Missing = Partial<Record<RequiredField, boolean>>;

/**
 * With `{ firstName: false, lastName: true, contact: true }` this gives `lastName` and its
 * message. When no flag is true it gives undefined.
 */
export function firstMissing(
  missing: Missing,
): (UserMessage & { field: RequiredField }) | undefined {
  const field = (Object.keys(missing) as RequiredField[]).find((name) => missing[name]);
  return field && { field, key: validationMessages[field] };
}

/**
 * Where there is only one site, an empty `siteIds` doesn't count as missing.
 */
export function missingSite(
  { siteIds }: Pick<Placement, 'siteIds'>,
  isMultiSite: boolean,
): Missing {
  return { siteId: isMultiSite && siteIds.length === 0 };
}

export function missingName({ firstName, lastName }: PersonDraft): Missing {
  return { firstName: isBlank(firstName), lastName: isBlank(lastName) };
}

export function isUnreachable({ mobile, email }: PersonDraft): boolean {
  return isBlank(mobile) && isBlank(email);
}

/**
 * `contact` comes after the names, so a blank name is told before a missing address or number.
 */
export function missingOfPerson(person: PersonDraft): Missing {
  return { ...missingName(person), contact: isUnreachable(person) };
}
