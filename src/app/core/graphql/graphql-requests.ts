/*
 * Gives types to the data that passes between callers and the GraphQL services: what a request may
 * carry and, for sites and their folders, what an answer brings back. The types vanish at run
 * time, so they neither check nor convert a value. Optional members that stay undefined also drop
 * out of the JSON body, which is how a filter is left unsent.
 */
import type { Id } from '../helpers/ids';

// What callers of `GraphqlService` hand over. Ids come as numbers or as the text that older
// endpoints send; the names are the servers' variables unless a comment says otherwise.

export interface DocumentsRequest {
  /** Asks for the one document `documentId` in place of a list. */
  notifyOnSubmit?: unknown;
  documentId?: Id;
  signatureStatus?: string;
  signatureRequestFilterInput?: object;
  paginationInput?: object;
  siteId?: Id;
  crossTenantId?: Id;
  tenantId?: Id;
  startDate?: string;
  endDate?: string;
}

/**
 * Gaps are filled before sending: with only roles and filterByPatientId given, the request carries
 * an empty search, site_id '0' and an empty admissionId.
 */
export interface RecipientSearch {
  signatureRequestRecipients: {
    roles?: unknown;
    searchValue?: string;
    siteId?: Id;
    admissionId?: string;
    filterByPatientId?: Id;
  };
}

/**
 * enableMultisite and siteId belong together: the multisite text of the mutation requires both,
 * and the other text declares neither.
 */
export interface FilingCopy {
  fileUrlDownload: string;
  fileTargetNameUpdated: string;
  ownerIdCopyFilingCenter: number;
  exchangeData: string;
  folderNameCopyFilingCenter: string;
  enableMultisite?: boolean;
  siteId?: Id;
}

export interface SignedDocument {
  snapAndSaveApprove?: boolean;
  contentID?: number;
  pageCount?: number;
  associateSignatureProcess?: boolean;
  checkboxImageBehavior?: number;
  completeSignatureProcess?: boolean;
  approveSignatureProcess?: boolean;
  documentOwner?: number;
  documentName: string;
  signatureData?: readonly unknown[];
  documentpageSize: string;
  signatureCrossTenant?: number;
}

/**
 * Bounds a page by rows, unlike FileListRequest with its page and limit. A first page of twenty
 * has startRow 0 and endRow 20.
 */
export interface PageOfRows {
  startRow: number;
  endRow: number;
}

export interface PatientGridRequest extends PageOfRows {
  sessionId: string;
  crossTenantId?: Id;
  sorting?: unknown;
  rowGroups?: unknown;
  filter?: unknown;
  groupKeys?: unknown;
  widgetField?: unknown;
}

/**
 * One searchText is spread over three columns joined by OR: 'x' looks for rows that contain it in
 * description, docCategory or fileName.
 */
export interface PatientDocumentsRequest extends PageOfRows {
  sessionToken: string;
  patientId: Id;
  searchText: string;
}

export interface AddressSearchRequest extends PageOfRows {
  sessionId: string;
  admissionId?: string;
  patientId: Id;
  tenantId: Id;
  searchText: string;
}

export interface SiteFolderRequest {
  docRefType: number;
  docRefTypeId: number;
  siteRegistrationId?: string;
  /**
   * Has a place only in the patient form of the folder query; the general form does not declare
   * it.
   */
  patient?: number;
}

export interface SiteFolderContentRequest {
  sessionId: string;
  type: string;
  folder: string;
  guid?: string;
  searchKey?: string;
  fromCrud?: boolean;
}

export interface VideoRoom {
  chatroomId: number;
  roomKey: string;
  roomPin: string;
  roomName: string;
  roomEntity: string;
  host: string;
  action?: string;
  videoId?: Id;
  forwardUser?: Id;
}

/**
 * A patient's names and absence are dropped before sending, even where the caller fills them in.
 */
export interface UserUpdate {
  mobile?: string;
  countryCode?: string;
  countryIsoCode?: string;
  languages?: string;
  enableAutoHideWebNotifications?: number;
  enableSmsNotifications?: number;
  enableEmailNotifications?: number;
  name?: string;
  notificationSoundName?: string;
  defaultSitesFilter?: string;
  encodedUserSignature?: string;
  useSavedSign?: boolean;
  displayName?: string;
  firstName?: string;
  lastName?: string;
  outOfOfficeInfo?: object;
  zip?: string;
  /** Leave it to the server whether the user cares for somebody. */
  removeIsCaregiverKey?: boolean;
}

export interface DocumentActivity {
  activityName: string;
  documentId: Id;
  sender: Id;
  recipient: Id;
  senderName: string;
  recipientName: string;
  recipientEmail?: string;
  recipientPhoneNumber?: string;
  recipientCountryCode?: string;
  accessCodeSentMedium?: string;
}

export interface FileListRequest {
  sessionId: string;
  limit: number;
  page: number;
  searchText?: string;
  siteIds?: string;
  tagId?: string;
}

export interface SiteRecord {
  registrationId: string;
  id?: Id;
  name?: string;
}

export interface SiteFolder {
  folder?: string;
  folderPath?: string;
  siteRegistrationId?: string;
  /**
   * Both the config and its fromFilingCenter can be null, so a reader has to allow for a gap at
   * either level.
   */
  filingCenterSiteConfig?: { fromFilingCenter?: string | null } | null;
}
