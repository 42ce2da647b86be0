/*
 * Turns participant rows, of which one user can have several, into the lists and facts a chat room
 * is shown by. usersList splits the rows into active and removed, folds each part with eachOnce,
 * and derives the patient, the clinician and the kind of chat from rows and lists. Nothing is kept
 * between calls, so a new answer gives a wholly new result.
 */
import { AppConstants, ParticipantType } from '../../core/constants/app-constants';
import { isBlank } from '../../core/helpers/blank';
import { readRows, withTexts } from '../../core/http/read-rows';
import type { ChatParticipant, ChatRoleParticipant, ChatRoomUsers } from '../chat-records';

export interface MemberLists extends ChatRoomUsers {
  /** Active members, each once. */
  roomUsers: readonly ChatParticipant[];
  /** Removed members, each once. */
  deletedUsers: readonly ChatParticipant[];
  /** The patient who takes part, in person or through a contact; else 0. */
  patientId: number;
  /** In a room of two, the one who is no patient. */
  clinicianName: string;
  chatWithUserType: typeof AppConstants.virtualUser | typeof AppConstants.enrolledUser;
  isVirtualUserExist: boolean;
}

const { roleId, roleName, virtualUser, enrolledUser } = AppConstants;

/**
 * Compared as text, so 1 and '1' count alike and a missing flag means not removed.
 */
export const isRemoved = (row: ChatParticipant) => String(row.deleted) === AppConstants.configTrue;
export const hasPatientRole = (row: { roleId?: unknown }) => Number(row.roleId) === roleId.patient;

export function usersList(answer: Partial<ChatRoomUsers>): MemberLists {
  // Servers write null for an empty list.
  const allParticipants = readRows(answer.allParticipants, (row) => withTexts(row, 'displayName'));
  const chatParticipants = answer.chatParticipants ?? [];
  const roleParticipants = answer.roleParticipants ?? [];
  // The split comes before the merging, so a user removed in one row and active in another is in
  // both lists.
  const roomUsers = eachOnce(allParticipants.filter((row) => !isRemoved(row)));
  const deletedUsers = eachOnce(allParticipants.filter(isRemoved));
  // One virtual among 2 active members leaves 2 - 1 = 1 other, which makes the chat virtual; among
  // 3 it leaves 2, and the chat counts as enrolled.
  const virtual = roomUsers.filter((user) => isBlank(user.passwordStatus)).length;
  const clinician =
    allParticipants.length === 2 ? allParticipants.find((row) => !hasPatientRole(row)) : undefined;
  return {
    allParticipants,
    chatParticipants,
    roleParticipants: roleParticipants.map((role) => withRemovedCount(role, deletedUsers)),
    roomUsers,
    deletedUsers,
    patientId: allParticipants.map(patientOf).findLast((id) => id > 0) ?? 0,
    clinicianName: clinician?.displayName ?? '',
    chatWithUserType: virtual > 0 && roomUsers.length - virtual === 1 ? virtualUser : enrolledUser,
    isVirtualUserExist: allParticipants.some(
      (row) => String(row.status) !== '0' && Number(row.is_enrolled) !== 1,
    ),
  };
}

/** The first row of each user, with the roles of all their rows. */
export function eachOnce(rows: readonly ChatParticipant[]): ChatParticipant[] {
  const users = new Map<number, ChatParticipant>();
  for (const row of rows) {
    const user = users.get(Number(row.userId)) ?? row;
    // A user's first row starts with no roles, whatever assignedRoles it brings; later rows add to
    // those gathered. The Set drops a role that comes twice.
    const roles = new Set(user === row ? [] : user.assignedRoles);
    if (row.participantType === ParticipantType.ROLE) roles.add(Number(row.participantRole));
    // The spread makes a copy, so the rows passed in stay as they are. Setting a known key keeps
    // its place in the Map, so users come out in the order of their first rows.
    users.set(Number(row.userId), { ...user, assignedRoles: [...roles] });
  }
  return [...users.values()];
}

function withRemovedCount(role: ChatRoleParticipant, removed: readonly ChatParticipant[]) {
  const ofRole = removed.filter((user) => Number(user.participantRole) === Number(role.id));
  return { ...role, deletedUsersCount: ofRole.length };
}

function patientOf(row: ChatParticipant): number {
  if (!hasPatientRole(row)) return 0;
  if (row.roleName === roleName.patient) return Number(row.userId);
  // A contact's row points to the patient in caregiver_userid. A missing id becomes NaN, which the
  // id > 0 test in usersList drops just like 0.
  return row.roleName === roleName.alternateContact ? Number(row.caregiver_userid) : 0;
}
