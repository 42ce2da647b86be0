/*
 * Files finished documents in the clinic's folders and answers what an app asks before it does so:
 * whether the patient has a record number, which sites and folders apply, and by which id the
 * outside system knows the patient. That id goes into the file name that the app sends back with
 * the copy. A session opened by a link gets a placeholder instead, which is exchanged for the real
 * id only when the copy is stored. Both steps find the patient and the id through the same two
 * helpers, so they have to stay in agreement.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { signatureStatus } from '../../../src/app/core/constants/signature-status';
import type { GraphqlPart } from '../../server/graphql';
import { Answer, Refusal, type Route, type SignedInCall } from '../../server/route';
import { nameFor } from '../../world/names';
import { readablePatient } from '../../world/patient-access';
import { isPatient, type Person } from '../../world/people';
import type { World } from '../../world/world';
import { requestOfUrl } from './document-files';
import { addFolderFile } from './folders';
import { requireRequest, typeOf } from './requests';

/** Whether a finished document could be matched to its patient in the clinic's other systems. */
export const integrationCheck: Route = {
  method: 'POST',
  endpoint: ApiEndpoints.checkDocIntegrationStatus,
  answer: ({ user, query }, { world }) => {
    const patient = patientMeant(world, user, query['patient_id']);
    // An empty record number fails like a missing one. Both failures answer 400, and only the
    // message tells a patient without a number from one whom the user may not see.
    if (patient?.mrn) return { success: true };
    const message = patient
      ? `${nameFor(world, patient, user)} has no record number, so this document will not reach their chart.`
      : 'This patient is not at one of your sites.';
    return new Answer(400, { success: false, status: { code: 400, message } });
  },
};

/** A caregiver or contact stands for the patient whom they look after. */
function patientMeant(world: World, user: Person, id: unknown): Person | undefined {
  // The id may be a query string or a GraphQL number. Access is checked twice, for the person and
  // then for their patient, so seeing a caregiver does not by itself open the patient's record.
  // Only the first of several patients is considered.
  const person = readablePatient(world, user, id);
  if (!person || isPatient(person)) return person;
  return readablePatient(world, user, person.patientIds?.[0]);
}

interface Copy {
  /**
   * The URL of the request's PDF, despite its name.
   */
  fileName: string;
  targetFileName: string;
  exchangeData: string;
  folder: { type: string; folderName: string };
}

/** By which the clinic's one other system knows a patient, or only one of their stays. */
function outsideId(world: World, patient: Person | undefined, admissionId?: string): string {
  // Both must match. The id of another patient's admission finds nothing here, and the patient's
  // own record number is used instead.
  const admission = world.admissions.find(
    (one) => one.id === admissionId && one.patientId === patient?.id,
  );
  return admission?.externalId ?? patient?.mrn ?? '';
}

/**
 * Stands in a file's name for that id where a link's holder has given no code: their app files the
 * finished copy all the same.
 */
const standIn = 'RecordNumberOf';

/**
 * With patient 61, 'Copy-RecordNumberOf61.pdf' gets their outside id in place of
 * 'RecordNumberOf61'. Only the first placeholder is replaced, and a name without one stays as it
 * is. If the user may not see that patient, the id comes out empty. The replacement is a function,
 * so a dollar sign in an id is taken literally.
 */
function realName(world: World, { targetFileName }: Copy, user: Person, admissionId: string) {
  return targetFileName.replace(new RegExp(`${standIn}(\\d+)`), (_standIn, id) =>
    outsideId(world, patientMeant(world, user, id), admissionId),
  );
}

function copyToFolder(world: World, copy: Copy, { user, session }: SignedInCall) {
  // The URL only points to a request. Whether this user may have it is decided by
  // `requireRequest`.
  const request = requireRequest(world, requestOfUrl(world, copy.fileName)?.id, user);
  if (request.status !== signatureStatus.signatureSignedStatus) {
    throw new Refusal(409, 'Only a finished document can be filed.');
  }
  const { type: direction, folderName: folder } = copy.folder;
  // The type's own folder and those of its site mappings, such as 'signed' and 'eastgate/signed'.
  // The folder asked for must equal one of them exactly, so no path has to be resolved.
  const outgoingFolders = [
    typeOf(world, request),
    ...world.folderMappings.filter(({ typeId }) => typeId === request.typeId),
  ].map(({ fromFilingCenter }) => fromFilingCenter);
  if (direction !== AppConstants.outgoing || !outgoingFolders.includes(folder)) {
    throw new Refusal(403, 'Documents of this type are not filed in that folder.');
  }
  // Only a link's session was given a placeholder, so other names are kept as sent. The admission
  // comes from the request, not from the app.
  const name = session.allows
    ? realName(world, copy, user, request.admissionId)
    : copy.targetFileName;
  // Stores the name of the request's current file, so the filed copy is the document as it stands
  // now, signatures included.
  addFolderFile(world, {
    direction,
    folder,
    name,
    storedName: request.currentFile,
    typeId: request.typeId,
    siteId: request.siteId,
    exchangeData: copy.exchangeData,
  });
  // Gives back the name as it was sent. The real one would show a link's holder the record number
  // that the placeholder keeps from them.
  return { folder, name: copy.targetFileName };
}

