export { InviteUserService } from './invite-user-service';
export { InvitePatientComponent } from './patient/invite-patient-component';
