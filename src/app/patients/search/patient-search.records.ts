/** Ids, codes and times come as text or as numbers. */
export type WireNumber = number | string;

/** A row of the patient search: a patient or a caregiver. */
export interface PatientRecord {
  userid: WireNumber;
  /** The branch that the patient belongs to. */
  tenantid: WireNumber;
  tenantName?: string;
  tenantKey?: string;
  /** The user group. */
  grp?: WireNumber;
  firstname: string;
  lastname: string;
  displayname: string;
  dob?: string | null;
  email?: string;
  username?: string;
  /** What an enrolled patient signs in with, where the server tells it apart from the address. */
  userName?: string;
  country_code?: string;
  countryIsoCode?: string;
  mobile?: string;
  zip?: string;
  /** For the documents that are filled in from what is known of the patient. */
  gender?: string;
  mrn?: string | null;
  IdentityValue?: string | null;
  /** Joined by commas. */
  siteIds?: string;
  siteName?: string;
  site_name?: string;
  /** `AppConstants.realUser` or `virtualUser`. */
  user?: string;
  /** Only says that there is one. */
  password?: unknown;
  /** The same as "true" or "false", for the choosers. */
  passwordStatus?: string;
  isCaregiver?: unknown;
  isRelative?: unknown;
  caregiver?: readonly { caregiver_status?: WireNumber }[] | null;
  alternateContacts?: readonly { status?: WireNumber }[] | null;
  relation_type_id?: WireNumber;
  registration_type?: WireNumber;
  status?: WireNumber;
  /** Seconds since the epoch, like `createdOn`; unset for somebody who has never signed in. */
  last_login?: WireNumber | null;
  created_at?: string | null;
  createdOn?: WireNumber | null;
  /** Tag ids, joined by commas. */
  userTags?: string | null;
  userRole?: string;
  /** Not the server's: what the add and invite page is to do with the record. */
  type?: string;
}

export interface PatientSearchQuery {
  searchText: string;
  /** `AppConstants.operationSearch` or `associatedPatientSearch`. */
  operation: string;
  /** Joined by commas; "0" is all sites. */
  siteIds: string;
}

export interface PatientSearchRequest extends PatientSearchQuery {
  offset: number;
  limit: number;
}

/** The rows of the last search, which are good for that search alone. */
export interface PatientDataList {
  query: PatientSearchQuery;
  /** As fetched: their number is the offset of the next page. */
  rows: readonly PatientRecord[];
  isLast: boolean;
}

export interface PatientPageSettings {
  title: string;
  header: string;
  /** "add", "invite" or `AppConstants.alternateContact`. */
  userPage: string;
}

export interface PatientSearchContext {
  /** Without it the list carries on with the last search. */
  searchKey?: string;
  /** "form" or "document" when a chooser embeds the list. */
  page?: string;
  settings?: PatientPageSettings;
}
