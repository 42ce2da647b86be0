import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { Privileges } from '../../../src/app/core/constants/privileges';
import { fieldsOf } from '../../server/incoming';
import { Refusal, type Route } from '../../server/route';
import { isInPatientGroup } from '../../world/patient-access';
import { removeMember, tellNewMember } from '../messaging/announcements';
import { addMember, isOneWay, memberOf, requireRoom } from '../messaging/rooms';
import { requirePrivilege } from '../rights';
import { changeMembers } from './member-changes';

const { manageChatRoomParticipants } = Privileges;

export const participants: Route[] = [
  {
    method: 'POST',
    endpoint: ApiEndpoints.removeChatRoomParticipants,
    answer: ({ user, body }, platform) => {
      const { chatroomId, userId } = fieldsOf(body);
      const [room] = requireRoom(platform.world, chatroomId, user);
      if (isInPatientGroup(user)) throw new Refusal(403, 'Patients remove nobody from a chat.');
      if (Number(userId) !== user.id) {
        requirePrivilege(user, manageChatRoomParticipants);
        if (isOneWay(room) && room.createdBy !== user.id) {
          throw new Refusal(403, 'Only the sender removes recipients.');
        }
      }
      const member = memberOf(room, Number(userId));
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
      const [room] = requireRoom(platform.world, fieldsOf(body)['chatRoomId'], user);
      requirePrivilege(user, manageChatRoomParticipants);
      const roleId = Number(fieldsOf(body)['roleId']);
      if (!room.roleIds.includes(roleId)) return { success: false };
      changeMembers(platform, room, user, () => {
        room.roleIds = room.roleIds.filter((id) => id !== roleId);
        for (const member of room.members.filter(({ roleIds }) => roleIds.includes(roleId))) {
          member.roleIds = member.roleIds.filter((id) => id !== roleId);
          if (!member.isDirect && !member.roleIds.length)
            removeMember(platform, room, member.userId);
        }
      });
      return { success: true };
    },
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.manageChatParticipants,
    version: 'v5',
    answer: ({ user, body }, platform) => {
      const { type, id, chatRoomId } = fieldsOf(fieldsOf(body)['data']);
      const [room] = requireRoom(platform.world, chatRoomId, user);
      requirePrivilege(user, manageChatRoomParticipants);
      if (fieldsOf(body)['action'] !== 'restore') throw new Refusal(422, 'Unknown action.');
      const removed = room.members
        .filter(({ removedAt, roleIds }) => removedAt && roleIds.length)
        .filter((one) => (type === 'role' ? one.roleIds.includes(Number(id)) : one.userId === id));
      if (!removed.length) return { success: false };
      changeMembers(platform, room, user, () => {
        for (const { userId, roleIds } of removed) {
          addMember(room, userId, roleIds[0]);
          tellNewMember(platform, room, userId);
        }
      });
      return { success: true };
    },
  },
];
