/*
 * Takes people out of a room, takes a whole role out of it, and lets removed role holders back in.
 * Every route finds the room for the caller first, then checks rights, then looks for something to
 * change. If there is nothing, it answers `success: false` and notifies nobody. Actual changes run
 * inside `changeMembers`, which has to see the members both before and after them.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { Privileges } from '../../../src/app/core/constants/privileges';
import { fieldsOf } from '../../server/incoming';
import { Refusal, type Route } from '../../server/route';
import { isInPatientGroup } from '../../world/patient-access';
import { removeMember, tellNewMember, tellRemoved } from '../messaging/announcements';
import { holdsRole } from '../messaging/membership';
import { isOneWay, letIn, memberOf, removeRole, requireRoom } from '../messaging/rooms';
import { requirePrivilege } from '../rights';
import { changeMembers } from './member-changes';

const { manageChatRoomParticipants } = Privileges;

export const participants: Route[] = [
  {
    method: 'POST',
    endpoint: ApiEndpoints.removeChatRoomParticipants,
    answer: ({ user, body }, platform) => {
      const { world } = platform;
      const { chatroomId, userId } = fieldsOf(body);
      const [room] = requireRoom(world, chatroomId, user);
      if (isInPatientGroup(user)) throw new Refusal(403, 'Patients remove nobody from a chat.');
      // Staff may leave a chat without any privilege; what follows concerns the removal of
      // somebody else. In a one-way room the privilege alone is not enough, as the caller must
      // also have created the room. Callers of the patient group were refused above, even for
      // themselves.
      if (Number(userId) !== user.id) {
        requirePrivilege(user, manageChatRoomParticipants);
        if (isOneWay(room) && room.createdBy !== user.id) {
          throw new Refusal(403, 'Only the sender removes recipients.');
        }
      }
      const member = memberOf(world, room, Number(userId));
      if (!member) return { success: false };
      changeMembers(platform, room, user, () => {
        // Who also holds one of the room's roles stays listed under it, and can be restored there.
        member.isDirect = false;
        removeMember(platform, room, member.userId);
      });
      return { success: true };
    },
  },
  {
    method: 'DELETE',
    endpoint: ApiEndpoints.removeRoleParticipantFromChatRoom,
    version: 'v5',
    answer: ({ user, body }, platform) => {
      const { world } = platform;
      const [room] = requireRoom(world, fieldsOf(body)['chatRoomId'], user);
      requirePrivilege(user, manageChatRoomParticipants);
      const roleId = Number(fieldsOf(body)['roleId']);
      // A role that the room does not have, for instance on a repeated request, ends here before
      // anybody is notified.
      if (!room.roleIds.includes(roleId)) return { success: false };
      changeMembers(platform, room, user, () => {
        // `removeRole` hands back the members concerned, and each of them is told individually,
        // besides the general update that `changeMembers` sends to open rooms.
        removeRole(world, room, roleId).forEach(({ userId }) =>
          tellRemoved(platform, room, userId),
        );
      });
      return { success: true };
    },
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.manageChatParticipants,
    version: 'v5',
    answer: ({ user, body }, platform) => {
      const { world } = platform;
      const { type, id, chatRoomId } = fieldsOf(fieldsOf(body)['data']);
      const [room] = requireRoom(world, chatRoomId, user);
      requirePrivilege(user, manageChatRoomParticipants);
      if (fieldsOf(body)['action'] !== 'restore') throw new Refusal(422, 'Unknown action.');
      // `id` has two meanings. With type `role`, id 12 selects every removed member whose role is
      // 12; with another type it selects only the person 12. Either way the person must still hold
      // one of the room's roles, so a member who was only invited directly can't be restored here
      // and has to be invited again.
      const removed = room.members.filter(({ userId, removedAt }) => {
        const person = world.person(userId);
        const isMeant = Number(id) === (type === 'role' ? person.roleId : userId);
        return removedAt && isMeant && holdsRole(world, room, person);
      });
      if (!removed.length) return { success: false };
      changeMembers(platform, room, user, () => {
        for (const { userId } of removed) {
          letIn(room, userId);
          tellNewMember(platform, room, userId);
        }
      });
      return { success: true };
    },
  },
];
