export type * from './records';
export { FilingCenterCopy, getEsiFromExternalSystem } from './upload/filing-center-copy';
export { SignNotification, type SignNews } from './upload/sign-notification';
export { PatientsPeople } from './recipient-pickers/patients-people';
export type * from './recipient-pickers/picker-records';
export { RecipientPickers } from './recipient-pickers/recipient-pickers';
