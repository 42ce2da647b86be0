import { validateEmail } from '../../core/helpers/validate-email';

/** Who looks for a user name, in the platform's words: "1" is a patient, "0" anybody else. */
export type UserType = '' | '1' | '0';

export const noDetails = { firstName: '', lastName: '', dob: '', email: '', mobile: '' };
export type LookupDetails = typeof noDetails;

/** What is asked of the two ways to reach somebody, of which one is enough. */
export interface ContactRules {
  /** The email address has to look like one. */
  email: boolean;
  mobile: boolean;
}

export const emailAndMobile: ContactRules = { email: true, mobile: true };

export function mobileNumber(entry: string): string {
  return entry.replace(/\D/g, '');
}

/**
 * After each keystroke in either: whichever is filled in frees the other one. Only two empty fields
 * bring a rule back, so an address that is added to a number may look as it likes.
 */
export function rulesAfter(rules: ContactRules, { email, mobile }: LookupDetails): ContactRules {
  if (email.trim()) return { ...rules, mobile: false };
  return mobileNumber(mobile) ? { ...rules, email: false } : emailAndMobile;
}

export function isComplete(
  userType: UserType,
  details: LookupDetails,
  { email, mobile }: ContactRules,
): boolean {
  if (!details.firstName.trim() || !details.lastName.trim()) return false;
  if (userType === '1') return details.dob !== '';
  return (
    (!email || validateEmail(details.email.trim())) && (!mobile || !!mobileNumber(details.mobile))
  );
}

/** What the platform is asked with. It expects the email address encoded once more than usual. */
export function formData(
  userType: UserType,
  { firstName, lastName, dob, email, mobile }: LookupDetails,
): Partial<LookupDetails> {
  const names = { firstName: firstName.trim(), lastName: lastName.trim() };
  if (userType === '1') return { ...names, dob };
  const digits = mobileNumber(mobile);
  return {
    ...names,
    ...(email.trim() && { email: encodeURIComponent(email.trim()) }),
    ...(digits && { mobile: digits }),
  };
}
