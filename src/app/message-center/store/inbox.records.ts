import type { TagType } from '../../core/constants/chat-enumerations';
import type { Id } from '../../core/helpers/ids';
import type { OutOfOfficeInfo } from '../../core/state/user-data';

/** A tag on a thread or on one of its messages. */
export interface ThreadTag {
  id: number;
  name: string;
  bgColor?: string;
  fontColor?: string;
  meta?: string;
  type?: TagType;
}

/** What listed threads and the reply threads of a masked message both bring from the server. */
export interface ThreadFields {
  /** Of the last message. */
  id?: number;
  /** The masked room that this one answers; 0 for all others. */
  baseId?: number;
  baseChatroomId?: number;
  initiatedBaseId?: number;
  /** A number of `messageListTypes`. */
  messageType?: number;
  /** A `ChatThreadType`. */
  messageCategory?: string;
  message_group_id?: Id;
  createdby?: Id;
  chatSubject?: string;
  siteName?: string;
  patientInfo?: { patientDisplayName?: string; patientSiteId?: Id } | null;
  invited_status?: Id;
  isSelfArchived?: boolean;
  isPatientInitiatedChat?: boolean;
  pinnedStatus?: boolean;

  /** Markup of the last message. */
  message?: string;
  /** 1, or 0 when the last message was deleted. */
  messageStatus?: number;
  messageDeletedTime?: string | null;
  /** Seconds since the epoch, like `messageOrder` and `deliveryTime`. */
  sent?: number;
  messageOrder?: number;
  /** When the last masked reply came. */
  deliveryTime?: number;
  unreadCount?: number;
  messageTagList?: readonly ThreadTag[];

  /** The last sender. */
  userid?: Id;
  fromUserId?: Id;
  fromName?: string;
  fromAvatar?: string;
  displayName?: string;
  role?: string;
  grp?: string;
  caregiver_displayname?: string | null;

  /** The other party. */
  chatWith?: string;
  chatWithName?: string;
  chatWithUserId?: Id;
  chatWithAvatar?: string;
  chatWithRole?: string;
  chatWith_caregiver_displayname?: string | null;
  oooInfo?: OutOfOfficeInfo | null;

  patient_chatWith?: string | null;
  patient_caregiver_displayname?: string | null;
  /** How an alternate contact is related to the patient. */
  relation?: string | null;
  forwardName?: string | null;
}

/** A reply thread of a masked message as the server sends it. */
export interface RawThread extends ThreadFields {
  chatroomid: Id;
  thread_flag?: Id;
  msg_flag?: Id;
  unReadPriority?: Id;
  readPriority?: Id;
  unReadMention?: Id;
  readMention?: Id;
}

/** One row of the inbox. Rows are replaced, never changed: an untouched one stays the same object. */
export interface InboxThread extends ThreadFields {
  chatroomId: number;
  /** Reply threads carry the id under both spellings. */
  chatroomid?: Id;
  chatHeading?: string;
  chatSubHeading?: string;
  chatAvatar?: string;
  isSelfMessage?: boolean;
  hasUnreadMessages?: boolean;
  messageForwarded?: string;
  /** Numbers of `flagTypes`. */
  chatroomFlag?: number;
  messageFlag?: number;
  /** A `MessagePriority`, 0 for none. With the text "0" the priority of what was read shows. */
  messagePriorityUnread?: Id;
  messagePriorityRead?: number;
  messageMentionUnread?: number;
  messageMentionRead?: number;

  /** Missing until they are fetched. */
  maskedReplyMessages?: readonly InboxThread[];
  maskedUnreadCount?: number;
  maskedSubCount?: number;

  // What the inbox page keeps on the row
  checked?: boolean;
  childExpanded?: boolean;
  loading?: boolean;
  loadingChild?: boolean;
}

export interface InboxListQuery {
  archived?: boolean;
  /** From 0. */
  pageCount?: number;
  filterTags?: readonly number[];
  /** 0 for any, like `priorityValue`. */
  flagValue?: number;
  priorityValue?: number;
  mentionUsers?: boolean;
  unread?: boolean;
  /** A number of `filterSelectedOptions`; the last month when it is missing. */
  selectedDateOptions?: number;
  dateRange?: { from: string; to: string } | null;
  searchKeyword?: string;
  /** None stands for the user's usual sites. */
  siteIds?: readonly number[];
  /** Numbers of `ChatThreadTypeNumber`. */
  chatThreadTypes?: readonly number[];
}

export interface InboxPage {
  message: InboxThread[];
  totalUnreadMessagesCount: number;
  /** The page is empty because it did not come, not because there is nothing. */
  failed: boolean;
}
