export {
  PatientStatus,
  StaffStatus,
  VisitScheduleConstants,
  VisitType,
  statusWords,
} from '../core/constants/visit-schedule-constants';
export type * from './calendar/calendar.records';
export { VisitCalendarComponent } from './calendar/visit-calendar-component';
export { injectClose } from './inject-close';
export type { EmptyItemChoice, ItemChoice } from './pickers/async-advance-select-component';
export type { UserChoice } from './pickers/filter-component';
export { Marks } from './pickers/marks';
export type { PatientChoice } from './pickers/patient-filter-component';
export { type PickerButtons, PickerComponent } from './pickers/picker-component';
export { Pickers } from './pickers/pickers';
export type { ClinicianChoice } from './pickers/staff-partner-search-component';
export { pagedUserList } from './pickers/user-list';
export * from './rules/visit-labels';
export * from './rules/visit-permissions';
export * from './rules/visit-status';
export * from './rules/visit-time';
export { VisitEditModel, VisitViewModel } from './visit-models';
export { VisitPermissionService } from './visit-permission-service';
export { VisitScheduleService } from './visit-schedule-service';
export type * from './visit.records';
