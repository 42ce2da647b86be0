import { FieldState, FieldTree, SchemaPath } from '@angular/forms/signals';
import { environment } from '../../../environments/environment';
import { AppConstants } from '../../core/constants/app-constants';
import type { UserTag } from '../../patients';
import { findCountry } from '../../shared-ui/country/find-country';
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

export function isoCodeOf(dialCode?: string | null, isoCode?: string | null): string {
  return findCountry(dialCode, isoCode)?.code ?? emptyPerson.countryIsoCode;
}

/**
 * The draft with the details of a user who was picked among the duplicates. The invitation goes to the
 * address and number that were typed, which may be newer than the stored ones.
 */
export function withPicked<Draft extends PersonDraft>(draft: Draft, user: DuplicateUser): Draft {
  const email = draft.email || (user.username ?? '');
  const { mobile, country_code: dialCode, countryIsoCode } = user;
  return {
    ...draft,
    firstName: user.firstname ?? '',
    lastName: user.lastname ?? '',
    // A country belongs to its number.
    ...(!draft.mobile && mobile && { mobile, countryIsoCode: isoCodeOf(dialCode, countryIsoCode) }),
    email,
    userName: draft.isUserameSameAsEmail ? email : draft.userName,
  };
}

/** A form about one person. Not all of them ask for everything. */
export type PersonFields = Fields<PersonDraft> &
  Partial<Fields<{ dob: string }>> &
  AnyField &
  Iterable<[string, AnyField]>;

type AnyField = () => Pick<FieldState<unknown>, 'dirty' | 'reset' | 'value'>;

/** A name or birthday that both have counts as untyped. The rest is chosen for many in a row. */
const lasting = [
  ...['firstName', 'lastName', 'dob', 'roleId', 'siteIds', 'homeSiteIds'],
  ...['partnerOnbehalf', 'sendInvitation', 'createPassword', 'isCaregiverSignup', 'showPrefilled'],
];

/**
 * The form goes on with the next person, who has typed over the last one: they keep only what was
 * typed since the form was reset.
 */
export function clearUntyped(form: PersonFields, empty: PersonDraft): void {
  const { mobile, email, userName, isUserameSameAsEmail } = form;
  // A country belongs to its number, and the switch to a user name that was typed.
  const kept = [
    ...lasting,
    mobile().dirty() && 'countryIsoCode',
    userName().dirty() && 'isUserameSameAsEmail',
  ];
  for (const [name, field] of form) {
    if (kept.includes(name) || field().dirty()) continue;
    field().value.set(empty[name as keyof PersonDraft]);
  }
  if (isUserameSameAsEmail().value()) userName().value.set(email().value());
}

const { emailPattern } = AppConstants.validationPattern;

/** An empty field shows no error: what is missing is told at Submit. */
export function personRules(path: Record<'mobile' | 'email' | 'userName', SchemaPath<string>>) {
  phoneRule(path.mobile, 'VALIDATION_MESSAGES.INVALID_MOBILE_NUMBER');
  for (const address of [path.email, path.userName]) {
    whenFilled(address, 'VALIDATION_MESSAGES.INVALID_EMAIL', (text) => emailPattern.test(text));
  }
}
