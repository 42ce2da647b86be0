import type { Id } from '../../core/helpers/ids';

/** One occurrence, as the list of availability has it. */
export interface AvailabilityRow {
  id: Id;
  /** The same for all occurrences of a series. */
  availabilityKey: string;
  eventVisitTitle: string;
  /** Wall times of `locationTimezone`, even with a "Z". */
  start: string;
  end: string;
  locationTimezone: string;
  userId: Id;
  staffName: string;
  staffRole?: string;
  /** All sites of the staff member, joined by ",". */
  siteId?: string;
  siteName?: string;
  /** The kind's name. */
  availabilityType: string;
  repeatType?: string;
  backgroundColor?: string;
}

/** A row for the calendar: `start` and `end` are in the zone that the user looks at. */
export interface AvailabilityEvent extends AvailabilityRow {
  title: string;
}

/** A block or a series as it is stored. */
export interface AvailabilityRecord {
  /** Of the first occurrence; wall times of `locationTimeZone`, even with a "Z". */
  startAt: string;
  endAt: string;
  locationTimeZone: string;
  repeatType?: string;
  repeatInterval?: Id | null;
  until?: string | null;
  repeatDays?: string | null;
  repeatMonth?: string | null;
  /** A value of `availabilityTypes`. */
  availabilityType: Id;
  unavailabilityReason?: string | null;
  staffId: Id;
}

/** `data` of the form's navigation state. */
export interface AvailabilityFormState {
  /** Whose availability it is; both are empty while nobody is chosen. */
  name: string;
  userId: Id;
  /** "manage" creates, "update" edits. */
  source: string;
  /** The tapped occurrence in the zone of the user's site. `start` and `end` hold dates. */
  eventDetails?: { id: string; start: string; end: string; startTime: string; endTime: string };
}
