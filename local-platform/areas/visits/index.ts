/*
 * Puts the visit area together: what a new world is seeded with, and the routes by which visits
 * are listed, read, changed and talked about. Routes for a single visit first look it up with
 * `requireVisit`, by its key and the signed-in user, and then hand it on to the module that does
 * the work. The chat of a visit is handled here: its room is made on first request, and the visit
 * keeps the id, so later calls find the same room.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { ChatThreadType } from '../../../src/app/core/constants/chat-enumerations';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import {
  ColorCoding,
  VisitScheduleConstants,
} from '../../../src/app/core/constants/visit-schedule-constants';
import type { Area } from '../../area';
import type { Platform } from '../../platform';
import { fieldsOf } from '../../server/incoming';
import type { Route, SignedInCall } from '../../server/route';
import { visitClock } from '../../world/clock';
import { isInPatientGroup } from '../../world/patient-access';
import { switchOn } from '../../world/settings';
import { timeZones } from '../../world/time-zones';
import type { World } from '../../world/world';
import { hasVisit, readersOf } from '../messaging/membership';
import {
  activeMembers,
  addMember,
  createRoom,
  findRoom,
  letIn,
  memberOf,
} from '../messaging/rooms';
import { catalogueRoutes, seedCatalogue } from './catalogue';
import { changeVisit } from './changes';
import { seedDemoVisits } from './demo-visits';
import { attachmentRoute } from './files';
import { listVisits } from './list';
import { userListRoute } from './user-list';
import { visitRecord } from './visit-record';
import { VisitRefused, endOfLastDay, requireVisit, visitAnswer } from './visits';

const oneVisit = `${ApiEndpoints.visits}/{visitKey}`;

export function visitRoute(
  method: Route['method'],
  endpoint: string,
  work: (call: SignedInCall, platform: Platform) => unknown,
): Route {
  return {
    method,
    server: 'visits',
    endpoint,
    // The work runs inside the callback, so both its result and a `VisitRefused` that it throws
    // pass through `visitAnswer`.
    answer: (call, platform) => visitAnswer(() => work(call, platform)),
  };
}

/** Made when it is first asked for. It has the visit's people, and whoever else has opened it. */
function chatRoomOf({ params, user }: SignedInCall, world: World) {
  const visit = requireVisit(world, params['visitKey'], user);
  if (visit.state === 'draft') throw new VisitRefused('A draft has no chat yet.');
  const last = findRoom(world, visit.chatRoomId);
  // A visit that was handed to another patient must not show them the last one's messages.
  const before = last?.patientId === visit.patientId ? last : undefined;
  const readers = readersOf(world, visit);
  // People who opened an existing room earlier count as well, so a room that still has staff in it
  // stays usable when the visit has lost its own.
  const others = before ? activeMembers(world, before).map(({ userId }) => userId) : [];
  // Refuses while everybody concerned is on the patient's side, as when a patient opens the chat
  // of a visit without staff. This has to come before `createRoom`, so that a refusal leaves no
  // empty room behind.
  if ([user.id, ...readers, ...others].every((id) => isInPatientGroup(world.person(id)))) {
    throw new VisitRefused(
      'Nobody is assigned to this visit yet. Please start a new chat, or call us.',
    );
  }
  const room =
    before ??
    createRoom(world, {
      kind: ChatThreadType.STAFF_TO_PATIENT,
      createdBy: visit.staffIds[0] ?? visit.createdBy,
      patientId: visit.patientId,
      visit,
    });
  // After a change of patient this replaces the id of the former room. That room itself is not
  // touched.
  visit.chatRoomId = room.id;
  // Readers who are members already keep their membership as it is.
  readers.forEach((id) => memberOf(world, room, id) ?? letIn(room, id));
  // A nurse may have something to add after her last visit, but what follows is for the next one.
  const end = endOfLastDay(visit);
  // The last day itself still counts. Until then assigned staff join with that end as their limit;
  // afterwards they join without one, like the patient and anybody else.
  const isHers = (id: number) => visit.staffIds.includes(id) && visitClock() <= end;
  // Whoever has the visit anyway, or is a direct member already, needs no further membership. The
  // patient is looked at even if somebody else opens the chat.
  [visit.patientId, user.id]
    .filter((id) => !hasVisit(world, visit, id) && !memberOf(world, room, id)?.isDirect)
    .forEach((id) => addMember(room, id, isHers(id) ? end : undefined));
  return { chatroomId: String(room.id) };
}

function keepDefaultView({ params: { view }, query, user }: SignedInCall) {
  const { month, week, day } = VisitScheduleConstants;
  // An unknown view is refused before anything is stored, so the earlier preference survives.
  if (![month, week, day].some((known) => known === view)) {
    throw new VisitRefused('This view is not known.');
  }
  // A setting that the query lacks keeps its former value: a call with only a time zone leaves
  // `calendarType` alone. An empty text is not missing and does replace it.
  user.visitCalendar = {
    view,
    calendarType: query['visitPreferenceSettings'] ?? user.visitCalendar?.calendarType,
    timeZone: query['timezonePreferenceSettings'] ?? user.visitCalendar?.timeZone,
  };
  return {};
}

export const visits: Area = {
  seed: (world) => {
    world.visits = [];
    seedCatalogue(world);
    seedDemoVisits(world);
    world.tenant.config[ConfigKeys.visitColorCodingCategory] = ColorCoding.status;
    switchOn(
      world,
      ConfigKeys.visitEnableTherapyFields,
      ConfigKeys.visitEnableTotalMileageField,
      ConfigKeys.visitEnableDriveTimeField,
    );
  },
  routes: [
    ...catalogueRoutes,
    attachmentRoute,
    userListRoute,
    { method: 'GET', endpoint: ApiEndpoints.getTIimezones, answer: () => timeZones },
    visitRoute('GET', ApiEndpoints.visits, (call, { world }) => listVisits(call, world)),
    visitRoute('GET', oneVisit, ({ params, user }, { world }) =>
      visitRecord(world, requireVisit(world, params['visitKey'], user), user),
    ),
    visitRoute('PUT', oneVisit, ({ params, user, body }, platform) => {
      const visit = requireVisit(platform.world, params['visitKey'], user);
      return changeVisit(platform, user, visit, fieldsOf(body));
    }),
    visitRoute('GET', ApiEndpoints.visitChat, (call, { world }) => chatRoomOf(call, world)),
    visitRoute('PUT', `${ApiEndpoints.userSettings}/{view}`, keepDefaultView),
  ],
};
