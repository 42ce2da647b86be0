import { AppConstants } from '../../src/app/core/constants/app-constants';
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

export interface Person {
  id: number;
  /** The e-mail address. People without an account may have none: it is empty then. */
  username: string;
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
  /** The patients whom a caregiver looks after. */
  patientIds?: number[];
  partnerId?: number;
}

export type PersonWithAccount = Person & { account: Exclude<AccountState, 'none'> };

export function hasAccount(person: Person): person is PersonWithAccount {
  return person.account !== 'none';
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

const schedulerPrivileges: Privileges[] = [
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
    privileges: staffPrivileges,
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

export const demoPeople: Person[] = [
  staff({
    id: 34,
    username: 'ann.lee@larkfield.test',
    firstName: 'Ann',
    lastName: 'Lee',
    siteIds: [7, 9],
    mobile: '+12125550134',
  }),
  staff({
    id: 35,
    username: 'tom.okafor@larkfield.test',
    firstName: 'Tom',
    lastName: 'Okafor',
    roleId: 4,
    roleName: 'Scheduler',
    privileges: schedulerPrivileges,
    siteIds: [7, 9, 12],
  }),
  staff({
    id: 36,
    username: 'ruth.varga@larkfield.test',
    firstName: 'Ruth',
    lastName: 'Varga',
    roleId: 5,
    roleName: 'Pharmacist',
    siteIds: [7],
    identity: { id: 'ruth' },
  }),
  staff({
    id: 37,
    username: 'sam.brandt@larkfield.test',
    firstName: 'Sam',
    lastName: 'Brandt',
    siteIds: [12],
    account: 'disabled',
  }),

  patient({
    id: 61,
    username: 'maria.santos@mail.test',
    firstName: 'Maria',
    lastName: 'Santos',
    siteIds: [7],
    mobile: '+12125550161',
    dateOfBirth: '03/07/1950',
  }),
  patient({
    id: 62,
    username: 'george.whitlock@mail.test',
    firstName: 'George',
    lastName: 'Whitlock',
    siteIds: [9],
    dateOfBirth: '11/21/1943',
  }),
  patient({
    id: 63,
    username: 'ines.moreau@mail.test',
    firstName: 'Ines',
    lastName: 'Moreau',
    siteIds: [7],
    account: 'pending',
  }),
  patient({
    id: 64,
    username: 'walter.hale@mail.test',
    firstName: 'Walter',
    lastName: 'Hale',
    siteIds: [12],
    account: 'discharged',
  }),

  patient({
    id: 71,
    username: 'joan.whitlock@mail.test',
    firstName: 'Joan',
    lastName: 'Whitlock',
    roleName: AppConstants.roleName.caregiver,
    siteIds: [9],
    patientIds: [62],
  }),

  partner({
    id: 81,
    username: 'nadia.rahman@aldermoor.test',
    firstName: 'Nadia',
    lastName: 'Rahman',
    siteIds: [7],
    partnerId: 301,
  }),
  partner({
    id: 82,
    username: 'leo.fischer@pinewater.test',
    firstName: 'Leo',
    lastName: 'Fischer',
    siteIds: [9],
    partnerId: 302,
  }),
];

/** Who signs in to look around, by what they are; all five have the run of a typical account. */
export const demoAccounts = { nurse: 34, scheduler: 35, patient: 61, caregiver: 71, partner: 81 };
