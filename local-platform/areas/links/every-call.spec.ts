// What opens with nothing but a link? Every call that the servers answer is tried, also the next new one.
import { inspect } from 'node:util';

import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { ServerPaths } from '../../../src/app/core/constants/server-paths';
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import { everyCall } from '../../server/every-call';
import { startPlatform } from '../../start';
import { addContact, addPatient } from '../../world/builders';
import { linksIn } from '../../world/mailbox';
import { demoAccounts, type Person } from '../../world/people';
import type { World } from '../../world/world';
import { addSignatureRequest } from '../documents/requests';
import { askToLookAfter } from '../enrolment/contacts';
import { addForm } from '../forms/entries';
import { addRoom } from '../messaging/builders';
import { sendLinks } from '../video/links';
import { addVideoRoom } from '../video/video-rooms';
import { addVisit } from '../visits/visits';
import { itemLink } from './mail-link';
import { openLink, type Kind } from './testing';

/**
 * The link under test leads to the item with the first id; the patient's other items carry the
 * second. everyCall receives both.
 */
const ids = { own: 888, other: 777 };
const { scheduler, nurse } = demoAccounts;
/**
 * Written into the other items as message, name, title or chat text, so a reply that contains it
 * has shown something the link is not for.
 */
const secret = 'For her eyes only';

function addChat(world: World, { id: patientId }: Person, id: number, text = '') {
  const message = { id, text, fromId: scheduler };
  const room = addRoom(world, { createdBy: scheduler, memberIds: [patientId] }, [message]);
  // Replaces the id that addRoom gave, so that the room can be found under 888 or 777 like the
  // other items.
  return Object.assign(room, { id });
}

/**
 * Makes one item per kind of link. The Record type demands an entry for each Kind, so a new kind
 * does not compile until it has a maker. The optional text goes wherever that item has words to
 * show.
 */
const makers: Record<Kind, (world: World, patient: Person, id: number, text?: string) => unknown> =
  {
    forms: (world, { id: recipientId }, id, message = '') =>
      addForm(world, { id, recipientId, message }),
    document: (world, { id: recipientId }, id, name) =>
      addSignatureRequest(world, { id, recipientId, name }),
    message: addChat,
    // Any submittedAt other than 0 will do: fileOf in downloads.ts offers no file for a form
    // without one.
    download: (world, { id: recipientId }, id) =>
      addForm(world, { id, recipientId, state: 'completed', submittedAt: 1, submissionId: id }),
    'user-consent': (world, patient) =>
      askToLookAfter(world, world.person(nurse), patient, addContact(world, [], { id: 999 })),
    'visit-view': (world, patient, id, title) =>
      Object.assign(addVisit(world, { patientId: patient.id, title }), {
        key: String(id),
        chatRoomId: addChat(world, patient, id, title).id,
      }),
    call: (world, patient, id) =>
      sendLinks(world, addVideoRoom(world, addChat(world, patient, id).id, scheduler)),
  };

/** Hers as well, but not what the link is for. */
function addOthers(world: World, patient: Person) {
  // There is no 'message' here because the visit's maker also adds a chat with the same id.
  const others = (['forms', 'document', 'visit-view'] as const).map((kind) =>
    makers[kind](world, patient, ids.other, secret),
  );
  // Returns a function, so the same items can be printed before and after each call and compared
  // as text. The depth matters: by default inspect shortens deeply nested objects to [Object], and
  // a change inside them would go unnoticed.
  return () => inspect([...others, world.rooms.find(({ id }) => id === ids.other)], { depth: 9 });
}

/**
 * Makes the item first, then returns a link to it. For a call, the maker mails the link itself, so
 * the newest one with a token is taken from the mailbox; the others are built with itemLink.
 */
function linkFor(world: World, kind: Kind, patient: Person): string {
  makers[kind](world, patient, ids.own);
  if (kind === 'call')
    return world.mailbox.sent.flatMap(linksIn).findLast((link) => link.includes('token='))!;
  // A visit is found by its key, which is text, so the link needs '888' and not 888.
  const itemId = kind === 'visit-view' ? String(ids.own) : ids.own;
  // The request for consent goes to the contact with id 999, not to the patient.
  const reader = kind === 'user-consent' ? world.person(999) : patient;
  return itemLink(world, reader, { flow: kind, itemId, source: 'form' });
}

