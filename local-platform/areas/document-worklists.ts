/*
 * Lists signature requests for each user, lets users resend, cancel, archive and restore them, and
 * tells the people concerned over sockets. No worklist is stored here: `worklistOf` works out from
 * the record where a request stands for a given user. The mutations share one way: `changeField`
 * calls the change, `requireChangeable` checks access, right and state, and the record is altered
 * in place. They announce nothing themselves; `announceRequest` runs when a client sends one of
 * the two socket events.
 */
import { Privileges } from '../../src/app/core/constants/privileges';
import { signatureStatus } from '../../src/app/core/constants/signature-status';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import type { Area } from '../area';
import type { Platform } from '../platform';
import { idsIn } from '../server/incoming';
import { Refusal } from '../server/route';
import { isInPeriod, nowInSeconds } from '../world/clock';
import { isInPatientGroup } from '../world/patient-access';
import type { Person } from '../world/people';
import { displayName } from '../world/user-record';
import type { World } from '../world/world';
import { requestRecord } from './documents/request-record';
import {
  patientOf,
  peopleOf,
  requireRequest,
  typeOf,
  worklistOf,
  type SignatureRequest,
} from './documents/requests';
import { mailRequestLink } from './documents/request-links';
import { refuseIfUnsubscribed } from './links/mail-link';
import { requirePrivilege } from './rights';

interface ListQuery {
  signatureRequestFilterInput?: { signatureStatus?: string; searchText?: string };
  paginationInput?: { limit?: number; offset?: number };
  site_id?: string;
  startDate?: string;
  endDate?: string;
  documentId?: number;
}

interface Change {
  params: { id?: number; action?: string; cancellationReason?: string };
}

const { signaturePendingStatus: pending, signatureSignedStatus: signed } = signatureStatus;

/** Newest first, by the time that the row shows. */
function listRequests(world: World, user: Person, query: ListQuery): SignatureRequest[] {
  // Without a status the list stays empty, as the first filter then drops every request.
  const { signatureStatus: list, searchText = '' } = query.signatureRequestFilterInput ?? {};
  // With no limit, the end of the slice is Infinity and the rest of the list is returned.
  const { offset = 0, limit = Infinity } = query.paginationInput ?? {};
  // For a user at sites 7 and 9, '7,9' is no filter and a request at site 12 stays in; '9' leaves
  // only requests at site 9.
  const sites = idsIn(query.site_id ?? '');
  // One may be asked to sign at a site that is not one's own, which no filter could name.
  const isEverywhere = !sites.length || user.siteIds.every((id) => sites.includes(id));
  // Sorting comes before the cut, so the offset counts from the newest. Equal times are ordered by
  // the higher id, which keeps pages from overlapping. Without a `documentId` each id is compared
  // with itself and passes.
  return world.signatureRequests
    .filter((one) => !!list && worklistOf(world, one, user) === list)
    .filter(({ id }) => id === (query.documentId ?? id))
    .filter(({ siteId }) => isEverywhere || sites.includes(siteId))
    .filter((one) => isInPeriod(timeOf(one), query.startDate, query.endDate))
    .filter((one) => wordsOf(world, one).includes(searchText.trim().toLowerCase()))
    .sort((a, b) => timeOf(b) - timeOf(a) || b.id - a.id)
    .slice(offset, offset + limit);
}

/**
 * Once signed, a request is dated by its signing. Period and order both use this time, so a
 * request sent long ago and signed today is among the newest.
 */
function timeOf({ createdOn, signedOn }: SignatureRequest): number {
  return signedOn ?? createdOn;
}

/**
 * Places that nobody fills are dropped before the people are looked up. The line breaks between
 * the parts keep a search from matching the end of one name together with the start of the next.
 */
function wordsOf(world: World, request: SignatureRequest): string {
  const people = [request.ownerId, request.recipientId, request.associateId, patientOf(request)];
  const names = people.filter(Boolean).map((id) => displayName(world.person(id)));
  return [request.name, typeOf(world, request).name, ...names].join('\n').toLowerCase();
}

/**
 * The order matters: somebody who has nothing to do with the request hears that there is none,
 * before rights or state come up. The last check refuses a request that is on none of this user's
 * worklists.
 */
function requireChangeable(world: World, user: Person, id: unknown, privilege: Privileges) {
  const request = requireRequest(world, id, user);
  requirePrivilege(user, privilege, "You don't have the right to do this.");
  if (!worklistOf(world, request, user)) {
    throw new Refusal(409, 'This request was canceled, or has not been sent.');
  }
  return request;
}

function resend(world: World, user: Person, { params }: Change): SignatureRequest {
  const request = requireChangeable(world, user, params.id, Privileges.allowArchiveDocuments);
  if (request.ownerId !== user.id) throw new Refusal(403, 'Only the sender can resend a request.');
  if (request.status !== pending) throw new Refusal(409, 'This document has been signed.');
  const ofRecipient = request.fields.filter((one) => one.fieldForUser === request.recipientId);
  // `every` is true for an empty list, so without the check of the length a recipient who has no
  // fields would count as having signed and get no link.
  const hasSigned = ofRecipient.length > 0 && ofRecipient.every(({ isStamped }) => isStamped);
  // This stands before the record is changed, so a refusal here leaves the time and the readers as
  // they were.
  if (request.isSentAsLink && request.recipientId && !hasSigned) {
    refuseIfUnsubscribed(world, world.person(request.recipientId), user);
    mailRequestLink(world, request);
  }
  // The new time brings the request to the top of the pending lists, and with only the sender left
  // in `readBy` it is unread again for the others.
  return Object.assign(request, { createdOn: nowInSeconds(), readBy: [user.id] });
}

