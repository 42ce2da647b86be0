/*
 * Answers the calendar's request for the visits between two moments. Visits are first narrowed to
 * those the user may see, then by the filters of the query, and only then spread into their
 * occurrences. What all occurrences of a visit share is worked out once, and each adds its own
 * times. `standingOf` decides word, color and status filter entry together, so that these cannot
 * contradict each other.
 */
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { VisitScheduleStatus } from '../../../src/app/core/constants/enumerations';
import { Privileges } from '../../../src/app/core/constants/privileges';
import {
  ColorCoding,
  PatientStatus,
  StaffStatus,
  statusWords,
} from '../../../src/app/core/constants/visit-schedule-constants';
import type { VisitListItem } from '../../../src/app/schedule-center/visit.records';
import { idsIn } from '../../server/incoming';
import { Refusal, type SignedInCall } from '../../server/route';
import { nameFor } from '../../world/names';
import type { Person } from '../../world/people';
import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import { byId, visitTypes } from './catalogue';
import { occurrencesWithin } from './series';
import { wireTime } from './visit-record';
import { holds, isCanceled, isDeclined, isOwnVisit, type Visit } from './visits';

type Query = SignedInCall['query'];

const color = (backgroundColor: string, textColor: string) => ({ backgroundColor, textColor });
/**
 * Grey has to stay last, because `palette` leaves out the last entry. The order of the others
 * decides which id gets which color.
 */
const colors = {
  blue: color('#e3ecfb', '#24468a'),
  green: color('#e0f3e7', '#17603a'),
  teal: color('#dcf0f3', '#144a56'),
  purple: color('#f0e6f5', '#62346f'),
  amber: color('#fdf0d9', '#7a4700'),
  red: color('#fce6e4', '#961f18'),
  grey: color('#eceff1', '#435257'),
};
const palette = Object.values(colors).slice(0, -1);

/** As dark as no other: a visit that somebody is at now. */
const runningColor = color('#17603a', '#ffffff');

/** `id` is the entry of the schedule status filter under which a visit is found. */
function standingOf(visit: Visit) {
  const { state, staffStatus, patientStatus } = visit;
  // The order of these checks is the precedence: a canceled visit stays canceled though somebody
  // had started it, and a completed one is no longer shown as started.
  if (state === 'draft') return { id: 2, word: 'Draft', color: colors.grey };
  if (state === 'reviewed') {
    return { id: 4, word: VisitScheduleStatus.REVIEW_COMPLETED, color: colors.purple };
  }
  if (isCanceled(visit)) return { id: 5, word: 'Canceled', color: colors.red };
  if (staffStatus === StaffStatus.completed)
    return { id: 3, word: 'Completed', color: colors.teal };
  if (isDeclined(visit)) return { id: 1, word: 'Declined', color: colors.amber };
  if (visit.timeIn) return { id: 1, word: 'Started', color: runningColor };
  // If the patient is asked too, the staff's confirmation alone is not enough, and the visit stays
  // 'Scheduled'.
  const awaitsPatient = visit.asksPatientToConfirm && patientStatus !== PatientStatus.confirmed;
  return staffStatus === StaffStatus.confirmed && !awaitsPatient
    ? { id: 1, word: 'Confirmed', color: colors.green }
    : { id: 1, word: 'Scheduled', color: colors.blue };
}

function colorOf(visit: Visit, category: string | undefined) {
  // Six colors are dealt out in turn: id 8 gives 8 % 6 = 2, which is teal, and so does id 2. Grey
  // stands for no id, and 0 counts as none.
  const ofId = (id: number | undefined) => (id ? palette[id % palette.length] : colors.grey);
  if (category === ColorCoding.therapyType) return ofId(visit.therapyTypeId);
  // Only the first of several staff members decides. A visit without staff takes its color from
  // the chair.
  if (category === ColorCoding.staff) return ofId(visit.staffIds[0] ?? visit.chairId);
  return standingOf(visit).color;
}