/**
 * Expected for each kind of link, on top of the calls in its own row.
 */
const connection = [
  ApiEndpoints.logout,
  SocketEvents.forseDisconnect,
  SocketEvents.hello,
  SocketEvents.isConnected,
  SocketEvents.joinToApp,
];
const chat = [
  ApiEndpoints.deliveryStatusFetch,
  ApiEndpoints.getChatMessages,
  ApiEndpoints.getRoomUsers,
  ApiEndpoints.messageFileUpload,
  ApiEndpoints.messageStatusEndpoint,
  ApiEndpoints.messageTranslate,
  ApiEndpoints.updateDeliveryMessage,
  SocketEvents.joinToChatroom,
  SocketEvents.leaveChatRoom,
  SocketEvents.typing,
  SocketEvents.userMessagetoServer,
];

// The lists are exact: a call that starts to answer fails the row until it is added here, and so
// does one that stops answering.
it.each<[link: string, Kind, calls: string[]]>([
  ['a form', 'forms', [ApiEndpoints.checkFormSubmited, ApiEndpoints.machformAuthentication]],
  [
    'a document',
    'document',
    [
      'SessionTenant.externalSystems',
      'expireToken',
      'getSiteDetails',
      'signDocument',
      'signatureRequest',
      'siteFcMappings',
      SocketEvents.obtainSignPollingToServer,
    ],
  ],
  ['a chat', 'message', chat],
  ['a file', 'download', []],
  [
    'a consent',
    'user-consent',
    [ApiEndpoints.associationRequestValidation, ApiEndpoints.sendNotificationEmail],
  ],
  // Without the visit's chat, which tells more than when somebody comes.
  ['a visit', 'visit-view', [ApiEndpoints.getTIimezones, `${ApiEndpoints.visits}/{visitKey}`]],
  [
    'a call',
    'call',
    [
      ApiEndpoints.getRoomUsers,
      ServerPaths.generateVidyoTocken,
      SocketEvents.joinToChatroom,
      SocketEvents.leaveChatRoom,
      SocketEvents.videoChatJoin,
      SocketEvents.videoChatReject,
    ],
  ],
])(
  'the bare link to %s opens that, and nothing else of its patient',
  async (_link, kind, calls) => {
    const platform = await startPlatform();
    onTestFinished(() => platform.close());
    const { world, sessions } = platform;
    // The birth year and the record number are the marks that the replies are searched for below.
    const patient = addPatient(world, { id: ids.own, dateOfBirth: '07/23/1953', mrn: 'MR-4242' });
    const others = addOthers(world, patient);
    const before = others();
    const token = new URL(linkFor(world, kind, patient)).searchParams.get('token')!;
    // Passed on as a function, not as a session, so that the link can be opened afresh after a
    // call such as logout.
    const open = async () => sessions.find((await openLink(platform, kind, token)).session)!;
    const answered = async () => {
      const names = new Set<string>();
      for await (const { name, reply } of everyCall(platform, open, ids)) {
        expect(reply, name).not.toMatch(/1953|MR-4242/);
        expect(reply, name).not.toContain(secret);
        expect(others(), name).toBe(before);
        // A call counts as open unless its reply has this refusal. One that fails for another
        // reason, such as a missing field, is therefore listed too.
        if (!reply.includes('Your link does not allow this.')) names.add(name);
      }
      return [...names].sort();
    };

    // While the check is still waiting, a document's link may do nothing but log out.
    if (kind === 'document')
      expect(await answered(), 'before the check').toEqual([ApiEndpoints.logout]);
    // From now on nobody is asked, since she has passed a check on some device.
    world.tenant.config[ConfigKeys.enablePatientIdentityValidation] = '0';
    // Infinity is later than any clock time, so demandOfToken treats the patient as remembered
    // however long the run takes.
    world.rememberedUntil.set(patient.id, Infinity);
    expect(await answered()).toEqual([...connection, ...calls].sort());
  },
  30_000,
);
