import type { Id } from '../core/helpers/ids';
import type { OutOfOfficeInfo } from '../core/state/user-data';
import type { MessageReader, MessageTag } from '../message-center';

/** The patient whom a room or a tagged message is about. */
export interface RoomPatient {
  userId?: Id;
  displayName?: string;
  roleId?: Id;
  siteId?: Id | null;
  admissionId?: Id;
  admissionName?: string;
  displayname?: string;
  formattedDisplayName?: string;
  dob?: Id | null;
  IdentityValue?: Id | null;
  passwordStatus?: unknown;
  tenantid?: Id;
  /** A caregiver's record names the patient in these. */
  associatedUserId?: Id;
  patientId?: Id;
  caregiver_displayname?: string | null;
  caregiver_dob?: Id | null;
  caregiver_identityvalue?: Id | null;
  caregiver_passwordStatus?: unknown;
  [field: string]: unknown;
}

export interface PatientTagInfo {
  patientId?: Id;
  admissionId?: Id;
  patient_data?: RoomPatient | null;
}

/** Tags came to messages, or one was taken off a message. */
export interface MessageTagsUpdate {
  autoApprove: boolean;
  tagNames: readonly MessageTag[];
  messageIds: readonly Id[];
  assosiatedPatient?: RoomPatient;
  patientTagInfo?: PatientTagInfo;
  currentChatroomId: string;
  updatedBy: Id;
  removedTagId?: Id;
}

export interface DeleteUndoEntry {
  /** 0 deleted, 1 restored. */
  actionType: Id;
  /** UTC. */
  actionTime: string;
  actionMessage?: string | null;
}

/** One row of a room. Rows are replaced, never changed. */
export interface ChatMessage {
  /** The server's id; until the server has the message, the sender's own, which holds a "-". */
  readonly id: string;
  /** The sender's own id of the message. It stays when the server's arrives. */
  readonly uniqueId: string;
  /** The markup as it is stored: not cleaned, and without the session token. */
  readonly message: string;
  /** 0 for the room's own system messages. */
  readonly userid: number;
  readonly displayName?: string;
  readonly avatar?: string;
  /** Seconds since 1970. */
  readonly sent: number;
  readonly priorityId: number;
  /** 1 while the message stands, 0 once it is deleted. */
  readonly messageStatus: number;
  /** UTC. */
  readonly messageDeletedTime?: string | null;
  /** Newest first. */
  readonly deleteUndoHistory?: readonly DeleteUndoEntry[] | null;
  readonly readUsers: readonly MessageReader[];
  readonly mentionedUsers: readonly number[];
  readonly repliedTo?: readonly Id[];
  readonly language?: string;
  readonly tenantid?: Id;
  readonly baseId?: Id;
  /** "false", or the path or URL of the signature's picture. */
  readonly sign: string;
  readonly msg_flag?: Id | null;
  /** "true" once the message has tags. */
  readonly tag?: string;
  readonly tagedItems?: readonly MessageTag[];
  readonly tagSign?: string;
  readonly patient?: Id;
  readonly pdisplayname?: string;
  readonly patientTagInfo?: PatientTagInfo | null;
  /** The server won't take it. */
  readonly failed?: boolean;
  /** Why it won't. Markup. */
  readonly problem?: string;
  /** Its files are still on their way to the server. */
  readonly uploading?: boolean;
}

type Converted = 'id' | 'uniqueId' | 'userid' | 'sent' | 'priorityId' | 'messageStatus';

/** A row as the history, the queue and the sender hand it over. */
export type ChatMessageRecord = Partial<
  Omit<ChatMessage, Converted | 'mentionedUsers' | 'readUsers'>
> &
  Partial<Record<Converted | 'sender_time', Id | null>> & {
    readonly mentionedUsers?: readonly Id[] | string | null;
    readonly readUsers?: readonly MessageReader[] | null;
  };

/** What every page of the history tells about its room. */
export interface RoomRecord {
  appLessMode?: boolean | Id;
  displayName?: string;
  messageType?: Id;
  subject?: string | null;
  title?: string;
  createdBy?: Id;
  /** The masked message that this room answers, else 0. */
  baseId?: Id;
  messageGroupId?: Id;
  patient_data?: readonly RoomPatient[] | null;
  patientTagInfo?: PatientTagInfo | null;
  isPdg?: Id;
  /** Site ids joined by commas. */
  messageGroupSites?: string | null;
  archived?: boolean | Id;
}

export interface ChatRoomHistory extends RoomRecord {
  success?: boolean;
  /** Newest first. */
  content?: readonly ChatMessageRecord[];
}

/** A user, once for each way in which they take part. */
export interface ChatParticipant {
  userId: Id;
  displayName: string;
  avatar?: string;
  roleId?: Id;
  roleName?: string;
  siteId?: Id | null;
  /** The patient for whom an alternate contact takes part. */
  caregiver_userid?: Id | null;
  caregiver_displayname?: string | null;
  caregiver_dob?: string | null;
  caregiver_identityvalue?: string | null;
  relation?: string | null;
  mobile?: string | null;
  dob?: string | null;
  IdentityValue?: string | null;
  tenantid?: Id;
  tenantName?: string;
  /** "1" once the user is removed. */
  deleted?: Id;
  participantType?: string;
  participantRole?: Id | null;
  /** Blank for a virtual user. */
  passwordStatus?: Id | boolean | null;
  status?: Id;
  is_enrolled?: Id;
  oooInfo?: OutOfOfficeInfo | null;
  /** The roles through which the user takes part; added by the app. */
  assignedRoles?: readonly number[];
}

export interface ChatRoleParticipant {
  id: Id;
  name: string;
  /** Added by the app. */
  deletedUsersCount?: number;
}

export interface ChatRoomUsers {
  allParticipants: readonly ChatParticipant[];
  chatParticipants: readonly ChatParticipant[];
  roleParticipants: readonly ChatRoleParticipant[];
}

export interface MessageDeliveryRecord {
  userid: Id;
  displayName: string;
  avatar?: string;
  userType?: Id;
  deliverytime?: Id | null;
  read_time?: Id | null;
}
