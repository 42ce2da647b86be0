import { FieldTree, SchemaPath } from '@angular/forms/signals';
import { environment } from '../../../environments/environment';
import { AppConstants } from '../../core/constants/app-constants';
import { isSameRecord } from '../../core/helpers/objects';
import { pick } from '../../core/helpers/pick';
import type { UserTag } from '../../patients';
import { phoneRule, whenFilled } from '../../shared-ui/field/field-rules';
import type { DuplicateUser } from '../enrolment.records';

/** What every form asks about a person. Each value is the one that shows and the one that is sent. */
export interface PersonDraft {
  firstName: string;
  lastName: string;
  countryIsoCode: string;
  mobile: string;
  email: string;
  userName: string;
  isUserameSameAsEmail: boolean;
}

/** Where somebody belongs in the clinic. */
export interface Placement {
  siteIds: number[];
  tags: UserTag[];
}

export interface NotificationChoice {
  enableSmsNotifications: boolean;
  enableEmailNotifications: boolean;
}

/** That part of a form which a group of fields shows. */
export type Fields<Draft> = { readonly [Name in keyof Draft]: FieldTree<Draft[Name]> };

export const emptyPerson: PersonDraft = {
  firstName: '',
  lastName: '',
  countryIsoCode: environment.defaultCountryFlag,
  mobile: '',
  email: '',
  userName: '',
  isUserameSameAsEmail: true,
};

/**
 * The draft with the details of a user who was picked among the duplicates. The invitation goes to the
 * address and number that were typed, which may be newer than the stored ones.
 */
export function withPicked<Draft extends PersonDraft>(draft: Draft, user: DuplicateUser): Draft {
  const email = draft.email || (user.username ?? '');
  return {
    ...draft,
    firstName: user.firstname ?? '',
    lastName: user.lastname ?? '',
    mobile: draft.mobile || (user.mobile ?? ''),
    email,
    userName: draft.isUserameSameAsEmail ? email : draft.userName,
  };
}

/** Of these, the next person may have the same. The country belongs to the number. */
const shared = [
  ...['firstName', 'lastName', 'dob', 'countryIsoCode'],
  ...['isUserameSameAsEmail', 'siteIds', 'roleId'],
];

/** The draft without what a picked user's record has filled in, where it wasn't changed since. */
export function withoutPicked<Draft extends object>(
  now: Draft,
  filled: Partial<Draft>,
  typed: Draft,
): Draft {
  const names = Object.keys(typed) as (keyof Draft & string)[];
  const left = names.filter(
    (name) => !shared.includes(name) && isSameRecord([now[name]], [filled[name]]),
  );
  return { ...now, ...pick(typed, ...left) };
}

const { emailPattern } = AppConstants.validationPattern;

/** An empty field shows no error: what is missing is told at Submit. */
export function personRules(path: Record<'mobile' | 'email' | 'userName', SchemaPath<string>>) {
  phoneRule(path.mobile, 'VALIDATION_MESSAGES.INVALID_MOBILE_NUMBER');
  for (const address of [path.email, path.userName]) {
    whenFilled(address, 'VALIDATION_MESSAGES.INVALID_EMAIL', (text) => emailPattern.test(text));
  }
}
