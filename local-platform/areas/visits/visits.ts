import { randomBytes } from 'node:crypto';
import { Privileges } from '../../../src/app/core/constants/privileges';
import {
  PatientStatus,
  StaffStatus,
  VisitType,
} from '../../../src/app/core/constants/visit-schedule-constants';
import { Refusal } from '../../server/route';
import { added } from '../../world/builders';
import { visitClock } from '../../world/clock';
import { isInPatientGroup, mayReadPatient } from '../../world/patient-access';
import { demoAccounts, phoneOf, type Person } from '../../world/people';
import type { World } from '../../world/world';
import {
  addMinutes,
  dateOf,
  instantOf,
  minutesOf,
  occurrences,
  occurrencesWithin,
  timeOf,
  wallAt,
  type Series,
  type Span,
  type Wall,
} from './series';

/** When and where a visit was really started or stopped. */
export interface Stamp {
  at: Wall;
  latLong?: string;
  address?: string;
}

/** One visit, or a series of them with one set of people and statuses. */
export interface Visit extends Series {
  id: number;
  /** Random: links carry it. */
  key: string;
  /** The series from which this occurrence was detached, and the day that it had there. */
  detachedFrom?: { id: number; date: string };
  /** The series to which this one was handed over from a day on. */
  continuedById?: number;
  /** The detached occurrences that went when the series was last made shorter, and its end before. */
  cutOff?: { lastDay: string; visits: Visit[] };
  state: 'scheduled' | 'draft' | 'reviewed';
  createdBy: number;
  siteId?: number;
  patientId: number;
  staffIds: number[];
  title: string;
  details: string;
  additionalDetails: string;
  address: string;
  phoneNumber: string;
  countryCode: string;
  countryIsoCode: string;
  /** One of `VisitType`, or empty. */
  typeId: string;
  locationId?: number;
  chairId?: number;
  therapyTypeId?: number;
  therapyId?: number;
  isBillable: boolean;
  isSubcontracted: boolean;
  organization: string;
  /** One of `StaffStatus`, for all assignees together. */
  staffStatus: number;
  /** One of `PatientStatus`. */
  patientStatus: number;
  staffReason: string;
  patientReason: string;
  asksPatientToConfirm: boolean;
  patientConfirmsFirst: boolean;
  notifiesPatient: boolean;
  remindsPatient: boolean;
  timeIn?: Stamp;
  timeOut?: Stamp;
  mileage: string;
  driveTime: string;
  /** Names in `world.files`. A detached occurrence shares them with its series. */
  files: string[];
  chatRoomId?: number;
}

declare module '../../world/world' {
  interface World {
    visits: Visit[];
  }
}

/** Goes to the client as an answer without `success`, which carries the message. */
export class VisitRefused extends Error {}

export function refuse(message: string): never {
  throw new VisitRefused(message);
}

export const newKey = () => randomBytes(12).toString('hex');

/**
 * Every visit comes into the world here. By default the demo nurse sees the demo patient at home for
 * an hour, tomorrow at nine in the zone of the patient's site, and neither has confirmed it.
 */
export function addVisit(world: World, fields: Partial<Visit> = {}): Visit {
  return added(world.visits, newVisit(world, fields));
}

/** The record that `addVisit` would add, for checks that must come first. */
export function newVisit(world: World, fields: Partial<Visit>): Visit {
  const patient = world.person(fields.patientId ?? demoAccounts.patient);
  const { siteId = patient.siteIds[0], staffIds = [demoAccounts.nurse] } = fields;
  const timeZone = fields.timeZone ?? zoneOfSite(world, siteId);
  const start = fields.start ?? `${dateOf(wallAt(Date.now() + 86_400_000, timeZone))}T09:00`;
  const { countryCode, mobile } = phoneOf(patient);
  return {
    id: fields.id ?? world.nextId(),
    key: newKey(),
    state: 'scheduled',
    createdBy: demoAccounts.scheduler,
    patientId: patient.id,
    title: 'Home infusion',
    details: '',
    additionalDetails: '',
    address: '',
    phoneNumber: mobile,
    countryCode: countryCode.replace('+', ''),
    countryIsoCode: 'us',
    typeId: VisitType.Home,
    isBillable: true,
    isSubcontracted: false,
    organization: '',
    staffStatus: staffIds.length ? StaffStatus.notConfirmed : StaffStatus.unassigned,
    patientStatus: PatientStatus.notConfirmed,
    staffReason: '',
    patientReason: '',
    asksPatientToConfirm: true,
    patientConfirmsFirst: false,
    notifiesPatient: true,
    remindsPatient: false,
    mileage: '',
    driveTime: '',
    files: [],
    exceptions: [],
    ...fields,
    siteId,
    staffIds,
    timeZone,
    start,
    end: fields.end ?? addMinutes(start, 60),
  };
}

