/*
 * Answers the admission calls of the core service from the world: a search, the same search
 * narrowed to chosen fields, the sites of some patients' admissions, and one admission by its id.
 * Both lists go through one function, which checks the patients, filters, builds rows, sorts them
 * and cuts out a page. Every route lets an admission through only if mayRead accepts it.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { ChatThreadType } from '../../../src/app/core/constants/chat-enumerations';
import type { Area } from '../../area';
import { fieldsOf } from '../../server/incoming';
import { Refusal, type SignedInCall } from '../../server/route';
import { isInPatientGroup, readablePatient } from '../../world/patient-access';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import { takesPart } from '../messaging/rooms';
import { seedAdmissions, type Admission } from './admission-records';

/** The admissions of the core service. */
export const admissions: Area = {
  seed: seedAdmissions,
  routes: [
    {
      method: 'POST',
      endpoint: ApiEndpoints.getAdmissionSearchList,
      answer: (call, { world }) => search(call, world),
    },
    {
      method: 'POST',
      endpoint: ApiEndpoints.getAdmissionNamesList,
      answer: (call, { world }) => {
        // Names must match the row's fields exactly; one that no row has is left out without an
        // error.
        const wanted = (call.query['requestedFields'] ?? usualFields).split(',');
        const { content, page } = search(call, world);
        const narrow = (row: object) =>
          Object.fromEntries(Object.entries(row).filter(([field]) => wanted.includes(field)));
        return { content: content.map(narrow), page };
      },
    },
    {
      method: 'POST',
      endpoint: ApiEndpoints.getAdmissionSitesEndPoint,
      answer: ({ user, body }, { world }) => {
        // Unlike in the search, a missing patient list is no error here and gives an empty
        // content.
        const patientIds = numbers(fieldsOf(body)['patientIds']);
        const siteIds = world.admissions
          .filter((one) => patientIds.includes(one.patientId) && mayRead(world, user, one))
          .map(({ siteId }) => siteId);
        // Several admissions can share a site; filtering the world's sites names each one once, in
        // the world's order.
        const sites = world.sites.filter(({ id }) => siteIds.includes(id));
        return { content: sites.map(({ id, name }) => ({ siteId: id, siteName: name })) };
      },
    },
    {
      method: 'GET',
      endpoint: `${ApiEndpoints.getAdmissionDetails}{id}`,
      answer: ({ user, params }, { world }) => {
        const admission = world.admissions.find(({ id }) => id === params['id']);
        // An unreadable admission gets the same answer as an unknown one, so the caller can't
        // learn that it exists.
        if (!admission || !mayRead(world, user, admission)) {
          throw new Refusal(404, 'There is no such admission.');
        }
        return toRecord(world, user, admission);
      },
    },
  ],
};

const usualFields = 'admissionId,admissionName,siteId,siteName';

/**
 * Access to the patient is not enough for staff: a user of site 7 who may read a patient of sites
 * 7 and 9 still doesn't see the admission at 9. The patient group is exempt from the site rule
 * only.
 */
function mayRead(world: World, user: Person, { patientId, siteId }: Admission): boolean {
  const isAtOwnSite = isInPatientGroup(user) || user.siteIds.includes(siteId);
  return isAtOwnSite && !!readablePatient(world, user, patientId);
}

function search({ body, user }: SignedInCall, world: World) {
  const { patientIds, siteIds, searchKey, startDate, endDate, ...paging } = fieldsOf(body);
  const [patients, sites] = [numbers(patientIds), numbers(siteIds)];
  if (patients.length === 0) throw new Refusal(400, 'Name the patient.');
  // One unreadable patient refuses the whole search, while an admission at a site of others is
  // merely left out below.
  if (!patients.every((id) => readablePatient(world, user, id))) {
    throw new Refusal(403, "You may not see this patient's admissions.");
  }
  // At most one percent sign goes from each end: '%NURS%' is searched as 'nurs'.
  const text = String(searchKey ?? '')
    .replace(/^%|%$/g, '')
    .toLowerCase();
  // Days compare as text, both bounds included. This has to happen before toRecord adds the time,
  // as '2024-06-30T00:00:00Z' sorts after '2024-06-30' and would miss the last day.
  const rows = world.admissions
    .filter((one) => patients.includes(one.patientId) && mayRead(world, user, one))
    .filter((one) => sites.length === 0 || sites.includes(one.siteId))
    .filter((one) => !startDate || one.startDate >= String(startDate))
    .filter((one) => !endDate || one.startDate <= String(endDate))
    .map((one) => toRecord(world, user, one))
    .filter(({ admissionName, lineOfService, status, mrn }) =>
      [admissionName, lineOfService, status, mrn].some((one) => one.toLowerCase().includes(text)),
    );
  // Every column is compared as text. If sortBy names no field, all keys are equal and the rows
  // keep the world's order.
  const key = (row: Record<string, unknown>) => String(row[String(paging['sortBy'])]);
  const direction = paging['sortDirection'] === 'DESC' ? -1 : 1;
  rows.sort((one, other) => direction * key(one).localeCompare(key(other)));
  // Pages count from 0: page 1 with 2 rows each is slice(2, 4).
  const size = Number(paging['rowsPerPage'] ?? 20);
  const first = Number(paging['currentPage'] ?? 0) * size;
  return { content: rows.slice(first, first + size), page: { totalElements: rows.length } };
}

/**
 * Turns ids sent as text into numbers, '9' into 9. Anything but a list becomes an empty one, which
 * the search refuses for patients but takes as no filter for sites.
 */
function numbers(list: unknown): number[] {
  return Array.isArray(list) ? list.map(Number) : [];
}

function toRecord(world: World, user: Person, admission: Admission) {
  // The room points to its admission, not the other way round. Without one, the room fields are
  // null and participant is false.
  const room = world.rooms.find(
    ({ kind, admissionId }) => kind === ChatThreadType.PDG && admissionId === admission.id,
  );
  return {
    admissionId: admission.id,
    admissionName: admission.name,
    siteId: admission.siteId,
    siteName: world.sites.find(({ id }) => id === admission.siteId)?.name ?? '',
    // The core service writes days as midnights in UTC.
    startDate: `${admission.startDate}T00:00:00Z`,
    endDate: admission.endDate && `${admission.endDate}T00:00:00Z`,
    lineOfService: admission.lineOfService,
    status: admission.status,
    vorabelStatus: admission.recordStatus,
    externalAdmissionId: admission.externalId,
    mrn: admission.mrn,
    allowMultiChatThread: admission.allowsSeveralThreads,
    isDiscussionGroupPublic: admission.isGroupPublic,
    chatRoomId: room?.id ?? null,
    chatRoomCreatedBy: room?.createdBy ?? null,
    topic: room?.subject ?? null,
    participant: !!room && takesPart(world, room, user.id),
  };
}
