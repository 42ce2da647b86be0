import type { AppConstants } from '../../src/app/core/constants/app-constants';
import type { ChatThreadTypeNumber } from '../../src/app/core/constants/chat-enumerations';
import type { Privileges } from '../../src/app/core/constants/privileges';
import type { OutOfOfficeInfo } from '../../src/app/core/state/user-data';

/** The clinic's records as its servers keep them; each area turns them into its own answers. */

export interface Tenant {
  id: number;
  key: string;
  name: string;
  /** Settings under their `ConfigKeys`; "1" means on. */
  config: Record<string, string>;
}

export interface Site {
  id: number;
  name: string;
  registrationId: string;
  /** Settings that hold for this site in place of the clinic's. */
  config: Record<string, string>;
}

/** Another organisation that the clinic works with. */
export interface PartnerOrganisation {
  id: number;
  name: string;
  isNursingAgency: boolean;
}

/** An organisation's own sign-in, for everybody whose mail address ends in its domain. */
export interface IdentityProvider {
  domain: string;
  name: string;
  /** By this id it knows the app. */
  clientId: string;
  /** Its people sign in to the learning platform on the way. */
  hasLearningPlatform?: boolean;
}

/** Another system whose users open the app for one of their patients. */
export interface PartnerSystem {
  name: string;
  /** By this id the clinic's servers know it. */
  externalId: string;
  /** By this id it knows the app. */
  clientId: string;
  /** The person who uses it. */
  userId: number;
  documentTypes: { id: number; name: string }[];
}

export interface FormType {
  id: number;
  name: string;
  /** Who fills it in. */
  type: string;
  isActive: boolean;
}

/** An account at the clinic's identity service. */
export interface IdentityAccount {
  /** Empty until the next sign-in moves the account there. */
  id: string;
  /** A code of an authenticator app is asked for, or a security question has to be chosen first. */
  secondFactor?: 'asked' | 'missing';
}

export type AccountState = 'active' | 'pending' | 'disabled' | 'discharged';

export interface Person {
  id: number;
  username: string;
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

export interface Message {
  id: number;
  fromId: number;
  /** HTML, as people write it. */
  text: string;
  /** Seconds since the epoch, like all times here. */
  sent: number;
  deliveredTo: number[];
  readBy: number[];
}

export interface Thread {
  id: number;
  kind: (typeof ChatThreadTypeNumber)[keyof typeof ChatThreadTypeNumber];
  subject: string;
  siteId: number;
  memberIds: number[];
  /** Oldest first, never empty. */
  messages: Message[];
  archivedBy: number[];
  pinnedBy: number[];
}

/** A word by which staff find messages again. */
export interface Tag {
  id: number;
  name: string;
  /** Who may use it, one of `AppConstants.tagUserTypes`. */
  userType: string;
  bgColor: string;
}

export interface FormEntry {
  id: number;
  name: string;
  state: 'pending' | 'completed' | 'archived' | 'draft';
  /** Who sees it in the form center. */
  userIds: number[];
  patientId: number;
  sent: number;
}

export interface SignatureRequest {
  id: number;
  name: string;
  state: 'pending' | 'signed' | 'archived';
  userIds: number[];
  patientId: number;
  createdOn: number;
}

export interface Banner {
  id: number;
  subject: string;
  /** HTML. */
  text: string;
  kind: keyof (typeof AppConstants)['alertTypes'];
  /** Such as "2026-12-26". */
  startsOn: string;
  tenantIds: number[];
  siteIds: number[];
}

/** An e-mail or text message that the servers sent somebody. */
export interface Letter {
  to: string;
  text: string;
}

/** A phone as it last registered for notifications. */
export interface Device {
  userId: number;
  /** What the phone's own push service calls it. */
  token: string;
}
