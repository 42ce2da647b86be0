/*
 * Looks for a stored visit that would clash with planned times, for the same patient or any of the
 * same staff. Both sides are expanded into their occurrences and compared as instants, so visits
 * in different time zones compare correctly. The first clash found is answered with its key and a
 * message.
 */
import { VisitScheduleConstants } from '../../../src/app/core/constants/visit-schedule-constants';
import { fieldsOf, idsIn } from '../../server/incoming';
import { type SignedInCall } from '../../server/route';
import type { World } from '../../world/world';
import { requireStaff } from '../rights';
import {
  instantOf,
  occurrences,
  occurrencesWithin,
  type Series,
  type Span,
} from '../visits/series';
import { readVisitInfo } from '../visits/visit-info';
import { isCanceled, refuse, requireVisit, visitAnswer, zoneOfSite } from '../visits/visits';

function instantsOf(spans: Span[], zone: string) {
  return spans.map(({ start, end }) => ({
    from: instantOf(start, zone),
    to: instantOf(end, zone),
  }));
}

/** Touching ends don't overlap. */
function overlapTest(planned: Series): (other: Series) => boolean {
  const own = instantsOf(occurrences(planned), planned.timeZone);
  // Undefined if the planned series has no occurrence at all; then nothing overlaps.
  const last = own.at(-1);
  // Only the others' occurrences between the first planned start and the last planned end are
  // looked at. With 9:00 to 10:00 planned and another from 10:00 to 11:00, 9 < 11 holds but 10 <
  // 10 does not, so they may follow each other.
  return (other) =>
    !!last &&
    instantsOf(occurrencesWithin(other, own[0].from, last.to), other.timeZone).some((theirs) =>
      own.some(({ from, to }) => from < theirs.to && theirs.from < to),
    );
}

function findOverlap({ body, user }: SignedInCall, world: World) {
  requireStaff(user, 'Only staff may look for overlaps.');
  const { visitKey, staffId, patientId, ...times } = fieldsOf(body);
  const edited = visitKey ? requireVisit(world, visitKey, user) : undefined;
  const { start, end, repeat } = readVisitInfo(world, times);
  if (!start || !end) refuse('A visit needs its start and its end.');
  const overlaps = overlapTest({
    start,
    end,
    repeat,
    // The check names no zone. Its times are on the clocks on which the app's form begins.
    timeZone: edited?.timeZone ?? zoneOfSite(world, user.siteIds[0]),
    exceptions: edited?.exceptions ?? [],
  });
  const staffIds = idsIn(staffId);
  // An edited visit would otherwise clash with itself, and canceled ones take up no time.
  return world.visits
    .filter((visit) => visit !== edited && !isCanceled(visit))
    .filter(
      (visit) =>
        visit.patientId === Number(patientId) || visit.staffIds.some((id) => staffIds.includes(id)),
    )
    .find(overlaps);
}

export async function checkAvailability(call: SignedInCall, world: World) {
  // Set inside the callback, so it may be read only after the await. The status below replaces any
  // that `visitAnswer` gave.
  let message = '';
  const answer = await visitAnswer(() => {
    const other = findOverlap(call, world);
    if (other) message = VisitScheduleConstants.scheduleExist;
    return { visit_key: other?.key ?? '' };
  });
  return { ...answer, status: { message } };
}
