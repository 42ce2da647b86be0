/*
 * Holds the steps between a filled-in page and the server that need no service: finding what is
 * missing, building the request body of either kind, and preparing the reply's rows for
 * notifications. A message is to be validated before a request is built from it, since the
 * builders check nothing. The functions share no state, and their results depend on their
 * arguments, except for the time in a deep link.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { isBlank } from '../../core/helpers/blank';
import type { PushDeepLink } from '../../core/push/deep-link-target';
import type { UserData } from '../../core/state/user-data';
import { StartConstants } from '../../core/constants/start-constants';
import { BroadcastMessageRequest, BulkSendReplyRow, MaskedMessageRequest } from './bulk.records';
import { Recipient } from './recipients';

export type BulkKind = 'broadcast' | 'masked';

/** What the page holds at the moment that Send is pressed. */
export interface BulkMessage {
  kind: BulkKind;
  recipients: readonly Recipient[];
  siteIds: readonly number[];
  subject: string;
  message: string;
  priorityId: number;
  files: readonly File[];
}

/** The translation key of the first thing that is missing. */
export function validateMessageForm(
  { kind, recipients, siteIds, subject, message }: BulkMessage,
  offersSites: boolean,
): string | undefined {
  // The first hit wins: with neither recipients nor text, only the recipients are reported.
  if (recipients.length === 0) return 'VALIDATION_MESSAGES.REQUIRED_RECEPIENT';
  // Servers take no site for all of them.
  if (kind === 'broadcast' && offersSites && siteIds.length === 0) {
    return 'VALIDATION_MESSAGES.SITE_REQUIRED';
  }
  // A broadcast may lack a subject, and its request has no field for one.
  if (kind === 'masked' && isBlank(subject)) return 'VALIDATION_MESSAGES.REQUIRED_SUBJECT';
  return isBlank(message) ? 'VALIDATION_MESSAGES.REQUIRED_MESSAGE' : undefined;
}

export function broadcastRequest(bulk: BulkMessage, language: string): BroadcastMessageRequest {
  // A tag and a role may have the same id, so each kind goes into a list of its own. A tag 2 and a
  // role 2 give `{ id: '2' }` in both lists.
  const chosen = (kind: Recipient['kind']) =>
    bulk.recipients.filter((row) => row.kind === kind).map(({ id }) => ({ id: String(id) }));
  return {
    priorityId: bulk.priorityId,
    message: bulk.message,
    language,
    selectedRoles: chosen('role'),
    selectedTags: chosen('tag'),
    siteIds: bulk.siteIds.join(','),
    attachmentStr: '',
  };
}

export function maskedRequest(
  { priorityId, subject, message, recipients, files }: BulkMessage,
  { platform, tenantId, language }: Omit<MaskedMessageRequest, 'maskedMessage'>,
): MaskedMessageRequest {
  const selectedRolesPatient = recipients.map(({ id }) => id);
  // Spreading `false` adds nothing, so without files the body has no `tenantId` key at all.
  return {
    maskedMessage: {
      priorityId,
      messageSubject: subject,
      message,
      selectedRolesPatient,
      attachmentStr: '',
    },
    platform,
    ...(files.length > 0 && { tenantId }),
    language,
  };
}

/** Somebody with two of the chosen tags is listed twice, and notified once. */
export function oneRowPerUser(rows: readonly BulkSendReplyRow[]): BulkSendReplyRow[] {
  const seen = new Set<string>();
  // `add` returns the set, which is truthy, so the first row of a user passes and is remembered in
  // one go. Ids are compared as strings: 1 and '1' are the same user, and the earlier row stays
  // with its own chat room and message ids.
  return rows.filter(({ userid }) => !seen.has(String(userid)) && seen.add(String(userid)));
}

export function deepLink(
  bulk: BulkMessage,
  { chatroom_id: chatroomid = 0 }: BulkSendReplyRow,
  sender: Partial<UserData> = {},
): PushDeepLink {
  // `sent` is in seconds, not the milliseconds of `Date.now()`. A row without a chat room gives 0
  // as the target.
  return {
    state: StartConstants.deepLinkingStates.groupChat,
    priorityId: bulk.priorityId,
    stateParams: { targetID: chatroomid, targetName: AppConstants.pushNotificationGroupChatTarget },
    activeMessage: {
      sent: Date.now() / 1000,
      messageType: AppConstants.messageListTypes[bulk.kind],
      baseId: 0,
      userid: sender.userId,
      fromName: `"${sender.displayName}"`,
      message_group_id: AppConstants.messageNoGroup,
      chatroomid,
      title: bulk.message,
      createdby: sender.userId,
      selectedTenantId: sender.tenantId,
    },
  };
}
