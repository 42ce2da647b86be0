/*
 * Lets one user write a single message to many people: the GET routes offer tags, roles and
 * persons to choose from, and the two POST routes turn a choice into one new room with one message
 * through the shared send. Recipients must be active, not the sender, and share one of the
 * sender's sites, whichever way they were chosen. A stored message is not announced at once; it
 * waits in a module-level set until its sender's polling event arrives over the socket, and is
 * announced then, one time. The roles that may get a masked message are seeded into the tenant's
 * configuration and read back from there on each request.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ChatThreadType, MessagePriority } from '../../../src/app/core/constants/chat-enumerations';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { Privileges } from '../../../src/app/core/constants/privileges';
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import type { BulkSendReply } from '../../../src/app/message-center/bulk/bulk.records';
import type { Area } from '../../area';
import { escapeMarkup } from '../../server/choice-page';
import { fieldsOf, idsIn, numbersOf, textOf } from '../../server/incoming';
import { Refusal } from '../../server/route';
import { isCaregiver, isRetired, type Person } from '../../world/people';
import { nameFor } from '../../world/names';
import type { World } from '../../world/world';
import { announceMessage } from '../messaging/announcements';
import { addMessage, type Message } from '../messaging/messages';
import { createRoom, findRoom, type RoomFields } from '../messaging/rooms';
import { requirePrivilege } from '../rights';
import { sharesSite } from './chat-rights';

/** The clinic's own roles for people who share the product's patient role. */
const companionRoleIds = { caregiver: 301, alternateContact: 302 };

/** Stored, but the recipients' inboxes have not been told yet. */
const unannounced = new WeakSet<Message>();

/** One message to many: a broadcast to roles and tags, a masked message to chosen people. */
export const bulkMessages: Area = {
  seed: (world) => {
    const { caregiver, alternateContact } = companionRoleIds;
    const roles = [AppConstants.roleId.patient, caregiver, alternateContact];
    // Kept as one comma-joined text that ends in "301,302"; maskedRecipients splits it at the
    // commas again, so the separator must stay the same in both places.
    world.tenant.config[ConfigKeys.maskedDiscussionRecipientRoles] = roles.join();
  },
  routes: [
    {
      method: 'GET',
      endpoint: ApiEndpoints.getActiveTags,
      answer: ({ user }, { world }) => {
        requirePrivilege(user, Privileges.sendBroadcaseMessage);
        return world.userTags.map(({ id, name }) => ({ id: String(id), tag_name: name }));
      },
    },
    {
      method: 'GET',
      endpoint: ApiEndpoints.getActiveUserRoles,
      answer: ({ user }, { world }) => {
        requirePrivilege(user, Privileges.sendBroadcaseMessage);
        // Keyed by role id, so a role with several holders appears once, with the name and group
        // of its last holder in world.people. A role that no active person holds is not offered.
        const holders = new Map(
          world.people.filter(isActive).map((one) => [tenantRoleId(one), one]),
        );
        return [...holders]
          .map(([id, { roleName, group }]) => ({
            id: String(id),
            name: roleName,
            role_name: roleName,
            vorabel_role_id: String(group),
          }))
          .sort((one, other) => one.name.localeCompare(other.name));
      },
    },
    {
      method: 'GET',
      endpoint: ApiEndpoints.getMaskedRecipients,
      answer: ({ user, query }, { world }) =>
        maskedRecipients(world, user, query['siteIds'])
          .map((one) => ({
            userid: String(one.id),
            displayname: nameFor(world, one, user),
            role: one.roleName,
          }))
          .sort((one, other) => one.displayname.localeCompare(other.displayname)),
    },
    {
      method: 'POST',
      endpoint: ApiEndpoints.broadcastMessage,
      answer: ({ user, body }, { world }) => {
        requirePrivilege(user, Privileges.sendBroadcaseMessage);
        const fields = fieldsOf(body);
        const [roles, tags] = [idsOf(fields['selectedRoles']), idsOf(fields['selectedTags'])];
        const siteIds = ownSites(user, fields['siteIds']);
        // A chosen role or a chosen tag is enough. The filter runs over people, so someone who
        // matches both is still listed once. With neither chosen nobody matches, and send refuses.
        const memberIds = reachable(world, user, siteIds)
          .filter(
            (one) =>
              roles.includes(tenantRoleId(one)) || one.userTagIds?.some((id) => tags.includes(id)),
          )
          .map(({ id }) => id);
        return send(
          world,
          { kind: ChatThreadType.BROADCAST, createdBy: user.id, memberIds, siteIds },
          fields,
        );
      },
    },
    {
      method: 'POST',
      endpoint: ApiEndpoints.maskedMessage,
      answer: ({ user, body }, { world }) => {
        const { maskedMessage, language } = fieldsOf(body);
        const fields = fieldsOf(maskedMessage);
        // Called without sites, so the choice is checked against all of the sender's own sites,
        // not against the narrower set that the recipient list may have been asked for.
        const allowed = maskedRecipients(world, user).map(({ id }) => id);
        // Repeated ids are dropped, so the reply has one row for each person. An empty choice
        // passes the every() check below and is refused later, in send.
        const memberIds = [...new Set(numbersOf(fields['selectedRolesPatient']))];
        if (!memberIds.every((id) => allowed.includes(id))) {
          throw new Refusal(403, "Some of these people can't get a masked message from you.");
        }
        const subject = textOf(fields['messageSubject']);
        if (!subject) throw new Refusal(422, 'A masked message needs a subject.');
        const room = { kind: ChatThreadType.MASKED, createdBy: user.id, memberIds, subject };
        // The language lies beside maskedMessage in the body, so it is merged in here, where send
        // looks for it.
        return send(world, room, { ...fields, language });
      },
    },
  ],
  events: {
    // The rows only say which message is meant: who hears of it is the room's to know.
    [SocketEvents.userPollingtoServer]: ({ user }, [rows], platform) => {
      // A single row and an array of rows both work. The first is enough, because all rows that
      // send returns name the same room.
      const room = findRoom(platform.world, fieldsOf([rows].flat()[0])['chatroom_id']);
      // Each bulk message gets a room of its own, so the first message there is the one meant,
      // whatever was written after it.
      const message = room?.messages[0];
      // The delete is true only while the message is waiting, so a repeated event announces
      // nothing again. It must come last in the condition: an event from somebody other than the
      // sender then stops earlier and leaves the message waiting.
      if (room && message?.fromId === user.id && unannounced.delete(message)) {
        announceMessage(platform, room, message);
      }
    },
  },
};