function cancel(world: World, user: Person, { params }: Change): SignatureRequest {
  const request = requireChangeable(world, user, params.id, Privileges.cancelSignatureRequest);
  // Holds even for a patient who was given the privilege.
  if (isInPatientGroup(user)) throw new Refusal(403, 'Only the care team can cancel a request.');
  if (request.status === signed) throw new Refusal(409, 'This document has been signed.');
  const reason = params.cancellationReason ?? '';
  // The status stays as it is; the cancellation is recorded beside it, with an empty reason if
  // none was given.
  request.cancellation = { userId: user.id, on: nowInSeconds(), reason };
  return request;
}

function archive(world: World, user: Person, { params }: Change): SignatureRequest {
  const request = requireChangeable(world, user, params.id, Privileges.allowArchiveDocuments);
  // Taking the user out first keeps ids unique: when user 8 archives again, [4, 8] becomes [4] and
  // then [4, 8]. The entries of others are untouched, so archiving works for one user at a time.
  const others = request.archivedBy.filter((id) => id !== user.id);
  // Restoring needs no particular status, and does no harm if the user had not archived the
  // request.
  if (params.action === 'RESTORE') return Object.assign(request, { archivedBy: others });
  if (params.action !== 'ARCHIVE') throw new Refusal(400, 'Say whether to archive or to restore.');
  if (request.status !== signed)
    throw new Refusal(409, 'Only a finished document can be archived.');
  return Object.assign(request, { archivedBy: [...others, user.id], archivedOn: nowInSeconds() });
}

/** Of what a client says only the id counts: who is told, and what, is in the record. */
export function announceRequest({ world, sockets }: Platform, request: SignatureRequest): void {
  // All receivers get this same notice. People on whose worklists the request does not appear are
  // left out, and the sender is told like the others.
  const news = { documentId: request.id, signatureStatus: request.status, notifyOnSubmit: true };
  peopleOf(world, request)
    .map((id) => world.person(id))
    .filter((person) => worklistOf(world, request, person))
    .forEach((person) => sockets.send(person, SocketEvents.obtainSignPolling, news));
}

/**
 * Makes a resolver out of a change. The answer is the record as this user sees it, read after the
 * change.
 */
const changeField =
  (change: typeof resend) =>
  (args: Change, { user }: { user: Person }, { world }: Platform) =>
    requestRecord(world, change(world, user, args), user);

/** The pending, completed and archived requests of each user, and the news that keeps them fresh. */
export const documentWorklists: Area = {
  events: {
    [SocketEvents.obtainSignPollingToServer]: ({ user }, [notice], platform) => {
      // The id can come in either of two places, and the nested one goes first. `requireRequest`
      // then ties it to the user, so nobody can announce a request that is not theirs to see.
      const id = notice?.notificationMessageData?.id ?? notice?.documentId;
      announceRequest(platform, requireRequest(platform.world, id, user));
    },
    [SocketEvents.obtainSignResendPollingToServer]: ({ user }, [notice], platform) =>
      announceRequest(platform, requireRequest(platform.world, notice?.documentId, user)),
  },
  graphql: [
    {
      endpoint: 'middleware',
      schema: `
        input SignatureRequestFilterInput { signatureStatus: String, searchText: String }
        input PaginationInput {
          fetchCount: Boolean
          limit: Int
          offset: Int
          orderData: String
          orderby: String
        }
        input RequestChangeInput { id: Int, level: Int, action: String, cancellationReason: String }
        type SignatureRequestPage { signatureRequest: [SignatureRequest] }
        extend type Query {
          mySignatureRequest(
            sessionId: String!
            signatureRequestFilterInput: SignatureRequestFilterInput
            paginationInput: PaginationInput
            site_id: String
            crossTenantId: Int
            tenantId: Int
            startDate: String
            endDate: String
            documentId: Int
          ): SignatureRequestPage
        }
        extend type Mutation {
          resendSignatureDocument(sessionId: String!, params: RequestChangeInput!): SignatureRequest
          cancelSignatureDocument(sessionId: String!, params: RequestChangeInput!): SignatureRequest
          archiveSignatureDocument(
            sessionId: String!
            crossTenantId: Int!
            params: RequestChangeInput!
          ): SignatureRequest
        }
      `,
      answers: {
        // Filtering and paging work on the plain requests, so records are built only for the rows
        // that are returned.
        mySignatureRequest: (query: ListQuery, { user }, { world }) => ({
          signatureRequest: listRequests(world, user, query).map((request) =>
            requestRecord(world, request, user),
          ),
        }),
        resendSignatureDocument: changeField(resend),
        cancelSignatureDocument: changeField(cancel),
        archiveSignatureDocument: changeField(archive),
      },
    },
  ],
};
