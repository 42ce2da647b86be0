/*
 * Describes the JSON exchanged with the server on the way to a new chat. These are types alone and
 * check nothing at run time, which is why most reply fields are optional and have to be read with
 * care. Room, group and topic replies share the `Reply` envelope and differ in their `data`.
 */
import type { ChatWithType } from '../../core/constants/chat-enumerations';
import type { Id } from '../../core/helpers/ids';
import type { UserRow } from '../../core/people/user-row';

/** "1", 1 and true are all on. */
export type Flag = number | string | boolean | null;

/** What a group's row tells of its room. */
export interface GroupRoom {
  allowMultiThreadChat?: Flag;
  chatRoomId?: Id | null;
  isParticipant?: Flag;
}

export interface MessageGroupRow extends GroupRoom {
  groupId: Id;
  groupName: string;
}

export interface RoleRow {
  roleId: Id;
  roleName?: string;
  tenant_id?: Id;
  tenant_name?: string;
}

/**
 * A topic is a room of its own, so its `chatRoomId` also serves as its identity in lists.
 */
export interface GroupTopic {
  chatRoomId: Id;
  subject: string;
  isParticipant?: Flag;
}

export interface GroupTopicQuery {
  data: {
    /**
     * The id of a message group for "mg", but the patient's user id for "pdg".
     */
    id: number;
    filter: { groupType: 'mg' | 'pdg'; search?: string };
    pagination: { page: number; limit: number };
    admissionId?: Id;
  };
}

/** Whom a patient may write to: some of the staff, some roles, or a room that is there already. */
export interface StartNewChatAnswer {
  staffLists?: UserRow[];
  data?: { roleList?: RoleRow[]; roomId?: Id; message?: string };
}

export interface CreateChatRoomPayload {
  chatWith: ChatWithType;
  data: {
    userId?: number;
    userIds?: number[];
    roleId?: number;
    associatedPatient?: number;
    topic?: string;
    groupId?: number;
    patientId?: number;
  };
  admissionId?: Id;
}

/**
 * Errors lie inside `data`, beside the fields of the particular reply.
 */
export interface Reply<Data> {
  success?: boolean;
  status?: { message?: string };
  data?: Data & { errors?: { message?: string }[] };
}

export type RoomReply = Reply<{ roomId?: Id }>;
export type MessageGroupsReply = Reply<{ messageGroups?: MessageGroupRow[] }>;
/**
 * The group type of the query decides which of the two lists is read.
 */
export type GroupTopicsReply = Reply<{
  messageGroupTopics?: GroupTopic[];
  patientGroupTopics?: GroupTopic[];
}>;