function send(
  world: World,
  roomFields: RoomFields,
  fields: Record<string, unknown>,
): BulkSendReply {
  const { memberIds = [], createdBy: fromId } = roomFields;
  const typed = textOf(fields['message']);
  if (!typed) throw new Refusal(422, 'The message is empty.');
  // Both refusals come before createRoom, so a rejected message leaves no empty room behind.
  if (memberIds.length === 0)
    throw new Refusal(422, 'Nobody at the chosen sites would get this message.');
  const attachments = String(fields['attachmentStr'] ?? '');
  const room = createRoom(world, roomFields);
  // The typed lines are escaped one by one and joined afterwards; escaping the joined text would
  // also hit the breaks between them. A priority that is missing, zero or not a number becomes
  // NORMAL.
  const message = addMessage(world, room, {
    fromId,
    text: [...typed.split(/\r?\n/).map(escapeMarkup), ...(attachments ? [attachments] : [])].join(
      AppConstants.break,
    ),
    priority: Number(fields['priorityId']) || MessagePriority.NORMAL,
    language: String(fields['language'] ?? 'en-US'),
  });
  // Membership goes by object identity: the socket handler finds the message waiting only if the
  // room's list holds this very object, not a copy.
  unannounced.add(message);
  return {
    success: true,
    data: memberIds.map((userid) => ({ userid, chatroom_id: room.id, message_id: message.id })),
  };
}

/** By the clinic's setting as it is here, whatever the client says it is. */
function maskedRecipients(world: World, user: Person, sites?: unknown): Person[] {
  // Both masked routes go through this function, so the privilege is checked here and not in the
  // routes.
  requirePrivilege(user, Privileges.sendMaskedMessage);
  const roles = numbersOf(
    world.tenant.config[ConfigKeys.maskedDiscussionRecipientRoles]?.split(','),
  );
  return reachable(world, user, ownSites(user, sites)).filter((one) =>
    roles.includes(tenantRoleId(one)),
  );
}

function reachable(world: World, sender: Person, siteIds: number[]): Person[] {
  // The sender is left out by object identity, so callers must pass the Person that is in
  // world.people, not a copy.
  return world.people.filter((one) => one !== sender && isActive(one) && sharesSite(one, siteIds));
}

/** None, or "0", stands for all of the user's own. */
function ownSites(user: Person, joined: unknown): number[] {
  // The filter starts from the user's own sites, so a request can narrow them but not add to them.
  // With own sites 7 and 12, asking for 12 and 40 leaves 12; asking for 40 alone leaves none, and
  // then nobody is reachable.
  const chosen = idsIn(joined);
  return user.siteIds.filter((id) => chosen.length === 0 || chosen.includes(id));
}

function isActive(person: Person): boolean {
  return person.account === 'active' && !isRetired(person);
}

function tenantRoleId(person: Person): number {
  // Contacts are tested first, so someone who is a contact and also passes isCaregiver counts as
  // 302. The role list, the broadcast filter and the masked setting all use these ids, so compare
  // them with this result and not with person.roleId.
  if (person.contact) return companionRoleIds.alternateContact;
  return isCaregiver(person) ? companionRoleIds.caregiver : person.roleId;
}

function idsOf(records: unknown): number[] {
  // A missing value gives an empty list, and a single record counts as a list of one: { id: '2' }
  // and [{ id: '2' }] come to the same.
  return numbersOf([records ?? []].flat().map((record) => fieldsOf(record)['id']));
}
