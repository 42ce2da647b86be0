// The display fields of reply threads, which the server leaves to the app.
import { AppConstants } from '../../core/constants/app-constants';
import { isPresent } from '../../core/helpers/blank';
import { InboxThread, RawThread, ThreadFields } from './inbox.records';

/** Who looks at the rows, and the words that they get. */
export interface Viewer {
  userId: number;
  isPatient: boolean;
  patientLabel: string;
  caregiverLabel: string;
  forwardedLabel: string;
}

/**
 * A missing list gives an empty one. The raw fields are kept beside the computed ones, and flags,
 * priorities and mentions that are missing or not numeric become 0.
 */
export function addAdditionalKeyValues(
  rows: readonly RawThread[] | null | undefined,
  viewer: Viewer,
): InboxThread[] {
  return (rows ?? []).map((row) => ({
    ...row,
    chatroomId: Number(row.chatroomid),
    chatHeading: displayNameFetch(row, viewer),
    chatSubHeading: middleContentFetch(row, viewer),
    chatAvatar: avatarFetchMaskedChild(row, viewer),
    isSelfMessage: isSameUser(row, viewer),
    hasUnreadMessages: Number(row.unreadCount) > 0,
    messageForwarded: isPresent(row.forwardName)
      ? `${viewer.forwardedLabel} ${row.forwardName}`
      : '',
    chatroomFlag: Number(row.thread_flag) || 0,
    messageFlag: Number(row.msg_flag) || 0,
    messagePriorityUnread: Number(row.unReadPriority) || 0,
    messagePriorityRead: Number(row.readPriority) || 0,
    messageMentionUnread: Number(row.unReadMention) || 0,
    messageMentionRead: Number(row.readMention) || 0,
  }));
}

function displayNameFetch(row: ThreadFields, viewer: Viewer): string {
  const isOwn = isSameUser(row, viewer);
  // Staff see the patient's name whoever wrote last. Otherwise the heading names the other party:
  // `chatWith` after the viewer's own message, the sender after anyone else's.
  const name = forStaff(row.patient_chatWith, viewer) ?? (isOwn ? row.chatWith : row.fromName);
  const caregiver =
    forStaff(row.patient_caregiver_displayname, viewer) ?? row.chatWith_caregiver_displayname;
  // The caregiver is named only after the viewer's own message: 'Care' and 'Pat' then give 'Care
  // (Pat)', but after another sender's just 'Pat'.
  return isOwn && isPresent(caregiver) ? `${caregiver} (${name})` : (name ?? '');
}

function middleContentFetch(row: ThreadFields, viewer: Viewer): string {
  const isOwn = isSameUser(row, viewer);
  const isOtherCaregiver = isOwn
    ? isPresent(row.chatWith_caregiver_displayname)
    : Number(row.grp) === AppConstants.patientGroupId && isPresent(row.caregiver_displayname);
  // Staff get this label whoever wrote last, so 'Son' can stand below a heading that says only
  // 'Pat'. For a patient it depends on the party that the heading names.
  if (viewer.isPatient ? isOtherCaregiver : isPresent(row.patient_caregiver_displayname)) {
    return caregiverOrRelationLabel(row, viewer);
  }
  if (forStaff(row.patient_chatWith, viewer)) return viewer.patientLabel;
  return (isOwn ? row.chatWithRole : row.role) ?? '';
}

function caregiverOrRelationLabel({ relation }: ThreadFields, viewer: Viewer): string {
  return isPresent(relation) ? relation : viewer.caregiverLabel;
}

function avatarFetchMaskedChild(row: ThreadFields, viewer: Viewer): string {
  return (isSameUser(row, viewer) ? row.chatWithAvatar : row.fromAvatar) ?? '';
}

/**
 * Ids may come as text, so '34' matches 34. A missing one becomes NaN, equals nothing, and the
 * message counts as somebody else's.
 */
function isSameUser({ userid }: ThreadFields, { userId }: Viewer): boolean {
  return Number(userid) === userId;
}

/**
 * Gives undefined, not a blank name or null, so that the callers' `??` moves on to the next
 * choice.
 */
function forStaff(name: string | null | undefined, { isPatient }: Viewer): string | undefined {
  return !isPatient && isPresent(name) ? name : undefined;
}