function filterOf(query: Query): (visit: Visit) => boolean {
  // A visit must pass every filter, but within one filter a single match is enough: staff 34 and
  // 38 with status 5 finds the canceled visits of either. A filter without ids is dropped, as it
  // would otherwise let nothing through.
  const filters = Object.entries<(visit: Visit) => unknown[]>({
    status: (visit) => [standingOf(visit).id],
    type: (visit) => [Number(visit.typeId)],
    siteId: (visit) => [visit.siteId],
    staffId: (visit) => visit.staffIds,
    patientId: (visit) => [visit.patientId],
    visitTypeLocation: (visit) => [visit.locationId],
    visitChair: (visit) => [visit.chairId],
  })
    .map(([name, idsOf]) => ({ wanted: idsIn(query[name]), idsOf }))
    .filter(({ wanted }) => wanted.length);
  // Without a title this is the empty text, which every title includes.
  const title = (query['title'] ?? '').trim().toLowerCase();
  return (visit) =>
    visit.title.toLowerCase().includes(title) &&
    filters.every(({ wanted, idsOf }) => wanted.some((id) => idsOf(visit).includes(id)));
}

function factsOf(world: World, visit: Visit, user: Person, category: string | undefined) {
  const staff = visit.staffIds.map((id) => ({
    userId: String(id),
    displayName: displayName(world.person(id)),
  }));
  // Taken apart from `colorOf`, since the word and the filter entry hold whatever category the
  // colors follow.
  const standing = standingOf(visit);
  return {
    id: String(visit.id),
    visitKey: visit.key,
    locationTimeZone: visit.timeZone,
    ...colorOf(visit, category),
    siteName: byId(world.sites, visit.siteId)?.name ?? '',
    staffVisitStatus: statusWords.staff[visit.staffStatus],
    patientVisitStatus: statusWords.patient[visit.patientStatus],
    status: String(standing.id),
    visitStatus: standing.word,
    staffName: staff.map((one) => one.displayName).join(', ') || visit.organization,
    eventVisitTitle: visit.title,
    title: visit.title,
    patientName: nameFor(world, world.person(visit.patientId), user),
    createdBy: String(visit.createdBy),
    repeatType: visit.repeat?.type ?? AppConstants.none,
    visitationDetails: visit.details,
    visitTherapyName: byId(world.therapies, visit.therapyId)?.therapyName ?? '',
    visitTherapy: byId(world.therapyTypes, visit.therapyTypeId)?.therapyTypeName ?? '',
    chairName: byId(world.visitChairs, visit.chairId)?.chairName ?? '',
    visitLocationName: byId(world.visitLocations, visit.locationId)?.locationName ?? '',
    visitType: byId(visitTypes, visit.typeId)?.name ?? '',
    visitStaffData: staff,
  };
}

/** The bounds of the query are the only date-times of this server that really are UTC. */
export function listVisits({ query, user }: SignedInCall, world: World): VisitListItem[] {
  const [from, to] = [query['startDate'], query['endDate']].map((text) => Date.parse(text ?? ''));
  // A missing or unreadable date parses to NaN, for which every comparison is false. The negated
  // form catches that too, where `from > to` would let it pass. Equal bounds are allowed.
  if (!(from <= to)) throw new Refusal(400, 'A list of visits needs its first and last day.');
  // Asking for all visits without the privilege is no error: the user then gets just their own.
  const seesAll =
    query['calendarType'] === AppConstants.allVisit && holds(user, Privileges.viewAllVisitSchedule);
  return world.visits
    .filter((visit) => seesAll || isOwnVisit(world, visit, user))
    .filter(filterOf(query))
    .flatMap((visit) => {
      const facts = factsOf(world, visit, user, query['colorCodingCategory']);
      return occurrencesWithin(visit, from, to).map((occurrence) => {
        // The final sort compares these texts, so `wireTime` must give them one fixed form with
        // the larger units first. Each time goes out under two names.
        const [start, end] = [wireTime(occurrence.start), wireTime(occurrence.end)];
        return { ...facts, start, end, startDate: start, endDate: end };
      });
    })
    .sort((a, b) => a.start.localeCompare(b.start));
}
