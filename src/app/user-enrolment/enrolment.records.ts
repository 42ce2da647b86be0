import type { AppConstants } from '../core/constants/app-constants';

/** Ids and codes come as text or as numbers. */
export type WireId = number | string;

export type InviteTab = keyof typeof AppConstants.inviteTab;

export interface TenantRole {
  id: WireId;
  name: string;
  vorabel_role_id: WireId;
}

export interface DelegatedRole {
  id: WireId;
  vorabelRoleId: WireId;
  displayName: string;
}

// Checks

/** Each check sends only the fields that it asks about. */
export interface UserCheckRequest {
  operation: string;
  firstname?: string;
  lastname?: string;
  /** The user name. */
  email?: string;
  /** Day first: "07-03-1950" is 7 March. */
  dob?: string;
  /** An MRN or a staff id is given. */
  esiOperation?: boolean;
  MRNumber?: string;
  externalSystemId?: WireId;
  inviteChecking?: boolean;
  /** The user who is being edited, and so no duplicate. */
  userId?: WireId;
  siteIds?: string;
  tenantId?: WireId;
  tenantRole?: WireId;
  page?: string;
}

/** An existing user who may be the one to invite. */
export interface DuplicateUser {
  userid: WireId;
  tenantid: WireId;
  tenantKey?: string;
  firstname?: string;
  lastname?: string;
  displayname?: string;
  username?: string;
  mobile?: string;
  /** Not every server tells the country of the number. */
  country_code?: string;
  countryIsoCode?: string;
  zip?: string;
  dob?: string | null;
  mrnForStaff?: string;
  tenantRoleId?: WireId;
  avatar?: string;
  grp?: WireId;
  /** `AppConstants.realUser` or `virtualUser`. */
  user?: string;
  /** Seconds since the epoch. */
  active_since?: WireId | null;
  registration_type?: WireId;
  status?: WireId;
  associateCaregiverCount?: WireId | null;
  associatePatientsCount?: WireId | null;
  /** Not the server's: how the form has saved them last. It may have invited them, too. */
  sent?: VirtualUserRequest;
}

export interface UserExistsReply {
  userExist?: boolean;
  esiExist?: boolean;
  sameTenant?: boolean;
  crossTenant?: boolean;
  tenantName?: string;
  /** These five describe whoever holds the MRN or staff id. */
  userid?: WireId;
  displayname?: string;
  firstname?: string;
  lastname?: string;
  dob?: string | null;
  data?: {
    userid?: WireId;
    tenantid?: WireId;
    realUser?: unknown;
    displayname?: string;
    usersList?: DuplicateUser[];
    users?: { userType?: string };
  } | null;
}

export interface StaffExistsReply {
  /** One of `AppConstants.staffExistsStatus`; any other means that nobody was found. */
  status?: WireId;
  uid?: WireId;
}

// Users without an account

export interface NotificationFlags {
  enableSmsNotifications: number;
  enableEmailNotifications: number;
}

export interface ContactFields {
  firstName: string;
  lastName: string;
  email: string;
  mobile: string;
  countryCode: string;
  countryIsoCode?: string;
  ESIValue: string;
  relation?: string;
}

export interface VirtualUserRequest extends Partial<NotificationFlags> {
  email?: string;
  firstname: string;
  lastname: string;
  dob: string;
  countryCode?: string;
  countryIsoCode?: string;
  cell?: string;
  zipcode: string;
  mrn: string;
  externalSystemId: WireId;
  companyNursingAgency?: string;
  tenantRoleId: WireId;
  source: string;
  userType: InviteTab;
  /** Not sent, these stay as they are. */
  tags?: string[];
  siteIds: string;
  /** The patient to update; empty for a new one. */
  virtualPatientId?: WireId;
  homeSiteId?: number;
  /** The user name. */
  userId?: string;
  emailVerified?: number;
  mobileVerified?: number;
  vorabelRoleId?: WireId;
  /** `contactId` is that of a listed contact, whose name may have been corrected. */
  alternateContacts?:
    '' | (ContactFields & NotificationFlags & { status: 1; userId: string; contactId?: WireId })[];
}

export interface VirtualUserReply {
  status?: WireId;
  /** The person was there before. Servers spell it both ways. */
  already?: unknown;
  allready?: unknown;
  userId?: WireId;
  virtualUserId?: WireId;
  virtualPatientId?: WireId;
  message?: WireId;
  alternateContacts?: {
    contactId: WireId;
    firstname?: string;
    lastname?: string;
    relation?: string;
  }[];
  alternateUserExists?: unknown;
  /** A translation key or a text. */
  error?: string;
}

export interface VirtualPatientRequest {
  firstname: string;
  lastname: string;
  dob: string;
  tenantId?: WireId;
  operation: WireId;
  mrn: string;
  createdBy?: WireId;
  siteIds: string;
  page: string;
  MRNumber?: string;
  nursingAgencies?: unknown;
  userType?: string;
  externalSystemId?: string;
}

export interface AlternateContactSaveRequest extends ContactFields, Partial<NotificationFlags> {
  tenantId?: WireId;
  patientId: WireId;
  /** Empty for a new contact. */
  contactId: WireId;
  status: WireId;
  source: WireId;
  /** With these three an enrolled contact is asked to look after one more patient. */
  action?: 'insertRelation';
  userId?: string;
  tokenId?: string;
}

export interface NotificationEmailData {
  patientId: number;
  recipientId: number;
  /** The enrolment's token. */
  tokenId?: string;
}

export interface NotificationEmailReply {
  success?: boolean;
  data?: MiddlewareResult;
  status?: { message?: string };
}

// Staff with a password

export interface SignUpReply {
  /** Unset after a failure. */
  uid?: WireId;
  /** Set when the clinic enrols people through its enrolment site. */
  wpEnrollUrl?: string;
  tenantName?: string;
  /** The message to show when an earlier account was brought back. */
  isExistingUser?: string;
  errorMessage?: string;
}

export interface CodedStatus {
  statusCode?: WireId | null;
  statusMessage?: string;
}

// The enrolment

export interface SiteRecord {
  siteId: WireId;
  siteName?: string;
}

/** The fields that the app reads again; each kind of invitee adds its own. */
export interface UserInfo {
  firstName: string;
  lastName: string;
  birthDate: string;
  MRNumber: string;
  externalSystemId: WireId;
  mobile: string;
  email: string;
  countryCode: string;
  countryIsoCode?: string;
  userType: string;
  /** The time of the submission, by which later steps name it. */
  token: string;
  /** The user name. */
  userId?: string;
  virtualUserId?: WireId;
  relation?: string;
  patients?: { patientId?: WireId }[];
  [field: string]: unknown;
}

export interface RegisterUserData {
  enrollApproved: string;
  /** One of `AppConstants.finalsubmissionValue`. */
  finalSubmission: string;
  userInfo: UserInfo;
}

/** The record as the server accepted it. */
export type EnrollReply = RegisterUserData;

type CodesByTab = Partial<Record<InviteTab, { referralCode?: string }>>;

export interface ReferralCodesReply {
  status?: CodedStatus;
  referralCodes?: { personalCodes?: CodesByTab | null; tenantDefault?: CodesByTab | null };
}

export interface MiddlewareResult {
  status?: CodedStatus;
  enrollUserId?: WireId;
}

export interface MiddlewareReply {
  result?: (MiddlewareResult | undefined)[];
}

export interface StoreSubmissionRequest {
  send: EnrollReply;
  return: MiddlewareReply;
  allowPrefilling: string;
  assignee: { source: string };
}
