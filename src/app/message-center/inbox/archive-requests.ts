/*
 * Turns inbox threads into the bodies of archive and restore requests, without sending them or
 * changing the threads. One helper builds the entry for a masked thread, and the three exported
 * functions adapt it: for archiving one, for restoring one, and for archiving a mixed selection in
 * which masked threads are listed apart.
 */
import { AppConstants } from '../../core/constants/app-constants';
import type { Id } from '../../core/helpers/ids';
import { UserData } from '../../core/state/user-data';
import { InboxThread } from '../store/inbox.records';
import { isOfKind } from './thread-rules';

type User = Partial<Pick<UserData, 'userId' | 'displayName'>>;

const none = AppConstants.configFalse;

export interface MaskedArchiveEntry {
  baseId: Id;
  initiatedBaseId: Id;
  userId?: Id;
  createdby?: Id;
  chatroomId: number;
  subList: '';
  invitedStatus?: Id;
  displayname?: string;
}

export interface InboxArchiveRequest extends User {
  chatroomIdsArchive: Id[];
  maskedMessagesArchive: MaskedArchiveEntry[];
  maskedMessagesArchivedRoomIds: Id[];
  inventoryIdsArchive: [];
  signatureDocIdsArchive: [];
  allIds: (Id | undefined)[];
  message: [];
}

/**
 * `||` also replaces a base id of 0 or an empty one with the "none" value, not just a missing one.
 */
function maskedEntry(thread: InboxThread, user: User): MaskedArchiveEntry {
  return {
    baseId: thread.baseChatroomId || none,
    initiatedBaseId: thread.initiatedBaseId || none,
    userId: user.userId,
    createdby: thread.createdby,
    chatroomId: thread.chatroomId,
    subList: '',
    invitedStatus: thread.invited_status,
    displayname: user.displayName,
  };
}

/** This one endpoint wants the last sender as `userId`, and the room in lower case. */
export function maskedArchiveRequest(thread: InboxThread, user: User) {
  // `chatroomId` is taken out so that only the lower-case key is sent. The new values follow the
  // spread, or the entry's own would win.
  const { chatroomId: chatroomid, ...entry } = maskedEntry(thread, user);
  return { ...entry, initiatedBaseId: none, userId: thread.userid, chatroomid };
}

export function maskedRestoreRequest(thread: InboxThread, user: User): MaskedArchiveEntry {
  // Unlike in the archive entries, a missing base is sent as a number here.
  const baseId = thread.baseChatroomId || Number(none);
  return { ...maskedEntry(thread, user), baseId, initiatedBaseId: none };
}

export function inboxArchiveRequest(
  threads: readonly InboxThread[],
  user: User,
): InboxArchiveRequest {
  const others = threads.filter((thread) => !isOfKind(thread, 'masked'));
  const masked = threads
    .filter((thread) => isOfKind(thread, 'masked'))
    .map((thread) => maskedEntry(thread, user));
  // Ids are compared as strings, since they may be numbers or text. With user 5, creator '5', room
  // 12 and initiated base 10, invited status 1 gives [12, 10], but status '0' or another creator
  // gives [12].
  const maskedRoomIds = masked.flatMap((entry) => {
    const isOwn = String(entry.userId) === String(entry.createdby);
    const takesBase = isOwn && String(entry.invitedStatus) !== '0';
    return takesBase ? [entry.chatroomId, entry.initiatedBaseId] : [entry.chatroomId];
  });
  // Masked rooms are named twice: after the others in `chatroomIdsArchive`, and in their own list.
  // `allIds` takes the rows' `id`, which may be undefined, not their room.
  return {
    userId: user.userId,
    displayName: user.displayName,
    chatroomIdsArchive: [...others.map(({ chatroomId }) => chatroomId), ...maskedRoomIds],
    maskedMessagesArchive: masked,
    maskedMessagesArchivedRoomIds: maskedRoomIds,
    inventoryIdsArchive: [],
    signatureDocIdsArchive: [],
    allIds: threads.map(({ id }) => id),
    message: [],
  };
}
