/*
 * Records what users do with documents and forms in two lists on the shared world. Document events
 * arrive by a REST route or by a GraphQL mutation, and both end in the same function; form
 * downloads have a route of their own. Each path first looks up the item for the user and only
 * then adds an entry.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import type { GraphqlPart } from '../../server/graphql';
import { fieldsOf } from '../../server/incoming';
import { Refusal, type Route } from '../../server/route';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import { requireRequest } from '../documents/requests';

declare module '../../world/world' {
  interface World {
    /** What recipients did with the documents that links led them to. */
    documentHistory: {
      documentId: number;
      userId: number;
      activityName: unknown;
      accessCodeSentMedium: unknown;
    }[];
    /** Who has downloaded which of `world.forms`. */
    formHistory: { entryId: number; userId: number }[];
  }
}

/**
 * The user comes from the session, never from the event. push returns the new length, so the first
 * entry is answered with id 1; downloads.ts adds to the same list and so takes numbers too.
 */
function keepDocumentEvent(world: World, user: Person, event: unknown) {
  const { documentId, activityName, accessCodeSentMedium } = fieldsOf(event);
  const { id } = requireRequest(world, documentId, user);
  return {
    id: world.documentHistory.push({
      documentId: id,
      userId: user.id,
      activityName,
      accessCodeSentMedium,
    }),
  };
}

export const historyRoutes: Route[] = [
  {
    method: 'POST',
    endpoint: ApiEndpoints.addDocumentHistory,
    answer: ({ user, body }, { world }) => keepDocumentEvent(world, user, body),
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.addFormHistory,
    answer: ({ user, body }, { world }) => {
      const form = world.forms.find(({ id }) => id === Number(fieldsOf(body)['sendId']));
      // An unknown form and one that belongs to others get the same answer, so the caller cannot
      // tell them apart. A missing sendId becomes NaN and matches nothing.
      if (!form || ![form.senderId, form.recipientId, ...form.copyRecipientIds].includes(user.id)) {
        throw new Refusal(404, 'We have no such form.');
      }
      return { id: world.formHistory.push({ entryId: form.id, userId: user.id }) };
    },
  },
];

/**
 * The input type accepts sender, recipient and contact data, but keepDocumentEvent reads only the
 * document id, the activity and the medium of the access code.
 */
export const historyGraphql: GraphqlPart = {
  endpoint: 'middleware',
  schema: `
    scalar DocumentActivityName
    scalar SentDocumentMethod
    scalar AccessCodeSentMedium
    input DocumentActivityInput {
      activityName: DocumentActivityName!
      documentId: ID!
      sender: ID!
      recipient: ID!
      senderName: String!
      recipientName: String!
      recipientEmail: String
      recipientPhoneNumber: String
      recipientCountryCode: String
      sentDocumentVia: SentDocumentMethod
      accessCodeSentMedium: AccessCodeSentMedium
    }
    type DocumentActivity { id: Int }
    extend type Mutation {
      createDocumentActivity(sessionId: String!, params: DocumentActivityInput!): DocumentActivity
    }
  `,
  answers: {
    createDocumentActivity: ({ params }: { params: object }, { user }, { world }) =>
      keepDocumentEvent(world, user, { ...params }),
  },
};
