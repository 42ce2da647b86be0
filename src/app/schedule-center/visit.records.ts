import type { VisitAttachment as StoredAttachment } from '../core/files/file-actions';
import type { Id } from '../core/helpers/ids';

// All dates and times of a visit are wall times of its own zone. The server writes a "Z" behind some
// of them all the same; `VisitScheduleService` has taken it off.

export type Flag = string | number | boolean | null;

export interface VisitAnswer<Data = unknown> {
  success: boolean;
  /** The error's message is meant for the user. */
  data?: Data & { error?: { message?: string } };
  status?: { message?: string };
}

export type SavedVisit = VisitAnswer<{ visitKey?: string; visitId?: Id }>;

export interface VisitAttachment extends StoredAttachment {
  size?: number;
  /** Without the prefix of the stored name. */
  formattedFileName?: string;
}

/** Somebody whom the visit server's user list found. */
export interface VisitUserRow {
  userid: Id;
  displayname: string;
  user_job_type?: string;
  user_type?: string;
  organization?: string;
  // Of patients
  dob?: string | null;
  /** The medical record number. */
  IdentityValue?: string | null;
  caregiver_userid?: Id | null;
  caregiver_displayname?: string | null;
  caregiverMobile?: string | null;
  caregiverCountryCode?: string | null;
  mobile?: string;
  country_code?: string;
  country_iso_code?: string;
  site_id?: Id;
  shippingAddress?: string;
  /** "false" marks a virtual patient. */
  password?: string;
}

export interface VisitAssignee {
  userid?: Id;
  userId?: Id;
  displayname?: string;
  userDisplayName?: string;
  /** Of a partner. */
  organization?: string;
}

/** A visit or a series as it is stored. A blank id means none, and so does "0". */
export interface VisitRecord {
  id: Id;
  visitKey: string;
  siteId: string;
  visitStatusId: Id;
  patientId: Id;
  patientName: string;
  patientArray?: VisitUserRow[];
  phoneNumber: string;
  countryCode: string;
  countryIsoCode: string;
  visitAddress: string;
  eventVisitTitle: string;
  visitationDetails: string;
  additionalDetails: string;
  visitType: string;
  visitTypeName: string;
  visitTypeLocation: Id;
  visitChair: Id;
  therapyType: Id;
  dosageAppointment: Id;
  locationTimeZone: string;
  /** A date and a 24-hour time; in a series, of its first occurrence. */
  startAt: string;
  startTime: string;
  endAt: string;
  endTime: string;
  /** The first and last dates of the series. */
  eventStartAt: string;
  eventEndAt: string;
  untilDate: string;
  repeatType: string;
  repeatInterval: number;
  /** Such as "MO,WE". */
  repeatDays: string;
  repeatMonthType: string;
  /** All assignees, joined by ",". */
  staffId: string;
  /** A list of `VisitAssignee` as JSON. */
  assignedToUserId: string;
  assignedUserName: string;
  isBillable: Flag;
  subContractedStatus: Flag;
  organizationName: string;
  staffVisitStatusId: string;
  patientVisitStatusId: string;
  staffVisitStatus: string;
  patientVisitStatus: string;
  staffReasonForCancel: string;
  patientReasonForCancel: string;
  requestPatientConfirmation: Flag;
  sendPatientNotification: Flag;
  setPatientReminder: Flag;
  confirmationBeforeStaffConfirm: Flag;
  /** Date-times; empty before the visit was started or stopped. */
  actualTimeIn: string;
  actualStartTime: string;
  actualEndTime: string;
  /** Such as "40.7,-74.0". */
  timeInLatLong: string;
  timeOutLatLong: string;
  timeInAddress: string;
  timeOutAddress: string;
  totalMileage: string;
  totalDriveTime: string;
  duration: string;
  attachment?: VisitAttachment[];
}

export interface VisitStaff {
  userId: Id;
  displayName?: string;
}

/** What a list item and its calendar entry have in common. */
export interface OccurrenceFacts {
  visitKey: string;
  /** The occurrence's date-times in the visit's zone. */
  startDate: string;
  endDate: string;
  /** The visit's own. */
  locationTimeZone: string;
  backgroundColor?: string;
  textColor?: string;
  siteName?: string;
  staffVisitStatus?: string;
  patientVisitStatus?: string;
  status?: Id;
  visitStatus?: string;
  staffName?: string;
  patientName?: string;
  title?: string;
  createdBy?: Id;
  repeatType?: string;
  visitationDetails?: string;
  visitTherapyName?: string;
  visitTherapy?: string;
  chairName?: string;
  visitLocationName?: string;
  /** The type's name. */
  visitType?: string;
  visitStaffData?: VisitStaff[];
}

export interface VisitListItem extends OccurrenceFacts {
  /** The same for all occurrences of a series. */
  id: Id;
  start: string;
  end: string;
  eventVisitTitle?: string;
}

export interface VisitCalendarEvent extends OccurrenceFacts {
  /** One for each occurrence. */
  id: string;
  eventId: Id;
  /** In `timeZone`, the zone that the user looks at: they never go to the server. */
  start: string;
  end: string;
  timeZone: string;
  borderColor?: string;
  visitTitle?: string;
  clinicianNames?: string;
}

/** The navigation state of the edit page. */
export interface VisitEditState {
  /** `start` and `end` hold dates here. */
  data: VisitCalendarEvent & { startTime: string; endTime: string };
  editType: number;
}

/** `data` of the view page's navigation state. */
export interface VisitViewState {
  visitKey: string;
  /** Opened from a push or a link. */
  disableCalendarView: boolean;
  /** Whoever came by the link has not shown yet who they are. */
  isChatLocked?: boolean;
  /** Which occurrence of a series was tapped. */
  startDate?: string;
  endDate?: string;
}

export interface VisitTypeRow {
  id: Id;
  name: string;
  /** The id once more, as visits carry it. */
  visitType?: string;
}

export interface VisitLocation {
  id: Id;
  locationName: string;
  address?: string;
}

export interface VisitChair {
  id: Id;
  chairName: string;
}

export interface TherapyType {
  id: Id;
  therapyTypeName: string;
  status?: Flag;
}

export interface Therapy {
  id: Id;
  therapyName: string;
  /** In minutes. */
  duration?: number;
  status?: Flag;
}

export interface PagedSearch {
  /** A pattern in which "%" stands for any text. */
  searchString: string;
  currentPage: number;
  rowsPerPage: number;
  searchParams?: { therapyTypeName?: string; therapyName?: string; siteIds?: readonly Id[] };
  siteIds?: readonly Id[];
  visitLocationId?: Id;
  therapyTypeId?: Id;
  /** 1 for what is in use, -1 for all. */
  status?: number;
}

export interface AsyncSelectPage<Item> {
  content?: Item[] | null;
  last?: boolean;
}
