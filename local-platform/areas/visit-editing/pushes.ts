import { isDeepStrictEqual } from 'node:util';
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import { StartConstants } from '../../../src/app/core/constants/start-constants';
import {
  PatientStatus,
  StaffStatus,
} from '../../../src/app/core/constants/visit-schedule-constants';
import type { Platform } from '../../platform';
import { visitClock } from '../../world/clock';
import { forWhom } from '../../world/names';
import type { Person } from '../../world/people';
import { addMinutes, dateOf, instantOf, occurrences } from '../visits/series';
import { mailVisitLink } from '../visits/visit-link';
import { isCanceled, isOnPatientSide, type Visit } from '../visits/visits';
import { shownWall } from './history';
import { changedFields } from './refusals';

/** Without a key the link leads to the calendar. Nobody is told of what they did themselves. */
function push(
  { sockets, world }: Platform,
  sender: Person,
  people: Person[],
  textFor: (person: Person) => string,
  key?: string,
) {
  const link = {
    state: StartConstants.deepLinkingStates.scheduleCenter,
    stateParams: { targetID: key },
  };
  for (const person of people) {
    if (person === sender) continue;
    const text = textFor(person);
    const notification = { data: text, push_deep_link: JSON.stringify(link) };
    sockets.send(person, SocketEvents.pushNotifyToUser, notification);
    mailVisitLink(world, person, key, text);
  }
}

const visitsToCome = (visit: Visit) =>
  occurrences(visit).filter(({ end }) => instantOf(end, visit.timeZone) > visitClock());

/** What is meant, and when. Of a series those to come: what is over is no news to anybody. */
function nameOf(visit: Visit): [what: string, when: string] {
  const toCome = visitsToCome(visit);
  const start = shownWall((toCome.at(0) ?? visit).start);
  return toCome.length > 1 ? ['series of visits', `from ${start} on`] : ['visit', `on ${start}`];
}

function yourVisit({ world }: Platform, visit: Visit, reader: Person): string {
  const [what, when] = nameOf(visit);
  return `Your ${what}${forWhom(world, reader, visit.patientId)} ${when}`;
}

function audienceOf({ world }: Platform, visit: Visit | undefined) {
  if (!visit || visit.state === 'draft') return { staff: [], patientSide: [] };
  return {
    staff: visit.staffIds.map((id) => world.person(id)),
    patientSide: world.people.filter((person) => isOnPatientSide(world, visit, person)),
  };
}

function asksPatientNow(visit: Visit | undefined): boolean {
  return (
    visit?.state === 'scheduled' &&
    visit.asksPatientToConfirm &&
    visit.patientStatus === PatientStatus.notConfirmed &&
    !isCanceled(visit) &&
    (visit.patientConfirmsFirst || visit.staffStatus === StaffStatus.confirmed)
  );
}

const whenAndWhere: (keyof Visit)[] = [
  ...(['start', 'end', 'timeZone', 'repeat'] as const),
  ...(['address', 'locationId', 'chairId'] as const),
];

/** The last day of a series that only ends sooner: its other visits are as they were. */
function newEnd(visit: Visit, before: Visit | undefined, moved: (keyof Visit)[]) {
  const { repeat } = visit;
  const isCut = !!before?.repeat && !!repeat && repeat.until < before.repeat.until;
  const isSameRule = isCut && isDeepStrictEqual(repeat, { ...before.repeat, until: repeat.until });
  if (!isSameRule || moved.join() !== 'repeat') return undefined;
  return visitsToCome(visit).at(-1)?.start.slice(0, 10);
}

/** Tells those to whom the visit is new, and all of its people when it moved or was canceled. */
export function announceVisit(platform: Platform, sender: Person, visit: Visit, before?: Visit) {
  const [now, earlier] = [audienceOf(platform, visit), audienceOf(platform, before)];
  const changed = before ? changedFields(before, visit) : [];
  const moved = changed.filter((field) => whenAndWhere.includes(field));
  const lastDay = newEnd(visit, before, moved);
  const isNowCanceled = isCanceled(visit) && !(before && isCanceled(before));
  // If none is left to come, the news is about those that there were.
  const meant =
    (lastDay && before) ||
    ([visit, before].find((one) => one && visitsToCome(one).length) ?? visit);
  const tell = (people: Person[], news: string) => {
    const text = (one: Person) => `${yourVisit(platform, meant, one)} ${news}`;
    push(platform, sender, people, text, visit.key);
  };
  const tellNews = (people: Person[], knew: Person[]) => {
    if (isNowCanceled) return tell(people, 'is canceled.');
    const isNew = (person: Person) => !knew.includes(person);
    tell(people.filter(isNew), 'is scheduled.');
    if (!moved.length) return;
    const change = lastDay ? `now ends on ${shownWall(lastDay)}.` : 'has changed.';
    tell(
      people.filter((one) => !isNew(one)),
      change,
    );
  };

  tellNews(now.staff, earlier.staff);
  if (before && !isCanceled(before)) {
    const lost = earlier.staff.filter((person) => !visit.staffIds.includes(person.id));
    // Without a key: who isn't on the visit can't open it.
    const text = `The ${nameOf(before).join(' ')} is no longer yours.`;
    push(platform, sender, lost, () => text);
  }
  const wasAsked = asksPatientNow(before) && before?.patientId === visit.patientId;
  if (asksPatientNow(visit) && !wasAsked) {
    tell(now.patientSide, 'is waiting for your confirmation.');
  } else if (visit.notifiesPatient) {
    tellNews(now.patientSide, earlier.patientSide);
  }
}

/** The old half of a split series keeps its staff, who would not notice that the rest is gone. */
export function announceHandover(platform: Platform, sender: Person, old: Visit, next: Visit) {
  const lost = audienceOf(platform, old).staff.filter(({ id }) => !next.staffIds.includes(id));
  // Its next visit may have moved to a later day.
  const until = dateOf(addMinutes(next.start, -1440));
  const uncut = { ...old, repeat: old.repeat && { ...old.repeat, until } };
  const [first = next] = occurrences(uncut, `${old.repeat?.until}T23:59`);
  const text = `The visits from ${shownWall(first.start)} on are no longer yours.`;
  push(platform, sender, lost, () => text);
}

export function announceDeletion(platform: Platform, sender: Person, visit: Visit): void {
  const { staff, patientSide } = audienceOf(platform, visit);
  const people = [...staff, ...(visit.notifiesPatient ? patientSide : [])];
  push(platform, sender, people, (one) => `${yourVisit(platform, visit, one)} is deleted.`);
}
