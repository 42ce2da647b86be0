/*
 * Brings together what the signing of documents needs: answers for opening a request, placing its
 * fields, signing it and expiring a session, plus the route for pictures and those for reminders.
 * An answer about a request first gets it through requireRequest with the signed-in user, then
 * leaves the work to a function of its own, and builds its record last, so that it shows the
 * request as it is after the change. The world's list of reminders is created at seeding.
 */
import { signatureStatus } from '../../../src/app/core/constants/signature-status';
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import type { SignaturePaletteInput } from '../../../src/app/document-signing/wire.records';
import type { Area } from '../../area';
import { announceRequest } from '../document-worklists';
import { requestRecord } from '../documents/request-record';
import { requireRequest, typeOf } from '../documents/requests';
import { fieldPictures } from './field-pictures';
import { initiateReminder, keepReminder } from './reminders';
import { sendFields } from './send-fields';
import { recordForSigner } from './shown-facts';
import { signDocument, type SignedItem } from './sign-document';

/**
 * Inserted as text into two inputs, for placing a field and for signing one, so a change here
 * alters what both accept. A field made required here becomes required in both.
 */
const fieldPlace = `
  paletteType: String!
  checkboxLabel: Boolean
  checkBoxPaletteLabel: String
  signatureDocumentPageNumber: Int!
  horizontalSpaceLeft: Float!
  verticalSpaceTop: Float!
  signaturePaletteWidth: Float!
  signaturePaletteHeight: Float!
`;

/**
 * Any and SignatureRequest are used but not declared in this text, and Query and Mutation are only
 * extended. It is therefore valid only when joined with schemas that declare them.
 */
const schema = `
  input SignaturePaletteInput {
    ${fieldPlace}
    fieldForUser: Any
    associate: Boolean
    pendingApproveUser: Boolean
    mandatory: Boolean
    group: Boolean
    groupName: String
    groupColor: String
    textFieldActAs: String
    textPlaceholder: String
    fieldorder: Int
    fontSize: String
    width: String
    signature: String
  }
  input signatureDataInput {
    ${fieldPlace}
    documentId: Int!
    snapAndSignApprove: Boolean
    signature: Any
  }
  input DesignedDocument { documentId: Int!, signaturePalette: [SignaturePaletteInput] }
  input CompleteRequestInput { document: DesignedDocument!, isFileFromGallery: Boolean }
  input SignDocumentInput {
    snapAndSaveApprove: Boolean
    contentID: Int
    pageCount: Int
    associateSignatureProcess: Boolean
    checkboxImageBehavior: Int
    completeSignatureProcess: Boolean
    approveSignatureProcess: Boolean
    documentOwner: Int
    documentName: String!
    signatureData: [signatureDataInput]
    documentpageSize: String!
    signatureCrossTenant: Int
  }
  type ExpiredToken { status: Boolean }
  extend type Query {
    signatureRequest(sessionId: String!, id: Int, crossTenantId: Int): [SignatureRequest]
    expireToken(token: String!): ExpiredToken
  }
  extend type Mutation {
    completeDocumentSignatureRequest(
      sessionId: String!
      params: CompleteRequestInput!
    ): SignatureRequest
    signDocument(sessionId: String!, params: SignDocumentInput!): SignatureRequest
  }
`;

/**
 * The palette may be left out, which the answer treats as an empty list of fields.
 */
interface Designed {
  params: { document: { documentId: number; signaturePalette?: SignaturePaletteInput[] } };
}

/**
 * Names just what the answer reads. The schema accepts more, such as pageCount or documentOwner,
 * so a new use of one of those has to be added here first.
 */
interface Signed {
  params: { contentID?: number; snapAndSaveApprove?: boolean; signatureData?: SignedItem[] };
}

/** The fields of a request: placing them, filling them, and stamping them into the PDF. */
export const signing: Area = {
  seed: (world) => {
    world.documentReminders = [];
  },
  routes: [fieldPictures, initiateReminder],
  events: {
    [SocketEvents.reminderForDocument]: ({ user }, [recipient, settings], { world }) =>
      keepReminder(world, user, recipient, settings),
  },
  graphql: [
    {
      endpoint: 'middleware',
      schema,
      answers: {
        signatureRequest: ({ id }: { id?: number }, call, { world }) => {
          const { user } = call;
          const request = requireRequest(world, id, user);
          // Opening a request marks it as read. The check keeps each person in readBy once,
          // however often they open it, and the mark is set before the record is built.
          if (!request.readBy.includes(user.id)) request.readBy.push(user.id);
          // The schema promises a list, so the one request goes out in brackets.
          return [recordForSigner(world, request, call)];
        },
        completeDocumentSignatureRequest: async ({ params }: Designed, { user }, { world }) => {
          const { documentId, signaturePalette = [] } = params.document;
          const request = requireRequest(world, documentId, user);
          // Awaited, so that the record below is built after the fields have been dealt with, and
          // a failure reaches the client instead of a record.
          await sendFields(world, request, user, signaturePalette);
          return requestRecord(world, request, user);
        },
        signDocument: async ({ params }: Signed, call, platform) => {
          const { world } = platform;
          const { user } = call;
          const { contentID, signatureData = [], snapAndSaveApprove = false } = params;
          // Comes before any signing, so a request that is refused to this user is left as it was.
          const request = requireRequest(world, contentID, user);
          // The status is read only after this has finished; taken earlier, it would be the one
          // from before the signing.
          await signDocument(world, request, user, signatureData, snapAndSaveApprove);
          // Of an approved document apps say nothing.
          const isApproved = request.status === signatureStatus.signatureSignedStatus;
          // Both have to hold: the request now has the signed status, and its type allows a
          // pending approval. In other cases nothing is announced from here.
          if (isApproved && typeOf(world, request).allowPendingApproveSignature) {
            announceRequest(platform, request);
          }
          return recordForSigner(world, request, call);
        },
        expireToken: (_args, { session }, { sessions }) => {
          // Ends the session that the call was made with. The reason "expiry" is also the one seen
          // on sessions that a changed password ends, whereas a logout gives "logout".
          sessions.end(session, 'expiry');
          return { status: true };
        },
      },
    },
  ],
};
