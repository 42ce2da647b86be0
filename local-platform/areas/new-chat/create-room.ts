/*
 * Opens a chat for a signed-in user: chatWith selects the branch, and each branch checks
 * privileges and recipients before a room is looked up or made. Chats with persons or roles end in
 * roomOf, group chats in topicRoom. Both return a fitting room if there is one, so an equal
 * request repeated gets the same room id.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { ChatThreadType, ChatWithType } from '../../../src/app/core/constants/chat-enumerations';
import { Privileges } from '../../../src/app/core/constants/privileges';
import { fieldsOf, numbersOf } from '../../server/incoming';
import { Refusal, type Route } from '../../server/route';
import { isInPatientGroup } from '../../world/patient-access';
import { actsFor, type Person } from '../../world/people';
import type { World } from '../../world/world';
import type { Room } from '../messaging/rooms';
import { requirePrivilege } from '../rights';
import { aboutPatient, succeeded } from './chat-rights';
import { requireMessageGroup, requirePdg, topicRoom } from './groups';
import { onBehalfOf, roomOf, staffAt } from './patient-side';

type Fields = Record<string, unknown>;

export const createChatRoom: Route = {
  method: 'POST',
  endpoint: ApiEndpoints.createChatRoom,
  answer: ({ user, body }, { world }) => {
    const { chatWith, data, admissionId } = fieldsOf(body);
    // The admission lies beside data in the body. It is spread in last, so it replaces any
    // admissionId inside data, even when it is undefined.
    return succeeded({
      roomId: roomFor(world, user, chatWith, { ...fieldsOf(data), admissionId }).id,
    });
  },
};

function roomFor(world: World, user: Person, chatWith: unknown, data: Fields): Room {
  const { topic, groupId, patientId, admissionId } = data;
  switch (chatWith) {
    case ChatWithType.PATIENT:
      return withPatient(world, user, data);
    case ChatWithType.STAFF:
    case ChatWithType.PARTNER:
      // Staff and partner requests serve both directions: a user of the patient group reaches
      // staff at the patient's site, anybody else reaches colleagues.
      return isInPatientGroup(user)
        ? fromPatient(world, user, data)
        : withColleagues(world, user, data);
    case ChatWithType.ROLE:
      // Users outside the patient group are refused in onBehalfOf, so this branch needs no check
      // of its own.
      return fromPatient(world, user, data);
    case ChatWithType.MESSAGE_GROUP:
      return topicRoom(world, user, requireMessageGroup(world, user, groupId), topic);
    case ChatWithType.PATIENT_GROUP:
      return topicRoom(world, user, requirePdg(world, user, patientId, admissionId), topic);
    default:
      throw new Refusal(400, 'Say whom the chat is with.');
  }
}

function withPatient(
  world: World,
  user: Person,
  { userId, associatedPatient, admissionId }: Fields,
): Room {
  requirePrivilege(user, Privileges.chatWithPatients);
  // Without an associated patient, the recipient is taken to be the patient. With one, userId may
  // name a relative: the room is then about the patient, while the relative is the member it is
  // opened with.
  const about = aboutPatient(world, user, associatedPatient ?? userId, admissionId);
  const other = world.people.find(({ id }) => id === Number(userId));
  const isPatientOrRelative =
    other && (other.id === about.patientId || actsFor(other, { id: about.patientId }));
  if (!isPatientOrRelative) {
    throw new Refusal(422, 'This person does not act for the patient.');
  }
  return roomOf(world, {
    ...about,
    kind: ChatThreadType.STAFF_TO_PATIENT,
    createdBy: user.id,
    memberIds: [other.id],
  });
}

function withColleagues(world: World, user: Person, { userIds }: Fields): Room {
  requirePrivilege(user, Privileges.chatWithClinician);
  // Colleagues with a pending account or none can be written to as well, unlike in staffAt, which
  // accepts only active ones. Any other account state, such as a disabled one, makes chosenAmong
  // refuse the request.
  const colleagues = world.people.filter(
    (one) =>
      one !== user && !isInPatientGroup(one) && ['active', 'pending', 'none'].includes(one.account),
  );
  const memberIds = chosenAmong(colleagues, userIds);
  return roomOf(world, { kind: ChatThreadType.STAFF_TO_STAFF, createdBy: user.id, memberIds });
}

/** To some of the staff of the patient's site, or to all there who have a role. */
function fromPatient(
  world: World,
  user: Person,
  { userIds, roleId, associatedPatient, admissionId }: Fields,
): Room {
  const about = onBehalfOf(world, user, associatedPatient, admissionId);
  const staff = staffAt(world, about.siteIds);
  const fields = { ...about, kind: ChatThreadType.PATIENT_INITIATED, createdBy: user.id };
  // Chosen persons are stored as members. A chosen role is stored as a role id without member ids,
  // so at least one active person at the site must hold it, or the chat would reach nobody.
  if (roleId === undefined)
    return roomOf(world, { ...fields, memberIds: chosenAmong(staff, userIds) });
  if (!staff.some((one) => one.roleId === Number(roleId))) {
    throw new Refusal(422, 'Nobody at your site has this role.');
  }
  return roomOf(world, { ...fields, roleIds: [Number(roleId)] });
}

function chosenAmong(people: Person[], userIds: unknown): number[] {
  const ids = numbersOf(userIds);
  // One unsuitable id refuses the whole list; dropping it silently would open a room with fewer
  // people than the user chose. The empty list needs its own test, because every() is true for it.
  if (ids.length === 0 || !ids.every((id) => people.some((one) => one.id === id))) {
    throw new Refusal(422, "You can't start a chat with these people.");
  }
  return ids;
}
