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
  Partial<Fields<OwnDetails & NotificationChoice & { dob: string }>> &
  ResettableForm;

type ResettableForm = () => Pick<FieldState<unknown>, 'reset'>;

/** What somebody else has not, even where they have the same role and site. */
type OwnDetails = Record<
  | ('zipCode' | 'mrnForPatient' | 'staffId' | 'relation' | 'contactAlternateContactId')
  | ('password' | 'confirmPassword'),
  string
>;

/**
 * The form goes on with the next person, who has typed over the last one: they keep only what was
 * typed since the form was reset.
 */
export function clearUntyped(form: PersonFields): void {
  const { countryIsoCode, mobile, email, userName, isUserameSameAsEmail: isSame } = form;
  const { zipCode, mrnForPatient, staffId, relation, contactAlternateContactId } = form;
  const ids = [mrnForPatient, staffId, contactAlternateContactId];
  const own = [mobile, email, zipCode, relation, ...ids, form.password, form.confirmPassword];
  // A country belongs to its number.
  if (!mobile().dirty() && !countryIsoCode().dirty())
    countryIsoCode().value.set(emptyPerson.countryIsoCode);
  for (const field of own) {
    if (field && !field().dirty()) field().value.set('');
  }
  for (const choice of [form.enableSmsNotifications, form.enableEmailNotifications]) {
    if (choice && !choice().dirty()) choice().value.set(true);
  }
  const isChosen = isSame().dirty() || userName().dirty();
  if (isChosen && !isSame().value()) return;
  isSame().value.set(true);
  userName().value.set(email().value());
}

const { emailPattern } = AppConstants.validationPattern;

/** An empty field shows no error: what is missing is told at Submit. */
export function personRules(path: Record<'mobile' | 'email' | 'userName', SchemaPath<string>>) {
  phoneRule(path.mobile, 'VALIDATION_MESSAGES.INVALID_MOBILE_NUMBER');
  for (const address of [path.email, path.userName]) {
    whenFilled(address, 'VALIDATION_MESSAGES.INVALID_EMAIL', (text) => emailPattern.test(text));
  }
}
