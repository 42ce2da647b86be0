/** Kind of loading placeholder. */
export const SkeletonType = { CHAT: 1, LIST: 2 } as const;
export type SkeletonType = (typeof SkeletonType)[keyof typeof SkeletonType];

/** Where a file link comes from. */
export const FileSource = { CMIS: 'cmis', SCHEDULE_CENTER: 'schedule-center' } as const;
export type FileSource = (typeof FileSource)[keyof typeof FileSource];

/** Visit review status. */
export const VisitScheduleStatus = { REVIEW_COMPLETED: 'Review Completed' } as const;
export type VisitScheduleStatus = (typeof VisitScheduleStatus)[keyof typeof VisitScheduleStatus];

/** Role ids. */
export const UserRoleId = { PATIENT: 3, PARTNER: 20 } as const;
export type UserRoleId = (typeof UserRoleId)[keyof typeof UserRoleId];

/** Colour of the out-of-office badge. */
export const OutOfOfficeColor = { outOfOffice: '#f9081a', messageOnly: '#818080' } as const;
export type OutOfOfficeColor = (typeof OutOfOfficeColor)[keyof typeof OutOfOfficeColor];

/** Date formats. @public */
export const DateFormatPattern = {
  YYMMDD_FORMAT_HYPHEN: 'YYYY-MM-DD',
  YYMMDD_FORMAT_SLASH: 'YYYY/MM/DD',
  DDMMYY_FORMAT_HYPHEN: 'DD-MM-YYYY',
  DDMMYY_FORMAT_SLASH: 'DD/MM/YYYY',
  MMDDYY_FORMAT_HYPHEN: 'MM-DD-YYYY',
  MMDDYY_FORMAT_SLASH: 'MM/DD/YYYY',
  TIME_24_HR: 'HH:mm:ss',
  MMDDYY_FORMAT_SLASH_TIME_24_HR: 'MM/DD/YYYY HH:mm:ss',
} as const;
export type DateFormatPattern = (typeof DateFormatPattern)[keyof typeof DateFormatPattern];

/** Type parameter of an opened app address. */
export const DeepLinkType = { VISIT: 'visit' } as const;
export type DeepLinkType = (typeof DeepLinkType)[keyof typeof DeepLinkType];

/** Blank characters. */
export const CharCode = { SPACE: 32, NBSP: 160, NO_BREAK: 8288 } as const;
export type CharCode = (typeof CharCode)[keyof typeof CharCode];

/** Base address choice of the REST client. */
export const ApiBaseType = {
  DEFAULT: 'default',
  VISIT_SCHEDULE: 'visit-schedule',
  VISIT_SCHEDULE_ROOT: 'visit-schedule-root',
  FORMS: 'forms',
} as const;
export type ApiBaseType = (typeof ApiBaseType)[keyof typeof ApiBaseType];

/** Fallback pictures. */
export const DefaultAvatar = {
  PATIENT: 'profile-pic-patient.png',
  CLINICIAN: 'profile-pic-clinician.png',
  BROADCAST: 'assets/icon/chat/broadcast.png',
  MASKED: 'assets/icon/chat/masked-message-icon.png',
  PDG: 'assets/icon/chat/pdg-group-icon.png',
  MESSAGE_GROUP: 'assets/icon/chat/msg-group-icon.png',
} as const;
export type DefaultAvatar = (typeof DefaultAvatar)[keyof typeof DefaultAvatar];

/** Picture for a missing file. */
export const fileNotFoundImage = 'assets/images/file-404.png' as const;

/** Status of an offline form. */
export const OfflineFormStatus = {
  DRAFT: 'Draft',
  COMPLETED: 'Completed',
  ACTIVE: 'ACTIVE',
  SUBMITTED: 'Submitted',
  SYNCED: 'Synced',
  NOT_SYNCED: 'Not Synced',
} as const;
export type OfflineFormStatus = (typeof OfflineFormStatus)[keyof typeof OfflineFormStatus];

/** Record status. */
export const RecordStatus = { DELETED: 0, ACTIVE: 1, INACTIVE: 2 } as const;
export type RecordStatus = (typeof RecordStatus)[keyof typeof RecordStatus];

/** Integration status checks. */
export const IntegrationAction = {
  FORM_ARCHIVE: 'formArchive',
  ADD_MESSAGE_TAG: 'addMessageTag',
  SEND_TO_EHR: 'sendToEHR',
  DOCUMENT_SUBMIT: 'documentSubmit',
  FORM_SUBMIT: 'formSubmit',
} as const;
export type IntegrationAction = (typeof IntegrationAction)[keyof typeof IntegrationAction];

/** User type numbers. */
export const UserTypeId = {
  staff: 1,
  partner: 2,
  patient: 3,
  alternateContact: 4,
  caregiver: 5,
} as const;
export type UserTypeId = (typeof UserTypeId)[keyof typeof UserTypeId];

/** Folder kinds. */
export const FolderType = {
  fillingCenter: 'fillingCenter',
  documentFolder: 'documentFolder',
} as const;
export type FolderType = (typeof FolderType)[keyof typeof FolderType];

/**
 * 12-hour date-time format.
 * @public
 */
export const dateTime12hFormat = 'MM/DD/YYYY hh:mm A' as const;
