import { AppConstants } from '../../src/app/core/constants/app-constants';
import { CountryList } from '../../src/app/core/constants/country-list';
import { Privileges } from '../../src/app/core/constants/privileges';
import type { OutOfOfficeInfo } from '../../src/app/core/state/user-data';

/** An account at the clinic's identity service. */
export interface IdentityAccount {
  /** Empty until the next sign-in moves the account there. */
  id: string;
  /** A code of an authenticator app is asked for, or a security question has to be chosen first. */
  secondFactor?: 'asked' | 'missing';
}

/** "none": a virtual user, whom the clinic knows and sends links to, and who can't sign in. */
export type AccountState = 'active' | 'pending' | 'disabled' | 'discharged' | 'none';

/** What an alternate contact is to a patient. */
interface ContactTie {
  /** Such as "Daughter". */
  relation: string;
  /** Only an active contact acts for the patient. Who is inactive for all of them can't sign in. */
  status: 'active' | 'inactive' | 'deleted' | 'declined';
}

/** What only alternate contacts have. Read the tie by `tieTo`. */
export interface ContactDetails extends ContactTie {
  /** The contact's id in the clinic's other systems. */
  externalId: string;
  /** By the patient's id: one patient's mother is another's aunt. Else the tie above holds. */
  to?: Readonly<Record<number, ContactTie>>;
}

export interface Person {
  id: number;
  /** The e-mail address. People without an account may have none: it is empty then. */
  username: string;
  /** Where their mail goes, if not there: a household may share an address, but no user name. */
  email?: string;
  /** Empty for people without an account. */
  password: string;
  firstName: string;
  lastName: string;
  /** One of the group ids of `AppConstants`. */
  group: number;
  roleId: number;
  roleName: string;
  siteIds: number[];
  privileges: Privileges[];
  account: AccountState;
  mobile?: string;
  /** Of patients, such as "03/07/1950". */
  dateOfBirth?: string;
  /** A patient's medical record number. */
  mrn?: string;
  gender?: string;
  zip?: string;
  /** Seconds since the epoch. */
  createdAt?: number;
  lastLoginAt?: number;
  /** The channels by which the person wants no notifications. */
  optedOutOf?: ('email' | 'sms')[];
  /** Of `world.userTags`. */
  userTagIds?: number[];
  /** Of `world.linkedBranches`. Such people have none of the clinic's sites and sign in elsewhere. */
  branchId?: number;
  contact?: ContactDetails;
  /** The account was just made; the next sign-in is its first. */
  isFirstLogin?: boolean;
  /** How the account came about, a `duplicateUserRegType` of `AppConstants`. */
  registrationType?: string;
  referralCode?: string;
  /** The password was given out by staff and has to be changed at the first sign-in. */
  mustChangePassword?: boolean;
  /** The clinic's identity service looks after the password. */
  identity?: IdentityAccount;
  /** A one-time code may replace the password, or must come with it. */
  oneTimeCode?: 'instead' | 'also';
  outOfOffice?: OutOfOfficeInfo;
  notificationSound?: string;
  /** 1 or 0. */
  autoHidesNotifications?: number;
  /** Shown in place of the first and last name. */
  ownDisplayName?: string;
  /** The name of their picture in the file store. */
  avatar?: string;
  /** Tells apart the countries that share a dial code. */
  countryIsoCode?: string;
  languages?: string;
  /** The sites that their lists start with. */
  defaultSiteIds?: number[];
  /** What they stored as the default of their visit calendar. */
  visitCalendar?: { view: string; calendarType?: string; timeZone?: string };
  /** A PNG in base64, and whether it goes into documents without being drawn anew. */
  savedSignature?: string;
  useSavedSign?: boolean;
  /** The patients whom a caregiver or an alternate contact looks after. */
  patientIds?: number[];
  partnerId?: number;
}

export type PersonWithAccount = Person & { account: Exclude<AccountState, 'none'> };

export function hasAccount(person: Person): person is PersonWithAccount {
  return person.account !== 'none';
}

/** Caregivers and alternate contacts are in the patient group too, but no patients. */
export function isPatient({ roleName }: Person): boolean {
  return roleName === AppConstants.roleName.patient;
}

export function isCaregiver({ roleName }: Person): boolean {
  return roleName === AppConstants.roleName.caregiver;
}

export function caregiversOf(people: Person[], { id }: Pick<Person, 'id'>): Person[] {
  return people.filter((one) => isCaregiver(one) && one.patientIds?.includes(id));
}

export type Contact = Person & { contact: ContactDetails };

export function tieTo({ contact }: Contact, { id }: Pick<Person, 'id'>): ContactTie {
  return contact.to?.[id] ?? contact;
}

/** As shown beside the name. A caregiver has no relation of their own. */
export function relationTo(person: Person, patient: Pick<Person, 'id'>): string {
  return person.contact ? tieTo(person as Contact, patient).relation : person.roleName;
}

