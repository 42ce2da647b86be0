export { AdmissionService } from './admissions/admission-service';
export type { AdmissionListQuery, AdmissionSearchReply } from './admissions/admission-service';
export { AdmissionListComponent } from './admissions/admission-list-component';
