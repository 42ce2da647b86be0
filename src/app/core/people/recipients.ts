import { AppConstants } from '../constants/app-constants';
import { isFieldOne, isPresent, isTrueValue } from '../helpers/blank';
import { isConfigTrue } from '../helpers/config-flag';
import { toNumberArray } from '../helpers/lists';
import { validateEmail } from '../helpers/validate-email';
import { RecipientRow } from '../ui/display-names';

/** A person as the lists of possible recipients carry one. Flags come as text, number or boolean. */
export interface RecipientRecord extends RecipientRow {
  userId: number | string;
  userName?: string;
  email?: string | null;
  mobile?: string | null;
  countryCode?: string | null;
  /** People who can sign in have one. */
  password?: unknown;
  passwordStatus?: unknown;
  isVirtual?: unknown;
  alternateContacts?: readonly { tenantRoleId?: number | string }[] | null;
  enable_email_notifications?: unknown;
  enable_sms_notifications?: unknown;
  hasAnyContactMethod?: unknown;
  hasValidEmail?: unknown;
  emailOptedOut?: unknown;
  hasValidMobile?: unknown;
  smsOptedOut?: unknown;
  [field: string]: unknown;
}

export type ShapedRecipient<Row extends RecipientRecord = RecipientRecord> = Row & {
  id: number | string;
  /** A tap opens the list of those who can act for this person, and does not choose the person. */
  patientClick: boolean;
};

/** What the organisation has decided about reaching people. */
export interface RecipientRules {
  /** People without an account get links. */
  sendsLinks: boolean;
  /** Only addresses and numbers that were verified get any. */
  verifiesContacts: boolean;
  /** Others act for patients, if their role may sign. */
  hasAlternateContacts: boolean;
  signatureByRoles?: unknown;
}

/** Whether a message would reach somebody who is not in the app. */
export function isReachable(user: RecipientRecord, sendsLinks: boolean): boolean {
  if (isConfigTrue(user.password)) return true;
  if (!Object.hasOwn(user, 'hasAnyContactMethod')) return sendsLinks && isOptedIn(user);
  const isYes = (field: string) => isTrueValue(user[field]);
  return (
    isYes('hasAnyContactMethod') &&
    ((isYes('hasValidEmail') && !isYes('emailOptedOut')) ||
      (isYes('hasValidMobile') && !isYes('smsOptedOut')))
  );
}

export function isOptedIn(user: RecipientRecord): boolean {
  return (
    (validateEmail(user.email) && isFieldOne(user, 'enable_email_notifications')) ||
    (hasNumber(user) && isFieldOne(user, 'enable_sms_notifications'))
  );
}

export function shapeRecipient<Row extends RecipientRecord>(
  user: Row,
  rules: RecipientRules,
): ShapedRecipient<Row> {
  const contacts = mayContactsSign(user, rules) ? user.alternateContacts : undefined;
  const isVirtual = isTrueValue(user.isVirtual);
  const cannotBeReached =
    isVirtual && !rules.verifiesContacts && !validateEmail(user.userName) && !hasNumber(user);
  const shaped = {
    ...user,
    id: user.userId,
    dateOfBirth: shownBirthDate(user),
    patientClick: rules.sendsLinks ? cannotBeReached && !!contacts?.length : isVirtual,
  };
  if (!contacts) delete shaped.alternateContacts;
  return shaped;
}

/** Children have no account: their caregiver's date tells whose it is. */
export function shownBirthDate({ dateOfBirth, careGiver, role }: RecipientRow): string | number {
  const isPatient = Number(role) === AppConstants.roleId.patient;
  return (isPatient && isPresent(careGiver?.dob) ? careGiver.dob : dateOfBirth) ?? '';
}

function mayContactsSign({ alternateContacts }: RecipientRecord, rules: RecipientRules): boolean {
  const [first] = alternateContacts ?? [];
  if (!rules.hasAlternateContacts || !isPresent(first?.tenantRoleId)) return true;
  // A list may hold the ids one by one or all in one text.
  const roles = toNumberArray(String(rules.signatureByRoles ?? ''));
  return roles.includes(Number(first.tenantRoleId));
}

function hasNumber({ mobile, countryCode }: RecipientRecord): boolean {
  return isPresent(mobile) && isPresent(countryCode);
}