/** False for an alternate contact who is inactive there. */
export function actsFor(person: Person, patient: Pick<Person, 'id'>): boolean {
  const isActive = !person.contact || tieTo(person as Contact, patient).status === 'active';
  return !!person.patientIds?.includes(patient.id) && isActive;
}

/** An alternate contact who doesn't act for the patient, perhaps no longer. */
export function isOutsider(person: Person, patient: Pick<Person, 'id'>): boolean {
  return !!person.contact && !actsFor(person, patient);
}

/** An alternate contact whom no patient needs any more. */
export function isRetired(person: Person): boolean {
  const { contact, patientIds = [] } = person;
  if (!contact) return false;
  const isLeftOut = ({ status }: ContactTie) => status === 'inactive' || status === 'deleted';
  // Somebody who is still being asked has no patient yet, and who has declined may be asked again.
  return patientIds.length
    ? patientIds.every((id) => isLeftOut(tieTo(person as Contact, { id })))
    : isLeftOut(contact);
}

/** A patient's alternate contacts, the inactive ones among them. */
export function contactsOf(people: Person[], { id }: Pick<Person, 'id'>): Contact[] {
  return people.filter((one): one is Contact => !!one.contact && !!one.patientIds?.includes(id));
}

/** A mobile number as the servers send it, its dial code apart. */
export function phoneOf({ mobile = '', countryIsoCode }: Person) {
  const fitting = CountryList.filter(({ dialCode }) => mobile.startsWith(dialCode));
  // "+1268" begins like "+1": only the country that was chosen tells where the dial code ends.
  const chosen = fitting.find(({ code }) => code === countryIsoCode?.toUpperCase());
  const [shortest = ''] = fitting.map(({ dialCode }) => dialCode).sort();
  const countryCode = chosen?.dialCode ?? shortest;
  return { countryCode, mobile: mobile.slice(countryCode.length) };
}

/** Of the demo world only, printed when it starts. */
const password = 'Larkfield-2026!';

const staffPrivileges: Privileges[] = [
  Privileges.chatWithPatients,
  Privileges.chatWithClinician,
  Privileges.chatWithMessageGroups,
  Privileges.sendBroadcaseMessage,
  Privileges.sendMaskedMessage,
  Privileges.showArchive,
  Privileges.signMessage,
  Privileges.tagMessage,
  Privileges.messageForwarding,
  Privileges.inviteToChat,
  Privileges.fillStructuredForms,
  Privileges.viewFormEntries,
  Privileges.requestSignature,
  Privileges.enablePatientActivityHub,
];

export const schedulerPrivileges: Privileges[] = [
  ...staffPrivileges,
  Privileges.manageVisitSchedule,
  Privileges.viewAllVisitSchedule,
  Privileges.allVisitSchedule,
  Privileges.manageStaffAvailability,
  Privileges.allowAddUser,
  Privileges.addVirtualPatientUsers,
  Privileges.allowPatientEnrollment,
  Privileges.allowStaffEnrollment,
];

type Own = Pick<Person, 'id' | 'username' | 'firstName' | 'lastName' | 'siteIds'> & Partial<Person>;

export function staff(own: Own): Person {
  return {
    password,
    group: AppConstants.staffGroupId,
    roleId: 2,
    roleName: 'Nurse',
    privileges: [...staffPrivileges],
    account: 'active',
    ...own,
  };
}

export function patient(own: Own): Person {
  return {
    password,
    group: AppConstants.patientGroupId,
    roleId: AppConstants.roleId.patient,
    roleName: AppConstants.roleName.patient,
    privileges: [Privileges.chatWithClinician],
    account: 'active',
    ...own,
  };
}

export function partner(own: Own): Person {
  return {
    password,
    group: AppConstants.partnerGroupId,
    roleId: AppConstants.roleId.partner,
    roleName: 'Partner',
    privileges: [Privileges.chatWithClinician, Privileges.chatWithPatients],
    account: 'active',
    ...own,
  };
}

/** Somebody whom the clinic knows, and who has no account. */
export function virtual(person: Person): Person {
  return { ...person, account: 'none', password: '', lastLoginAt: undefined };
}

export function caregiver(own: Own & Pick<Person, 'patientIds'>): Person {
  return patient({ roleName: AppConstants.roleName.caregiver, ...own });
}

export function alternateContact(
  own: Own & Pick<Person, 'patientIds'>,
  contact: Partial<ContactDetails> = {},
): Person {
  return patient({
    roleName: AppConstants.roleName.alternateContact,
    contact: { relation: 'Friend', externalId: `AC-${own.id}`, status: 'active', ...contact },
    ...own,
  });
}

/** Who signs in to look around, by what they are; all six have the run of a typical account. */
export const demoAccounts = {
  nurse: 34,
  scheduler: 35,
  patient: 61,
  caregiver: 71,
  /** Of two patients. */
  father: 72,
  partner: 81,
};
