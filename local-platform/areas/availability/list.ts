/*
 * Turns stored availability into calendar rows, and a single block into the record that describes
 * it. The list first settles whose blocks the caller may see, then narrows them by person and site
 * and expands each series into its occurrences within the interval. Statuses are filtered only
 * after that, since a day off must still be known when just available time is asked for.
 */
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { Privileges } from '../../../src/app/core/constants/privileges';
import { VisitScheduleConstants } from '../../../src/app/core/constants/visit-schedule-constants';
import type {
  AvailabilityRecord,
  AvailabilityRow,
} from '../../../src/app/visit-editing/availability/availability.records';
import { idsIn } from '../../server/incoming';
import { Refusal, type SignedInCall } from '../../server/route';
import type { Person } from '../../world/people';
import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import { requireStaff } from '../rights';
import { instantOf, occurrencesWithin, readWall, type Span } from '../visits/series';
import { readZone } from '../visits/visit-info';
import { wireTime } from '../visits/visit-record';
import { holds } from '../visits/visits';
import { kinds, mayManage, type Availability } from './blocks';

/** Without a calendar type it is the staffing of a visit, which schedulers may do too. */
function whose(calendarType: string | undefined, user: Person): (staffId: number) => boolean {
  if (calendarType === VisitScheduleConstants.myAvailability) return (id) => id === user.id;
  if (calendarType !== VisitScheduleConstants.otherStaffAvailability) {
    // Staff with neither privilege still get their own blocks, because mayManage accepts their own
    // id.
    return (id) => mayManage(user, id) || holds(user, Privileges.manageVisitSchedule);
  }
  // The calendar of others leaves out the caller's own blocks. Without the privilege the call
  // fails here, before any block is looked at.
  if (holds(user, Privileges.manageStaffAvailability)) return (id) => id !== user.id;
  throw new Refusal(403, "You may not see other staff's availability.");
}

function rowOf(world: World, block: Availability, { start, end }: Span): AvailabilityRow {
  const person = world.person(block.staffId);
  const kind = kinds[block.kind];
  const sites = world.sites.filter(({ id }) => person.siteIds.includes(id));
  // The occurrences of a series share the block's id and key, so the start is added to give each
  // row an id of its own. Start and end are wall times of locationTimezone.
  return {
    id: `${block.id}-${start}`,
    availabilityKey: block.key,
    eventVisitTitle: `${displayName(person)}: ${kind.name}`,
    start: wireTime(start),
    end: wireTime(end),
    locationTimezone: block.timeZone,
    userId: String(person.id),
    staffName: displayName(person),
    staffRole: person.roleName,
    siteId: person.siteIds.join(','),
    siteName: sites.map(({ name }) => name).join(', '),
    availabilityType: kind.name,
    repeatType: block.repeat?.type ?? AppConstants.none,
    backgroundColor: kind.color,
  };
}

/** The bounds are wall times of the query's zone. */
export function listAvailability({ query, queryLists, user }: SignedInCall, world: World) {
  requireStaff(user);
  const zone = readZone(query['tenantTimeZoneName'] || world.tenant.timeZone);
  // A Z at the end doesn't make a bound UTC: 2027-03-03T00:30Z asked for New York means 00:30
  // there, the moment when 23:30 begins in Chicago.
  const [from, to] = [query['startIntervalTime'], query['endIntervalTime']].map((text) => {
    const wall = readWall(text);
    if (!wall) throw new Refusal(400, 'A list of availability needs its start and its end.');
    return instantOf(wall, zone);
  });
  const isShown = whose(query['calendarType'], user);
  const siteIds = idsIn(queryLists['siteId'] ?? query['siteId']);
  const userIds = idsIn(query['selectedUserId']);
  const statuses = (query['statusFilter'] ?? '').split(',').filter(Boolean);

  const found = world.availability
    .filter(({ staffId }) => isShown(staffId) && (!userIds.length || userIds.includes(staffId)))
    .filter(({ staffId }) => {
      // A block has no site of its own; it matches if its person works at one of the chosen sites.
      const person = world.person(staffId);
      return !siteIds.length || person.siteIds.some((id) => siteIds.includes(id));
    })
    // What begins as the interval ends does not overlap it.
    .flatMap((block) => occurrencesWithin(block, from, to - 1).map((span) => ({ block, span })));

  // A day off outweighs the usual working hours of whoever is offered for a visit.
  const away = found.filter(({ block }) => block.kind === 'unavailable');
  // One day off anywhere in the asked interval counts against all of that person's rows, even
  // where the two don't overlap.
  const isAway = (staffId: number) =>
    query['listView'] === 'true' && away.some(({ block }) => block.staffId === staffId);
  // Absence matters only together with a status filter; without one, working hours and days off
  // are both shown.
  return found
    .filter(
      ({ block }) => !statuses.length || (statuses.includes(block.kind) && !isAway(block.staffId)),
    )
    .map(({ block, span }) => rowOf(world, block, span))
    .sort((a, b) => a.start.localeCompare(b.start) || a.staffName.localeCompare(b.staffName));
}

/**
 * Gives the times of the block itself, not of an occurrence that was opened. Without a repeat the
 * type is the constant for none and the other repeat fields are null.
 */
export function availabilityRecord(block: Availability): AvailabilityRecord {
  const { repeat } = block;
  return {
    startAt: wireTime(block.start),
    endAt: wireTime(block.end),
    locationTimeZone: block.timeZone,
    repeatType: repeat?.type ?? AppConstants.none,
    repeatInterval: repeat?.interval ?? null,
    until: repeat?.until ?? null,
    repeatDays: repeat?.days?.join(',') ?? null,
    repeatMonth: repeat?.monthType ?? null,
    availabilityType: Number(kinds[block.kind].value),
    unavailabilityReason: block.reason,
    staffId: block.staffId,
  };
}
