export type * from './records';
export {
  FilingCenterCopy,
  getEsiFromExternalSystem,
  type CopyRequest,
  type ExternalSystem,
} from './upload/filing-center-copy';
export { SignNotification, type SignNews } from './upload/sign-notification';
export type { SignNotificationPayload } from './upload/sign-notification.events';
export type * from './recipient-pickers/picker-records';
export { RecipientPickers } from './recipient-pickers/recipient-pickers';