export const filing: GraphqlPart[] = [
  {
    endpoint: 'middlewareSync',
    schema: `
      input FilingFolderInput { type: String!, folderName: String! }
      input FilingCopyInput {
        fileName: String!
        targetFileName: String!
        ownerId: Int!
        exchangeData: String!
        folder: FilingFolderInput!
        enableMultisite: String
        siteId: Int
      }
      type FiledCopy { folder: String, name: String }
      extend type Mutation {
        copyToFilingCenterAfterSignature(sessionId: String!, params: FilingCopyInput!): FiledCopy
      }
    `,
    answers: {
      copyToFilingCenterAfterSignature: ({ params }: { params: Copy }, call, { world }) =>
        copyToFolder(world, params, call),
    },
  },
  {
    endpoint: 'multisite',
    schema: `
      type SiteDetails { id: Int, name: String, registrationId: String }
      type FilingCenterSiteConfig { fromFilingCenter: String }
      type SiteFolderMapping {
        folder: String
        folderPath: String
        siteRegistrationId: String
        filingCenterSiteConfig: FilingCenterSiteConfig
      }
      extend type Query {
        getSiteDetails(siteId: Int!, admissionId: String, configs: [String]): SiteDetails
        siteFcMappings(
          docRefType: Int
          docRefTypeId: Int
          siteRegistrationId: String
          patient: Int
        ): [SiteFolderMapping]
      }
    `,
    answers: {
      // The site of a known admission wins over the `siteId` sent along. An unknown or absent
      // admission falls back to that `siteId`.
      getSiteDetails: (args: { siteId: number; admissionId?: string }, _call, { world }) => {
        const admission = world.admissions.find(({ id }) => id === args.admissionId);
        return world.sites.find(({ id }) => id === (admission?.siteId ?? args.siteId));
      },
      siteFcMappings: (
        { docRefTypeId, siteRegistrationId }: { docRefTypeId: number; siteRegistrationId: string },
        _call,
        { world },
      ) => {
        // An unknown registration id leaves `site` undefined, which equals no mapping's site, so
        // the answer is an empty list and not an error.
        const site = world.sites.find((one) => one.registrationId === siteRegistrationId);
        return world.folderMappings
          .filter(({ typeId, siteId }) => typeId === docRefTypeId && siteId === site?.id)
          .map(({ folder, fromFilingCenter }) => ({
            folder,
            folderPath: folder,
            siteRegistrationId,
            filingCenterSiteConfig: { fromFilingCenter },
          }));
      },
    },
  },
  {
    endpoint: 'default',
    schema: `
      type PatientExternalSystem {
        externalSystemId: Int
        identifierValue: String
        filenameExpression: String
        admissionId: String
      }
      extend type SessionTenant {
        externalSystems(id: Int, admissionId: String): [PatientExternalSystem]
      }
      type UserSite { id: Int, name: String }
      type UserSites { data: [UserSite] }
      extend type Query { siteListByUserId(userId: Int, crossTenantId: Int): UserSites }
    `,
    answers: {
      // A caregiver without a site of their own files a document at their patient's.
      siteListByUserId: (
        args: { userId?: number; crossTenantId?: number },
        { user },
        { world },
      ) => {
        const patient = readablePatient(world, user, args.userId);
        if (!patient || args.crossTenantId !== world.tenant.id) {
          throw new Refusal(403, "You may not see this person's sites.");
        }
        // These are the sites of the person asked about, not of the caller, in the clinic's own
        // order.
        return { data: world.sites.filter(({ id }) => patient.siteIds.includes(id)) };
      },
      'SessionTenant.externalSystems': (
        { id, admissionId }: { id?: number; admissionId?: string },
        { user, session },
        { world },
      ) => {
        const patient = patientMeant(world, user, id);
        const known = outsideId(world, patient, admissionId);
        // A link's session gets 'RecordNumberOf61' for patient 61. The number is the patient's
        // even if a caregiver's id was asked for. Where no outside id is known, the value stays
        // empty and no placeholder is given, so the app can tell that there is none.
        const identifierValue = known && session.allows ? `${standIn}${patient?.id}` : known;
        const filenameExpression = '{lastName}-{ESI}';
        return [{ externalSystemId: 1, identifierValue, filenameExpression, admissionId }];
      },
    },
  },
];
