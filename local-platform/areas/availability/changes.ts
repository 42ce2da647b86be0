/*
 * Creates, edits and deletes availability from the fields of a form. A body is read and checked in
 * full before anything is stored, because a refusal has to leave the world as it was. A change
 * concerns either one occurrence, which becomes an exception of its series, or the series from an
 * occurrence on, where the earlier part is kept. Wall times stay text such as 2027-03-09T10:00, so
 * comparing them as strings gives their order.
 */
import { isDeepStrictEqual } from 'node:util';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { isInPatientGroup } from '../../world/patient-access';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import { requireStaff } from '../rights';
import { byId } from '../visits/catalogue';
import {
  addMinutes,
  dateOf,
  instantOf,
  occurrenceAt,
  occurrences,
  readWall,
  wallAt,
  type Span,
} from '../visits/series';
import { readZone, repeatOf } from '../visits/visit-info';
import { newKey, refuse, zoneOfSite } from '../visits/visits';
import { addAvailability, kinds, mayManage, type Availability, type Kind } from './blocks';

type Body = Record<string, unknown>;

function wallIn(body: Body, side: keyof Span) {
  const wall = readWall(`${String(body[`${side}Date`])}T${String(body[`${side}Time`])}`);
  return wall ?? refuse('A date or time of the availability is not valid.');
}

function staffIdIn(world: World, user: Person, body: Body): number {
  // For any other type a staffId in the body is ignored and the block is the caller's own.
  if (Number(body['type']) !== AppConstants.otherStaffAvailability) return user.id;
  const person = byId(world.people, body['staffId']);
  if (!person || isInPatientGroup(person)) refuse('The staff member was not found.');
  if (!mayManage(user, person.id)) refuse("You may not change other staff's availability.");
  return person.id;
}

function readFields(world: World, user: Person, body: Body) {
  const [start, end] = [wallIn(body, 'start'), wallIn(body, 'end')];
  if (end < start) refuse('The availability ends before it starts.');
  const kind =
    (Object.keys(kinds) as Kind[]).find(
      (key) => kinds[key].value === String(body['availabilityType']),
    ) ?? refuse('The availability type is not known.');
  // A reason sent with another kind is dropped rather than stored.
  const reason = kind === 'unavailable' ? String(body['nonAvailReason'] ?? '') : '';
  if (kind === 'unavailable' && !reason.trim()) refuse('Please give a reason.');
  const until = body['repeatUntil'] && `${String(body['repeatUntil'])}T00:00`;
  // The form's field names differ from those repeatOf reads: repeatSchedule goes in as repeatType,
  // and the last day as a wall time at midnight.
  const repeat = repeatOf({ ...body, repeatType: body['repeatSchedule'], until }, undefined);
  if (repeat && repeat.until < dateOf(start)) refuse('The series ends before its first day.');
  const [staffId, timeZone] = [staffIdIn(world, user, body), readZone(body['timezone'])];
  return { staffId, kind, reason, timeZone, start, end, repeat };
}

/**
 * A last day after the start is not enough: from Tuesday, March 9, until March 10 on Fridays gives
 * no occurrence.
 */
function requireOccurrences(fields: ReturnType<typeof readFields>) {
  const isEmpty = !occurrences({ ...fields, exceptions: [] }).length;
  return isEmpty ? refuse('None of the chosen days lies before the end of the series.') : fields;
}

export function createAvailability(world: World, user: Person, body: Body) {
  requireStaff(user);
  const fields = requireOccurrences(readFields(world, user, body));
  // The answer to the first try may have been lost on its way.
  const known = world.availability.find((one) => isDeepStrictEqual({ ...one, ...fields }, one));
  // A block that these fields would not change at all counts as the same one, and its key is
  // returned instead of adding a second.
  return { availabilityKey: (known ?? addAvailability(world, fields)).key };
}

/**
 * An exception is a date in the block's own zone, not an instant.
 */
function skip(block: Availability, occurrence: Span | undefined): void {
  if (!occurrence) refuse('This occurrence was not found.');
  block.exceptions.push(dateOf(occurrence.start));
}

/** The occurrence is named as the caller's calendar shows it, in the zone of their own site. */
function shownOccurrence(world: World, user: Person, block: Availability, body: Body) {
  // The same moment can fall on different dates in the two zones, so occurrences up to two days
  // (2880 minutes) either way are converted and compared. In Chicago, 23:30 on March 9 matches
  // 00:30 on March 10 in New York.
  const [shown, zone] = [wallIn(body, 'start'), zoneOfSite(world, user.siteIds[0])];
  return occurrences(block, addMinutes(shown, -2880), addMinutes(shown, 2880)).find(
    ({ start }) => wallAt(instantOf(start, block.timeZone), zone) === shown,
  );
}

/** Deletes the occurrences from one on; all of them without it. */
function cutOff(world: World, block: Availability, from: Span | undefined): void {
  // The series now ends the day before: cutting at March 9 gives March 8. If no occurrence is left
  // up to then, or the block doesn't repeat, the whole block goes.
  const until = from && dateOf(addMinutes(from.start, -1440));
  if (until && block.repeat && occurrences(block, block.start, `${until}T23:59`).length) {
    block.repeat = { ...block.repeat, until };
  } else {
    world.availability = world.availability.filter((one) => one !== block);
  }
}

/** The change holds from the opened occurrence on. What was before it becomes a series of its own. */
function updateSeries(
  world: World,
  block: Availability,
  opened: Span | undefined,
  fields: ReturnType<typeof readFields>,
): void {
  requireOccurrences(fields);
  // The earlier of the old and the new start bounds the past, so moving an occurrence forward or
  // back never makes the two series overlap. Moved from March 9 to 11, the past ends on March 8.
  const [from] = [fields.start, opened?.start ?? fields.start].sort();
  const until = dateOf(addMinutes(from, -1440));
  if (opened && block.repeat && occurrences(block, block.start, `${until}T23:59`).length) {
    // The past part gets the new id and key, and the changed part keeps its own, so a repeated
    // call still reaches it. The clone keeps the two from sharing one list of exceptions.
    const own = { id: world.nextId(), key: newKey() };
    addAvailability(world, {
      ...structuredClone(block),
      ...own,
      repeat: { ...block.repeat, until },
    });
  }
  // An undefined repeat is copied as well and turns the series into a single block.
  Object.assign(block, fields);
}

export function changeAvailability(world: World, user: Person, block: Availability, body: Body) {
  // A block without a repeat has no occurrence to split off, so it is changed or deleted as a
  // whole whatever editType says.
  const isSingle = !!block.repeat && Number(body['editType']) === AppConstants.editType.single;
  if (body['action'] === AppConstants.delete) {
    const named =
      block.repeat && body['startDate']
        ? (shownOccurrence(world, user, block, body) ?? refuse('This occurrence was not found.'))
        : undefined;
    // Without a startDate nothing is named: a single deletion is then refused, any other removes
    // the whole block.
    if (isSingle) skip(block, named);
    else cutOff(world, block, named);
    return {};
  }
  const fields = readFields(world, user, body);
  const opened = occurrenceAt(block, readWall(body['previousStartAt']));
  if (!isSingle) {
    updateSeries(world, block, opened, fields);
    return { availabilityKey: block.key };
  }
  // Comes before the new block is added, as it throws for an unknown occurrence.
  skip(block, opened);
  return { availabilityKey: addAvailability(world, { ...fields, repeat: undefined }).key };
}
