/*
 * Reads the loosely typed `visitInfo` of a client into the fields of a `Visit`. `readVisitInfo`
 * holds one reader per field name and runs those whose field was sent; the small functions above
 * it convert and check single values. A value that can't be accepted ends in `refuse`, so the
 * caller gets either a complete set of changes or none. The visit as it was is needed for the
 * repeat rule and the time stamps, which build on what is already there.
 */
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import {
  VisitScheduleConstants,
  statusWords,
} from '../../../src/app/core/constants/visit-schedule-constants';
import { isInPatientGroup } from '../../world/patient-access';
import { isPatient } from '../../world/people';
import type { World } from '../../world/world';
import { byId } from './catalogue';
import { dateOf, readWall, type Repeat, type Wall } from './series';
import { refuse, type Stamp, type Visit } from './visits';

export type VisitInfo = Record<string, unknown>;

/**
 * Null and undefined become an empty text, but 0 becomes "0".
 */
const text = (value: unknown) => String(value ?? '');
/**
 * Takes 1 and true as numbers, booleans or texts; anything else, an absent value included, is
 * false.
 */
const flag = (value: unknown) => ['1', 'true'].includes(String(value));
/**
 * Empty, zero and unreadable values mean that there is no id. The "0" that `visitRecord` writes
 * for a missing therapy thus comes back as undefined.
 */
const id = (value: unknown) => Number(value) || undefined;

function wall(value: unknown): Wall {
  return readWall(value) ?? refuse('A date or time of the visit is not valid.');
}

/**
 * `Intl.DateTimeFormat` throws on a zone it doesn't know, which is the whole check; the formatter
 * itself isn't used. An empty text is refused too.
 */
export function readZone(value: unknown): string {
  try {
    new Intl.DateTimeFormat('en-US', { timeZone: text(value) });
    return text(value);
  } catch {
    return refuse('The time zone is not known.');
  }
}

/**
 * The status is an index into its words: one past the end, or a text that is no number, finds no
 * word and is refused.
 */
function status(value: unknown, words: readonly string[]): number {
  return words[Number(value)] ? Number(value) : refuse('The status is not known.');
}

