/*
 * Serves the requests that plan visits: creating one, changing its attachments, recording actual
 * times, looking for overlaps, joining the halves of a split series and reading the history.
 * Handlers check rights and input first, then change the stored visits, and creating or splitting
 * also notes the deed and tells the people concerned. The seed gives the local world the settings
 * and privileges for this.
 */
import { isDeepStrictEqual } from 'node:util';
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { Privileges } from '../../../src/app/core/constants/privileges';
import type { Area } from '../../area';
import type { Platform } from '../../platform';
import { fieldsOf } from '../../server/incoming';
import { Refusal, type SignedInCall } from '../../server/route';
import { grant } from '../../world/settings';
import type { World } from '../../world/world';
import { requireStaff } from '../rights';
import { visitRoute } from '../visits';
import { byId } from '../visits/catalogue';
import { startOrStopVisit } from '../visits/changes';
import { askAgainAfterSplit, takeOverOccurrences } from '../visits/detached';
import { readVisitInfo } from '../visits/visit-info';
import { addVisit, newVisit, refuse, requireVisit, type Visit } from '../visits/visits';
import { changeAttachments } from './attachments';
import { historyOf, note, shownWall } from './history';
import { checkAvailability } from './overlap';
import { announceHandover, announceVisit } from './pushes';
import { checkAssignees, checkPatient, checkVisit, mayEditAllFields } from './refusals';

/** Daniel Kim plans his own visits. */
const selfSchedulerId = 39;

/**
 * Id, key, history and files are set to equal values, since they differ between a stored visit and
 * a newly planned one. Everything else must match, so a visit that was edited in the meantime no
 * longer counts as the same.
 */
function isSameVisit(one: Visit, other: Visit): boolean {
  const planOf = (visit: Visit) => ({ ...visit, id: 0, key: '', history: [], files: [] });
  return isDeepStrictEqual(planOf(one), planOf(other));
}

function createVisit({ body, user }: SignedInCall, platform: Platform) {
  const { world } = platform;
  const fields = { staffIds: [], ...readVisitInfo(world, fieldsOf(body)) };
  // Asks as if the user were the only one assigned, which lets in those who may plan just their
  // own visits. The staff really named are checked on the next line.
  if (!mayEditAllFields(user, { staffIds: [user.id] })) refuse('You may not plan visits.');
  checkAssignees(user, fields.staffIds);
  if (!fields.patientId) refuse('A visit needs a patient.');
  checkPatient(world, user, fields.patientId);
  // The order of the spread decides: the request overrides the empty title and type, but cannot
  // override who created the visit.
  const planned = newVisit(world, { title: '', typeId: '', ...fields, createdBy: user.id });
  // A draft may be stored without its times.
  if (planned.state !== 'draft' && !(fields.start && fields.end)) {
    refuse('A visit needs its start and its end.');
  }
  checkVisit(planned);
  // The answer to the first try may have been lost on its way.
  const known = world.visits.find((one) => isSameVisit(one, planned));
  // A repeated request gets the key of the stored visit, with no second entry and no second push.
  if (known) return { visitKey: known.key, visitId: known.id };

  // With an empty history `note` writes the first entry itself. Left undefined, it would put the
  // general sentence about the creation before it.
  const visit = addVisit(world, { ...planned, history: [] });
  note(world, visit, user, visit.state === 'draft' ? 'created the draft' : 'created the visit');
  announceVisit(platform, user, visit);
  return { visitKey: visit.key, visitId: visit.id };
}

/** The new half of a split series goes on where the old one ends, with its files and its gaps. */
function linkSeries({ body, user }: SignedInCall, platform: Platform) {
  const { world } = platform;
  const { oldSeriesId, newSeriesId } = fieldsOf(body);
  const [old, next] = [oldSeriesId, newSeriesId].map((id) => byId(world.visits, id));
  // A series that is missing and one that the user may not edit get the same answer.
  if (!old || !next || !mayEditAllFields(user, old) || !mayEditAllFields(user, next)) {
    throw new Refusal(404, 'This series was not found.');
  }
  old.continuedById = next.id;
  // Days left out of the old series stay left out of the new one; the set drops those that both
  // already have.
  next.exceptions = [...new Set([...next.exceptions, ...old.exceptions])];
  // Files move along only if the patient is the same, so that one patient's files do not end up
  // with another.
  if (next.patientId === old.patientId) next.files = [...new Set([...old.files, ...next.files])];
  askAgainAfterSplit(old, next, user);
  announceHandover(platform, user, old, next);
  takeOverOccurrences(platform, old, next, user);
  // Both halves get an entry, each naming the day on which the other begins.
  note(world, old, user, `handed it over to a new series from ${shownWall(next.start)} on`);
  note(world, next, user, `split it off the series that began on ${shownWall(old.start)}`);
  return {};
}

function readHistory({ query, user }: SignedInCall, world: World) {
  const visit = requireVisit(world, query['visitKey'], user);
  requireStaff(user, 'Only staff may read the history of a visit.');
  const entries = historyOf(world, visit).map((text) => ({ activity_description: text }));
  // Entries are stored oldest first and sent newest first. `map` has made a new array, so
  // reversing it leaves the stored history alone.
  return { data: entries.reverse() };
}

/** Planning visits and recording how they went. Changes of a stored one are in `visits/changes`. */
export const visitEditing: Area = {
  seed: (world) => {
    // At most two people can be assigned to a visit under this setting, which is stored as text.
    world.tenant.config[ConfigKeys.visitMaxStaffAssignedLimit] = '2';
    grant(world, 'scheduler', Privileges.allowEditCompletedVisits);
    const nurse = world.person(selfSchedulerId);
    nurse.privileges = [...nurse.privileges, Privileges.allowStaffToScheduleForThemselves];
  },
  routes: [
    visitRoute('POST', ApiEndpoints.manageVisit, createVisit),
    visitRoute('POST', ApiEndpoints.attachment, (call, { world }) =>
      changeAttachments(call, world),
    ),
    visitRoute(
      'PUT',
      `${ApiEndpoints.visitUpdateActualTime}/{visitKey}`,
      ({ params, user, body }, platform) => {
        const visit = requireVisit(platform.world, params['visitKey'], user);
        return startOrStopVisit(platform, user, visit, fieldsOf(body));
      },
    ),
    {
      method: 'POST',
      server: 'visits',
      endpoint: `${ApiEndpoints.visits}/${ApiEndpoints.checkAvailability}`,
      answer: (call, { world }) => checkAvailability(call, world),
    },
    {
      method: 'PUT',
      endpoint: ApiEndpoints.oldToNewSeriesEndpoint,
      answer: linkSeries,
    },
    {
      method: 'GET',
      endpoint: ApiEndpoints.getVisitTrackHistory,
      answer: (call, { world }) => readHistory(call, world),
    },
  ],
};
