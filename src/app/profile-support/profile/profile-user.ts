import type { UserData } from '../../core/state/user-data';

type Text = string | null;
type LookedAfter = NonNullable<UserData['alternate_contact_patient']>[number];

/** A patient whom the user acts for. The two patient workflows spell the names differently. */
export interface AssociatedPatient {
  userid?: number | string;
  patientId?: number | string;
  displayname?: Text;
  firstName?: Text;
  lastName?: Text;
  firstname?: Text;
  lastname?: Text;
  username?: Text;
  email?: Text;
  mobile?: Text;
  dob?: Text;
  relation?: Text;
}

export type OwnContact = Pick<
  AssociatedPatient,
  'firstName' | 'lastName' | 'email' | 'mobile' | 'relation'
>;

/** The user's record with the fields that only the profile reads. */
export interface ProfileUser extends UserData {
  mobile?: string;
  countryCode?: string;
  countryIsoCode?: string;
  languages?: string;
  dob?: Text;
  zip?: Text;
  caregiver_dob?: Text;
  caregiver_userid?: number | Text;
  associated_user?: AssociatedPatient[] | null;
  alternate_contact_patient?: (AssociatedPatient & LookedAfter)[];
  alternate_contacts?: OwnContact[] | null;
  /** "1" or "0". */
  enable_sms_notifications?: string;
  enable_email_notifications?: string;
  enable_auto_hide_web_notifications?: string;
}
