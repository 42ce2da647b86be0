/*
 * Archives chat rooms and restores them by a mark on each membership: archivedBy holds the id of
 * whoever archived the room for that member. A member can thus archive for himself or, with the
 * privilege, for colleagues too, and restore later finds by the same id which marks to take back.
 * requireRoom comes first in each route and yields the room together with the caller's own
 * membership.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ChatThreadType } from '../../../src/app/core/constants/chat-enumerations';
import { Privileges } from '../../../src/app/core/constants/privileges';
import type { Platform } from '../../platform';
import { fieldsOf, numbersOf } from '../../server/incoming';
import { Refusal, type Route, type SignedInCall } from '../../server/route';
import type { World } from '../../world/world';
import { tellInbox, tellNewMember } from '../messaging/announcements';
import { activeMembers, isOneWay, requireRoom, type Member, type Room } from '../messaging/rooms';

/**
 * The type that asks for archiving on behalf of the staff; with another value only the caller's
 * own membership is marked.
 */
const forAllUsers = 2;

export const archiveRoutes: Route[] = [
  {
    method: 'PUT',
    endpoint: ApiEndpoints.deleteChatroomMessage,
    answer: ({ user, body }, platform) => {
      const { chatroomId, type } = fieldsOf(body);
      const [room, own] = requireRoom(platform.world, chatroomId, user);
      if (Number(type) === forAllUsers) {
        if (!user.privileges.includes(Privileges.archiveChatMessagesForAllUser) || isOneWay(room)) {
          throw new Refusal(403, 'You may archive this chat only for yourself.');
        }
        // The caller is left out by object identity and marked below, after the others.
        for (const other of staffWithAccess(platform.world, room).filter((one) => one !== own)) {
          // The caller's id, not the colleague's: restore finds the memberships to bring back by
          // it.
          other.archivedBy = user.id;
          tellInbox(platform, room, other.userId, { removeChatroomFromListOnPolling: true });
        }
      }
      own.archivedBy = user.id;
      return { status: 1 };
    },
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.archiveMaskedMessage,
    answer: ({ user, body }, { world }) => {
      const [room, own] = requireRoom(world, fieldsOf(body)['chatroomid'], user);
      // A room of another kind is answered with status 0 instead of a refusal, and stays as it is.
      if (room.kind !== ChatThreadType.MASKED) {
        return { status: 0, error: 'This is no masked message.' };
      }
      own.archivedBy = user.id;
      return { status: 1 };
    },
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.archiveInboxItems,
    answer: ({ user, body }, { world }) => {
      // Clients write 0 for the base room that a masked message doesn't have.
      const ids = numbersOf(fieldsOf(body)['chatroomIdsArchive']).filter(Boolean);
      // All rooms are looked up before the first is marked, so a refusal for one of them leaves
      // the others unarchived.
      const members = ids.map((id) => requireRoom(world, id, user)[1]);
      members.forEach((own) => (own.archivedBy = user.id));
      // Status 0 when no id was left after dropping the zeros.
      return { status: members.length ? 1 : 0 };
    },
  },
  {
    method: 'GET',
    endpoint: ApiEndpoints.getChatRoomStaffCount,
    answer: ({ user, query }, { world }) => {
      const [room] = requireRoom(world, query['chatRoomId'], user);
      if (isOneWay(room)) throw new Refusal(403, 'The recipients of this message are not shown.');
      // The same selection that archiving for all uses, so the count includes a caller on the
      // staff who hasn't archived the room.
      return { success: true, data: { accessibleUserCount: staffWithAccess(world, room).length } };
    },
  },
  { method: 'POST', endpoint: ApiEndpoints.restoreChatroomMessage, answer: restore },
  { method: 'POST', endpoint: ApiEndpoints.restoreMaskedMessage, answer: restore },
];

/** Those for whom a colleague may archive the room: a patient's inbox is the patient's own. */
function staffWithAccess(world: World, room: Room): Member[] {
  // Members with a mark are skipped, so archiving for all never overwrites who archived first. If
  // A archived for himself and B then for all, A's mark stays A's.
  return activeMembers(world, room).filter(
    ({ userId, archivedBy }) =>
      !archivedBy && world.person(userId).group !== AppConstants.patientGroupId,
  );
}

/** Undoes what this user archived, for the colleagues too: they can't do it themselves. */
function restore({ user, body }: SignedInCall, platform: Platform) {
  const [room, own] = requireRoom(platform.world, fieldsOf(body)['chatroomId'], user);
  // Covers a chat that isn't archived as well, since the mark is then no user's id.
  if (own.archivedBy !== user.id) {
    return { status: 0, error: 'Only the person who archived this chat can restore it.' };
  }
  const members = activeMembers(platform.world, room);
  // Marks set by others stay. Of three members archived by A, A and B, a restore by A brings back
  // the first two.
  for (const member of members.filter(({ archivedBy }) => archivedBy === user.id)) {
    member.archivedBy = undefined;
    // The caller learns of it from the answer; only colleagues need to be told.
    if (member !== own) tellNewMember(platform, room, member.userId);
  }
  return { status: 1 };
}
