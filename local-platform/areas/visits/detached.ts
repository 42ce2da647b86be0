// An occurrence that was answered or moved has a record of its own, but still belongs to its series.
import type { Platform } from '../../platform';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import { hasBegun, renewedQuestions } from '../visit-editing/answers';
import { noteChange } from '../visit-editing/history';
import { announceDeletion, announceVisit } from '../visit-editing/pushes';
import { addMinutes, dateOf, minutesOf, occurrenceAt, timeOf, type Span } from './series';
import { isCanceled, type Visit } from './visits';

/** What makes the occurrence a record of its own. */
const ownFields: (keyof Visit)[] = [
  ...(['id', 'key', 'detachedFrom', 'repeat', 'exceptions', 'cutOff'] as const),
  'continuedById',
  ...(['start', 'end', 'timeZone', 'createdBy', 'history', 'chatRoomId'] as const),
];

const staffFields: (keyof Visit)[] = [
  ...(['staffIds', 'staffStatus', 'staffReason', 'isSubcontracted', 'organization'] as const),
];

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);

/** What has begun no longer follows its series. */
function openOccurrences(world: World, series: Visit): Visit[] {
  return world.visits.filter((one) => one.detachedFrom?.id === series.id && !hasBegun(one));
}

function spanOn(date: string, series: Visit): Span {
  const start = `${date}T${timeOf(series.start)}`;
  return { start, end: addMinutes(start, minutesOf(series)) };
}

const lastDayOf = ({ repeat, start }: Visit) => repeat?.until ?? dateOf(start);

/** Whether the rule of the series has the day, however soon it ends. */
function hasDay({ repeat, ...series }: Visit, date: string): boolean {
  const uncut = { ...series, repeat: repeat && { ...repeat, until: date }, exceptions: [] };
  return !!occurrenceAt(uncut, spanOn(date, series).start);
}

/** What the occurrence has in common with its series changes with it, and the rest stays. */
function follow(one: Visit, before: Visit, after: Visit, user: Person): void {
  const was = { ...one };
  // What a substitute has answered is no answer of the series' own staff.
  const own = isSame(one.staffIds, before.staffIds) ? ownFields : [...ownFields, ...staffFields];
  const fields = (Object.keys({ ...before, ...after }) as (keyof Visit)[]).filter(
    (field) => !own.includes(field) && isSame(one[field], before[field]),
  );
  Object.assign(one, Object.fromEntries(fields.map((field) => [field, after[field]])));
  const { date } = one.detachedFrom!;
  const { start, end, timeZone } = one;
  if (timeZone === before.timeZone && isSame({ start, end }, spanOn(date, before))) {
    Object.assign(one, spanOn(date, after), { timeZone: after.timeZone });
  }
  if (isCanceled(after) && !isCanceled(before)) {
    const { staffStatus, staffReason, patientStatus, patientReason } = after;
    Object.assign(one, { staffStatus, staffReason, patientStatus, patientReason });
  }
  Object.assign(one, renewedQuestions(was, one, user));
}

/** The series' own people are told of the series; here, only who had come in for them. */
function dropOccurrence(platform: Platform, series: Visit, one: Visit, user: Person): void {
  const { world } = platform;
  world.visits = world.visits.filter((visit) => visit !== one);
  const staffIds = one.staffIds.filter((id) => !series.staffIds.includes(id));
  announceDeletion(platform, user, { ...one, staffIds, notifiesPatient: false });
}

/** The news of the series reaches its own people only. */
function announceToSubstitutes(
  platform: Platform,
  series: Visit,
  one: Visit,
  was: Visit,
  user: Person,
): void {
  const staffIds = one.staffIds.filter((id) => !series.staffIds.includes(id));
  const theirs = { staffIds, notifiesPatient: false, asksPatientToConfirm: false };
  announceVisit(platform, user, { ...one, ...theirs }, { ...was, ...theirs });
}

export function deleteOccurrences(platform: Platform, series: Visit, user: Person): void {
  for (const one of openOccurrences(platform.world, series)) {
    dropOccurrence(platform, series, one, user);
  }
}

/**
 * Takes a change of the whole series, from `before` to `after`, to its detached occurrences. One that
 * was moved belongs to the part of the series in which it lies now.
 */
export function changeOccurrences(
  platform: Platform,
  before: Visit,
  after: Visit,
  user: Person,
): void {
  const lastDay = lastDayOf(after);
  const isShorter = lastDay < lastDayOf(before);
  // A repeated change, whose first answer was lost, cuts nothing off any more.
  if (isShorter) after.cutOff = { lastDay: lastDayOf(before), visits: [] };
  for (const one of openOccurrences(platform.world, after)) {
    const was = { ...one };
    follow(one, before, after, user);
    noteChange(platform.world, user, was, one);
    const { date } = one.detachedFrom!;
    const isOut = hasDay(before, date) && !hasDay(after, date);
    if (!isOut && !(isShorter && dateOf(one.start) > lastDay)) {
      announceToSubstitutes(platform, after, one, was, user);
      continue;
    }
    dropOccurrence(platform, after, one, user);
    if (isShorter) after.cutOff?.visits.push(one);
    // A series that is made longer again has this day again.
    if (isOut || date > lastDay) {
      after.exceptions = after.exceptions.filter((exception) => exception !== date);
    }
  }
}

/**
 * A series that goes on where the old one was cut off also has its detached occurrences, but for those
 * behind its last day if it ends sooner.
 */
export function takeOverOccurrences(
  platform: Platform,
  old: Visit,
  next: Visit,
  user: Person,
): void {
  const { world } = platform;
  const lastDay = lastDayOf(next);
  const { visits = [], lastDay: oldLastDay = '' } = old.cutOff ?? {};
  for (const one of visits) {
    const { date } = one.detachedFrom!;
    const wasMovedHere = date < dateOf(next.start);
    const isLeftOut = [date, dateOf(one.start)].every(
      (day) => day > lastDayOf(old) && day < dateOf(next.start),
    );
    // The old series may have been made longer again meanwhile.
    const isBack = !!occurrenceAt(old, spanOn(date, old).start);
    if (isLeftOut || isBack || (!hasDay(next, date) && !wasMovedHere)) continue;
    const isBehind = lastDay < oldLastDay && dateOf(one.start) > lastDay;
    if (!isBehind || date <= lastDay) next.exceptions.push(date);
    if (isBehind) continue;
    const was = { ...one };
    follow(one, old, next, user);
    noteChange(world, user, was, one);
    one.detachedFrom = { id: next.id, date };
    world.visits.push(one);
    // Who had come in for the series' own people was told that the visit is gone.
    const known = one.staffIds.filter((id) => [...old.staffIds, ...next.staffIds].includes(id));
    announceVisit(platform, user, one, { ...one, staffIds: known });
  }
  old.cutOff = undefined;
}

/** The new half of a split series asks again where its times or its people are new. */
export function askAgainAfterSplit(old: Visit, next: Visit, user: Person): void {
  const date = dateOf(next.start);
  // On a day that the old rule lacks, nobody has agreed to any time.
  const before = hasDay(old, date) ? { ...old, ...spanOn(date, old) } : old;
  Object.assign(next, renewedQuestions(before, next, user));
}
