// What the page behind a link asks the servers for, so that nothing else is answered to its holder.
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import { fieldsOf } from '../../server/incoming';
import type { LinkClaims } from '../../world/link-tokens';
import type { World } from '../../world/world';
import { requestOfUrl } from '../documents/document-files';
import { peopleOf } from '../documents/requests';
import { opensChatOfVisit } from './identity-rules';
import { roomIdIn } from '../messaging/live-rooms';
import { findRoom, type Room } from '../messaging/rooms';
import { messageFile } from '../messaging/uploads';

type Values = Record<string, unknown>;

/** By endpoint, GraphQL field or event: whether a call with these values is about the item. */
type Calls = Record<string, ((values: Values) => boolean) | undefined>;

const always = () => true;

function names(field: string, id: number | string | undefined) {
  return (values: Values) => id !== undefined && String(values[field]) === String(id);
}

function namesInParams(field: string, id: number | string) {
  return ({ params }: Values) => names(field, id)(fieldsOf(params));
}

/** Once it is submitted, a form shows what its patient has answered. */
function formCalls(world: World, id: number | string): Calls {
  const form = world.forms.find((one) => one.id === id);
  const isOpen = form && !form.submittedAt && !form.cancellation;
  return {
    [ApiEndpoints.checkFormSubmited]: names('sentId', id),
    [ApiEndpoints.machformAuthentication]: names('sentId', isOpen ? id : undefined),
  };
}

/** The answer to the request, and no other. */
function consentCalls(patientId: number | string): Calls {
  const isAbout = ({ data }: Values) => names('patientId', patientId)(fieldsOf(data));
  return {
    [ApiEndpoints.associationRequestValidation]: isAbout,
    [ApiEndpoints.sendNotificationEmail]: isAbout,
  };
}

/** Into a document's history; that its recipient is verified, only who has given a code may say. */
export function reportsCode(documentId: number | string) {
  const { throughApp, throughUser } = AppConstants.documentActivityParams;
  return (values: Values) =>
    namesInParams('documentId', documentId)(values) &&
    [throughApp, throughUser].some((name) => namesInParams('activityName', name)(values));
}

/** The signer's app tells the others, and files the finished copy. */
function documentCalls(world: World, id: number | string): Calls {
  const request = world.signatureRequests.find((one) => one.id === id);
  if (!request || request.cancellation) return {};
  const people = peopleOf(world, request);
  return {
    signatureRequest: names('id', id),
    signDocument: namesInParams('contentID', id),
    createDocumentActivity: reportsCode(id),
    [SocketEvents.obtainSignPollingToServer]: ({ notificationMessageData }) =>
      names('id', id)(fieldsOf(notificationMessageData)),
    expireToken: always,
    getSiteDetails: always,
    siteFcMappings: always,
    'SessionTenant.externalSystems': (values) => people.includes(Number(values['id'])),
    copyToFilingCenterAfterSignature: ({ params }) =>
      requestOfUrl(world, String(fieldsOf(params)['fileName']))?.id === id,
  };
}

function chatCalls(room: Room | undefined): Calls {
  const holds = (field: string) => (values: Values) =>
    !!room?.messages.some(({ id }) => id === Number(values[field]));
  return {
    [SocketEvents.joinToChatroom]: names('room', room?.id),
    [SocketEvents.leaveChatRoom]: always,
    // Goes to the room that was joined last, and no other can be.
    [SocketEvents.typing]: always,
    [SocketEvents.userMessagetoServer]: (record) => names('id', room?.id)({ id: roomIdIn(record) }),
    [ApiEndpoints.getRoomUsers]: names('targetId', room?.id),
    [ApiEndpoints.getChatMessages]: names('room', room?.id),
    [ApiEndpoints.updateDeliveryMessage]: names('chatroom_id', room?.id),
    [ApiEndpoints.messageTranslate]: names('room', room?.id),
    [ApiEndpoints.deliveryStatusFetch]: holds('messageId'),
    [ApiEndpoints.messageStatusEndpoint]: holds('id'),
    [ApiEndpoints.messageFileUpload]: () => !!room,
    [messageFile]: ({ name }) => !!room?.messages.some(({ text }) => text.includes(String(name))),
  };
}

/** The chat of a visit opens over its page, where nobody is asked who they are. */
function visitCalls(world: World, { itemId: key, userId }: LinkClaims): Calls {
  const visit = world.visits.find((one) => one.key === key);
  const ofChat = opensChatOfVisit(world, world.person(userId)) && {
    [ApiEndpoints.visitChat]: names('visitKey', key),
    ...chatCalls(findRoom(world, visit?.chatRoomId)),
  };
  return {
    [ApiEndpoints.getVisitLocation]: names('id', visit?.locationId),
    [ApiEndpoints.getVisitChair]: names('id', visit?.chairId),
    [ApiEndpoints.visitTherapyTypeByIdEndpoint]: names('id', visit?.therapyTypeId),
    [ApiEndpoints.visitTherapyByIdEndpoint]: names('id', visit?.therapyId),
    [`${ApiEndpoints.visits}/{visitKey}`]: names('visitKey', key),
    [ApiEndpoints.getTIimezones]: always,
    ...ofChat,
  };
}

/** Read anew for each call: a visit gets its chat when somebody first writes. */
export function itemCalls(world: World, claims: LinkClaims): Calls {
  const { flow, itemId } = claims;
  switch (flow) {
    case 'forms':
      return formCalls(world, itemId);
    case 'document':
      return documentCalls(world, itemId);
    case 'message':
      return chatCalls(findRoom(world, itemId));
    case 'visit-view':
      return visitCalls(world, claims);
    case 'user-consent':
      return consentCalls(itemId);
    default:
      // A file comes by a token of its own.
      return {};
  }
}
