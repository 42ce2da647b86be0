/*
 * Assembles the document area of the local platform as one `Area`: the seed, the plain routes and
 * the GraphQL parts. The `middleware` part joins the shared request schema with two queries of its
 * own, one for the request types and one for the counts of a user's worklists. Both answers read
 * the world when they are called, so requests uploaded after the seed are counted too.
 */
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { Privileges } from '../../../src/app/core/constants/privileges';
import type { Area } from '../../area';
import { isInPatientGroup } from '../../world/patient-access';
import { grant, switchOn } from '../../world/settings';
import { seedDocuments } from './demo-documents';
import { documentFiles } from './document-files';
import { filing, integrationCheck } from './filing';
import { worklistOf, type Worklist } from './requests';
import { requestSchema } from './schema';
import { upload } from './upload';

/** Documents that wait for, or carry, a signature: their types, their upload and their files. */
export const documents: Area = {
  seed: (world) => {
    seedDocuments(world);
    switchOn(world, ConfigKeys.signatureServerside);
    world.tenant.config[ConfigKeys.documentExchangeMode] = AppConstants.documentExchangeFC;
    grant(world, 'staff', Privileges.allowArchiveDocuments, Privileges.cancelSignatureRequest);
  },
  routes: [upload, integrationCheck, ...documentFiles],
  graphql: [
    ...filing,
    {
      endpoint: 'middleware',
      schema: `
        ${requestSchema}
        type SignatureRequestCount {
          totalPendingCount: Int
          totalSignedCount: Int
          totalArchiveCount: Int
        }
        extend type Query {
          signatureRequestTypesDisplay(sessionId: String!, device: String): [SignatureRequestType]
          mySignatureRequestCount(
            sessionId: String!
            startDate: String
            endDate: String
          ): SignatureRequestCount
        }
      `,
      answers: {
        // Patients get an empty list here, while the upload refuses them with a 403.
        signatureRequestTypesDisplay: (_args, { user }, { world }) =>
          isInPatientGroup(user) ? [] : world.requestTypes,
        mySignatureRequestCount: (_args, { user }, { world }) => {
          // Each request is sorted once for this user, and the three counts share that result.
          // Drafts, cancelled requests and those of others come back as undefined and count
          // nowhere: PENDING, undefined, SIGNED, PENDING gives 2 pending, 1 signed and 0 archived.
          const lists = world.signatureRequests.map((request) => worklistOf(world, request, user));
          const count = (wanted: Worklist) => lists.filter((list) => list === wanted).length;
          return {
            totalPendingCount: count('PENDING'),
            totalSignedCount: count('SIGNED'),
            totalArchiveCount: count('ARCHIVE'),
          };
        },
      },
    },
  ],
};
