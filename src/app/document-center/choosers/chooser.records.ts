import type { SiteFolder } from '../../core/graphql/graphql-requests';
import type { Id } from '../../core/helpers/ids';
import type { AdmissionRecord } from '../../core/people/admission-choice';
import type { ChosenContact, ChosenPerson, SignatureRequestType } from '../records';

export interface ListedContact extends ChosenContact {
  /** Only clinics that send links are told. */
  isContactable?: boolean;
  tag_type_id?: Id | null;
}

/** A row of the recipient search, the staff list or the patient list. */
export interface ListedPerson extends ChosenPerson {
  patientId?: Id;
  site_id?: Id;
  isContactable?: boolean;
  /** Only the contacts under this row can be chosen. */
  patientClick?: boolean;
  alternateContacts?: ListedContact[] | null;
}

export interface PersonRequest {
  /** "patient", "associate" for delegated staff, or "recipient". */
  recipientType: string;
  documentType: SignatureRequestType;
  sites?: readonly Id[];
  admissionId?: string;
  selectedAssociatePatient?: ListedPerson;
  /** The person tells where the document comes from, so it is chosen after them. */
  isBeforeDocument?: boolean;
}

/** A listed person as `data`, or a patient from the add-patient screen as `recipient`. */
export interface PersonChoice {
  dismissed?: boolean;
  data?: ListedPerson;
  /** Of the chosen contact in `alternateContacts`; -1 for the person. */
  alternateIndex?: number;
  selectedSite?: number[];
  selectedSites?: number[];
  recipient?: ChosenPerson;
}

export interface ExistingFileItem {
  name: string;
  /** The file's path in the filing center; empty in the document folder. */
  folder: string;
  size: Id;
  type: string;
  addedOn?: Id;
  /** Only in the document folder. */
  fileId?: Id;
  /** The kind of file, which names its icon. */
  fileType: string;
}

export type FileListing =
  'getTenantFilingCenterContent' | 'getSiteTenantFilingCenterContent' | 'documents';

export interface DocumentFolderFilter {
  siteIds: Id;
  tagId: string;
}

export interface FolderMappingData {
  folderBySite: string;
  folderPath: string;
  siteRegId: string;
  /** Where the site files finished documents. */
  defaultFolderFromFilingCenter: string;
  responseData: SiteFolder;
}

/** A picked file, and the choices that led to its folder. */
export interface FilingCenterResult {
  item: ExistingFileItem;
  dismissed: true;
  selectedRecipients?: ListedPerson;
  alternateIndex: number;
  admission?: AdmissionRecord;
  selectedSite: number[];
  selectedSites: number[];
  fcmMappingData: FolderMappingData;
}
