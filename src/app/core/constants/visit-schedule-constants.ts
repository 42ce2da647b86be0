import { visitConstants } from './visit-constants';

export const VisitScheduleConstants = {
  viewVisit: 'viewVisit',
  /** As the visit server stores a user's default view. */
  week: 'week',
  month: 'month',
  day: 'day',
  timeGridWeek: 'timeGridWeek',
  dayGridMonth: 'dayGridMonth',
  timeGridDay: 'timeGridDay',
  commonSearchParam: { searchString: '', currentPage: 0, rowsPerPage: 20, searchParams: {} },
  patientSearchParam: { type: 'patient' },
  createVisit: 'createVisit',
  isSchedule: '1',
  isDraft: '2',
  reviewCompleted: '4',
  complete: 'complete',
  scheduleExist: 'scheduleExist',
  homeVisitType: '1',
  starttimeCheck1: '11:30 PM',
  starttimeCheck2: '12:00 AM',
  actualTimeIn: 'actualTimeIn',
  actualTimeOut: 'actualTimeOut',
  visitScheduleDownloadFileFormats: visitConstants.visitScheduleDownloadFileFormats,
  myAvailability: 'myAvailability',
  otherStaffAvailability: 'otherStaffAvailability',
} as const;

export const VisitType = { Home: '1', AIC: '2', Facility: '3', aicText: 'AIC' } as const;

/** Positions, and values, of the entries of `staffVisitStatus`. */
export const StaffStatus = {
  unassigned: 0,
  notConfirmed: 1,
  confirmed: 2,
  declined: 3,
  completed: 4,
  canceled: 5,
} as const;

/** The same for `patientVisitStatus`. */
export const PatientStatus = {
  notConfirmed: 0,
  confirmed: 1,
  declined: 2,
  canceled: 3,
  completed: 4,
} as const;

/** Records name a status by an English word; its place here is its entry in the status tables. */
export const statusWords = {
  staff: ['Unassigned', 'Not Confirmed', 'Confirmed', 'Declined', 'Completed', 'Canceled'],
  patient: ['Not Confirmed', 'Confirmed', 'Declined', 'Canceled', 'Completed'],
} as const;

/** What decides the colour of a visit on the calendar. */
export const ColorCoding = { status: '1', therapyType: '2', staff: '3' } as const;