/** Ids, or the record's own list of assignees sent back as one JSON text. */
function assignees(world: World, value: unknown): number[] {
  // Takes a single value, a list or nothing. "34,38" is split at the comma; a text that starts
  // with "[" is searched for its "userid" entries, so `[{"userid":"34"}]` gives 34.
  const ids = [value ?? []].flat().flatMap((entry) => {
    const named = [...text(entry).matchAll(/"userid":\s*"?(\d+)/gi)].map(([, one]) => one);
    return text(entry).startsWith('[') ? named : text(entry).split(',');
  });
  // Drops zeros, unreadable ids and repeats, and keeps the order of first mention. One unknown
  // person, or one of the patient group, refuses the whole list.
  return [...new Set(ids.map(Number).filter(Boolean))].map((one) => {
    const person = byId(world.people, one);
    return person && !isInPatientGroup(person) ? one : refuse('An assignee was not found.');
  });
}

function patientId(world: World, value: unknown): number {
  const person = byId(world.people, value);
  return person && isPatient(person) ? person.id : refuse('The patient was not found.');
}

/** A position belongs to the moment at which it was taken, not to a time that was typed. */
function stamp(value: unknown, before: Stamp | undefined): Stamp | undefined {
  if (!value) return undefined;
  // Compared as wall times, so "2099-01-15T09:02:00Z" equals a stored "2099-01-15T09:02" and the
  // old stamp stays with its position. With 09:05 a new stamp is made that has the time alone.
  return before?.at === wall(value) ? before : { at: wall(value) };
}

export function repeatOf(info: VisitInfo, before: Repeat | undefined): Repeat | undefined {
  // A type that was sent wins over the present one. Any word other than the three, such as the one
  // `visitRecord` writes for a single visit, ends the repetition.
  const type = info['repeatType'] ?? before?.type;
  if (type !== 'daily' && type !== 'weekly' && type !== 'monthly') return undefined;
  const until = info['until'] ? dateOf(wall(info['until'])) : before?.until;
  // A list turns into text with commas, so `['MO', 'WE']` and "MO,WE" are read alike.
  const days = text(info['repeatDays'] ?? before?.days).split(',');
  const isWeekday = (day: string) => AppConstants.repeatDays.some(({ value }) => value === day);
  // The interval is a whole number of at least 1: "2.7" gives 2, "-3" gives 1, and so does an
  // unreadable text, by way of NaN. Weekdays that aren't known are dropped; if none is left, the
  // series runs on the weekday of its start.
  return {
    type,
    interval: Math.max(1, Math.floor(Number(info['repeatInterval'] ?? before?.interval)) || 1),
    until: until ?? refuse('A series needs its last day.'),
    ...(type === 'weekly' && { days: days.map((day) => day.trim()).filter(isWeekday) }),
    ...(type === 'monthly' && {
      monthType: text(info['repeatMonthType'] ?? before?.monthType) || AppConstants.dayOfMonth,
    }),
  };
}

/** The fields that a client's `visitInfo` sets, and only those: what it lacks stays as it is. */
export function readVisitInfo(world: World, info: VisitInfo, before?: Visit): Partial<Visit> {
  const readers: Record<string, (value: unknown) => Partial<Visit>> = {
    siteId: (value) => ({ siteId: id(value) }),
    patientId: (value) => ({ patientId: patientId(world, value) }),
    countryCode: (value) => ({ countryCode: text(value) }),
    countryIsoCode: (value) => ({ countryIsoCode: text(value) }),
    phoneNumber: (value) => ({ phoneNumber: text(value) }),
    visitAddress: (value) => ({ address: text(value) }),
    visitTitle: (value) => ({ title: text(value) }),
    visitationDetails: (value) => ({ details: text(value) }),
    additionalDetails: (value) => ({ additionalDetails: text(value) }),
    isBillable: (value) => ({ isBillable: flag(value) }),
    assignedTo: (value) => ({ staffIds: assignees(world, value) }),
    isSubcontracted: (value) => ({ isSubcontracted: flag(value) }),
    organization: (value) => ({ organization: text(value) }),
    staffConfirmation: (value) => ({ staffStatus: status(value, statusWords.staff) }),
    patientConfirmation: (value) => ({ patientStatus: status(value, statusWords.patient) }),
    staffReasonForCancel: (value) => ({ staffReason: text(value) }),
    patientReasonForCancel: (value) => ({ patientReason: text(value) }),
    startAt: (value) => ({ start: wall(value) }),
    endAt: (value) => ({ end: wall(value) }),
    // An empty zone leaves the present one, as wall times mean nothing without one.
    locationTimezone: (value) => (value ? { timeZone: readZone(value) } : {}),
    visitStatus: (value) => ({
      state: text(value) === VisitScheduleConstants.isDraft ? 'draft' : 'scheduled',
    }),
    // Goes through `id` first, so that "0" becomes an empty text.
    visitType: (value) => ({ typeId: text(id(value)) }),
    visitTypeLocation: (value) => ({ locationId: id(value) }),
    visitChair: (value) => ({ chairId: id(value) }),
    therapyType: (value) => ({ therapyTypeId: id(value) }),
    dosageAppointment: (value) => ({ therapyId: id(value) }),
    requestPatientConfirmation: (value) => ({ asksPatientToConfirm: flag(value) }),
    confirmationBeforeStaffConfirm: (value) => ({ patientConfirmsFirst: flag(value) }),
    sendPatientNotification: (value) => ({ notifiesPatient: flag(value) }),
    setPatientReminder: (value) => ({ remindsPatient: flag(value) }),
    // The view sends both empty with every save but the last: that must not undo a start.
    actualTimeIn: (value) => ({ timeIn: stamp(value, before?.timeIn) ?? before?.timeIn }),
    actualTimeOut: (value) => ({ timeOut: stamp(value, before?.timeOut) ?? before?.timeOut }),
    totalMileage: (value) => ({ mileage: text(value) }),
    totalDriveTime: (value) => ({ driveTime: text(value) }),
  };
  // Always set, even when nothing about repeating was sent: the rule is then rebuilt from the one
  // before.
  const fields: Partial<Visit> = { repeat: repeatOf(info, before?.repeat) };
  // Goes by the readers and not by what was sent, so unknown names are ignored. Only undefined
  // counts as not sent: null is read, which empties a text or an id but is refused for `startAt`.
  for (const [name, read] of Object.entries(readers)) {
    if (info[name] !== undefined) Object.assign(fields, read(info[name]));
  }
  return fields;
}
