export { AdmissionService, patientStartNewChat } from './admissions/admission-service';
export { AdmissionListComponent } from './admissions/admission-list-component';

export type {
  AlternateContact,
  AlternateContactSaveReply,
  AlternateListState,
} from './contacts/alternate-contact.records';
export { AlternateContactsClient } from './contacts/alternate-contacts-client';
export { patientContextOf } from './hand-over/patient-context';
export type { PatientContext, PatientNewInfo, UserTag } from './hand-over/patient-context';
export { PatientHandOver } from './hand-over/patient-hand-over';
export { PatientPaths } from './hand-over/patient-paths';
export { PatientSearchClient } from './search/patient-search-client';
export type { PatientRecord, PatientSearchContext } from './search/patient-search.records';
export { PatientsListComponent } from './search/patients-list-component';
export { UserTagsClient, pickUserTags } from './search/user-tags-client';
export type { UserTagRow } from './search/user-tags-client';

/**
 * The dynamic import lets the bundler put the page's module in a chunk of its own, whereas the
 * exports above are static. The promise resolves to the module class, which is what a route's
 * `loadChildren` takes.
 */
export const loadSearchPatientsPageModule = () =>
  import('./search/search-patients-page-module').then((m) => m.SearchPatientsPageModule);
/**
 * A function and not a ready promise, so importing this index doesn't load the page yet; the
 * import runs at the first call.
 */
export const loadPatientDetailsPageModule = () =>
  import('./details/patient-details-page-module').then((m) => m.PatientDetailsPageModule);
/**
 * A failed import rejects the promise, which is left for the caller to handle.
 */
export const loadAlternateContactListPageModule = () =>
  import('./contacts/alternate-contact-list-page-module').then(
    (m) => m.AlternateContactListPageModule,
  );
