/** A site as the servers list it for a user. */
export interface UserSite {
  id: number;
  name?: string;
  registrationId?: string;
  /** The name under which patients of this site know the app. */
  app_name?: string;
}

/** When and why a colleague is away, as the servers send it. */
export interface OutOfOfficeInfo {
  isOutOfOffice?: boolean | number | string;
  startDateTime?: string;
  endDateTime?: string;
  message?: string;
  [field: string]: unknown;
}

/**
 * The signed-in user as the sign-in and session endpoints answer.
 * Settings come as text ("1" means on) under snake_case keys; read them through `TenantSettings`.
 */
export interface UserData {
  userId: number | string;
  /** The name typed at sign-in; `username` is the one the servers send. */
  userName?: string;
  username?: string;
  userUuid?: string;
  /** The number without its dial code. */
  mobile?: string;
  countryCode?: string;
  displayName: string;
  firstName: string;
  secondName: string;
  /** User group id as text; "3" is the patient group. */
  group: string;
  roleId?: number | string;
  roleName: string;
  tenantId: number;
  tenantName: string;
  tenantKey: string;
  crossTenantId?: number;
  organizationMasterId?: number;
  authenticationToken: string;
  config: Record<string, string | null>;
  siteConfigs?: Record<string, string | null>;
  master_config?: Record<string, string>;
  privileges: string[];
  mySites?: UserSite[];
  mySiteinfo?: UserSite;
  siteid?: number | string;
  /** Sites whose people the user may write to, beside those of their own. */
  enabledCrosssites?: UserSite[] | null;
  defaultSitesFilter?: UserSite[] | null;
  profileImageUrl?: string;
  profileImageThumbUrl?: string;
  avatar?: string;
  oooInfo?: OutOfOfficeInfo | null;
  notificationSoundName?: string;
  /** A PNG in base64, with or without the prefix of a data URL. */
  savedUserSignature?: string;
  useSavedSign?: boolean;
  nursing_agencies?: unknown;
  /** How the user's visit calendar opens: "month", "week" or "day", and in which zone. */
  userVisitDefaultView?: string;
  userVisitDefaultTimezone?: string;
  appLessSession?: boolean;
  isVirtual?: boolean;
  accessSecurityType?: string | number | boolean | null;
  accessSecurityIdentifierType?: string | number | boolean | null;
  accessSecurityEsiValue?: string | number | boolean | null;
  accessSecurityEnabled?: string | number | boolean | null;
  status?: number;
  first_login?: boolean;
  registration_type?: string | number;
  alternate_username?: string;
  referral_code?: string;
  updateAvailable?: boolean;
  /** Patients whom an alternate contact looks after. */
  alternate_contact_patient?: {
    userId: number | string;
    displayName?: string;
    firstName?: string;
    lastName?: string;
  }[];
  /** The same for a caregiver. */
  associated_user?: { userid?: number | string }[] | null;
  /** Areas read further fields of the same record; each types what it reads. */
  [field: string]: unknown;
}
