export { ContactLinkClient } from './clients/contact-link-client';
export { InvitePatientComponent } from './patient/invite-patient-component';
