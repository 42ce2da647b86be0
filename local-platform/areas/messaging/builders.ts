// Rooms for tests and for the demo: name what matters, and the rest is filled in.
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ChatThreadType } from '../../../src/app/core/constants/chat-enumerations';
import { added } from '../../world/builders';
import { demoAccounts } from '../../world/people';
import type { World } from '../../world/world';
import { addMessage, markRead, type MessageFields } from './messages';
import { createRoom, type MessageGroup, type Room, type RoomFields } from './rooms';

/**
 * By default a chat that the demo patient began with the demo nurse. Its kind, patient and site
 * follow from who is in it. Messages are unread, but for what somebody has answered since.
 */
export function addRoom(
  world: World,
  fields: Partial<RoomFields> = {},
  messages: MessageFields[] = [],
): Room {
  const { createdBy = demoAccounts.patient, memberIds = [demoAccounts.nurse] } = fields;
  const people = [createdBy, ...memberIds].map((id) => world.person(id));
  const isPatient = ({ group }: { group: number }) => group === AppConstants.patientGroupId;
  const isToMany =
    fields.kind === ChatThreadType.BROADCAST || fields.kind === ChatThreadType.MASKED;
  const patientSide = isToMany ? undefined : people.find(isPatient);
  const room = createRoom(world, {
    ...(patientSide && {
      kind: isPatient(people[0])
        ? ChatThreadType.PATIENT_INITIATED
        : ChatThreadType.STAFF_TO_PATIENT,
      patientId: patientSide.patientIds?.[0] ?? patientSide.id,
      siteIds: patientSide.siteIds.slice(0, 1),
    }),
    ...(messages[0]?.sent && { createdAt: messages[0].sent }),
    ...fields,
    createdBy,
    memberIds,
  });
  for (const message of messages) {
    const writer = room.members.find(({ userId }) => userId === message.fromId);
    if (writer) markRead(room, writer, message.sent);
    addMessage(world, room, message);
  }
  return room;
}

/** A recipient's own thread with the sender of a masked message. */
export function addMaskedReply(
  world: World,
  masked: Room,
  recipientId: number,
  messages: MessageFields[] = [],
): Room {
  const { id: baseId, kind, subject, siteIds, createdBy } = masked;
  const fields = { baseId, kind, subject, siteIds, createdBy: recipientId, memberIds: [createdBy] };
  return addRoom(world, fields, messages);
}

export function addMessageGroup(world: World, fields: Partial<MessageGroup> = {}): MessageGroup {
  const id = fields.id ?? world.nextId();
  return added(world.messageGroups, {
    id,
    name: `Group ${id}`,
    memberIds: [demoAccounts.nurse, demoAccounts.scheduler],
    siteIds: [world.sites[0].id],
    isPublic: false,
    hasTopics: false,
    ...fields,
  });
}
