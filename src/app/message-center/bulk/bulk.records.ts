import type { Id } from '../../core/helpers/ids';

/** A tag, or with a `vorabel_role_id` a role. */
export interface BroadcastRecipientRow {
  id: Id;
  tag_name?: string | null;
  name?: string;
  vorabel_role_id?: Id | null;
}

export interface MaskedRecipientUser {
  userid: Id;
  displayname?: string | null;
  role: string;
}

export interface BroadcastMessageRequest {
  priorityId: number;
  message: string;
  language: string;
  selectedRoles: { id: string }[];
  selectedTags: { id: string }[];
  /** Joined by commas. */
  siteIds: string;
  attachmentStr: string;
}

export interface MaskedMessageRequest {
  maskedMessage: {
    priorityId: number;
    messageSubject: string;
    message: string;
    /** User ids, in spite of the name. */
    selectedRolesPatient: Id[];
    attachmentStr: string;
  };
  platform: string;
  tenantId?: Id;
  language: string;
}

export interface BulkSendReplyRow {
  userid: Id;
  chatroom_id?: Id;
  message_id?: Id;
  /** 1 when the organisation wants nobody notified. */
  configurationNotEnabled?: Id;
}

export interface BulkSendReply {
  success?: boolean;
  message?: string;
  status?: { message?: string };
  data?: BulkSendReplyRow[];
}
