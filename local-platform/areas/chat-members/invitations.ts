/*
 * Answers a request to bring people and whole roles into a chat room. The handler turns away
 * callers and rooms that allow no invitations, resolves and checks each id, and only then changes
 * the room, so its own refusals leave the room as it was. Whoever is in already is reported as
 * failed. The others are added through `changeMembers`, given their starting point in the history,
 * and named in a message that is stored last.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { Privileges } from '../../../src/app/core/constants/privileges';
import type { InvitationAnswer } from '../../../src/app/chat-room/invitation/invitation.records';
import { escapeMarkup } from '../../server/choice-page';
import { fieldsOf, numbersOf } from '../../server/incoming';
import { Refusal, type Route } from '../../server/route';
import { isInPatientGroup } from '../../world/patient-access';
import type { Person } from '../../world/people';
import { displayName, isOn } from '../../world/user-record';
import type { World } from '../../world/world';
import { addMessage } from '../messaging/messages';
import { mayBeIn } from '../messaging/membership';
import {
  activeMembers,
  addMember,
  addRole,
  isOneWay,
  memberOf,
  requireRoom,
  type Room,
} from '../messaging/rooms';
import { requirePrivilege } from '../rights';
import { mayFind } from '../user-search';
import { changeMembers } from './member-changes';
import { staffRoles } from './roles';

const { administratorId, configTrue, statusSuccess, statusFailure } = AppConstants;

export const invitations: Route = {
  method: 'POST',
  endpoint: ApiEndpoints.inviteUserToChatRoom,
  answer: ({ user, body }, platform) => {
    const { world } = platform;
    const fields = fieldsOf(body);
    const [room] = requireRoom(world, fields['chatroomId'], user);
    requirePrivilege(user, Privileges.inviteToChat);
    if (isInPatientGroup(user) || isOneWay(room) || room.baseId) {
      throw new Refusal(403, 'Nobody can be invited to this chat.');
    }
    // A single `userId` wins, and `multipleInvite` is then not even parsed. Otherwise the latter
    // is JSON text holding objects, of which only the `id` counts.
    const userIds =
      fields['userId'] ?? listIn(fields['multipleInvite']).map((one) => fieldsOf(one)['id']);
    const people = numbersOf(userIds).map((id) => invitee(world, room, user, id));
    const roleNames = staffRoles(world, user);
    const roleIds = numbersOf(listIn(fields['inviteRoles']));
    // Each role id must be a key of `roleNames`, which is what the later `roleNames.get(id)!`
    // relies on. Two people and no role add up to 2 and pass; neither people nor roles add up to 0
    // and are refused.
    if (roleIds.some((id) => !roleNames.has(id)) || people.length + roleIds.length === 0) {
      throw new Refusal(422, 'Choose people or roles of this clinic.');
    }

    const isNewPerson = ({ id }: Person) => !memberOf(world, room, id);
    const isNewRole = (id: number) => !room.roleIds.includes(id);
    const named = (person: Person) => ({ displayName: displayName(person) });
    const role = (id: number) => ({ roleName: roleNames.get(id)! });
    // Both tests look at the present state of the room, so the lists have to be worked out before
    // `changeMembers` runs.
    const [newPeople, newRoles] = [people.filter(isNewPerson), roleIds.filter(isNewRole)];
    const data: InvitationAnswer = {
      invitedUsersInfo: newPeople.map(named),
      invitedRoles: newRoles.map(role),
      failedUsersInfo: people.filter((one) => !isNewPerson(one)).map(named),
      failedRoles: roleIds.filter((id) => !isNewRole(id)).map(role),
    };
    const names = [...newPeople.map(displayName), ...newRoles.map((id) => roleNames.get(id))];
    // Both statuses can report success at once. Of three people invited with one already in, two
    // names remain, so `inviteStatus` is success, and as 2 < 3 `inviteFailedStatus` is success
    // too, meaning that some did fail.
    data.inviteStatus = names.length ? statusSuccess : statusFailure;
    data.inviteFailedStatus =
      names.length < people.length + roleIds.length ? statusSuccess : statusFailure;
    if (!names.length) return { data };

    // Taken before the change, so that whoever was active already keeps their place in the history
    // even if `added` lists them.
    const before = new Set(activeMembers(world, room).map(({ userId }) => userId));
    const added = changeMembers(platform, room, user, () => [
      ...newPeople.map(({ id }) => addMember(room, id)),
      ...newRoles.flatMap((id) => addRole(world, room, id)),
    ]);
    if (!isOn(world, ConfigKeys.showChatHistoryToNewParticipant)) {
      // If the last message has id 57, newcomers start at 58; in an empty room they start at 1.
      // This has to come before `addMessage` below, or the announcement itself would count as
      // earlier history.
      const readsFromId = (room.messages.at(-1)?.id ?? 0) + 1;
      added
        .filter(({ userId }) => !before.has(userId))
        .forEach((one) => Object.assign(one, { readsFromId, unreadFromId: readsFromId }));
    }
    const group = world.messageGroups.find(({ id }) => id === room.groupId);
    if (group && fields['addUserToGroup'] === configTrue) {
      // The set keeps each id once, so people who belong to the group already are not listed
      // twice.
      group.memberIds = [...new Set([...group.memberIds, ...added.map(({ userId }) => userId)])];
    }
    // Only stored: the inviter's app shows it to the room, and names the newcomers.
    data.invitedMessage = escapeMarkup(`${displayName(user)} invited ${names.join(', ')}`);
    addMessage(world, room, { fromId: administratorId, text: data.invitedMessage });
    return { data };
  },
};

/** The room's own patient and her contacts may always come; other patients take a privilege. */
function invitee(world: World, room: Room, user: Person, id: number): Person {
  const person = world.people.find((one) => one.id === id);
  // An unknown id, a person the caller may not find and a closed account share one answer, so the
  // caller does not learn which of them applies.
  if (!person || !mayFind(user, person) || ['disabled', 'discharged'].includes(person.account)) {
    throw new Refusal(403, 'This person can not be invited.');
  }
  if (!mayBeIn(world, room, person)) {
    const reason = person.contact ? 'act for this patient' : "work at this patient's site";
    throw new Refusal(403, `${displayName(person)} doesn't ${reason}.`);
  }
  // In a room about patient 7, both person 7 and a contact whose `patientIds` contain 7 belong. In
  // a room about nobody the comparison is with 0, so as long as nobody has that id, everyone in
  // the patient group takes the privilege.
  const belongsToRoom = [person.id, ...(person.patientIds ?? [])].includes(room.patientId ?? 0);
  if (isInPatientGroup(person) && !belongsToRoom) {
    requirePrivilege(user, Privileges.invitePatientsToChatroom);
  }
  return person;
}

/**
 * Reads JSON text into an array: a missing value gives an empty list, `5` gives [5] and `[1,2]`
 * stays [1,2]. An empty string is not a missing value, so it fails to parse and is refused with
 * 422, as is a real array, which `String` turns into `1,2`.
 */
function listIn(json: unknown): unknown[] {
  try {
    return [JSON.parse(String(json ?? '[]')) as unknown].flat();
  } catch {
    throw new Refusal(422, 'The list of those to invite can not be read.');
  }
}
