/*
 * Answers how many signature requests the signed-in person has pending, signed and archived. The
 * numbers are counted afresh from the world's requests at each query, so no counter has to be kept
 * in step when a request changes its state.
 */
import type { Area } from '../area';
import type { SignatureRequest } from '../world/documents';

/** Documents that wait for, or carry, a signature. */
export const signatureRequests: Area = {
  graphql: [
    {
      endpoint: 'middleware',
      schema: `
        type SignatureRequestCount {
          totalPendingCount: Int
          totalSignedCount: Int
          totalArchiveCount: Int
        }
        extend type Query {
          mySignatureRequestCount(
            sessionId: String!
            startDate: String
            endDate: String
          ): SignatureRequestCount
        }
      `,
      answers: {
        mySignatureRequestCount: (_args, { user }, { world }) => {
          // A request counts for everyone in its userIds, and in one total at most, as it has a
          // single state. Whoever has two pending and one signed gets 2, 1 and 0.
          const count = (state: SignatureRequest['state']) =>
            world.signatureRequests.filter(
              (request) => request.state === state && request.userIds.includes(user.id),
            ).length;
          return {
            totalPendingCount: count('pending'),
            totalSignedCount: count('signed'),
            totalArchiveCount: count('archived'),
          };
        },
      },
    },
  ],
};
