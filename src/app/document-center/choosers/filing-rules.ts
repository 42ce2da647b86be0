/*
 * Holds the decisions behind the filing center chooser as plain functions: which choice the sender
 * faces, which site's folder applies, how a request type is looked up in a folder mapping, and in
 * what shape the mapping is handed back. They keep no state, so a result depends on the arguments
 * and constants alone.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { UserRoleId } from '../../core/constants/enumerations';
import type { SiteFolder } from '../../core/graphql/graphql-requests';
import type { Id } from '../../core/helpers/ids';
import { toNumberArray } from '../../core/helpers/lists';
import type { SignatureRequestType } from '../records';
import type { FolderMappingData, ListedPerson } from './chooser.records';

/** What the sender has to choose before the folder is known; in the last two, nothing. */
export type FilingMode = 'patient' | 'recipient' | 'associate' | 'site' | 'ownSite' | 'tenant';

type PeopleFlags = Pick<
  SignatureRequestType,
  'allowAssociatePatient' | 'allowRecipientRoles' | 'allowAssociateRoles'
>;

export const allSites = Number(AppConstants.defaultSiteId);
const referenceByTagType = 2;

/**
 * The first match wins: a type that allows both patients and recipient roles gives `patient`. With
 * no site at all the answer is `site`, not `ownSite`.
 */
export function filingMode(type: PeopleFlags, isMultiSite: boolean, siteCount: number): FilingMode {
  if (!isMultiSite) return 'tenant';
  if (type.allowAssociatePatient) return 'patient';
  if (type.allowRecipientRoles) return 'recipient';
  if (type.allowAssociateRoles) return 'associate';
  return siteCount === 1 ? 'ownSite' : 'site';
}

/** The recipient search gives the role as a group id, the patient list by its name. */
export function isPatientRow({ role }: ListedPerson): boolean {
  const names = [String(UserRoleId.PATIENT), AppConstants.roleName.patient.toUpperCase()];
  return names.includes(String(role).toUpperCase());
}

/** The site whose folder holds the document. */
export function siteOfChoice(choice: {
  mySites: readonly number[];
  selectedSites: readonly number[];
  person?: ListedPerson;
  admissionSite?: Id;
}): number {
  const { mySites, selectedSites, person = {}, admissionSite } = choice;
  if (mySites.length === 1) return mySites[0];
  const [own] = toNumberArray(
    person.siteId || person.site_id || (person.createdPatientDetails ?? person).siteIds,
  );
  // The admission's site counts only for a person who has a site. For a person of site 7, an
  // admission site of '9' gives 9, while a missing or non-numeric one gives 7. Without a person's
  // site, the first selected site is used.
  if (!own) return selectedSites[0] ?? allSites;
  return Number(admissionSite) || own;
}

/** By what a site's folder mapping knows a request type. */
export function mappingReference(
  { id, tagTypeId }: Pick<SignatureRequestType, 'id' | 'tagTypeId'>,
  exchangeMode: string | undefined,
): { docRefType: number; docRefTypeId: number } {
  // A missing, zero or non-numeric tag type falls back to the request type's own id.
  return exchangeMode === AppConstants.whValue && Number(tagTypeId)
    ? { docRefType: referenceByTagType, docRefTypeId: Number(tagTypeId) }
    : { docRefType: AppConstants.documentTagTypeValue, docRefTypeId: Number(id) };
}

export function mappingData(row: SiteFolder = {}): FolderMappingData {
  return {
    folderBySite: row.folder ?? '',
    folderPath: row.folderPath ?? '',
    siteRegId: row.siteRegistrationId ?? '',
    defaultFolderFromFilingCenter: row.filingCenterSiteConfig?.fromFilingCenter ?? '',
    responseData: row,
  };
}
