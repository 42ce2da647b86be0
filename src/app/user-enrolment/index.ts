export { InviteUserService } from './invite-user-service';
export { InvitePatientComponent } from './patient/invite-patient-component';
export type { PatientSearchOptions } from './patient/patient-entry';
export type { CreatedPatientResult } from './patient/quick-patient-component';