/** Makes one occurrence of a series a visit of its own, under a new key. */
export function detach(world: World, series: Visit, occurrence: Span): Visit {
  if (!series.repeat) return series;
  const date = dateOf(occurrence.start);
  series.exceptions.push(date);
  return addVisit(world, {
    ...structuredClone(series),
    ...occurrence,
    id: world.nextId(),
    key: newKey(),
    detachedFrom: { id: series.id, date },
    continuedById: undefined,
    cutOff: undefined,
    repeat: undefined,
    exceptions: [],
    chatRoomId: undefined,
  });
}

/** Makes all that is over visits of their own, which no longer change with their series. */
export function keepPast(world: World, series: Visit): void {
  for (const one of occurrences(series)) {
    if (instantOf(one.end, series.timeZone) <= visitClock()) detach(world, series, one);
  }
}

/** The end of the last day, or of a night's visit that would begin on it. */
export function endOfLastDay(visit: Visit): number {
  const { repeat, start, timeZone } = visit;
  const lastDay = repeat?.until ?? dateOf(start);
  const end = addMinutes(`${lastDay}T${timeOf(start)}`, minutesOf(visit));
  const midnight = `${lastDay}T23:59`;
  return instantOf(end > midnight ? end : midnight, timeZone);
}

/** The visit, or the series that goes on with the same patient now that this one is over. */
export function latestHalf(world: World, visit: Visit): Visit {
  const { continuedById, patientId, start } = visit;
  if (!continuedById) return visit;
  // Its last visits may have records of their own, and have moved.
  const detached = world.visits.filter(({ detachedFrom }) => detachedFrom?.id === visit.id);
  // One that runs late isn't over yet. Many are never stopped, so it has half a day.
  const endOf = ({ timeIn, timeOut, end, timeZone }: Visit) =>
    instantOf(timeIn && !timeOut ? addMinutes(end, 12 * 60) : end, timeZone);
  const [now, end] = [visitClock(), endOfLastDay(visit)];
  const isOver =
    end <= now ||
    (!occurrencesWithin(visit, now, end).length && detached.every((one) => endOf(one) <= now));
  const next = world.visits.find(({ id }) => id === continuedById);
  const goesOn = next && next.start > start && next.patientId === patientId;
  return isOver && goesOn ? latestHalf(world, next) : visit;
}

export function zoneOfSite(world: World, siteId: number | undefined): string {
  return (world.sites.find(({ id }) => id === siteId) ?? world.tenant).timeZone;
}

export function isCanceled({ staffStatus, patientStatus }: Visit): boolean {
  return staffStatus === StaffStatus.canceled || patientStatus === PatientStatus.canceled;
}

export function isDeclined({ staffStatus, patientStatus }: Visit): boolean {
  return staffStatus === StaffStatus.declined || patientStatus === PatientStatus.declined;
}

/** The patient, or somebody who looks after them. */
export function isOnPatientSide(world: World, visit: Visit, user: Person): boolean {
  return isInPatientGroup(user) && mayReadPatient(user, world.person(visit.patientId));
}

/** What "my visits" shows. */
export function isOwnVisit(world: World, visit: Visit, user: Person): boolean {
  const isDraft = visit.state === 'draft';
  if (isInPatientGroup(user)) return !isDraft && isOnPatientSide(world, visit, user);
  return visit.staffIds.includes(user.id) || (isDraft && visit.createdBy === user.id);
}

/** A chair without staff is looked after by whoever works at its site. */
export function attends(visit: Visit, user: Person): boolean {
  if (isInPatientGroup(user)) return false;
  if (visit.staffIds.length) return visit.staffIds.includes(user.id);
  return !!visit.chairId && user.siteIds.some((id) => id === visit.siteId);
}

export function holds(user: Person, privilege: Privileges): boolean {
  return !isInPatientGroup(user) && user.privileges.includes(privilege);
}

/** The visit that a call names. A stranger can't tell it from one that does not exist. */
export function requireVisit(world: World, key: unknown, user: Person): Visit {
  const visit = world.visits.find((one) => one.key === key);
  const maySee =
    visit &&
    (isOwnVisit(world, visit, user) ||
      attends(visit, user) ||
      holds(user, Privileges.viewAllVisitSchedule) ||
      holds(user, Privileges.manageVisitSchedule));
  if (!visit || !maySee) throw new Refusal(404, 'This visit was not found.');
  return visit;
}

/** The visit server's envelope around what `work` returns. */
export async function visitAnswer(work: () => unknown) {
  try {
    return { success: true, data: await work() };
  } catch (error) {
    if (!(error instanceof VisitRefused)) throw error;
    return { success: false, data: { error: { message: error.message } } };
  }
}
